#pragma once
// What would make the player stronger at once after a defeat. Newcomers overlook what they can have already, and
// without it lose the same stage again and again.

struct DefeatAdvice {
  const char* feature;  // of the button on the island that leads there
  const char* text;     // localization key
  bool (*isPossible)();
  const char* lesson = "";  // the main step of the tutorial that teaches it
};

const DefeatAdvice* AdviseAfterDefeat();  // null for none
