#pragma once
// The steps from the first picture to the game: stored settings, the content package and its newer version on the
// server, assets to load before the first window needs them. The loading window shows what each step does; after a
// failure the player can retry or quit.
//
//   Launch, Splash, InitPackage, InitResources, then
//     a build that plays with its own content:  Preload, LoadAssembly, StartGame
//     a build with a server:                    CreateDownloader, DownloadFile, DownloadOver, LoadAssembly, StartGame
//
// UpdateVersion and UpdateManifest do what InitResources does, as two steps. No other step leads to them.
#include "base/Hook.h"
#include "base/Record.h"
#include "base/Task.h"
#include "framework/FrameLoop.h"
#include "framework/Procedure.h"
#include "game/app/LoadStyle.h"

ENUM(UpdateType, None, ResourceUpdate, PackageUpdate)  // PackageUpdate: the program itself is too old
ENUM(UpdateStyle, None, Force, Optional)
ENUM(UpdateNotice, None, Notice, NoNotice)

// The answer of `updateDataUrl`: how players are told of a new version, and where it is.
struct UpdateData {
  ::UpdateType UpdateType{};
  ::UpdateStyle UpdateStyle{};
  ::UpdateNotice UpdateNotice{};
  std::string HostServerURL, FallbackHostServerURL;  // empty: those of the build
  RECORD(UpdateData, UpdateType, UpdateStyle, UpdateNotice, HostServerURL, FallbackHostServerURL)
};

// Whether the phone uses mobile data.
inline Hook<bool()> IsOnCarrierNetwork;

class ProcedureBase : public Procedure {
 protected:
  static void ShowText(const std::string& text);
  // The answers count only while this step is the current one.
  void Ask(const std::string& text, StyleEnum style, std::function<void()> confirm,
           std::function<void()> cancel = FrameLoop::Quit);
  static Task<UpdateData> FetchUpdateData();  // throws
};

class ProcedureLaunch : public ProcedureBase {
 public:
  void OnEnter(ProcedureMachine&) override;
  void OnUpdate(ProcedureMachine& machine, float, float) override;

 private:
  static void InitLanguageSettings();
  static void InitSoundSettings();
  static void InitQuality();
};

class ProcedureSplash : public ProcedureBase {
 public:
  void OnUpdate(ProcedureMachine& machine, float, float) override;
};

class ProcedureInitPackage : public ProcedureBase {
 public:
  void OnEnter(ProcedureMachine&) override { InitPackage(); }

 private:
  Task<> InitPackage();
  Task<> RequestUpdateData();
  void OnInitPackageFailed(const std::string& error);
};

class ProcedureInitResources : public ProcedureBase {
 public:
  void OnEnter(ProcedureMachine&) override;

 private:
  Task<> InitResources();
  void OnInitResourcesError(const std::string& error);
};

class ProcedureUpdateVersion : public ProcedureBase {
 public:
  void OnEnter(ProcedureMachine&) override;

 private:
  Task<> GetStaticVersion();
  void OnGetStaticVersionError(const std::string& error);
};

class ProcedureUpdateManifest : public ProcedureBase {
 public:
  void OnEnter(ProcedureMachine&) override;

 private:
  Task<> UpdateManifest();
};

class ProcedureCreateDownloader : public ProcedureBase {
 public:
  void OnEnter(ProcedureMachine&) override;

 private:
  static constexpr int MaxTryCount = 3;
  Task<> CreateDownloader();
  Task<> RequestUpdateData();
  void ShowUpdateType(const UpdateData& data);
  void ShowResourceUpdate(const UpdateData& data);
  void AskToRetry();

  int _curTryCount = 0;
  std::string _totalSizeMb;
};

class ProcedureDownloadFile : public ProcedureBase {
 public:
  void OnEnter(ProcedureMachine&) override;
  void OnUpdate(ProcedureMachine&, float elapsed, float) override;

 private:
  Task<> BeginDownload();
  float CurrentSpeed(int64_t downloaded, float elapsed);

  // Samples of the speed in bytes a second, one a frame.
  float _totalSpeed = 0;
  int _speedSampleCount = 0;
  int64_t _lastUpdateDownloadedSize = 0;
};

class ProcedureDownloadOver : public ProcedureBase {
 public:
  void OnEnter(ProcedureMachine&) override;
  void OnUpdate(ProcedureMachine& machine, float, float) override;

 private:
  bool _needClearCache = false;  // nothing sets it
};

class ProcedureClearCache : public ProcedureBase {
 public:
  void OnEnter(ProcedureMachine&) override;
  void OnUpdate(ProcedureMachine& machine, float, float) override;
};

class ProcedurePreload : public ProcedureBase {
 public:
  void OnEnter(ProcedureMachine&) override;
  void OnUpdate(ProcedureMachine& machine, float, float) override;

 private:
  std::vector<std::string> names;
  size_t done = 0;
};

class ProcedureLoadAssembly : public ProcedureBase {
 public:
  void OnUpdate(ProcedureMachine& machine, float, float) override;
};

// The launcher stays here until the game has started and replaced the procedures.
class ProcedureStartGame : public ProcedureBase {};
