#include "qor/text/paragraph/const_layout_renderer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/logger.h"
#include "platform/minikin/Layout.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/paragraph/style_lookup.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/draw_with_shadow.h"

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
    float x = line.startX + shift_;
    for (const TextRunInfo& run : line.runs) {
        const Rect area(line.isRtl ? x - run.width : x, top, run.width, line.GetHeight());
        DrawRun({holder, line, run, area, top - line.metrics.top});
        x += line.GetSign() * run.width;
    }
    DrawDecorations(holder, line);
}

void ConstLayoutRenderer::DrawLineBackgrounds(CanvasHolder& holder, const LineInfo& line,
                                              float top) {
    const Rect area(GetLeft(line) + shift_, top, line.visibleWidth,
                    line.metrics.bottom - line.metrics.top);
    StyleLookup::ForEach(layout_->GetRichText(), line.start, line.end,
                         RichStyle::TypeID::LINE_BACKGROUND,
                         &RichStyleUtils::CastToCustomDrawLineBG,
                         [&](const CustomDrawLineBGCapability& style, const auto&) {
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
    const TextRunInfo& run = placed.run;
    ApplyStyles(run);
    DrawBackgrounds(placed);
    DrawSelection(placed);
    Fade(placed.line);
    CollectDecorations(placed);

    const std::u16string& text = layout_->GetDisplayText();
    if (run.end > text.size()) {
        LogWarn("[ConstLayoutRender]Text Out Of Range,Fix it");
        return;
    }
    paint_.SetWordSpacing(paint_.GetWordSpacing() + placed.line.justifySpacing);
    paint_.SetStartHyphenEdit(placed.line.GetStartHyphenEdit(run));
    paint_.SetEndHyphenEdit(placed.line.GetEndHyphenEdit(run));
    paint_.SetBidiFlags(static_cast<uint8_t>(run.isRtl ? minikin::Bidi::RTL : minikin::Bidi::LTR));
    DrawText(placed, runText_.assign(text, run.start, run.end - run.start));
}

void ConstLayoutRenderer::DrawTabRun(const PlacedRun& placed) {
    ApplyStyles(placed.run);
    DrawBackgrounds(placed);
    DrawSelection(placed);
    CollectDecorations(placed);

    // The lines of a plain text come with its letters: a space as wide as the tab carries them on.
    if (layout_->GetRichText() == nullptr && (paint_.IsUnderline() || paint_.IsStrikeThrough())) {
        Fade(placed.line);
        paint_.SetWordSpacing(0);
        paint_.SetWordSpacing(placed.run.width - paint_.MeasureText(u" ", false));
        DrawText(placed, u" ");
    }
}

void ConstLayoutRenderer::DrawReplaceRun(const PlacedRun& placed) {
    DrawSelection(placed);
    Fade(placed.line);
    if (layout_->GetRichText() == nullptr) {
        LogWarn("[ConstLayoutRender]:DrawReplaceRun with null RichText,Handle it");
        return;
    }
    StyleLookup::ForEachCovering(
        layout_->GetRichText(), placed.run.start, placed.run.end, RichStyle::REPLACE_DRAW,
        &RichStyleUtils::CastToReplaceDraw, [&](const ReplaceDrawCapability& style, const auto&) {
            style.ReplaceDraw(placed.holder, placed.line.metrics, {placed.area.x, placed.baseline});
        });
}

void ConstLayoutRenderer::DrawText(const PlacedRun& placed, const std::u16string& text) {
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
        placed.holder.DrawText(blurred, text, x + shadow.dx, y + shadow.dy, nullptr);
    }
    placed.holder.DrawText(paint_, text, x, y, nullptr);
}

// Behind and over the text. ----------------------------------------------------------------------

void ConstLayoutRenderer::DrawBackgrounds(const PlacedRun& placed) {
    StyleLookup::ForEachCovering(
        layout_->GetRichText(), placed.run.start, placed.run.end,
        RichStyle::TypeID::BACKGROUND_COLOR, &RichStyleUtils::CastToUpdatePaint,
        [&](const UpdatePaintCapability& style, const RangedRichStyle& range) {
            paint_.SetBackgroundColor(0);
            style.UpdatePaint(paint_);
            if (paint_.GetBackgroundColor() != 0) {
                FillRect(placed.holder, GetOverlapArea(placed, range.start, range.end),
                         paint_.GetBackgroundColor());
            }
        });
}

void ConstLayoutRenderer::DrawSelection(const PlacedRun& placed) {
    if (std::max(selectionStart_, placed.run.start) < std::min(selectionEnd_, placed.run.end)) {
        FillRect(placed.holder, GetOverlapArea(placed, selectionStart_, selectionEnd_),
                 selectionColor_);
    }
}

void ConstLayoutRenderer::CollectDecorations(const PlacedRun& placed) {
    if (layout_->GetRichText() == nullptr) {
        return;
    }
    QORPaint paint = paint_;
    const auto collect = [&](const UpdatePaintCapability& style, const RangedRichStyle& range) {
        ClearLines(paint);
        style.UpdatePaint(paint);
        if (!paint.IsUnderline() && !paint.IsStrikeThrough()) {
            return;
        }
        const Rect area = GetOverlapArea(placed, range.start, range.end);
        const TextDecoratorInfo decoration{
            .start = std::max(range.start, placed.run.start),
            .end = std::min(range.end, placed.run.end),
            .x = area.x,
            .y = placed.baseline,
            .width = area.width,
            // Those of the letters: a style that shrinks them would do so again in the copy.
            .textSize = paint_.GetTextSize(),
            .baselineShift = paint_.GetBaselineShift(),
            .underline = paint.IsUnderline(),
            .strikeThrough = paint.IsStrikeThrough(),
            .underlineColor = paint.IsUnderline() ? paint.GetDecorationColor() : 0,
            .strikeThroughColor = paint.IsStrikeThrough() ? paint.GetColor() : 0,
            .underlineThickness = paint.IsUnderline() ? paint.GetUnderlineThickness() : 0,
        };
        if (decorations_.empty() || !decorations_.back().Merge(decoration)) {
            decorations_.push_back(decoration);
        }
    };
    StyleLookup::ForEachCovering(layout_->GetRichText(), placed.run.start, placed.run.end,
                                 RichStyle::DECORATION, &RichStyleUtils::CastToUpdatePaint,
                                 collect);
}

void ConstLayoutRenderer::DrawDecorations(CanvasHolder& holder, const LineInfo& line) {
    const auto drawBar = [&](const Rect& bar, uint32_t color) {
        ResetPaint();
        paint_.SetAntiAlias(true);
        paint_.SetColor(color);  // the fade is made of it
        if (layout_->GetLineCount() == 1) {
            Fade(line);
        }
        FillRect(holder, bar, color);
    };
    for (const TextDecoratorInfo& decoration : decorations_) {
        if (decoration.underline) {
            const uint32_t color = decoration.underlineColor;
            drawBar(decoration.GetUnderline(),
                    color != 0 ? color : Colors::RgbPalette::Black().AsBgraInt());
        }
        if (decoration.strikeThrough) {
            drawBar(decoration.GetStrikeThrough(), decoration.strikeThroughColor);
        }
    }
}

// Helpers. ---------------------------------------------------------------------------------------

void ConstLayoutRenderer::ResetPaint() {
    paint_ = *layout_->GetPaint();
    paint_.SetBlurDrawLooper({});
}

void ConstLayoutRenderer::ApplyStyles(const TextRunInfo& run) {
    if (const RichText* richText = layout_->GetRichText()) {
        StyleLookup::UpdatePaint(richText, run.start, run.end,
                                 RichStyle::UPDATE_PAINT | RichStyle::AFFECT_METRICS, paint_);
        ClearLines(paint_);  // they are drawn as bars, so that those of neighbouring runs join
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

void ConstLayoutRenderer::FillRect(CanvasHolder& holder, const Rect& rect, uint32_t color) const {
    Brush brush = paint_;
    brush.SetStyle(SkPaint::kFill_Style);
    brush.SetColor(color);
    holder.DrawRect(rect, brush);
}

Rect ConstLayoutRenderer::GetOverlapArea(const PlacedRun& placed, uint32_t start,
                                         uint32_t end) const {
    // The cursor at an edge of a run may stand at its neighbour.
    const TextRunInfo& run = placed.run;
    const float left = placed.area.x;
    const float right = left + placed.area.width;
    const auto xOf = [this](uint32_t at) { return layout_->GetCursorXPosByOffset(at) + shift_; };
    const float from = start <= run.start ? (run.isRtl ? right : left) : xOf(start);
    const float to = end >= run.end ? (run.isRtl ? left : right) : xOf(end);
    return Rect(std::min(from, to), placed.area.y, std::fabs(to - from), placed.area.height);
}

}  // namespace KIVO::QOR
