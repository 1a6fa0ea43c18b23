#pragma once
// The machine's battery, as the system tells of it. What it does not tell is 0.
#include <string>

class Power {
 public:
  explicit Power(std::string folder = "");  // of the battery's readings; the first battery of the machine if none

  float electricity() const;  // milliamperes that flow now
  float voltage = 0;          // volts
  int capacity = 0;           // milliampere-hours when full, as estimated at the start

  // Some drivers count in microamperes: whatever would be ten amperes or more.
  static float ToMA(float maOrua) { return maOrua < 10000 ? maOrua : maOrua / 1000; }

 private:
  float Read(const char* reading) const;
  std::string folder;
};
