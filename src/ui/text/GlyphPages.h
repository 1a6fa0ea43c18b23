#pragma once
// Pictures of letters, made when they are first drawn at a size and packed into pages of 8-bit coverage. Drawing code
// asks for them letter by letter; code that only measures never comes here.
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
PagePlace Solid();  // a spot that is covered all over, for underlines

std::vector<PixelPage>& Pages();  // one byte a pixel
// Once before the first text of a frame is drawn: forgets everything when too much has gathered, as after many changes
// of the window's size. Places found earlier hold as long as the edition is the same.
void BeginFrame();
int Edition();
}  // namespace GlyphPages
