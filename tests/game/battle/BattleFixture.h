#pragma once
#include <gtest/gtest.h>

#include "tests/game/battle/BattleWorld.h"

struct BattleFixture : testing::Test, BattleWorld {};
