#include "game/app/LauncherProcedures.h"

#include "base/Format.h"
#include "base/Preferences.h"
#include "engine/Content.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "game/app/GameApp.h"
#include "game/app/LoadText.h"
#include "game/app/ResourcePackage.h"
#include "game/app/UILoadMgr.h"
#include "game/app/UILoadTip.h"
#include "game/common/QualitySettingHelper.h"

// ---- What all steps share

void ProcedureBase::ShowText(const std::string& text) { UILoadMgr::Show(UIDefine::UILoadUpdate, text); }

void ProcedureBase::Ask(const std::string& text, StyleEnum style, std::function<void()> confirm,
                        std::function<void()> cancel) {
  auto whileCurrent = [step = Ref<ProcedureBase>(this)](std::function<void()> action) {
    return [step, action = std::move(action)] {
      if (step) action();
    };
  };
  UILoadTip::ShowMessageBox(text, MessageShowType::TwoButton, style, whileCurrent(std::move(confirm)),
                            whileCurrent(std::move(cancel)));
}

// ---- Launch

void ProcedureLaunch::OnEnter(ProcedureMachine&) {
  ShowText("");
  InitLanguageSettings();
  InitSoundSettings();
  InitQuality();
}
void ProcedureLaunch::OnUpdate(ProcedureMachine& machine, float, float) { machine.Change<ProcedureSplash>(); }

// The launcher offers fewer languages than the game has texts for.
void ProcedureLaunch::InitLanguageSettings() {
  Language language = Localization::CurrentLanguage();
  if (Settings.Has("Setting.Language")) {
    std::string name = Settings.Get("Setting.Language", "");
    if (auto stored = EnumFrom<Language>(name))
      language = *stored;
    else
      Log::Error("Init language error, reason {}", "there is no language " + name);
  }
  if (language != Language::ChineseSimplified && language != Language::ChineseTraditional &&
      language != Language::English) {
    language = Language::English;
    Settings.Set("Setting.Language", "English");
    Settings.Save();
  }
  Localization::SetLanguage(language);
}

void ProcedureLaunch::InitSoundSettings() {
  Audio::SetVolume(Audio::Group::Music, Settings.Get("Setting.MusicVolume", 1.f));
  Audio::SetVolume(Audio::Group::Sound, Settings.Get("Setting.SoundVolume", 1.f));
  Audio::SetVolume(Audio::Group::Interface, Settings.Get("Setting.UISoundVolume", 1.f));
}

void ProcedureLaunch::InitQuality() {
  QualitySettingHelper::InitializeQualitySystem();
  QualitySettingHelper::SetQuality(Settings.Get("Setting.Quality", true));
}

void ProcedureSplash::OnUpdate(ProcedureMachine& machine, float, float) { machine.Change<ProcedureInitPackage>(); }

// ---- Preload: one tree a frame, so that the picture goes on moving

void ProcedurePreload::OnEnter(ProcedureMachine&) {
  names = ResourcePackage::Instance().GetAssetNames("PRELOAD");
  done = 0;
  ShowText(FormatText(Localization::GetString(LoadText::Instance().Label_Load_Load_Progress), 0));
  RefreshVersion.Send();
}

void ProcedurePreload::OnUpdate(ProcedureMachine& machine, float, float) {
  if (done < names.size()) Content::Find(names[done++]);
  const float percent = names.empty() ? 0 : 100 * static_cast<float>(done) / static_cast<float>(names.size());
  LoadUpdateLogic::DownProgressAction.Send(percent / 100);
  ShowText(FormatText(Localization::GetString(LoadText::Instance().Label_Load_Load_Progress), percent));
  if (done == names.size()) machine.Change<ProcedureLoadAssembly>();
}

// ---- The game: part of this program, so there is nothing to load

void ProcedureLoadAssembly::OnUpdate(ProcedureMachine& machine, float, float) {
  machine.Change<ProcedureStartGame>();
  ResourcePackage::Instance().ReadPackage();
  GameApp::Entrance();
}
