#include "base/Crash.h"

#include <execinfo.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <initializer_list>

extern const char __executable_start;  // by the linker

namespace {
constexpr int MostFrames = 32, Own = 2, Options = 4;  // the first two are this function and its caller

// Nothing here may allocate memory: the crash may have happened inside malloc.
void HandleCrash(int signal) {
  std::signal(signal, SIG_DFL);
  void* frames[MostFrames];
  const int count = backtrace(frames, MostFrames) - Own;
  char program[32], places[MostFrames][24];
  const char* arguments[Options + MostFrames + 1] = {"addr2line", "-Cpfs", "-e", program};
  std::snprintf(program, sizeof program, "/proc/%d/exe", getpid());
  for (int i = 0; i < count; i++) {
    // One byte back: a return address may belong to the next line.
    std::snprintf(places[i], sizeof places[i], "%tx", static_cast<char*>(frames[Own + i]) - &__executable_start - 1);
    arguments[Options + i] = places[i];
  }
  if (const pid_t child = _Fork()) {  // fork itself would wait for the lock of malloc
    waitpid(child, nullptr, 0);
  } else {
    dup2(STDERR_FILENO, STDOUT_FILENO);
    execvp(arguments[0], const_cast<char**>(arguments));
    backtrace_symbols_fd(frames + Own, count, STDERR_FILENO);
    _exit(1);
  }
  raise(signal);
}
}  // namespace

void InstallCrashHandlers() {
  void* first[1];
  backtrace(first, 1);  // the first call loads a library
  for (int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) std::signal(signal, HandleCrash);
}
