#pragma once
// The default language: Chinese when the system is set to Chinese, else English.
#include "framework/Localization.h"

Language SystemLanguage();
