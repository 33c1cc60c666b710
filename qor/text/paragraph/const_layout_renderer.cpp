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

/// Without the trailing spaces.
float GetLeft(const LineInfo& line) {
    return line.isRtl ? line.startX - line.visibleWidth : line.startX;
}

void ClearLines(QORPaint& paint) {
    paint.SetUnderline(false);
    paint.SetStrikeThrough(false);
}

void FillRect(CanvasHolder& holder, const Rect& rect, uint32_t color) {
    Brush brush;
    brush.SetColor(color);
    holder.DrawRect(rect, brush);
}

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
    selectionColor_ = color.AsBgraInt();
}

// Lines. -----------------------------------------------------------------------------------------

void ConstLayoutRenderer::OnRender(CanvasHolder& holder, const Rect& area) {
    DrawLines(holder, area.width, area.height, area.y, area.y + area.height);
}

void ConstLayoutRenderer::DrawInClip(CanvasHolder& holder) {
    if (holder.IsUnlimited()) {
        constexpr float ANYWHERE = std::numeric_limits<float>::infinity();
        const float height = layout_ ? layout_->GetHeight() : 0;
        DrawLines(holder, ANYWHERE, height, -ANYWHERE, ANYWHERE);
        return;
    }
    const SkRect clip = holder.GetLocalClipBounds();
    DrawLines(holder, clip.right(), clip.bottom(), clip.top(), clip.bottom());
}

void ConstLayoutRenderer::DrawLines(CanvasHolder& holder, float viewWidth, float viewHeight,
                                    float from, float to) {
    if (!layout_ || layout_->GetPaint() == nullptr) {
        return;
    }
    const float textTop = layout_->GetPaint()->GetPosition().y + layout_->GetTopIn(viewHeight);
    for (const LineInfo& line : layout_->GetLineInfos()) {
        const float top = textTop + line.y;
        const float bottom = top + line.GetHeight();
        if (bottom > from && line.start < line.end) {
            DrawLine(holder, line, top, std::trunc(viewWidth));
        }
        if (bottom > to) {
            break;
        }
    }
}

void ConstLayoutRenderer::DrawLine(CanvasHolder& holder, const LineInfo& line, float top,
                                   float viewWidth) {
    // Of a single right-to-left line that is too wide, it is the start that shows.
    const bool alone = layout_->GetLineCount() == 1;
    shift_ = alone && line.isRtl ? std::min(viewWidth - GetIndentedWidth(line), 0.0f) : 0;

    DrawLineBackgrounds(holder, line, top);
    decorations_.clear();
    for (const TextRunInfo& run : line.runs) {
        const Rect area(line.startX + shift_ + run.left, top, run.width, line.GetHeight());
        DrawRun({holder, line, run, area, top - line.metrics.top});
    }
    DrawDecorations(holder, line);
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
    DrawBackgrounds(placed);
    DrawSelection(placed);
    Fade(line);

    paint_.SetWordSpacing(paint_.GetWordSpacing() + line.justifySpacing);
    paint_.SetStartHyphenEdit(line.GetStartHyphenEdit(run));
    paint_.SetEndHyphenEdit(line.GetEndHyphenEdit(run));
    paint_.SetBidiFlags(
        static_cast<uint8_t>(run.isRtl ? minikin::Bidi::FORCE_RTL : minikin::Bidi::FORCE_LTR));
    const std::u16string_view text = layout_->GetDisplayText();
    DrawText(placed, {.text = text.substr(line.start, line.end - line.start),
                      .shapedStart = run.shapedStart - line.start,
                      .shapedEnd = run.shapedEnd - line.start,
                      .start = run.start - line.start,
                      .end = std::min(run.end, run.shapedEnd) - line.start});
}

void ConstLayoutRenderer::DrawTabRun(const PlacedRun& placed) {
    ApplyStyles(placed);
    DrawBackgrounds(placed);
    DrawSelection(placed);

    // The lines of a plain text come with its letters: a space as wide as the tab carries them on.
    if (paint_.IsUnderline() || paint_.IsStrikeThrough()) {
        Fade(placed.line);
        paint_.SetWordSpacing(0);
        paint_.SetWordSpacing(placed.run.width - paint_.MeasureText(u" ", false));
        DrawText(placed, TextPart::All(u" "));
    }
}

void ConstLayoutRenderer::DrawReplaceRun(const PlacedRun& placed) {
    DrawSelection(placed);
    Fade(placed.line);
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
    // All of the shadow lies below all of the text, which the paint's own would not.
    const QORBlurDrawLooper& shadow = layout_->GetPaint()->GetShadow();
    if (shadow.radius > 0) {
        QORPaint blurred = paint_;
        blurred.SetBlurDrawLooper(shadow);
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

void ConstLayoutRenderer::DrawBackgrounds(const PlacedRun& placed) {
    placed.run.styles->ForEach<BackgroundColorRichStyle>([&](const auto& style) {
        if (style.GetColor() != 0) {
            FillRect(placed.holder, placed.area, style.GetColor());
        }
    });
}

void ConstLayoutRenderer::DrawSelection(const PlacedRun& placed) {
    if (std::max(selectionStart_, placed.run.start) < std::min(selectionEnd_, placed.run.end)) {
        FillRect(placed.holder, GetSelectedArea(placed), selectionColor_);
    }
}

Rect ConstLayoutRenderer::GetSelectedArea(const PlacedRun& placed) const {
    // The cursor at an edge of a run may stand at its neighbour.
    const TextRunInfo& run = placed.run;
    const float left = placed.area.x;
    const float right = left + placed.area.width;
    const auto xOf = [this](uint32_t at) { return layout_->GetCursorXPosByOffset(at) + shift_; };
    const float from =
        selectionStart_ <= run.start ? (run.isRtl ? right : left) : xOf(selectionStart_);
    const float to = selectionEnd_ >= run.end ? (run.isRtl ? left : right) : xOf(selectionEnd_);
    return Rect(std::min(from, to), placed.area.y, std::fabs(to - from), placed.area.height);
}

void ConstLayoutRenderer::DrawDecorations(CanvasHolder& holder, const LineInfo& line) {
    const auto drawBar = [&](const Rect& bar, uint32_t color) {
        ResetPaint();
        paint_.SetAntiAlias(true);
        paint_.SetStyle(SkPaint::kFill_Style);
        paint_.SetColor(color);  // the fade is made of it
        if (layout_->GetLineCount() == 1) {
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
    TextDecoratorInfo lines{.start = placed.run.start,
                            .end = placed.run.end,
                            .x = placed.area.x,
                            .y = placed.baseline,
                            .width = placed.area.width,
                            .underline = paint_.IsUnderline(),
                            .strikeThrough = paint_.IsStrikeThrough()};
    std::optional<uint32_t> underlineColor;  // else that of the letters
    placed.run.styles->ForEach<UpdatePaintCapability>([&](const auto& style) {
        ClearLines(paint_);
        style.UpdatePaint(paint_);
        lines.strikeThrough |= paint_.IsStrikeThrough();
        if (paint_.IsUnderline()) {
            lines.underline = true;
            underlineColor = paint_.GetDecorationColor() != 0
                                 ? paint_.GetDecorationColor()
                                 : Colors::RgbPalette::Black().AsBgraInt();
        }
    });
    ClearLines(paint_);  // they are drawn as bars, so that those of neighbouring runs join
    if (!lines.underline && !lines.strikeThrough) {
        return;
    }
    lines.textSize = paint_.GetTextSize();
    lines.baselineShift = paint_.GetBaselineShift();
    if (lines.underline) {
        lines.underlineColor = underlineColor.value_or(paint_.GetColor());
        lines.underlineThickness = paint_.GetUnderlineThickness();
    }
    if (lines.strikeThrough) {
        lines.strikeThroughColor = paint_.GetColor();
    }
    if (decorations_.empty() || !decorations_.back().Merge(lines)) {
        decorations_.push_back(lines);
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
