#pragma once
// The name of a class as its source writes it, for messages and for objects that are named after their class.
#include <string>
#include <typeinfo>

std::string ClassName(const std::type_info& type);
