#include "game/app/LoadText.h"

#include "base/Json.h"

void LoadText::InitConfigData(const std::string& json) { FromJson(TypeOf<LoadText>(), this, Json::Parse(json)); }
