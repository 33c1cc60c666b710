// Runs while CMake configures the build. Fails if the headers and the library of Skia do not belong
// together.
#include <cstdint>
#include <cstdio>

#include "include/core/SkCanvas.h"
#include "include/core/SkPaint.h"
#include "include/core/SkSurface.h"

int main() {
    constexpr int SIZE = 4;
    uint32_t pixels[SIZE * SIZE] = {};
    const SkImageInfo info = SkImageInfo::MakeN32Premul(SIZE, SIZE);
    constexpr size_t ROW_BYTES = SIZE * sizeof(uint32_t);
    sk_sp<SkSurface> surface = SkSurface::MakeRasterDirect(info, pixels, ROW_BYTES);
    if (!surface) {
        std::puts("no raster surface");
        return 1;
    }
    SkPaint paint;
    paint.setColor(SkColorSetARGB(255, 0x11, 0x22, 0x33));
    surface->getCanvas()->clear(SK_ColorTRANSPARENT);
    surface->getCanvas()->drawRect(SkRect::MakeXYWH(1, 1, 2, 2), paint);
    const uint32_t drawn = pixels[1 * SIZE + 1];  // the pixel at (1, 1)
    const uint32_t untouched = pixels[0];
    std::printf("drawn %08x, untouched %08x\n", drawn, untouched);
    return drawn == 0xFF112233 && untouched == 0 ? 0 : 2;
}
