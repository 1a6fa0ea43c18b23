// The launcher's steps that fetch a newer version of the content.
#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/app/LauncherProcedures.h"
#include "game/app/LoadText.h"
#include "game/app/ResourcePackage.h"
#include "game/app/UILoadMgr.h"
#include "game/app/UILoadTip.h"
#include "game/common/Text.h"

namespace {
constexpr double Kilobyte = 1024, Megabyte = 1024 * Kilobyte, Gigabyte = 1024 * Megabyte;

std::string InMegabytes(double bytes) { return FormatNumber(bytes / Megabyte, "F1"); }

std::string SizeText(int64_t bytes) {
  auto size = static_cast<double>(bytes);
  if (size < Kilobyte) return FormatText("{0} Bytes", bytes);
  if (size < Megabyte) return FormatText("{0:F2} KB", size / Kilobyte);
  if (size < Gigabyte) return FormatText("{0:F2} MB", size / Megabyte);
  return FormatText("{0:F2} GB", size / Gigabyte);
}

// 05:07 for 307 seconds; whole hours are left out.
std::string TimeText(int64_t seconds) { return FormatText("{0:D2}:{1:D2}", seconds / 60 % 60, seconds % 60); }
}  // namespace

// ---- What is missing, and whether the player wants it

void ProcedureCreateDownloader::OnEnter(ProcedureMachine&) {
  ShowText("创建补丁下载器...");
  CreateDownloader();
}

Task<> ProcedureCreateDownloader::CreateDownloader() {
  co_await Delay(0.5);
  ResourcePackage& package = ResourcePackage::Instance();
  const PackageDownload& downloader = package.CreateResourceDownloader();
  if (downloader.TotalCount() == 0) co_return Procedures.Change<ProcedureDownloadOver>();
  _totalSizeMb = InMegabytes(std::max(static_cast<double>(downloader.TotalBytes()), 0.1 * Megabyte));
  if (package.settings.isUpdateDataEnabled) co_return void(RequestUpdateData());
  Ask(FormatText(Localization::GetString("Found update patch files, Total count {0} Total size {1}MB"),
                 downloader.TotalCount(), _totalSizeMb),
      StyleEnum::Style_StartUpdate_Notice, [] { Procedures.Change<ProcedureDownloadFile>(); });
}

Task<> ProcedureCreateDownloader::RequestUpdateData() {
  if (++_curTryCount > MaxTryCount) co_return AskToRetry();
  ShowText(FormatText(Localization::GetString(LoadText::Instance().Label_Load_Checking), _curTryCount));
  if (ResourcePackage::Instance().settings.updateDataUrl.empty()) {
    Log::Error("LoadMgr.RequestVersion, remote url is empty or null");
    co_return UILoadTip::ShowMessageBox(LoadText::Instance().Label_RemoteUrlisNull, MessageShowType::OneButton,
                                        StyleEnum::Style_QuitApp, FrameLoop::Quit);
  }
  try {
    UpdateData data = co_await FetchUpdateData();
    ShowUpdateType(data);
  } catch (const std::exception& e) {
    Log::Fatal("{}", e.what());
    AskToRetry();
  }
}

void ProcedureCreateDownloader::AskToRetry() {
  Ask(LoadText::Instance().Label_Net_Error, StyleEnum::Style_Retry, [this] {
    _curTryCount = 0;
    RequestUpdateData();
  });
}

void ProcedureCreateDownloader::ShowUpdateType(const UpdateData& data) {
  ShowText(LoadText::Instance().Label_Load_Checked);
  if (data.UpdateType == UpdateType::ResourceUpdate) return ShowResourceUpdate(data);
  if (data.UpdateType != UpdateType::PackageUpdate) return AskToRetry();
  UILoadTip::ShowMessageBox(LoadText::Instance().Label_Load_Package, MessageShowType::OneButton,
                            StyleEnum::Style_DownLoadApk, FrameLoop::Quit);
}

void ProcedureCreateDownloader::ShowResourceUpdate(const UpdateData& data) {
  bool isForced = data.UpdateStyle == UpdateStyle::Force;
  if (!isForced && data.UpdateStyle != UpdateStyle::Optional) {
    Log::Error("LoadMgr._CheckUpdate, style is error,code:{}", static_cast<int>(data.UpdateStyle));
    return AskToRetry();
  }
  auto download = [] { Procedures.Change<ProcedureDownloadFile>(); };
  if (data.UpdateNotice == UpdateNotice::NoNotice) return download();
  if (data.UpdateNotice != UpdateNotice::Notice) return AskToRetry();

  const LoadText& texts = LoadText::Instance();
  std::string size = _totalSizeMb + "MB";
  if (!isForced)
    return Ask(FormatText(Localization::GetString(texts.Label_Load_Notice), size), StyleEnum::Style_StartUpdate_Notice,
               download, [] { Procedures.Change<ProcedureLoadAssembly>(); });
  Ask(FormatText(
          Localization::GetString(IsOnCarrierNetwork() ? texts.Label_Load_Force_NO_WIFI : texts.Label_Load_Force_WIFI),
          size),
      StyleEnum::Style_StartUpdate_Notice, download);
}

// ---- Download

void ProcedureDownloadFile::OnEnter(ProcedureMachine&) {
  ShowText("开始下载更新文件...");
  BeginDownload();
}

Task<> ProcedureDownloadFile::BeginDownload() {
  _lastUpdateDownloadedSize = 0;
  std::string failed = co_await ResourcePackage::Instance().downloader->Run();
  if (failed.empty()) co_return Procedures.Change<ProcedureDownloadOver>();
  Ask(FormatText(Localization::GetString("Failed to download file : {0}"), Util::Text::WithoutMarkup(failed)),
      StyleEnum::Style_Default, [] { Procedures.Change<ProcedureCreateDownloader>(); });
}

float ProcedureDownloadFile::CurrentSpeed(int64_t downloaded, float elapsed) {
  _totalSpeed += static_cast<float>(downloaded - _lastUpdateDownloadedSize) / std::max(elapsed, 0.01f);
  _lastUpdateDownloadedSize = downloaded;
  return _totalSpeed / static_cast<float>(++_speedSampleCount);
}

void ProcedureDownloadFile::OnUpdate(ProcedureMachine&, float elapsed, float) {
  const PackageDownload& downloader = *ResourcePackage::Instance().downloader;
  int64_t current = downloader.CurrentBytes(), total = downloader.TotalBytes();
  float progress = total > 0 ? static_cast<float>(current) / static_cast<float>(total) : 1;
  float speed = CurrentSpeed(current, elapsed);
  float left = speed > 0 ? static_cast<float>(total - current) / speed : 0;
  LoadUpdateLogic::DownProgressAction.Send(progress);
  ShowText(FormatText(Localization::GetString("正在更新，已更新 {0}/{1} ({2:F2}%)\n"), downloader.CurrentCount(),
                      downloader.TotalCount(), progress * 100) +
           FormatText(Localization::GetString("已更新大小 {0}MB/{1}MB\n"), InMegabytes(static_cast<double>(current)),
                      InMegabytes(static_cast<double>(total))) +
           FormatText(Localization::GetString("当前网速 {0}/s，剩余时间 {1}"), SizeText(static_cast<int64_t>(speed)),
                      TimeText(static_cast<int64_t>(left))));
}

void ProcedureDownloadOver::OnEnter(ProcedureMachine&) {
  ShowText("下载完成...");
  ResourcePackage::Instance().UsePackage();
}
void ProcedureDownloadOver::OnUpdate(ProcedureMachine& machine, float, float) {
  if (_needClearCache)
    machine.Change<ProcedureClearCache>();
  else
    machine.Change<ProcedureLoadAssembly>();
}

void ProcedureClearCache::OnEnter(ProcedureMachine&) { ShowText("清理未使用的缓存文件..."); }
void ProcedureClearCache::OnUpdate(ProcedureMachine& machine, float, float) {
  ResourcePackage::Instance().ClearUnusedCacheFiles();
  ShowText("清理完成 即将进入游戏...");
  machine.Change<ProcedureLoadAssembly>();
}
