/*
 * Registers two styles whose chains share the Quicksand and Noto files; Fonts compares paths, so
 * the second style reuses their faces.
 */
#include "engine/text/SystemFonts.h"

#include "engine/text/Fonts.h"

void addSystemFonts(Fonts& fonts) {
    const std::filesystem::path folder = "/usr/share/fonts";
    auto quicksand = folder / "truetype/quicksand/Quicksand-Bold.ttf";
    auto chinese = folder / "opentype/noto/NotoSansCJK-Bold.ttc";
    fonts.add("text", {quicksand, chinese});
    fonts.add("title", {folder / "opentype/cherrybomb/CherryBomb-Regular.otf", quicksand, chinese});
}
