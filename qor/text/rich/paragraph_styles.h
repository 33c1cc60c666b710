#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "qor/text/rich/rich_style.h"
#include "qor/text/rich/rich_style_capabilities.h"

// The styles that apply to whole paragraphs. Lengths are in pixels, and colours are ARGB. For
// `indents`, `tabStops` and `defaultTabStop`, see the getters in rich_style_capabilities.h.

namespace KIVO::QOR {

class AlignmentRichStyle : public RichStyle, public AlignmentCapability {
public:
    explicit AlignmentRichStyle(uint32_t alignment)
        : RichStyle(TypeID::ALIGNMENT, PARAGRAPH | ALIGNMENT), AlignmentCapability(alignment) {}
};

class IndentRichStyle : public RichStyle, public IndentsCapability {
public:
    explicit IndentRichStyle(std::vector<uint32_t> indents)
        : RichStyle(TypeID::INDENT, PARAGRAPH | INDENTS), IndentsCapability(std::move(indents)) {}

    void SetIndents(std::vector<uint32_t> indents) { indents_ = std::move(indents); }
};

class LineHeightRichStyle : public RichStyle, public UpdateLineHeightCapability {
public:
    /// Sets the height of each line. If `scale` is true, all font metrics change in proportion. If
    /// it is false, only the leading changes. A height of 0 changes nothing.
    LineHeightRichStyle(bool scale, float lineHeight)
        : RichStyle(TypeID::LINE_HEIGHT, PARAGRAPH | UPDATE_LINE_HEIGHT),
          lineHeight_(lineHeight),
          scale_(scale) {}

    void UpdateLineHeight(QORPaint::FontMetrics& metrics) const override;
    float GetLineHeight() const { return lineHeight_; }
    bool IsScale() const { return scale_; }

private:
    float lineHeight_;
    bool scale_;
};

class LineBackgroundRichStyle : public RichStyle, public CustomDrawLineBGCapability {
public:
    explicit LineBackgroundRichStyle(uint32_t color)
        : RichStyle(TypeID::LINE_BACKGROUND, PARAGRAPH | LINE_BACKGROUND), color_(color) {}

    void CustomDrawLineBG(CanvasHolder& canvas, QORPaint& paint, const Rect& line) const override;
    uint32_t GetColor() const { return color_; }

private:
    uint32_t color_;
};

class TabStopsRichStyle : public RichStyle, public TabStopCapability {
public:
    TabStopsRichStyle(std::vector<uint32_t> tabStops, uint32_t defaultTabStop)
        : RichStyle(TypeID::TAB_STOPS, PARAGRAPH | TAB_STOP),
          TabStopCapability(std::move(tabStops), defaultTabStop) {}
    explicit TabStopsRichStyle(uint32_t defaultTabStop) : TabStopsRichStyle({}, defaultTabStop) {}
};

/// Indents like an IndentRichStyle, and can draw a dot before the first line. The engine itself
/// does not call CustomDraw, so its texts have no dots.
class BulletRichStyle : public RichStyle, public IndentsCapability, public CustomDrawCapability {
public:
    /// The dot has the colour of the text.
    BulletRichStyle(std::vector<uint32_t> indents, uint32_t radius)
        : RichStyle(TypeID::BULLET, PARAGRAPH | INDENTS | CUSTOM_DRAW),
          IndentsCapability(std::move(indents)),
          radius_(radius) {}
    BulletRichStyle(std::vector<uint32_t> indents, uint32_t color, uint32_t radius)
        : BulletRichStyle(std::move(indents), radius) {
        color_ = color;
        hasColor_ = true;
    }

    void CustomDraw(CanvasHolder& canvas, QORPaint& paint, bool firstLine,
                    const QORPaint::FontMetrics& metrics, const QORPoint& point) const override;
    uint32_t GetColor() const { return color_; }
    bool HasColor() const { return hasColor_; }
    uint32_t GetRadius() const { return radius_; }

private:
    uint32_t color_ = 0;
    uint32_t radius_;
    bool hasColor_ = false;
};

}  // namespace KIVO::QOR
