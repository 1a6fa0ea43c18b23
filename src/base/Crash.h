#pragma once
// From now on a crash prints where it happened, function and line of each caller, before the program ends as it would
// have.
void TellCrashes();
