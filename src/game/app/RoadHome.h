#pragma once

// What a player of the road does at home: collects all rewards, and spends everything by plain rules.
void Grow();
