// The program: reads the options, opens a window if there is a display, and runs the frames.
#include <fcntl.h>
#include <sys/file.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <optional>
#include <stdexcept>
#include <thread>

#include "base/Crash.h"
#include "base/DateTime.h"
#include "base/File.h"
#include "base/Log.h"
#include "base/Preferences.h"
#include "base/Random.h"
#include "base/Time.h"
#include "base/Worker.h"
#include "engine/Content.h"
#include "engine/audio/Audio.h"
#include "engine/net/Http.h"
#include "engine/visual/Quality.h"
#include "framework/Bench.h"
#include "framework/DebugConsole.h"
#include "framework/FrameLoop.h"
#include "framework/LayoutTool.h"
#include "framework/Localization.h"
#include "framework/Options.h"
#include "framework/Script.h"
#include "framework/SystemLanguage.h"
#include "game/app/StartGame.h"
#include "game/battle/skills/CheckSkillNumbers.h"
#include "game/common/CheckTables.h"
#include "game/common/StorePlatform.h"
#include "game/config/ConfigSystem.h"
#include "game/online/ChannelUtils.h"
#include "game/online/GoOnline.h"
#include "game/player/CheckProfile.h"
#include "game/save/GameSaveStore.h"
#include "render/Display.h"

// Counts allocations for the benchmarks.
void* operator new(size_t size) {
  Bench::allocations++;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {
std::unique_ptr<Display> display;  // null in headless runs without --shot
bool isPictureWanted = false;      // for a screenshot; without a window only such frames are drawn
bool isPlayed = false;             // by a player at a display, not by a script

// The content lies beside the build folder while developing, and beside the program when installed.
std::string ContentFolder() {
  auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  return std::filesystem::exists(program / "content") ? program / "content" : program.parent_path() / "content";
}

// The files that the build generates are beside the program.
std::string BuiltFolder(const char* name) {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
}

std::string ProfileFolder(const Options& options) {
  if (!options.profile.empty()) return options.profile;
  const char* home = std::getenv("HOME");
  return std::string(home ? home : ".") + "/.local/share/duskward";
}

int PrintMistakes(const std::vector<std::string>& mistakes) {
  for (const std::string& mistake : mistakes) std::printf("%s\n", mistake.c_str());
  return mistakes.empty() ? 0 : 1;
}

int CheckContent() {
  std::vector<std::string> mistakes = Content::Check();
  for (const auto& more : {CheckLayouts(), Localization::Check(), CheckTables(), CheckSkillNumbers()})
    mistakes.insert(mistakes.end(), more.begin(), more.end());
  int status = PrintMistakes(mistakes);
  std::printf("%zu trees, %zu mistakes\n", Content::TreeNames().size(), mistakes.size());
  return status;
}

bool IsSeen(const Options& options) { return !options.headless && Screen::HasDisplay(); }

// Scripts and benchmarks have the same date every time, unless --date gives another.
void SetCalendar(const Options& options) {
  DateTime date(2026, 1, 5);
  if (!options.date.empty() && !DateTime::FromText(options.date, date))
    throw std::invalid_argument("--date: '" + options.date + "' is not a date such as 2026-01-31");
  if (!options.date.empty() || !options.script.empty() || !options.bench.empty()) Calendar::Set(date, {});
}

// Scripts and benchmarks expect a new player, and must not touch the saved game of the user.
struct ProfileForOnce {
  std::string folder = std::filesystem::temp_directory_path() / "duskward-XXXXXX";
  ProfileForOnce() {
    if (!mkdtemp(folder.data())) throw std::runtime_error(folder + ": cannot create this temporary folder");
  }
  ~ProfileForOnce() {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }
};

// Two games on one profile would overwrite each other's save. The system releases the lock even after a crash.
void TakeAlone(const std::string& profile) {
  constexpr int Patience = 30;  // tenths of a second: the other game may still be closing
  std::error_code ignored;
  std::filesystem::create_directories(profile, ignored);
  const int lock = open((profile + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
  for (int i = 0; flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; i++) {
    if (i == Patience) throw std::runtime_error(Localization::GetString("Program:RunsAlready"));
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
}

Task<bool> TakePicture(std::string path, int texture = -1) {
  constexpr int Frames = 5;  // the minimap is drawn every fourth frame
  isPictureWanted = true;
  for (int i = 0; i < Frames; i++) co_await FrameEnd();
  isPictureWanted = false;
  const bool isSaved = display && (texture < 0 ? display->Save(path) : display->Save(path, texture));
  if (isSaved) Log::Info("Saved {}", path);
  co_return isSaved;
}
Task<> SavePicture(std::string path, int texture = -1) {
  const bool isSaved = co_await TakePicture(path, texture);
  if (!isSaved) FailStep("the picture could not be saved as {}", path);
}

float SpeedOf(const Options& options) {
  constexpr float Fastest = 100;  // already more than 80 physics steps a frame
  if (options.speed > 0 && options.speed <= Fastest) return options.speed;
  throw std::invalid_argument(fmt::format("--speed must be above 0 and at most {}, not {}", Fastest, options.speed));
}

void Open(const Options& options) {
  Util::InitRandom(options.RunSeed());
  SetCalendar(options);
  Time.speed = SpeedOf(options);
  if (options.script.empty()) Localization::SetLanguage(SystemLanguage());
  std::string profile = ProfileFolder(options);
  TakeAlone(profile);
  Guarded("temporary files", [&] { File::RemoveTemporary(profile); });
  Preferences.Open(profile + "/preferences.json");
  Settings.Open(profile + "/settings.json");
  GameSaveStore::folder = profile;
  ChannelUtils::Open(options.channel);
  GoOnline();
  DebugConsole::isAllowed = options.dev;
  if (options.headless && options.shot.empty()) return;
  bool isSeen = IsSeen(options);
  Store.TakePicture = [](std::string path) { return TakePicture(std::move(path)); };
  if (isSeen) Store.OpenPage = Screen::OpenPage;
  display = std::make_unique<Display>(Screen::Options{
      .width = options.width, .height = options.height, .isHidden = !isSeen, .waitsForDisplay = isSeen});
  if (options.dev) display->ShowConsole(DebugConsole::Draw, Content::Folder() + "/fonts/chinese-medium.otf");
  display->onPause = [](bool isPause) {
    FrameHook::Call(isPause ? FrameHook::Pause : FrameHook::Resume);
    Audio::SetPaused(isPause);
  };
  if (isSeen) Audio::Open(BuiltFolder("sounds"));
}

void Close() {
  FrameLoop::Reset();
  Worker::Finish();
  Audio::Close();
  display.reset();
}

// False when a step failed.
Task<bool> RunScript(std::string script, int* line) {
  try {
    co_await Script::Run(script, line);
    co_return true;
  } catch (const std::exception& e) {
    Log::Error("{}", e.what());
    co_return false;
  }
}

// After a failed step the picture shows what stood in its way.
Task<> Play(std::string script, std::string shot, int* line, int* status) {
  const bool isPassed = co_await RunScript(script, line), isSaved = shot.empty() || co_await TakePicture(shot);
  if (!isSaved) Log::Error("The picture could not be saved as {}", shot);
  *status = isPassed && isSaved ? 0 : 1;
}

// A little shorter than a frame at the chosen rate: vertical sync waits for the rest.
std::chrono::microseconds ShortestFrame() { return std::chrono::microseconds(950000 / PictureQuality.frameRate); }

void RunFrame(double seconds, bool isSeen) {
  FrameLoop::Run(seconds);
  const bool isDrawn = display && (isSeen || isPictureWanted);  // a step of the script may just have asked for one
  if (isDrawn) display->Draw();
  FrameLoop::End();
  if (isDrawn) display->Present();
}

// A script runs in steps of equal length, so that it is reproducible; a player's frames use real time.
int RunFrames(const Options& options) {
  using Clock = std::chrono::steady_clock;
  const bool isScripted = !options.script.empty();
  constexpr int Running = -1;
  int status = Running, line = 0;  // of the script, which goes on there after each start of the game
  auto start = [&] {
    if (isScripted)
      Play(options.script, options.shot, &line, &status);
    else
      StartGame();
  };
  start();
  for (auto last = Clock::now(); status == Running;) {
    if (FrameLoop::IsQuitting()) {
      if (!isScripted && !FrameLoop::IsRestarting()) break;
      FrameLoop::Reset();
      start();
    }
    if (display && !display->ReadInput()) break;
    if (display && display->IsAway()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      continue;
    }
    auto now = Clock::now();
    RunFrame(isScripted ? 1 / 60.0 : std::chrono::duration<double>(now - last).count(), IsSeen(options));
    last = now;
    // Scripts run as fast as possible, except during HTTP calls, whose answers take real time.
    if (!isScripted || HttpCall::IsAnyRunning()) std::this_thread::sleep_until(now + ShortestFrame());
  }
  if (isScripted)
    std::printf("%s: state %016lx after %.2f s\n", status == 0 ? "Passed" : "Stopped", StateHash(), Time.game);
  return std::max(status, 0);
}

void EnterDemonstrationFolder() {
  const std::string folder = BuiltFolder("demonstration");
  std::printf("No display found. Playing a demonstration and saving its pictures in %s\n", folder.c_str());
  std::filesystem::create_directories(folder);
  std::filesystem::current_path(folder);
}
}  // namespace

SCRIPT_VERB(shot, args) {
  std::string path = args.Next();
  const int texture = args.Skip("of") ? args.Next<int>() : -1;
  if (display)
    co_await SavePicture(path, texture);
  else
    Log::Info("{} is not drawn: --headless draws pictures only together with --shot", path);
}

int main(int count, char** arguments) try {
  InstallCrashHandlers();
  Options options = Options::Parse({arguments + 1, arguments + count});
  if (options.help) return std::fputs(File::Read(ContentFolder() + "/help.txt").c_str(), stdout) < 0;
  Content::Open(ContentFolder());
  ConfigSystem::Open(BuiltFolder("tables"));
  if (options.checkContent) return CheckContent();
  if (options.checkProfile) return PrintMistakes(CheckProfile(ProfileFolder(options)));
  if (!options.makeLayout.empty()) return std::printf("%s\n", MakeLayout(options.makeLayout).c_str()) < 0;
  if (options.script.empty() && options.bench.empty() && (options.headless || !options.shot.empty()))
    throw std::invalid_argument("--headless and --shot need a script: add --script FILE, such as content/demo.play");
  const bool isForPlayer = options.script.empty() && options.bench.empty() && !options.headless;
  isPlayed = isForPlayer && IsSeen(options);
  if (isPlayed) std::signal(SIGPIPE, SIG_IGN);  // else a log line ends the game when its reader has gone
  const bool isDemonstration = isForPlayer && !isPlayed;
  if (isDemonstration) options.script = Content::Folder() + "/demo.play";
  std::optional<ProfileForOnce> forOnce;
  if (options.profile.empty() && !isPlayed) options.profile = forOnce.emplace().folder;
  Open(options);
  if (isDemonstration) EnterDemonstrationFolder();
  int status = options.bench.empty() ? RunFrames(options) : Bench::Run(options);
  Close();
  return status;
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
  std::fflush(nullptr);
  if (isPlayed) Screen::ShowMessageBox(e.what());  // started from a menu, there is no terminal
  std::_Exit(2);                                   // the game is still open and cannot be freed in an arbitrary order
}
