#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "qorcoreui/task/auto_scroll_info.h"
#include "qorcoreui/task/i_layout_render_plugin.h"
#include "qorcoreui/task/text_info.h"
#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

/// How much there is of something at either edge of a view.
struct EdgeWidths {
    float left;
    float right;
};

/// Draws a text: lines that were laid out before, or, once it has a plugin, what the plugin draws.
/// A text that moves through its view is drawn twice, and text fades out where it is cut off.
class RenderTaskTextLayer : public RenderTask {
public:
    static std::unique_ptr<RenderTaskTextLayer> Create();

    void SetTextInfo(const TextInfo& info);
    /// Null is logged and refused.
    void SetRenderPlugin(std::shared_ptr<ILayoutRenderPlugin> plugin);
    void SetAutoScrollInfo(const AutoScrollInfo& info);
    /// Offsets into the text of the plugin; without one it is logged and refused.
    void SetSelection(uint32_t start, uint32_t end, Colors::RgbColor color);

    /// The text that the lines or the plugin were made from.
    void SetText(const std::u16string& text);
    const std::u16string& GetText() const { return text_; }
    /// The paint of plain text. Its truncation mode also tells whether the text may move.
    void SetPaint(const QORPaint& paint);
    const QORPaint& GetPaint() const { return paint_; }
    /// How far text fades, in pixels; 0 for not at all.
    void SetFadeBoundaryWidth(int width);
    int GetFadeBoundaryWidth() const { return fadeBoundaryWidth_; }

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    bool IsScrolling() const;
    /// True for runs that stand side by side, and for left-aligned lines.
    bool NoLineStartsFurtherLeft() const;
    void OnDrawText(CanvasHolder& holder, const Rect& area);
    /// The text moved by `offset`, through whichever of the next three ways applies.
    void DrawCopy(CanvasHolder& holder, const Rect& area, float offset);
    void DrawByPlugin(CanvasHolder& holder, const Rect& area, float offset);
    void DrawMovedLines(CanvasHolder& holder, float offset);
    void DrawRichLinesInARow(CanvasHolder& holder, float offset) const;
    /// Plain text that is moved by `offset` and cut off by so much.
    void DrawLine(CanvasHolder& holder, const TextLine& line, const EdgeWidths& cut, float offset);

    /// Fades a line of the plugin's, in the copy that is moved by `offset`.
    void BuildFadeEffect(float x, float width, float offset, QORPaint& paint) const;
    /// How much of a text is cut off. That is where it fades, whichever way it runs or is aligned.
    EdgeWidths GetOverhang(float start, float width) const;
    /// Makes a paint fade towards those edges of the view, for a text that is moved by `offset`.
    void SetShader(QORPaint& paint, const EdgeWidths& cut, float offset) const;

    TextInfo textInfo_;
    std::shared_ptr<ILayoutRenderPlugin> plugin_;
    AutoScrollInfo autoScroll_;
    int fadeBoundaryWidth_ = 0;
    std::u16string text_;
    QORPaint paint_;
};

}  // namespace KIVO::QOR
