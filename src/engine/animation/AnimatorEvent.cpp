#include "engine/animation/AnimatorEvent.h"

REGISTER(Component, AnimatorEvent);
