#pragma once
// Installs handlers that print the call stack of a crash, with functions and lines, before it ends the program.
void InstallCrashHandlers();
