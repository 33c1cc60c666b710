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

/// Draws a text: the lines of a TextInfo or, once a render plugin is set, what the plugin draws.
/// The view of the text is the task's area. A marquee is drawn up to twice: as the text that
/// scrolls through the view and as the copy that follows it, see AutoScrollInfo.
class RenderTaskTextLayer : public RenderTask {
public:
    static std::unique_ptr<RenderTaskTextLayer> Create();

    void SetTextInfo(const TextInfo& info);
    /// Null only logs an error.
    void SetRenderPlugin(std::shared_ptr<ILayoutRenderPlugin> plugin);
    void SetAutoScrollInfo(const AutoScrollInfo& info);
    /// Selects the text between two offsets into it. Only a plugin shows a selection: without one,
    /// this only logs an error.
    void SetSelection(uint32_t start, uint32_t end, Colors::RgbColor color);

    /// Stores the text that the lines or the plugin show. The task does not use it: UITextLayer
    /// compares it with the next text.
    void SetText(const std::u16string& text);
    const std::u16string& GetText() const { return text_; }
    /// Sets the paint of plain text. Text of any kind scrolls only if the truncation mode of this
    /// paint is MARQUEE.
    void SetPaint(const QORPaint& paint);
    const QORPaint& GetPaint() const { return paint_; }
    /// Sets over how many pixels a text fades out where the view cuts it off. 0 turns fading off,
    /// and more than half the view counts as half. A plugin's text and a rich text of several lines
    /// fade only while they scroll.
    void SetFadeBoundaryWidth(int width);
    int GetFadeBoundaryWidth() const { return fadeBoundaryWidth_; }

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    /// How much of a text is cut off at each edge of its view, in pixels.
    struct Overflow {
        float left;
        float right;
    };

    bool IsScrolling() const;
    /// Returns whether no run starts further left than the one before it. That is so in a single
    /// line, but also in several lines that have one run each and start at the same x.
    bool AreRunsOrderedByX() const;
    void OnDrawText(CanvasHolder& holder, const Rect& area);
    void DrawMarquee(CanvasHolder& holder, const Rect& area);

    // These functions draw a text that is no marquee.

    void DrawPluginText(CanvasHolder& holder, const Rect& area);
    void DrawPlainText(CanvasHolder& holder);
    void DrawRichText(CanvasHolder& holder) const;

    // `offset` is how far a marquee has moved to the right, in pixels. It is 0 for a text that does
    // not scroll. DrawMoved moves the canvas by `offset`, and the other functions draw on the moved
    // canvas.

    /// Draws a marquee's text, or the copy that follows it.
    void DrawMoved(CanvasHolder& holder, const Rect& area, float offset);
    void DrawByPlugin(CanvasHolder& holder, const Rect& area, float offset);
    void DrawMovedLines(CanvasHolder& holder, float offset);
    void DrawFadedRichRuns(CanvasHolder& holder, float offset) const;
    /// Draws a line of plain text, which fades where it is cut off.
    void DrawLine(CanvasHolder& holder, const TextLine& line, const Overflow& overflow,
                  float offset);

    /// Returns the overflow of a text that starts at `left` in the view.
    Overflow GetOverflow(float left, float width) const;
    /// Makes the paint fade towards the edges of the view that cut off some text.
    void FadeOverflow(QORPaint& paint, const Overflow& overflow, float offset) const;

    TextInfo textInfo_;
    std::shared_ptr<ILayoutRenderPlugin> plugin_;
    AutoScrollInfo autoScroll_;
    int fadeBoundaryWidth_ = 0;
    std::u16string text_;
    QORPaint paint_;
};

}  // namespace KIVO::QOR
