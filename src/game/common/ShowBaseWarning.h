#pragma once
// Tells that the camp is in danger, at most every two seconds. Call it for every hit that the camp takes then.
void ShowBaseWarning();
