#pragma once
#include <functional>
#include <string>

// Checks that each item comes from where its text says. The key of that text names the sources: `From:Battles+Tasks`.
// Each of them has to give the item; it may have more.
void CheckOrigins(const std::function<void(const std::string&)>& fail);
