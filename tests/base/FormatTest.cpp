#include <gtest/gtest.h>

#include <limits>

#include "base/Format.h"

TEST(Format, Numbers) {
  struct Case {
    FormatArgument number;
    const char *format, *text;
  };
  for (const auto& [number, format, text] : {Case{3.14159f, "F2", "3.14"},
                                             {5, "F1", "5.0"},
                                             {0.285f, "F2", "0.29"},
                                             {-0.001f, "f1", "0.0"},
                                             {9.996, "F2", "10.00"},
                                             {1234.5, "F0", "1235"},
                                             {7, "D4", "0007"},
                                             {-7, "D2", "-07"},
                                             {2.5f, "D", "2"},
                                             {3.5f, "D", "4"},
                                             {-2.5f, "D", "-2"},
                                             {0.5f, "D", "0"},
                                             {2.51, "D", "3"},
                                             {0.256f, "P0", "26 %"},
                                             {0.256f, "P1", "25.6 %"},
                                             {0.5f, "P", "50.00 %"},
                                             {1, "P0", "100 %"},
                                             {12.345, "P0", "1,235 %"},
                                             {0.285f, "P0", "29 %"},
                                             {-0.5f, "P0", "-50 %"},
                                             {1234567, "N0", "1,234,567"},
                                             {123, "N0", "123"},
                                             {5, "00", "05"},
                                             {123, "00", "123"},
                                             {0, "0", "0"},
                                             {1.5f, "0", "2"},
                                             {0.5f, "0.##", "0.5"},
                                             {2, "0.##", "2"},
                                             {0.999, "0.##", "1"},
                                             {0.05f, "0.##%", "5%"},
                                             {1, "0.##%", "100%"},
                                             {0.12345f, "0.##%", "12.35%"},
                                             {1234.5, "#,##0.0", "1,234.5"},
                                             {3, "x0 kg", "x3 kg"},
                                             {"word", "F2", "word"},
                                             {std::numeric_limits<float>::infinity(), "P0", "Infinity"}})
    EXPECT_EQ(FormatNumber(number, format), text) << number.text << " as " << format;
}

TEST(Format, PlacesInATextAndMistakesOfTranslators) {
  struct Case {
    const char *text, *result;
  };
  for (auto [text, result] : {Case{"{0} of {1:D2} {0}", "a of 07 a"},
                              {"{2}", "0.1"},
                              {"{3} {0", "{3} {0"},
                              {"{} {x} {-1}", "{} {x} {-1}"},
                              {"{{0}}", "{0}"},
                              {"{1:}", "7"},
                              {"{0x}", "{0x}"},
                              {"{99999999999999999999}", "{99999999999999999999}"},
                              {"{1:00}:{1:00}", "07:07"},
                              {"", ""}})
    EXPECT_EQ(FormatText(text, "a", 7, 0.1f), result);
  EXPECT_EQ(FormatText("{0}"), "{0}");
}
