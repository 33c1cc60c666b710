#pragma once

#include <cstdint>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/text/paragraph/text_decorator_info.h"
#include "qorcoreui/task/i_layout_render_plugin.h"

namespace KIVO::QOR {

class ConstLayout;
struct LineInfo;
struct TextPart;
struct TextRunInfo;

/// Draws the lines of a ConstLayout.
///
/// The course of events: OnRender draws each line in view, from top to bottom. In a line, it draws
/// the backgrounds first, then the selection, then run by run the text with its shadow, and the
/// images. Underlines and strike-throughs come last, as bars. In a plain text, they are drawn along
/// with the letters instead.
///
/// The renderer reads the layout without a lock. So the render thread may use it only while the UI
/// thread waits.
class ConstLayoutRenderer : public ILayoutRenderPlugin {
public:
    /// If `layout` is null or has no paint, logs an error and never draws.
    explicit ConstLayoutRenderer(const ConstLayout* layout);

    void SetFadeEffectExecutor(FadeEffectExecutor executor) override;
    void SetSelection(uint32_t start, uint32_t end, Colors::RgbColor color) override;
    /// Draws the lines that lie in the area. Aligns the text in a view that has the size of the
    /// area, but always begins at y = 0.
    void OnRender(CanvasHolder& holder, const Rect& area) override;
    /// Draws the lines inside the clip of the canvas. Aligns the text in the area from the origin
    /// to the right and bottom edges of the clip. In a recording without a clip, draws all lines,
    /// and aligns them in an area that is as high as the text.
    void DrawInClip(CanvasHolder& holder);

private:
    /// A run and the place where it is drawn.
    struct PlacedRun {
        CanvasHolder& holder;
        const LineInfo& line;
        const TextRunInfo& run;
        Rect area;  // as high as the line
        float baseline;
    };

    /// Draws the lines between `visibleTop` and `visibleBottom`. Aligns the text in a view of this
    /// size.
    void DrawLines(CanvasHolder& holder, float viewWidth, float viewHeight, float visibleTop,
                   float visibleBottom);
    void DrawLine(CanvasHolder& holder, const LineInfo& line, float top);
    void DrawLineBackgrounds(CanvasHolder& holder, const LineInfo& line, float top);
    void DrawRunBackgrounds(CanvasHolder& holder, const LineInfo& line, float top) const;
    void DrawSelection(CanvasHolder& holder, const LineInfo& line, float top) const;
    void DrawDecorations(CanvasHolder& holder, const LineInfo& line);
    Rect GetArea(const LineInfo& line, const TextRunInfo& run, float top) const;

    void DrawRun(const PlacedRun& placed);
    void DrawTextRun(const PlacedRun& placed);
    void DrawTabRun(const PlacedRun& placed);
    /// Draws the image that replaces the run.
    void DrawReplaceRun(const PlacedRun& placed);
    void DrawText(const PlacedRun& placed, const TextPart& text);

    /// Sets `paint_` to the paint of the layout, without its shadow.
    void ResetPaint();
    /// Applies the styles of a rich text to `paint_`. Adds underlines and strike-throughs to
    /// `decorations_` instead. Does nothing for a plain text.
    void ApplyStyles(const PlacedRun& placed);
    /// Fades `paint_` out where a marquee is cut off.
    void Fade(const LineInfo& line);

    SharedDataPointer<const ConstLayout> layout_;
    uint32_t selectionStart_ = 0;
    uint32_t selectionEnd_ = 0;
    uint32_t selectionColor_ = 0;
    FadeEffectExecutor fadeExecutor_;

    float shift_ = 0;  // moves a single right-to-left line that is too wide, to show its start
    // These belong to the line that is being drawn.
    std::vector<const TextRunInfo*> runs_;  // from left to right
    std::vector<TextDecoratorInfo> decorations_;
    QORPaint paint_;  // of the run that is being drawn
};

}  // namespace KIVO::QOR
