#include "framework/SystemLanguage.h"

#include <SDL.h>

Language SystemLanguage() {
  SDL_Locale* preferred = SDL_GetPreferredLocales();
  const bool isChinese = preferred && preferred->language && std::string_view(preferred->language) == "zh";
  SDL_free(preferred);
  return isChinese ? Language::ChineseSimplified : Language::English;
}
