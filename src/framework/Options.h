#pragma once
// The command-line options. The field `checkContent` is --check-content.
#include <string>
#include <vector>

#include "base/Record.h"

struct Options {
  bool headless = false;
  std::string script;
  std::string shot;
  int width = 1280, height = 720;
  uint64_t seed = 0;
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
  bool sense = false;
  bool help = false;
  RECORD(Options, headless, script, shot, width, height, seed, profile, channel, speed, date, dev, checkContent,
         checkProfile, makeLayout, bench, enemies, stage, battles, strength, players, days, sense, help)

  static constexpr const char* Help =
      "./play [options]\n"
      "  --headless          no window, no graphics card, no sound; as fast as it goes\n"
      "  --script FILE       plays the steps of a script (docs/scripts.md), then ends\n"
      "  --shot FILE.png     a picture at the end, in software where there is no card\n"
      "  --width N           of the window or picture in pixels, 1280 when not given;\n"
      "                      also --height, 720\n"
      "  --seed N            makes every random draw of the run repeat\n"
      "  --profile FOLDER    where the player's files lie; without it a script plays\n"
      "                      as somebody new, who is gone afterwards\n"
      "  --channel NAME      one of content/ChannelConfig, or a FILE.json; local plays\n"
      "                      against tools/server\n"
      "  --speed X           game speed\n"
      "  --date YYYY-MM-DD   the calendar's first day\n"
      "  --dev               developer keys and pages\n"
      "  --check-content     reads all content and tells what is wrong with it\n"
      "  --check-profile     reads the profile and tells what is wrong with it\n"
      "  --make-layout NAME  writes a first layout for a window from its list of nodes\n"
      "  --bench NAME        measures and prints one line\n"
      "  --enemies N         how many there are in --bench battle\n"
      "  --stage TEXT        in --bench stages only those with this in their name, such\n"
      "                      as \"4-2 Hard\" or 4-\n"
      "  --battles N         how often it plays each, 30 when it is not given\n"
      "  --strength X        of the player in it, against what he has by then\n"
      "  --players N         in --bench road, 10 when it is not given; also --days, 30\n"
      "  --sense             in both they choose cards that fit, ring the alarm clock\n"
      "                      and build fences\n";

  // Throws std::invalid_argument when an option is unknown or its value cannot be read.
  static Options Parse(const std::vector<std::string>& arguments);
};
