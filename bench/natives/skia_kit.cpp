// The natives of SkiaAlone, which draws the picture of a benchmark with Skia only. Each `add`
// function prepares a call of Skia, and `draw` makes these calls.
#include <jni.h>

#include <functional>
#include <string>
#include <vector>

#include "include/core/SkCanvas.h"
#include "include/core/SkFontMetrics.h"
#include "include/core/SkSurface.h"
#include "include/core/SkTextBlob.h"
#include "platform/minikin/Layout.h"
#include "qorcoreui_adapter/host/handle.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/text/minikin_utils.h"

using namespace KIVO::QOR;

namespace {

// Set by Java_SkiaAlone_open, which must run before the functions that draw or read pixels, since
// they use the surface without a check.
sk_sp<SkSurface> g_surface;
std::vector<std::function<void(SkCanvas&)>> g_preparedCalls;  // what Java_SkiaAlone_draw calls

// The bits of `color` are read as alpha, red, green and blue. A jint of -1 is 0xFFFFFFFF, which is
// opaque white.
SkPaint PaintOf(jint color) {
    SkPaint paint;
    paint.setColor(color);
    paint.setAntiAlias(true);
    return paint;
}

/// Shapes a line of text that needs only one font. It is centred vertically between 0 and `height`.
sk_sp<SkTextBlob> Shape(const std::u16string& text, int size, int height) {
    QORPaint paint;
    paint.SetTextSize(size);
    const minikin::Layout layout = MinikinUtils::DoLayout(paint, text);
    SkFont font(/*typeface=*/nullptr, size);  // the next line sets the typeface
    // Takes the font of the first glyph for the whole run. Glyph IDs have a meaning only within
    // their font, so text that needs a second font would show wrong glyphs.
    MinikinUtils::PopulateSkFont(font, layout.getFont(0), layout.getFakery(0));
    SkFontMetrics metrics;
    font.getMetrics(&metrics);
    // `fTop` is negative, as it lies above the baseline. With height 100, top -20 and bottom 6,
    // the baseline is (100 + 20 - 6) / 2 = 57. The text then reaches from 37 to 63, with 37 pixels
    // free on either side.
    const float baseline = (height - metrics.fTop - metrics.fBottom) / 2;

    SkTextBlobBuilder builder;
    // This kind of run has one y for all glyphs and an x for each. The builder owns the arrays,
    // which must be filled before `make`.
    const auto& run = builder.allocRunPosH(font, layout.nGlyphs(), baseline);
    for (size_t i = 0; i < layout.nGlyphs(); ++i) {
        run.glyphs[i] = layout.getGlyphId(i);
        run.pos[i] = layout.getX(i);
    }
    return builder.make();
}

}  // namespace

extern "C" {

JNIEXPORT void JNICALL Java_SkiaAlone_open(JNIEnv*, jclass, jint width, jint height) {
    g_surface = SkSurface::MakeRasterN32Premul(width, height);
}

JNIEXPORT void JNICALL Java_SkiaAlone_begin(JNIEnv*, jclass, jint top, jint bottom, jint color) {
    // Starts a new picture. The `add` functions must follow, because the order of the calls is the
    // order of painting.
    g_preparedCalls.clear();
    g_preparedCalls.push_back([=](SkCanvas& canvas) {
        // Limits this call and all later ones to the rows from `top` up to, but not including,
        // `bottom`. `drawColor` therefore fills just this band.
        canvas.clipIRect({0, top, g_surface->width(), bottom});
        canvas.drawColor(color);
    });
}

JNIEXPORT void JNICALL Java_SkiaAlone_addRoundRect(JNIEnv*, jclass, jint x, jint y, jint width,
                                                   jint height, jfloat radius, jint color) {
    // The paint is made now and copied into the call, so `draw` does not spend time on it.
    g_preparedCalls.push_back([=, paint = PaintOf(color)](SkCanvas& canvas) {
        canvas.drawRoundRect(SkRect::MakeXYWH(x, y, width, height), radius, radius, paint);
    });
}

JNIEXPORT void JNICALL Java_SkiaAlone_addDisc(JNIEnv*, jclass, jint x, jint y, jint size,
                                              jint color) {
    g_preparedCalls.push_back([=, paint = PaintOf(color)](SkCanvas& canvas) {
        // An oval in a square is a circle. `x` and `y` are the top left corner of that square, not
        // the centre.
        canvas.drawOval(SkRect::MakeXYWH(x, y, size, size), paint);
    });
}

JNIEXPORT void JNICALL Java_SkiaAlone_addPicture(JNIEnv*, jclass, jint x, jint y, jlong bitmap) {
    const sk_sp<SkImage> image = FromHandle<PlatformBitmap>(bitmap)->GetSkImage();
    // The call holds its own reference to the image, which keeps it alive until the next `begin`.
    g_preparedCalls.push_back([=](SkCanvas& canvas) { canvas.drawImage(image, x, y); });
}

JNIEXPORT void JNICALL Java_SkiaAlone_addText(JNIEnv* env, jclass, jint x, jint y, jint height,
                                              jstring text, jint size, jint color) {
    // The length counts UTF-16 units, so a character outside the basic plane takes two.
    std::u16string utf16Text(env->GetStringLength(text), 0);
    env->GetStringRegion(text, 0, utf16Text.size(), reinterpret_cast<jchar*>(utf16Text.data()));
    // Shaping happens here, and `draw` only paints the finished blob. The blob already contains
    // the baseline, so `y` below is the top of the box of `height` pixels.
    const sk_sp<SkTextBlob> blob = Shape(utf16Text, size, height);
    g_preparedCalls.push_back(
        [=, paint = PaintOf(color)](SkCanvas& canvas) { canvas.drawTextBlob(blob, x, y, paint); });
}

JNIEXPORT void JNICALL Java_SkiaAlone_draw(JNIEnv*, jclass) {
    SkCanvas& canvas = *g_surface->getCanvas();
    // Undoes the clip of `begin` at the end. Otherwise clips would intersect from one draw to the
    // next: rows 0 to 10 and then 10 to 20 would leave nothing to paint.
    const SkAutoCanvasRestore restore(&canvas, /*doSave=*/true);
    for (const auto& call : g_preparedCalls) {
        call(canvas);
    }
}

JNIEXPORT void JNICALL Java_SkiaAlone_readPixels(JNIEnv* env, jclass, jintArray argb) {
    SkPixmap pixels;
    // Gives access to the memory of the surface without a copy.
    g_surface->peekPixels(&pixels);
    // The length of the array decides how much is copied, so it must not exceed the number of
    // pixels. The values are not converted: their alpha stays premultiplied.
    env->SetIntArrayRegion(argb, 0, env->GetArrayLength(argb),
                           static_cast<const jint*>(pixels.addr()));
}

}  // extern "C"
