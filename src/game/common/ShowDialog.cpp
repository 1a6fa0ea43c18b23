#include "game/common/ShowDialog.h"

#include "framework/Windows.h"

namespace {
template <class... A>
void OpenDialog(A... arguments) {
  Windows::Open(Windows::Named("UIConfirmDialog"), WindowArguments::Of(std::move(arguments)...));
}
}  // namespace

void ShowConfirmDialog(const std::string& title, const std::string& content, DialogAction okAction,
                       DialogAction cancelAction, const std::string& okText, const std::string& cancelText) {
  OpenDialog(title, content, std::move(okAction), std::move(cancelAction), okText, cancelText, true);
}

void ShowAlertDialog(const std::string& title, const std::string& content, DialogAction okAction,
                     const std::string& okText) {
  OpenDialog(title, content, std::move(okAction), nullptr, okText, nullptr, false);
}

void ShowDialogNoClose(const std::string& title, const std::string& content) {
  OpenDialog(title, content, nullptr, nullptr, nullptr, nullptr, false, true);
}
