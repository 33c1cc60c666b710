#include "qorcoreui_adapter/text/text.h"

#include <algorithm>
#include <numeric>
#include <vector>

#include "base/logger.h"
#include "include/core/SkPathMeasure.h"
#include "include/core/SkTextBlob.h"
#include "platform/minikin/Layout.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/draw_with_shadow.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/text/glyph_text.h"
#include "qorcoreui_adapter/text/minikin_utils.h"

namespace KIVO::QOR {
namespace {

// The lines through and under a text, as fractions of the text size: the distance of their top edge
// from the baseline, and their thickness.
constexpr float STRIKE_THROUGH_HEIGHT = 0.3134921f;
constexpr float DEFAULT_UNDERLINE_DEPTH = 1 / 12.0f;
constexpr float DEFAULT_LINE_THICKNESS = 1 / 18.0f;

/// The glyphs [start, end) of a layout, which all have the same font.
struct Run {
    SkFont font;
    size_t start;
    size_t end;
};

/// Divides the glyphs [start, end) into runs, and calls `visit(const Run&)` for each run, from left
/// to right.
template <typename Visit>
void ForEachRun(const minikin::Layout& layout, size_t start, size_t end, const QORPaint& paint,
                const Visit& visit) {
    while (start < end) {
        const minikin::MinikinFont* font = layout.getFont(start);
        Run run{SkFont(/*typeface=*/nullptr, static_cast<float>(paint.GetTextSize()),
                       paint.GetScaleX(), paint.GetSkewX()),
                start, start + 1};
        while (run.end < end && layout.getFont(run.end) == font) {
            ++run.end;
        }
        run.font.setEmbolden(paint.IsFakeBold());
        run.font.setSubpixel(paint.IsSubpixel());
        MinikinUtils::PopulateSkFont(run.font, font, layout.getFakery(start));
        visit(run);
        start = run.end;
    }
}

template <typename Visit>
void ForEachRun(const minikin::Layout& layout, const QORPaint& paint, const Visit& visit) {
    ForEachRun(layout, 0, layout.nGlyphs(), paint, visit);
}

/// Finds the glyphs of a part in the layout of the range that is shaped as a whole.
struct PartGlyphs {
    PartGlyphs(const minikin::Layout& layout, const TextPart& part, bool rtl)
        : end(layout.nGlyphs()), width(layout.getAdvance()) {
        if (part.start == part.shapedStart && part.end == part.shapedEnd) {
            return;  // the part has all the glyphs
        }
        // Skip the glyphs on both sides of the part. The layout's clusters and advances are counted
        // from the start of the shaped range.
        const uint32_t firstUnit = part.start - part.shapedStart;
        const uint32_t endUnit = part.end - part.shapedStart;
        const auto isOutside = [&](size_t glyph) {
            return layout.getCluster(glyph) < firstUnit || layout.getCluster(glyph) >= endUnit;
        };
        while (start < end && isOutside(start)) {
            ++start;
        }
        while (end > start && isOutside(end - 1)) {
            --end;
        }
        // In a text from right to left, what follows the part stands left of it.
        const float* const advances = layout.getAdvances().data();
        const float* const advancesEnd = advances + layout.getAdvances().size();
        width = std::accumulate(advances + firstUnit, advances + endUnit, 0.0f);
        left = rtl ? std::accumulate(advances + endUnit, advancesEnd, 0.0f)
                   : std::accumulate(advances, advances + firstUnit, 0.0f);
    }

    // The glyphs [start, end) belong to the part.
    size_t start = 0;
    size_t end;
    float left = 0;  // from the left end of the layout to that of the part
    float width;     // of the part
};

/// Returns the glyphs at their positions in the layout. A blob could also hold them with a common
/// baseline, but then the canvas of a PDF page could not read their positions.
sk_sp<SkTextBlob> MakeBlob(const minikin::Layout& layout, const Run& run) {
    SkTextBlobBuilder builder;
    const auto& buffer = builder.allocRunPos(run.font, static_cast<int>(run.end - run.start));
    for (size_t i = run.start; i < run.end; ++i) {
        buffer.glyphs[i - run.start] = static_cast<SkGlyphID>(layout.getGlyphId(i));
        buffer.points()[i - run.start] = {layout.getX(i), layout.getY(i)};
    }
    return builder.make();
}

/// Draws into the holder, or onto the canvas if there is no holder.
class Target {
public:
    Target(SkCanvas* canvas, CanvasHolder* holder, const QORPaint& paint)
        : canvas_(canvas), holder_(holder), paint_(paint) {}

    void Draw(const sk_sp<SkTextBlob>& blob, float x, float y) const {
        if (holder_) {
            holder_->DrawTextBlob(blob, x, y, paint_);
            return;
        }
        DrawWithShadow(*canvas_, paint_,
                       [&](const SkPaint& paint) { canvas_->drawTextBlob(blob, x, y, paint); });
    }

    void Draw(const Rect& rect) const {
        if (holder_) {
            holder_->DrawRect(rect, paint_);
            return;
        }
        DrawWithShadow(*canvas_, paint_,
                       [&](const SkPaint& paint) { canvas_->drawRect(rect.ToSkRect(), paint); });
    }

private:
    SkCanvas* canvas_;
    CanvasHolder* holder_;
    const QORPaint& paint_;
};

/// Returns the strike-through and the underline of a text that begins at (x, y) and is `advance`
/// wide, if the paint asks for them.
std::vector<Rect> GetStrikeThroughAndUnderline(const QORPaint& paint, float x, float y,
                                               float advance) {
    const auto size = static_cast<float>(paint.GetTextSize());
    std::vector<Rect> lines;
    if (paint.IsStrikeThrough()) {
        lines.emplace_back(x, y - size * STRIKE_THROUGH_HEIGHT, advance,
                           std::max(size * DEFAULT_LINE_THICKNESS, 1.0f));
    }
    if (paint.IsUnderline()) {
        float position = size * DEFAULT_UNDERLINE_DEPTH;
        float thickness = size * DEFAULT_LINE_THICKNESS;
        SkFontMetrics metrics;
        // If the font does not define the position or the thickness, the default stays. A thickness
        // of 0 means that it defines neither, although Skia calls both values valid.
        if (MinikinUtils::GetSkFontMetrics(paint, metrics) && metrics.fUnderlineThickness > 0) {
            metrics.hasUnderlinePosition(&position);
            metrics.hasUnderlineThickness(&thickness);
        }
        lines.emplace_back(x, y + position, advance, std::max(thickness, 1.0f));
    }
    return lines;
}

struct PlacedGlyph {
    SkMatrix matrix;
    sk_sp<SkTextBlob> blob;
    size_t index;  // in the layout
    /// The rotated outline, to be drawn instead of the blob if the paint has a shader. Rotating the
    /// canvas for a blob would rotate the shader too.
    SkPath outline;
};

/// Returns the glyphs of a run. Each is rotated, so that its middle stands upright on the path.
/// `textStart` is where the text begins on the path, as a distance from the start of the path.
/// `hasShader` says whether the paint has a shader.
std::vector<PlacedGlyph> PlaceOnPath(const minikin::Layout& layout, const Run& run,
                                     SkPathMeasure& path, float textStart, float vOffset,
                                     bool hasShader) {
    std::vector<PlacedGlyph> placed;
    for (size_t i = run.start; i < run.end; ++i) {
        const float middle = layout.getX(i) + layout.getGlyphAdvance(i) / 2;
        const float distance = textStart + middle;
        SkPoint point;
        SkVector tangent;
        // Skia would draw all glyphs beyond the path at its ends.
        if (distance < 0 || distance > path.getLength() ||
            !path.getPosTan(distance, &point, &tangent)) {
            continue;
        }
        // Move the middle of the glyph to the origin, turn it there into the direction of the path,
        // and move it to its point on the path.
        SkMatrix matrix;
        matrix.setSinCos(tangent.fY, tangent.fX);
        matrix.postTranslate(point.fX, point.fY);
        matrix.preTranslate(-middle, vOffset);
        SkPath outline;
        if (hasShader && run.font.getPath(static_cast<SkGlyphID>(layout.getGlyphId(i)), &outline)) {
            outline.transform(matrix * SkMatrix::Translate(layout.getX(i), layout.getY(i)));
        }
        placed.push_back({matrix, MakeBlob(layout, {run.font, i, i + 1}), i, outline});
    }
    return placed;
}

/// Draws each glyph by itself. A single blob could hold all the rotated glyphs, but the canvas of a
/// PDF page can't read such a blob.
void DrawPlaced(SkCanvas& canvas, const std::vector<PlacedGlyph>& glyphs, const SkPaint& paint) {
    for (const PlacedGlyph& glyph : glyphs) {
        if (!glyph.outline.isEmpty()) {
            SkPaint smooth = paint;
            smooth.setAntiAlias(true);  // as for a blob, where the paint's setting has no effect
            canvas.drawPath(glyph.outline, smooth);
            continue;
        }
        const SkAutoCanvasRestore restore(&canvas, /*doSave=*/true);
        canvas.concat(glyph.matrix);
        canvas.drawTextBlob(glyph.blob, 0, 0, paint);
    }
}

}  // namespace

void Text::DrawText(SkCanvas* canvas, CanvasHolder* holder, const QORPaint& paint,
                    const TextPart& part, float x, float y) {
    if (!canvas && !holder) {
        return;
    }
    const auto bidi = static_cast<minikin::Bidi>(paint.GetBidiFlags());
    const minikin::Layout layout({part.text.data(), static_cast<uint32_t>(part.text.size())},
                                 {part.shapedStart, part.shapedEnd}, bidi,
                                 MinikinUtils::PrepareMinikinPaint(paint),
                                 static_cast<minikin::StartHyphenEdit>(paint.GetStartHyphenEdit()),
                                 static_cast<minikin::EndHyphenEdit>(paint.GetEndHyphenEdit()));
    const PartGlyphs glyphs(layout, part, bidi == minikin::Bidi::FORCE_RTL);
    const std::vector<Rect> lines = GetStrikeThroughAndUnderline(paint, x, y, glyphs.width);
    const Target target(canvas, holder, paint);
    // Tells a PDF page the letters of the glyphs, so that its readers can search and copy them.
    // What a holder records is not drawn on PDF pages.
    const GlyphText glyphText(
        holder ? nullptr : canvas, layout,
        part.text.substr(part.shapedStart, part.shapedEnd - part.shapedStart));
    ForEachRun(layout, glyphs.start, glyphs.end, paint, [&](const Run& run) {
        const sk_sp<SkTextBlob> blob = MakeBlob(layout, run);
        target.Draw(blob, x - glyphs.left, y);
        glyphText.Annotate(*blob, run.start, run.end);
        // Each run draws the lines of the whole text again. Callers rely on this.
        for (const Rect& line : lines) {
            target.Draw(line);
        }
    });
}

void Text::DrawText(SkCanvas* canvas, CanvasHolder* holder, const QORPaint& paint,
                    const uint16_t* text, size_t length, float x, float y,
                    const std::shared_ptr<Decoration>& decoration) {
    if (!canvas && !holder) {
        return;
    }
    if (!text) {
        LogError("Can not draw null text.");
        return;
    }
    if (decoration) {
        decoration->DrawDecorBefore(canvas, holder);
    }
    DrawText(canvas, holder, paint,
             TextPart::All({reinterpret_cast<const char16_t*>(text), length}), x, y);
}

void Text::DrawTextOnPath(SkCanvas& canvas, const QORPaint& paint, const std::u16string& text,
                          const QORPath& path, float hOffset, float vOffset) {
    const minikin::Layout layout = MinikinUtils::DoLayout(paint, text);
    SkPathMeasure measure(QORPathSkia::Of(path), /*forceClosed=*/false);
    // Aligns the text on the path. MoveByHorizontalAlign subtracts all, half or nothing of the
    // given width. If the path is longer than the text, this width is negative, and the text moves
    // forwards into the free length.
    const float textStart =
        paint.MoveByHorizontalAlign(layout.getAdvance() - measure.getLength(), hOffset);
    const bool hasShader = paint.GetSkPaint().getShader() != nullptr;
    const GlyphText glyphText(&canvas, layout, text);
    ForEachRun(layout, paint, [&](const Run& run) {
        const std::vector<PlacedGlyph> glyphs =
            PlaceOnPath(layout, run, measure, textStart, vOffset, hasShader);
        DrawWithShadow(canvas, paint,
                       [&](const SkPaint& skPaint) { DrawPlaced(canvas, glyphs, skPaint); });
        for (const PlacedGlyph& glyph : glyphs) {
            glyphText.Annotate(*glyph.blob, glyph.index, glyph.index + 1);
        }
    });
}

void Text::GetTextPath(const QORPaint& paint, const std::u16string& text, float x, float y,
                       QORPath* destination) {
    if (!destination) {
        LogError("Text: GetTextPath: dstPath is null");
        return;
    }
    const minikin::Layout layout = MinikinUtils::DoLayout(paint, text);
    x = paint.MoveByHorizontalAlign(layout.getAdvance(), x);
    SkPath& outlines = static_cast<QORPathSkia*>(destination)->GetSkiaPathRef();
    ForEachRun(layout, paint, [&](const Run& run) {
        for (size_t i = run.start; i < run.end; ++i) {
            SkPath outline;
            if (run.font.getPath(static_cast<SkGlyphID>(layout.getGlyphId(i)), &outline)) {
                outlines.addPath(outline, layout.getX(i) + x, layout.getY(i) + y);
            }
        }
    });
}

}  // namespace KIVO::QOR
