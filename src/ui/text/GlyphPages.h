#pragma once
// A cache of letter pictures, rasterised when first drawn at a size and packed into pages of 8-bit coverage. Measuring
// text does not need it.
#include <vector>

#include "ui/PixelPages.h"
#include "ui/text/Fonts.h"

struct GlyphPicture : PagePlace {  // uv is empty for a blank
  Rect box;                        // in pixels, from the pen on the baseline; y down
};

namespace GlyphPages {
// `pixels` is the letter's size on the screen; with an `outline` radius the picture is the letter grown by it, to be
// drawn beneath the letter itself. The reference holds until the next call.
const GlyphPicture& Find(FontGlyph glyph, float pixels, float outline = 0);
PagePlace Solid();  // a fully covered spot, for underlines

std::vector<PixelPage>& Pages();  // one byte a pixel
// Called before the first text of a frame is drawn: clears the cache when it is too large, as after many changes of the
// window's size. Places found earlier are valid as long as the edition is the same.
void BeginFrame();
int Edition();
}  // namespace GlyphPages
