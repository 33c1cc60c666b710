#include "qor/text/paragraph/const_layout_renderer.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <utility>

#include "base/logger.h"
#include "platform/minikin/Layout.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/rich/character_styles.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/draw_with_shadow.h"
#include "qorcoreui_adapter/text/text.h"

namespace KIVO::QOR {
namespace {

float GetIndentedWidth(const LineInfo& line) {
    return line.visibleWidth + static_cast<float>(line.indent);
}

/// Returns the left edge of a line without its trailing spaces.
float GetLeft(const LineInfo& line) {
    return line.isRtl ? line.startX - line.visibleWidth : line.startX;
}

void ClearUnderlineAndStrikeThrough(QORPaint& paint) {
    paint.SetUnderline(false);
    paint.SetStrikeThrough(false);
}

/// Fills rectangles of a line. Neighbours with the same colour are drawn as one, because a seam
/// would show between them.
class RectangleFiller {
public:
    explicit RectangleFiller(CanvasHolder& holder) : holder_(holder) {}
    ~RectangleFiller() { Draw(); }

    /// Call this for the rectangles from left to right.
    void Add(const Rect& rect, uint32_t color) {
        if (color == color_ && rect.x - last_.Right() <= LARGEST_UNSEEN_GAP) {
            last_.width = rect.Right() - last_.x;
            return;
        }
        Draw();
        last_ = rect;
        color_ = color;
    }

private:
    void Draw() const {
        if (color_ != 0) {
            Brush brush;
            brush.SetColor(color_);
            holder_.DrawRect(last_, brush);
        }
    }

    CanvasHolder& holder_;
    Rect last_;
    uint32_t color_ = 0;
};

}  // namespace

ConstLayoutRenderer::ConstLayoutRenderer(const ConstLayout* layout) {
    if (layout == nullptr || layout->GetPaint() == nullptr) {
        LogError("ConstLayoutRenderer:Layout can not be null");
        return;
    }
    layout_ = layout;
}

void ConstLayoutRenderer::SetFadeEffectExecutor(FadeEffectExecutor executor) {
    fadeExecutor_ = std::move(executor);
}

void ConstLayoutRenderer::SetSelection(uint32_t start, uint32_t end, Colors::RgbColor color) {
    selectionStart_ = std::min(start, end);
    selectionEnd_ = std::max(start, end);
    selectionColor_ = color.AsArgbInt();
}

// Lines. -----------------------------------------------------------------------------------------

void ConstLayoutRenderer::OnRender(CanvasHolder& holder, const Rect& area) {
    DrawLines(holder, area.width, area.height, area.y, area.y + area.height);
}

void ConstLayoutRenderer::DrawInClip(CanvasHolder& holder) {
    if (holder.IsRecordingWithoutClip()) {
        constexpr float UNLIMITED = std::numeric_limits<float>::infinity();
        const float height = layout_ ? layout_->GetHeight() : 0;
        DrawLines(holder, UNLIMITED, height, -UNLIMITED, UNLIMITED);
        return;
    }
    // The view reaches from the origin to the right and bottom edges of the clip.
    const SkRect clip = holder.GetLocalClipBounds();
    DrawLines(holder, clip.right(), clip.bottom(), clip.top(), clip.bottom());
}

void ConstLayoutRenderer::DrawLines(CanvasHolder& holder, float viewWidth, float viewHeight,
                                    float visibleTop, float visibleBottom) {
    if (!layout_ || layout_->GetPaint() == nullptr) {
        return;
    }
    shift_ = layout_->GetShiftIn(std::trunc(viewWidth));
    const float textTop = layout_->GetPaint()->GetPosition().y + layout_->GetTopIn(viewHeight);
    for (const LineInfo& line : layout_->GetLineInfos()) {
        const float top = textTop + line.y;
        const float bottom = top + line.GetHeight();
        if (bottom > visibleTop && line.start < line.end) {
            DrawLine(holder, line, top);
        }
        if (bottom > visibleBottom) {
            break;
        }
    }
}

void ConstLayoutRenderer::DrawLine(CanvasHolder& holder, const LineInfo& line, float top) {
    runs_.clear();
    for (const TextRunInfo& run : line.runs) {
        runs_.push_back(&run);
    }
    std::ranges::sort(runs_, {}, &TextRunInfo::left);

    DrawLineBackgrounds(holder, line, top);
    DrawRunBackgrounds(holder, line, top);
    DrawSelection(holder, line, top);
    decorations_.clear();
    for (const TextRunInfo* run : runs_) {
        DrawRun({holder, line, *run, GetArea(line, *run, top), top - line.metrics.top});
    }
    DrawDecorations(holder, line);
}

Rect ConstLayoutRenderer::GetArea(const LineInfo& line, const TextRunInfo& run, float top) const {
    return Rect(line.startX + shift_ + run.left, top, run.width, line.GetHeight());
}

void ConstLayoutRenderer::DrawLineBackgrounds(CanvasHolder& holder, const LineInfo& line,
                                              float top) {
    const Rect area(GetLeft(line) + shift_, top, line.visibleWidth,
                    line.metrics.bottom - line.metrics.top);
    layout_->GetParagraphOf(line).styles->ForEach<CustomDrawLineBGCapability>(
        [&](const auto& style) {
            ResetPaint();
            style.CustomDrawLineBG(holder, paint_, area);
        });
}

// Runs. ------------------------------------------------------------------------------------------

void ConstLayoutRenderer::DrawRun(const PlacedRun& placed) {
    ResetPaint();
    switch (placed.run.type) {
        case TextRunInfo::RunType::TEXT:
            return DrawTextRun(placed);
        case TextRunInfo::RunType::TAB:
            return DrawTabRun(placed);
        case TextRunInfo::RunType::REPLACEMENT:
            return DrawReplaceRun(placed);
    }
    LogError("[ConstLayoutRender]Unsupported RunType,Must Fix It");
}

void ConstLayoutRenderer::DrawTextRun(const PlacedRun& placed) {
    const LineInfo& line = placed.line;
    const TextRunInfo& run = placed.run;
    ApplyStyles(placed);
    Fade(line);

    paint_.SetWordSpacing(paint_.GetWordSpacing() + line.justifySpacing);
    paint_.SetStartHyphenEdit(line.GetStartHyphenEdit(run));
    paint_.SetEndHyphenEdit(line.GetEndHyphenEdit(run));
    paint_.SetBidiFlags(
        static_cast<uint8_t>(run.IsRtl() ? minikin::Bidi::FORCE_RTL : minikin::Bidi::FORCE_LTR));
    const std::u16string_view text = layout_->GetDisplayText();
    // The run of an ellipsis is as long as the text that it replaces. The ellipsis is its first
    // unit, and only that is shaped and drawn.
    DrawText(placed, {.text = text.substr(line.start, line.end - line.start),
                      .shapedStart = run.shapedStart - line.start,
                      .shapedEnd = run.shapedEnd - line.start,
                      .start = run.start - line.start,
                      .end = std::min(run.end, run.shapedEnd) - line.start});
}

void ConstLayoutRenderer::DrawTabRun(const PlacedRun& placed) {
    ApplyStyles(placed);

    // In a plain text, underlines and strike-throughs are drawn along with the letters. A space
    // that is as wide as the tab continues them.
    if (paint_.IsUnderline() || paint_.IsStrikeThrough()) {
        Fade(placed.line);
        paint_.SetWordSpacing(0);  // MeasureText would add it to the width of the space
        paint_.SetWordSpacing(placed.run.width - paint_.MeasureText(u" ", /*rtl=*/false));
        DrawText(placed, TextPart::All(u" "));
    }
}

void ConstLayoutRenderer::DrawReplaceRun(const PlacedRun& placed) {
    Fade(placed.line);  // only calls the executor or logs: the image ignores `paint_`
    if (layout_->GetRichText() == nullptr) {
        LogWarn("[ConstLayoutRender]:DrawReplaceRun with null RichText,Handle it");
        return;
    }
    placed.run.styles->ForEach<ReplaceDrawCapability>([&](const auto& style) {
        style.ReplaceDraw(placed.holder, placed.line.metrics, {placed.area.x, placed.baseline});
    });
}

void ConstLayoutRenderer::DrawText(const PlacedRun& placed, const TextPart& text) {
    const float x = placed.area.x;
    const float y = placed.baseline + static_cast<float>(paint_.GetBaselineShift());
    // Draw the whole shadow below the whole text. If the paint had the shadow, each font run would
    // cast it on the one before.
    const QORBlurDrawLooper& shadow = layout_->GetPaint()->GetShadow();
    if (shadow.radius > 0) {
        QORPaint blurred = paint_;
        blurred.SetBlurDrawLooper(shadow);
        // Keeps the font, but takes a brush that draws only the shadow.
        static_cast<Brush&>(blurred) = Brush(MakeShadowPaint(blurred, ShadowOf::SHAPE));
        if (blurred.GetSkPaint().getMaskFilter() == nullptr) {
            LogError("MaskFilter GetBlurMaskFilter: failed");
            return;
        }
        placed.holder.DrawText(blurred, text, x + shadow.dx, y + shadow.dy);
    }
    placed.holder.DrawText(paint_, text, x, y);
}

// Behind and over the text. ----------------------------------------------------------------------

void ConstLayoutRenderer::DrawRunBackgrounds(CanvasHolder& holder, const LineInfo& line,
                                             float top) const {
    RectangleFiller filler(holder);
    for (const TextRunInfo* run : runs_) {
        if (run->type != TextRunInfo::RunType::REPLACEMENT) {
            run->styles->ForEach<BackgroundColorRichStyle>(
                [&](const auto& style) { filler.Add(GetArea(line, *run, top), style.GetColor()); });
        }
    }
}

void ConstLayoutRenderer::DrawSelection(CanvasHolder& holder, const LineInfo& line,
                                        float top) const {
    RectangleFiller filler(holder);
    const auto getX = [this](uint32_t offset) {
        return layout_->GetCursorXPosByOffset(offset) + shift_;
    };
    for (const TextRunInfo* run : runs_) {
        if (std::max(selectionStart_, run->start) >= std::min(selectionEnd_, run->end)) {
            continue;  // the run is not selected
        }
        // At the ends of a run, the cursor may be shown beside a neighbour. So take the edges of
        // the run there.
        Rect area = GetArea(line, *run, top);
        const float runStartX = run->IsRtl() ? area.Right() : area.x;
        const float runEndX = run->IsRtl() ? area.x : area.Right();
        const float fromX = selectionStart_ > run->start ? getX(selectionStart_) : runStartX;
        const float toX = selectionEnd_ < run->end ? getX(selectionEnd_) : runEndX;
        area.x = std::min(fromX, toX);
        area.width = std::fabs(toX - fromX);
        filler.Add(area, selectionColor_);
    }
}

void ConstLayoutRenderer::DrawDecorations(CanvasHolder& holder, const LineInfo& line) {
    const auto drawBar = [&](const Rect& bar, uint32_t color) {
        ResetPaint();
        paint_.SetAntiAlias(true);
        paint_.SetStyle(SkPaint::kFill_Style);
        paint_.SetColor(color);              // Fade uses this colour
        if (layout_->GetLineCount() == 1) {  // for several lines, Fade only logs a warning
            Fade(line);
        }
        holder.DrawRect(bar, paint_);
    };
    for (const TextDecoratorInfo& decoration : decorations_) {
        if (decoration.underline) {
            drawBar(decoration.GetUnderline(), decoration.underlineColor);
        }
        if (decoration.strikeThrough) {
            drawBar(decoration.GetStrikeThrough(), decoration.strikeThroughColor);
        }
    }
}

// The paint. -------------------------------------------------------------------------------------

void ConstLayoutRenderer::ResetPaint() {
    paint_ = *layout_->GetPaint();
    paint_.SetBlurDrawLooper({});
}

void ConstLayoutRenderer::ApplyStyles(const PlacedRun& placed) {
    if (layout_->GetRichText() == nullptr) {
        return;
    }
    // 1. Apply the styles, and find out which bars they want.
    bool underline = paint_.IsUnderline();
    bool strikeThrough = paint_.IsStrikeThrough();
    std::optional<uint32_t> underlineColor;  // if empty, the colour of the letters
    placed.run.styles->ForEach<UpdatePaintCapability>([&](const auto& style) {
        ClearUnderlineAndStrikeThrough(paint_);  // to see whether this style sets them
        style.UpdatePaint(paint_);
        strikeThrough |= paint_.IsStrikeThrough();
        if (paint_.IsUnderline()) {
            // If neither the style nor the paint has a colour for underlines, they are black.
            const uint32_t color = paint_.GetDecorationColor();
            underline = true;
            underlineColor = color != 0 ? color : SK_ColorBLACK;
        }
    });

    // 2. Store the bars. They are drawn later, so that those of neighbouring runs join.
    ClearUnderlineAndStrikeThrough(paint_);
    if (!underline && !strikeThrough) {
        return;
    }
    const TextDecoratorInfo decoration{
        .x = placed.area.x,
        .y = placed.baseline,
        .width = placed.area.width,
        .textSize = paint_.GetTextSize(),
        .baselineShift = paint_.GetBaselineShift(),
        .underline = underline,
        .strikeThrough = strikeThrough,
        .underlineColor = underline ? underlineColor.value_or(paint_.GetColor()) : 0,
        .strikeThroughColor = strikeThrough ? paint_.GetColor() : 0,
        .underlineThickness = underline ? paint_.GetUnderlineThickness() : 0,
    };
    if (decorations_.empty() || !decorations_.back().Merge(decoration)) {
        decorations_.push_back(decoration);
    }
}

void ConstLayoutRenderer::Fade(const LineInfo& line) {
    if (paint_.GetTruncationMode() != QORPaint::MARQUEE) {
        return;
    }
    if (layout_->GetLineCount() > 1) {
        LogWarn("MultiLine AutoScroll is NOT Support For Now");
    } else if (fadeExecutor_) {
        const float indentAtLeft = line.isRtl ? 0 : static_cast<float>(line.indent);
        fadeExecutor_(GetLeft(line) - indentAtLeft + shift_, GetIndentedWidth(line), paint_);
    }
}

}  // namespace KIVO::QOR
