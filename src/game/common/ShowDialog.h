#pragma once
// The confirmation dialog of all screens. Each text may be a key or a finished text; an empty one keeps the dialog's
// default. There is one dialog: asking again while it is open replaces the question.
#include <functional>
#include <string>

using DialogAction = std::function<void()>;  // runs when the dialog is gone, so it may ask the next question

void ShowConfirmDialog(const std::string& title, const std::string& content, DialogAction okAction,
                       DialogAction cancelAction = {}, const std::string& okText = "",
                       const std::string& cancelText = "");
void ShowAlertDialog(const std::string& title, const std::string& content, DialogAction okAction = {},
                     const std::string& okText = "");
// Without buttons: the player cannot go on.
void ShowDialogNoClose(const std::string& title, const std::string& content);
