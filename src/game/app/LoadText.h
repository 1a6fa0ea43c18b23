#pragma once
// The launcher's texts. They are compiled in, since the game's own texts may not be loaded yet; once those are, each
// sentence is the key of its translations.
#include "game/common/Singleton.h"

struct LoadText : Singleton<LoadText> {
  void InitConfigData(const std::string& json);  // replaces texts by their names; throws

  std::string Label_Load_Unpacking = "正在更新本地资源版本，请耐心等待...（此过程不消耗网络流量）";
  std::string Label_Load_Checking = "检测更新设置{0}...";
  std::string Label_Load_Checked = "最新版本检测完成";
  std::string Label_Load_Package = "当前使用的版本过低，请下载安装最新版本";
  std::string Label_Load_Notice = "检测到可选资源更新,更新包大小<color=#BA3026>{0}</color>，\n推荐完成更新提升游戏体验";
  std::string Label_Load_Force_WIFI =
      "检测到有新的游戏内容需要更新，\n更新包大小<color=#BA3026>{0}</color>, \n"
      "取消更新将导致无法进入游戏，您当前已为<color=#BA3026>wifi网络</color>，请开始更新";
  std::string Label_Load_Force_NO_WIFI =
      "检测到有新的游戏内容需要更新，\n更新包大小<color=#BA3026>{0}</color>, \n取消更新将导致无法进入游戏，请开始更新";
  std::string Label_Load_UnpackComplete = "正在加载最新资源文件...（此过程不消耗网络流量）";
  std::string Label_Load_Load_Progress = "正在载入...{0}%";
  std::string Label_Net_UnReachable = "当前网络不可用，请检查本地网络设置后点击确认进行重试";
  std::string Label_Net_Error = "网络异常，请重试";
  std::string Label_App_id = "APPVer {0}";
  std::string Label_Res_id = "ResVer {0}";
  std::string Label_Clear_Comfirm = "是否清理本地资源?(清理完成后会关闭游戏且重新下载最新资源)";
  std::string Label_RemoteUrlisNull = "热更地址为空";
  std::string Label_Btn_Update = "确定";
  std::string Label_Btn_Ignore = "取消";
  std::string Label_Btn_Package = "更新";
  RECORD(LoadText, Label_Load_Unpacking, Label_Load_Checking, Label_Load_Checked, Label_Load_Package, Label_Load_Notice,
         Label_Load_Force_WIFI, Label_Load_Force_NO_WIFI, Label_Load_UnpackComplete, Label_Load_Load_Progress,
         Label_Net_UnReachable, Label_Net_Error, Label_App_id, Label_Res_id, Label_Clear_Comfirm, Label_RemoteUrlisNull,
         Label_Btn_Update, Label_Btn_Ignore, Label_Btn_Package)

  // These cannot be replaced.
  std::string Label_Load_Load_Complete = "载入完成";
  std::string Label_RequestVersionIng = "正在向服务器请求版本信息中...";
};
