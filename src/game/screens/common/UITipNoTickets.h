#pragma once
#include "framework/Windows.h"

// Too few coins for a draw: lists where to get more.
inline void ShowNoTicketsTip() { Windows::Show("UITipNoTickets"); }
