#include "game/common/ShowWaiting.h"

#include "framework/Windows.h"

void ShowWaiting() { Windows::Open(Windows::Named("UIWaiting")); }
void CloseWaiting() { Windows::Close("UIWaiting"); }
