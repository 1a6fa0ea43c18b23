// 200 labels of a full screen: set again each frame without a change, and with a new text each frame.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "engine/Content.h"
#include "ui/text/RichText.h"

namespace {
constexpr Vec2 Box{400, 60};

std::vector<RichText> Labels() {
  Content::Open(SOURCE_FOLDER "/content");
  std::vector<RichText> labels(200);
  return labels;
}
std::string Words(int i) { return fmt::format("等级 {} 攻击 <color=#69FF80>{}</color>", i, i * 7); }

void WarmLabels(benchmark::State& state) {
  std::vector<RichText> labels = Labels();
  std::vector<std::string> words;
  for (int i = 0; i < 200; ++i) words.push_back(Words(i));
  for (auto _ : state)
    for (int i = 0; i < 200; ++i) {
      labels[i].Set(words[i]);
      benchmark::DoNotOptimize(labels[i].Glyphs(Box, 1).data());
    }
}
BENCHMARK(WarmLabels)->Unit(benchmark::kMicrosecond);

void ChangedLabels(benchmark::State& state) {
  std::vector<RichText> labels = Labels();
  std::vector<std::string> words;
  for (int i = 0; i < 400; ++i) words.push_back(Words(i));
  int frame = 0;
  for (auto _ : state) {
    ++frame;
    for (int i = 0; i < 200; ++i) {
      labels[i].Set(words[i + frame % 200]);
      benchmark::DoNotOptimize(labels[i].Glyphs(Box, 1).data());
    }
  }
}
BENCHMARK(ChangedLabels)->Unit(benchmark::kMicrosecond);
}  // namespace
