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

/// Draws the lines of a ConstLayout: backgrounds, the selection, run by run the text with its
/// shadow and images, and then the bars of underlines and strike-throughs.
///
/// It reads the layout without a lock: on the render thread only while the UI thread waits.
class ConstLayoutRenderer : public ILayoutRenderPlugin {
public:
    /// A null layout, or one without a paint, is logged; the renderer never draws then.
    explicit ConstLayoutRenderer(const ConstLayout* layout);

    void SetFadeEffectExecutor(FadeEffectExecutor executor) override;
    void SetSelection(uint32_t start, uint32_t end, Colors::RgbColor color) override;
    /// Aligns the text vertically in the area, and leaves out the lines above and below it.
    void OnRender(CanvasHolder& holder, const Rect& area) override;
    /// Draws the lines that meet the canvas' clip. The text stands as in an area that reaches from
    /// the origin to the clip's right and bottom; in a recording without a clip, in one of its own
    /// height.
    void DrawInClip(CanvasHolder& holder);

private:
    /// A run in its place.
    struct PlacedRun {
        CanvasHolder& holder;
        const LineInfo& line;
        const TextRunInfo& run;
        Rect area;  // as high as the line
        float baseline;
    };

    /// Draws the lines that meet the heights between `from` and `to`, in a view of that size.
    void DrawLines(CanvasHolder& holder, float viewWidth, float viewHeight, float from, float to);
    void DrawLine(CanvasHolder& holder, const LineInfo& line, float top);
    void DrawLineBackgrounds(CanvasHolder& holder, const LineInfo& line, float top);
    void DrawBackgrounds(CanvasHolder& holder, const LineInfo& line, float top) const;
    void DrawSelection(CanvasHolder& holder, const LineInfo& line, float top) const;
    void DrawDecorations(CanvasHolder& holder, const LineInfo& line);
    Rect GetArea(const LineInfo& line, const TextRunInfo& run, float top) const;

    void DrawRun(const PlacedRun& placed);
    void DrawTextRun(const PlacedRun& placed);
    void DrawTabRun(const PlacedRun& placed);
    void DrawReplaceRun(const PlacedRun& placed);
    void DrawText(const PlacedRun& placed, const TextPart& text);

    /// Makes the working paint that of the layout, without its shadow.
    void ResetPaint();
    /// Also adds the lines of the paint and the styles to the decorations of a rich text.
    void ApplyStyles(const PlacedRun& placed);
    void Fade(const LineInfo& line);

    SharedDataPointer<const ConstLayout> layout_;
    uint32_t selectionStart_ = 0;
    uint32_t selectionEnd_ = 0;
    uint32_t selectionColor_ = 0;
    FadeEffectExecutor fadeExecutor_;

    QORPaint paint_;  // of the run that is being drawn
    // The line that is being drawn:
    std::vector<const TextRunInfo*> runs_;  // from left to right
    std::vector<TextDecoratorInfo> decorations_;
    float shift_ = 0;  // from where the layout has it
};

}  // namespace KIVO::QOR
