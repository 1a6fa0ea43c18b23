// The launcher's steps that find out which version of the content there is.
#include "base/Format.h"
#include "base/Json.h"
#include "engine/net/Http.h"
#include "framework/Localization.h"
#include "game/app/LauncherProcedures.h"
#include "game/app/LoadText.h"
#include "game/app/ResourcePackage.h"
#include "game/common/Text.h"
#include "game/save/NativeKeyValueStore.h"

namespace {
constexpr double UpdateDataLimit = 5;  // seconds
constexpr char GAME_VERSION[] = "GAME_VERSION";

bool IsHosted() { return ResourcePackage::Instance().settings.playMode == PlayMode::Host; }

void GoOnWithManifest() {
  if (IsHosted())
    Procedures.Change<ProcedureCreateDownloader>();
  else
    Procedures.Change<ProcedurePreload>();
}
}  // namespace

Task<UpdateData> ProcedureBase::FetchUpdateData() {
  const std::string& url = ResourcePackage::Instance().settings.updateDataUrl;
  HttpResponse response = co_await HttpCall(ResourcePackage::RequestFor(url, UpdateDataLimit));
  if (response.failure != HttpFailure::None) throw std::runtime_error(response.error);
  co_return FromJson<UpdateData>(Json::Parse(response.body));
}

// ---- The package

Task<> ProcedureInitPackage::InitPackage() {
  ResourcePackage& package = ResourcePackage::Instance();
  if (IsHosted() && package.settings.isUpdateDataEnabled) co_await RequestUpdateData();
  try {
    package.InitPackage();
  } catch (const std::exception& e) {
    co_return OnInitPackageFailed(e.what());
  }
  if (EnumName(package.settings.playMode).empty())
    co_return Log::Error("UnKnow resource mode detected Please check???");
  Procedures.Change<ProcedureInitResources>();
}

// Without an answer the game continues with the known servers.
Task<> ProcedureInitPackage::RequestUpdateData() {
  ResourceSettings& settings = ResourcePackage::Instance().settings;
  if (settings.updateDataUrl.empty()) co_return Log::Error("LoadMgr.RequestVersion, remote url is empty or null");
  try {
    UpdateData data = co_await FetchUpdateData();
    if (!data.HostServerURL.empty()) settings.hostServerUrl = data.HostServerURL;
    if (!data.FallbackHostServerURL.empty()) settings.fallbackHostServerUrl = data.FallbackHostServerURL;
  } catch (const std::exception& e) {
    Log::Error("{}", e.what());
    Ask("请求配置数据失败！点击确认重试", StyleEnum::Style_Retry, [this] { InitPackage(); });
  }
}

void ProcedureInitPackage::OnInitPackageFailed(const std::string& error) {
  Log::Error("{}", error);
  ShowText("资源初始化失败！");
  auto retry = [this] {
    ShowText("重新初始化资源中...");
    InitPackage();
  };
  Ask(FormatText(Localization::GetString("资源初始化失败！点击确认重试 \n \n <color=#FF0000>原因{0}</color>"),
                 Util::Text::WithoutMarkup(error)),
      StyleEnum::Style_Retry, retry);
}

// ---- Its version and manifest

void ProcedureInitResources::OnEnter(ProcedureMachine&) {
  ShowText("初始化资源中...");
  InitResources();
}

Task<> ProcedureInitResources::InitResources() {
  ShowText("更新清单文件...");
  ResourcePackage& package = ResourcePackage::Instance();
  try {
    std::string version = co_await package.RequestPackageVersion();
    co_await package.UpdatePackageManifest(version);
    if (IsHosted()) {
      NativeKeyValueStore::SetString(GAME_VERSION, version);
      NativeKeyValueStore::Save();
    }
  } catch (const std::exception& e) {
    co_return OnInitResourcesError(e.what());
  }
  GoOnWithManifest();
}

// Without the server, the version that was played last will do: it is the one that the package has found.
void ProcedureInitResources::OnInitResourcesError(const std::string& error) {
  Log::Error("{}", error);
  auto retry = [this] { InitResources(); };
  if (!IsHosted())
    return Ask(FormatText(Localization::GetString("初始化资源失败！点击确认重试 \n <color=#FF0000>{0}</color>"),
                          Util::Text::WithoutMarkup(error)),
               StyleEnum::Style_Retry, retry);
  if (NativeKeyValueStore::GetString(GAME_VERSION, "").empty()) {
    ShowText(LoadText::Instance().Label_Net_UnReachable);
    return Ask("没有找到本地版本记录，需要更新资源！", StyleEnum::Style_Retry, retry);
  }
  Procedures.Change<ProcedurePreload>();
}

void ProcedureUpdateVersion::OnEnter(ProcedureMachine&) { GetStaticVersion(); }

Task<> ProcedureUpdateVersion::GetStaticVersion() {
  ShowText(LoadText::Instance().Label_RequestVersionIng);
  co_await Delay(0.5);
  ResourcePackage& package = ResourcePackage::Instance();
  try {
    package.packageVersion = co_await package.RequestPackageVersion();
  } catch (const std::exception& e) {
    co_return OnGetStaticVersionError(e.what());
  }
  Procedures.Change<ProcedureUpdateManifest>();
}

void ProcedureUpdateVersion::OnGetStaticVersionError(const std::string& error) {
  Log::Error("{}", error);
  Ask(FormatText(Localization::GetString("用户尝试更新静态版本失败！点击确认重试 \n \n <color=#FF0000>原因{0}</color>"),
                 Util::Text::WithoutMarkup(error)),
      StyleEnum::Style_Retry, [this] { OnEnter(Procedures); });
}

void ProcedureUpdateManifest::OnEnter(ProcedureMachine&) {
  ShowText("更新清单文件...");
  UpdateManifest();
}

Task<> ProcedureUpdateManifest::UpdateManifest() {
  co_await Delay(0.5);
  ResourcePackage& package = ResourcePackage::Instance();
  try {
    co_await package.UpdatePackageManifest(package.packageVersion);
  } catch (const std::exception& e) {
    Log::Error("{}", e.what());
    Ask(FormatText(Localization::GetString("用户尝试更新清单失败！点击确认重试 \n \n <color=#FF0000>原因{0}</color>"),
                   Util::Text::WithoutMarkup(e.what())),
        StyleEnum::Style_Retry, [this] { OnEnter(Procedures); });
    co_return;
  }
  GoOnWithManifest();
}
