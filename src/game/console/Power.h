#pragma once
// The machine's battery, as reported by the system. Unknown values are 0.
#include <string>

class Power {
 public:
  explicit Power(std::string folder = "");  // of the battery's readings; the first battery of the machine if none

  float electricity() const;  // milliamperes that flow now
  float voltage = 0;          // volts
  int capacity = 0;           // milliampere-hours when full, as estimated at the start

  // Some drivers report microamperes: assumed from a value of 10000 on.
  static float ToMA(float maOrua) { return maOrua < 10000 ? maOrua : maOrua / 1000; }

 private:
  float Read(const char* reading) const;
  std::string folder;
};
