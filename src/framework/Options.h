#pragma once
// The command-line options. The field `checkContent` is --check-content.
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"

struct Options {
  bool headless = false;
  std::string script;
  std::string shot;
  int width = 1280, height = 720;
  std::optional<uint64_t> seed;
  std::string profile;
  std::string channel;
  float speed = 1;
  std::string date;
  bool dev = false;
  bool checkContent = false, checkProfile = false;
  std::string makeLayout;
  std::string bench;
  int enemies = 200;
  std::string stage;
  int battles = 30;
  float strength = 1;
  int players = 10, days = 30;
  bool sense = false, still = false;
  int towers = -1;
  bool help = false;
  RECORD(Options, headless, script, shot, width, height, seed, profile, channel, speed, date, dev, checkContent,
         checkProfile, makeLayout, bench, enemies, stage, battles, strength, players, days, sense, still, towers, help)

  static constexpr const char* Help =
      "Usage: ./play [options]\n"
      "\n"
      "The game\n"
      "  --profile FOLDER    folder of the saved game; default ~/.local/share/duskward, for\n"
      "                      scripts and benchmarks a new temporary one\n"
      "  --channel NAME      online services to use: content/ChannelConfig/channel_NAME.json,\n"
      "                      or the path of another .json file. \"local\" uses tools/server\n"
      "  --width N           width of the window and of pictures in pixels, default 1280\n"
      "  --height N          height of both, default 720\n"
      "  --speed X           game speed: 2 is twice as fast; at most 100\n"
      "  --date YYYY-MM-DD   date of the first day; default today, for scripts and benchmarks\n"
      "                      2026-01-05\n"
      "  --dev               enables developer keys and pages\n"
      "\n"
      "Running a script\n"
      "  --script FILE       plays the steps in FILE, then exits; docs/scripts.md lists them\n"
      "  --headless          runs without window, graphics card and sound, as fast as possible\n"
      "  --seed N            seed of the random numbers: the same seed repeats the same run;\n"
      "                      default 0 for scripts and benchmarks, otherwise random\n"
      "  --shot FILE.png     saves a picture at the end of the script; works with --headless and\n"
      "                      without a graphics card, too\n"
      "\n"
      "Checking and creating content\n"
      "  --check-content     lists all mistakes in the content, then exits\n"
      "  --check-profile     lists all mistakes in the saved game, then exits\n"
      "  --make-layout NAME  writes a first layout for the window class NAME, with the nodes that\n"
      "                      the class uses, then exits\n"
      "\n"
      "Benchmarks: add --headless\n"
      "  --bench NAME        runs a benchmark, prints the results, then exits. NAME is one of\n"
      "                        battle    speed of a very large battle\n"
      "                        gallery   speed of the scene Gallery\n"
      "                        tables    time to load all design tables\n"
      "                        stages    how often a simulated player wins each stage\n"
      "                        road      progress of simulated players over many days\n"
      "  --enemies N         battle: number of enemies, default 200\n"
      "  --stage TEXT        stages: only those with TEXT in their name, such as \"4-2 Hard\" or 4-\n"
      "  --battles N         stages: battles in each stage, default 30\n"
      "  --strength X        stages: strength of the player; 1, the default, is typical for the\n"
      "                      stage, 0.8 is weaker\n"
      "  --players N         road: number of players, default 10\n"
      "  --days N            road: number of days, default 30\n"
      "  --sense             stages, road: the player also chooses cards that fit together, rings\n"
      "                      the alarm clock, and builds fences and traps\n"
      "  --towers N          stages, road: the player builds no towers (0) or only one kind: 1 bow,\n"
      "                      2 pin, 3 kettle, 4 story, 5 pepper\n"
      "  --still             stages, road: the hero stays where it stands\n";

  // The given seed, or the default that Help describes: a new one at each call when a player starts the game.
  uint64_t RunSeed() const;

  // Throws std::invalid_argument when an option is unknown or its value cannot be read.
  static Options Parse(const std::vector<std::string>& arguments);
};
