#pragma once
// The command-line options, which content/help.txt explains. The field `checkContent` is --check-content.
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

  // The given seed, or the default that the help names: a new one at each call when a player starts the game.
  uint64_t RunSeed() const;

  // Throws std::invalid_argument when an option is unknown or its value cannot be read.
  static Options Parse(const std::vector<std::string>& arguments);
};
