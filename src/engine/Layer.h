#pragma once
// Layers of nodes. Physics queries and cameras take a mask of them.
#include "base/Record.h"

ENUM(Layer, Default, targetable, ground, weapon, wall, minimap, ui)

constexpr uint32_t MaskOf(int layer) { return 1u << layer; }
