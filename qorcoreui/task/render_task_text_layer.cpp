/*
 * Draws text as a marquee, through a plugin, as rich runs or as plain lines, and chooses between
 * these at each render. The setters store their values and mark the task dirty. Positions are
 * stored as they are before scrolling: a marquee moves the canvas by its offset, and the same
 * offset is added wherever a position is compared with the view. From the overflow found that way,
 * FadeOverflow puts a gradient into the paint before the text is drawn.
 */
#include "qorcoreui/task/render_task_text_layer.h"

#include <algorithm>

#include "base/logger.h"
#include "base/numbers.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/qor_shader.h"

namespace KIVO::QOR {

std::unique_ptr<RenderTaskTextLayer> RenderTaskTextLayer::Create() {
    return std::make_unique<RenderTaskTextLayer>();
}

void RenderTaskTextLayer::SetTextInfo(const TextInfo& info) {
    textInfo_ = info;
    SetDirty();
}

void RenderTaskTextLayer::SetRenderPlugin(std::shared_ptr<ILayoutRenderPlugin> plugin) {
    // A null keeps the plugin that was set before. Once set, a plugin can be replaced but not
    // removed, and it takes precedence over the lines.
    if (plugin == nullptr) {
        LogError("The render plugin is null!");
        return;
    }
    plugin_ = std::move(plugin);
    SetDirty();
}

void RenderTaskTextLayer::SetAutoScrollInfo(const AutoScrollInfo& info) {
    autoScroll_ = info;
    SetDirty();
}

void RenderTaskTextLayer::SetSelection(uint32_t start, uint32_t end, Colors::RgbColor color) {
    if (plugin_ == nullptr) {
        LogError("Only render plugin support text selection!");
        return;
    }
    // The selection is kept only by the plugin. A plugin that is set later does not get it from
    // this task.
    plugin_->SetSelection(start, end, color);
    SetDirty();
}

void RenderTaskTextLayer::SetText(const std::u16string& text) {
    text_ = text;
    SetDirty();
}

void RenderTaskTextLayer::SetPaint(const QORPaint& paint) {
    paint_ = paint;
    SetDirty();
}

void RenderTaskTextLayer::SetFadeBoundaryWidth(int width) {
    fadeBoundaryWidth_ = width;
    SetDirty();
}

void RenderTaskTextLayer::OnRender(CanvasHolder& holder) {
    // This check also keeps an empty text away from DrawFadedRichRuns, which reads the first run
    // without a check.
    if (plugin_ == nullptr && textInfo_.GetLineCount() == 0) {
        LogWarn("No text or a null string or no render plugin was set");
        return;
    }
    OnDrawText(holder, GetArea());
}

void RenderTaskTextLayer::OnDrawText(CanvasHolder& holder, const Rect& area) {
    // Scrolling is tested first, because DrawMoved makes its own choice between plugin, rich and
    // plain text.
    if (IsScrolling()) {
        DrawMarquee(holder, area);
    } else if (plugin_ != nullptr) {
        DrawPluginText(holder, area);
    } else if (textInfo_.IsRichText()) {
        DrawRichText(holder);
    } else {
        DrawPlainText(holder);
    }
}

void RenderTaskTextLayer::DrawMarquee(CanvasHolder& holder, const Rect& area) {
    if (autoScroll_.textVisible) {
        DrawMoved(holder, area, autoScroll_.textOffset);
    }
    if (autoScroll_.copyVisible) {
        DrawMoved(holder, area, autoScroll_.copyOffset);
    }
}

void RenderTaskTextLayer::DrawPluginText(CanvasHolder& holder, const Rect& area) {
    holder.Save();
    // The position in the paint is how far a text field has scrolled. Apply only its x here: the
    // plugin applies the y.
    holder.Translate(paint_.GetPosition().x, 0);
    // The text does not scroll here, so the fade function that DrawByPlugin installs leaves the
    // paint alone.
    DrawByPlugin(holder, area, /*offset=*/0);
    holder.Restore();
}

void RenderTaskTextLayer::DrawPlainText(CanvasHolder& holder) {
    for (const TextLine& line : textInfo_.GetLines()) {
        // The layout has chosen the lines that fade.
        DrawLine(holder, line, {line.leftOverflow, line.rightOverflow}, /*offset=*/0);
    }
}

void RenderTaskTextLayer::DrawRichText(CanvasHolder& holder) const {
    // One fade fits only runs that form a single line. Starts at 10, 60 and 0 mean a second line,
    // so those runs are drawn without a fade.
    if (AreRunsOrderedByX()) {
        DrawFadedRichRuns(holder, /*offset=*/0);
        return;
    }
    // The runs of a rich text are stored as lines.
    const std::vector<TextLine>& runs = textInfo_.GetLines();
    for (size_t i = 0; i < runs.size(); ++i) {
        holder.DrawText(textInfo_.GetPaint(i), runs[i].text, runs[i].x, runs[i].y,
                        runs[i].decoration);
    }
}

bool RenderTaskTextLayer::IsScrolling() const {
    // Both are needed: the scroll info stays stored when a new paint has another truncation mode.
    return paint_.GetTruncationMode() == QORPaint::MARQUEE && autoScroll_.scrolling;
}

bool RenderTaskTextLayer::AreRunsOrderedByX() const {
    // A run that starts further left than the run before it begins a new line.
    const std::vector<TextLine>& runs = textInfo_.GetLines();
    return std::is_sorted(runs.begin(), runs.end(),
                          [](const TextLine& a, const TextLine& b) { return a.x < b.x; });
}

void RenderTaskTextLayer::DrawMoved(CanvasHolder& holder, const Rect& area, float offset) {
    // The text and its copy each start from the unmoved canvas. With offsets of -200 and 150, the
    // copy would land at -50 if the first move were not undone.
    holder.Save();
    holder.Translate(offset, 0);
    if (plugin_ != nullptr) {
        DrawByPlugin(holder, area, offset);
    } else if (textInfo_.IsRichText()) {
        DrawFadedRichRuns(holder, offset);
    } else {
        DrawMovedLines(holder, offset);
    }
    holder.Restore();
}

void RenderTaskTextLayer::DrawByPlugin(CanvasHolder& holder, const Rect& area, float offset) {
    // The plugin reports x as it is before the move, so the offset is added to get the place in
    // the view.
    plugin_->SetFadeEffectExecutor([this, offset](float x, float width, QORPaint& paint) {
        if (IsScrolling()) {
            FadeOverflow(paint, GetOverflow(x + offset, width), offset);
        }
    });
    plugin_->OnRender(holder, area);
    // The function refers to this task, and the layout may keep the plugin for longer.
    plugin_->SetFadeEffectExecutor(nullptr);
}

void RenderTaskTextLayer::DrawMovedLines(CanvasHolder& holder, float offset) {
    for (const TextLine& line : textInfo_.GetLines()) {
        // The overflow that the layout stored does not follow the scrolling, so it is worked out
        // anew from the current offset.
        DrawLine(holder, line, GetOverflow(line.x + offset, line.width), offset);
    }
}

void RenderTaskTextLayer::DrawFadedRichRuns(CanvasHolder& holder, float offset) const {
    const std::vector<TextLine>& runs = textInfo_.GetLines();
    float left = runs.front().x;
    float right = left;
    for (const TextLine& run : runs) {
        left = std::min(left, run.x);
        right = std::max(right, run.x + run.width);
    }
    // All runs share the overflow of the whole text, so that the fade lies at the edges of the
    // view and not at the ends of each run. Runs from 0 to 300, moved by -50 in a view of 200,
    // overflow by 50 on both sides.
    const Overflow overflow = GetOverflow(left + offset, right - left);
    for (size_t i = 0; i < runs.size(); ++i) {
        const TextLine& run = runs[i];
        const float runLeft = run.x + offset;
        if (runLeft >= static_cast<float>(width_) || runLeft + run.width <= 0) {
            continue;  // the run is out of view
        }
        // The fade goes into a copy, because it holds only for this offset and must not stay in
        // the stored paint.
        QORPaint paint = textInfo_.GetPaint(i);
        FadeOverflow(paint, overflow, offset);
        holder.DrawText(paint, run.text, run.x, run.y, run.decoration);
    }
}

void RenderTaskTextLayer::DrawLine(CanvasHolder& holder, const TextLine& line,
                                   const Overflow& overflow, float offset) {
    paint_.SetSubpixel(true);
    // FadeOverflow leaves the shader untouched if nothing is cut off, so an old one would stay.
    paint_.SetShader(nullptr);  // removes the fade of the line before
    FadeOverflow(paint_, overflow, offset);
    holder.DrawText(paint_, line.text, line.x, line.y, line.decoration);
}

RenderTaskTextLayer::Overflow RenderTaskTextLayer::GetOverflow(float left, float width) const {
    // A line of width 235 at -25 in a view of 200 gives 25 and 10. A side that is not cut off
    // gives 0.
    return {std::max(-left, 0.0f), std::max(left + width - static_cast<float>(width_), 0.0f)};
}

void RenderTaskTextLayer::FadeOverflow(QORPaint& paint, const Overflow& overflow,
                                       float offset) const {
    const auto width = static_cast<float>(width_);
    // With at most half the view for each fade, the inner gradient stops cannot cross.
    const float maxFade = std::min(static_cast<float>(fadeBoundaryWidth_), width / 2);
    // The fade is no wider than what is cut off, so it grows gradually as a marquee starts to
    // move.
    const float leftFade = std::min(overflow.left, maxFade);
    const float rightFade = std::min(overflow.right, maxFade);
    // A view of width 0 ends here too, before the divisions by the width.
    if (leftFade < EPSILON && rightFade < EPSILON) {
        return;
    }
    // The shader gets full alpha, because drawing multiplies it by the alpha of the paint.
    const uint32_t opaque = paint.GetColor() | 0xFF000000;
    // Only the alpha differs from the opaque colour, so the text fades without changing its hue.
    // For a view of 200 with fades of 25 and 10, the stops are 0, 0.125, 0.95 and 1. A side
    // without a fade stays opaque up to its edge.
    const uint32_t transparent = paint.GetColor() & 0xFFFFFF;
    // On the moved canvas, the view begins at -offset.
    const QORLinearGradientShader shader(/*matrix=*/nullptr, {{-offset, 0}, {width - offset, 0}},
                                         {0, leftFade / width, 1 - rightFade / width, 1},
                                         {leftFade < EPSILON ? opaque : transparent, opaque, opaque,
                                          rightFade < EPSILON ? opaque : transparent},
                                         /*tileMode=*/0);
    paint.SetShader(&shader);
}

}  // namespace KIVO::QOR
