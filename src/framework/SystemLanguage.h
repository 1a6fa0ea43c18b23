#pragma once
// The language of a player who has not chosen one: Chinese where his system speaks it, else English.
#include "framework/Localization.h"

Language SystemLanguage();
