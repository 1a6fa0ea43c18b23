#pragma once
// Tells that the camp is under attack, at most every two seconds. Call it for every hit that the camp takes.
void ShowBaseWarning();
