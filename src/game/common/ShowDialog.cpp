#include "game/common/ShowDialog.h"

#include "framework/Windows.h"

namespace {
enum class Buttons { OkAndCancel, Ok, None };
void OpenDialog(Buttons buttons, const std::string& title, const std::string& content, DialogAction okAction = {},
                DialogAction cancelAction = {}, const std::string& okText = "", const std::string& cancelText = "") {
  const bool hasCancel = buttons == Buttons::OkAndCancel, hasNone = buttons == Buttons::None;
  Windows::Open(Windows::Named("UIConfirmDialog"),
                WindowArguments::Of(title, content, std::move(okAction), std::move(cancelAction), okText, cancelText,
                                    hasCancel, hasNone));
}
}  // namespace

void ShowConfirmDialog(const std::string& title, const std::string& content, DialogAction okAction,
                       DialogAction cancelAction, const std::string& okText, const std::string& cancelText) {
  OpenDialog(Buttons::OkAndCancel, title, content, std::move(okAction), std::move(cancelAction), okText, cancelText);
}

void ShowAlertDialog(const std::string& title, const std::string& content, DialogAction okAction,
                     const std::string& okText) {
  OpenDialog(Buttons::Ok, title, content, std::move(okAction), {}, okText);
}

void ShowDialogNoClose(const std::string& title, const std::string& content) {
  OpenDialog(Buttons::None, title, content);
}
