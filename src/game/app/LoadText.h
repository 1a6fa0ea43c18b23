#pragma once
// The launcher's texts. They are compiled in, since the game's own texts may not be loaded yet; once those are, each
// sentence is the key of its translations.
namespace LoadText {
inline constexpr char Label_Load_Checking[] = "检测更新设置{0}...";
inline constexpr char Label_Load_Checked[] = "最新版本检测完成";
inline constexpr char Label_Load_Package[] = "当前使用的版本过低，请下载安装最新版本";
inline constexpr char Label_Load_Notice[] =
    "检测到可选资源更新,更新包大小<color=#BA3026>{0}</color>，\n推荐完成更新提升游戏体验";
inline constexpr char Label_Load_Force_WIFI[] =
    "检测到有新的游戏内容需要更新，\n更新包大小<color=#BA3026>{0}</color>, \n"
    "取消更新将导致无法进入游戏，您当前已为<color=#BA3026>wifi网络</color>，请开始更新";
inline constexpr char Label_Load_Force_NO_WIFI[] =
    "检测到有新的游戏内容需要更新，\n更新包大小<color=#BA3026>{0}</color>, \n取消更新将导致无法进入游戏，请开始更新";
inline constexpr char Label_Load_Load_Progress[] = "正在载入...{0}%";
inline constexpr char Label_Load_Load_Complete[] = "载入完成";
inline constexpr char Label_Net_UnReachable[] = "当前网络不可用，请检查本地网络设置后点击确认进行重试";
inline constexpr char Label_Net_Error[] = "网络异常，请重试";
inline constexpr char Label_App_id[] = "APPVer {0}";
inline constexpr char Label_Res_id[] = "ResVer {0}";
inline constexpr char Label_Clear_Comfirm[] = "是否清理本地资源?(清理完成后会关闭游戏且重新下载最新资源)";
inline constexpr char Label_RemoteUrlisNull[] = "热更地址为空";
}  // namespace LoadText
