#pragma once
#include <functional>
#include <string>

// Asks before it resets a piece of equipment to its first level. Texts are keys; an empty one shows the dialog's own.
// The actions run when the dialog is hidden, `okAction` after the reset.
void ShowConfirmDialogReset(std::string title, std::string content, std::function<void()> okAction,
                            std::function<void()> cancelAction, std::string okText, std::string cancelText, int itemId);
