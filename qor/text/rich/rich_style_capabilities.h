#pragma once

#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "base/call_if_set.h"
#include "qorcoreui_adapter/geometry/qor_point.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

// What rich styles can do. The class of a style derives from RichStyle, and from the interface of
// each capability that it has. A style is set on a range of a text: "its characters" are those in
// this range, and "its lines" and "its paragraphs" contain them.

namespace KIVO::QOR {

class CanvasHolder;
class RichStyle;
class TouchEvent;
class UIComponent;

/// Changes the paint of its characters.
class UpdatePaintCapability {
public:
    virtual ~UpdatePaintCapability() = default;
    virtual void UpdatePaint(QORPaint& paint) const = 0;
};

/// Aligns its paragraphs.
class AlignmentCapability {
public:
    explicit AlignmentCapability(uint32_t alignment) : alignment_(alignment) {}
    virtual ~AlignmentCapability() = default;
    /// Returns a text alignment like that of a QORPaint.
    uint32_t GetAlignment() const { return alignment_; }

private:
    uint32_t alignment_;
};

/// Changes the height of its lines.
class UpdateLineHeightCapability {
public:
    virtual ~UpdateLineHeightCapability() = default;
    virtual void UpdateLineHeight(QORPaint::FontMetrics& metrics) const = 0;
};

/// Indents the lines of its paragraphs.
class IndentsCapability {
public:
    explicit IndentsCapability(std::vector<uint32_t> indents) : indents_(std::move(indents)) {}
    virtual ~IndentsCapability() = default;
    /// Returns one indent for each line, in pixels. Paragraph layout uses the last one for all
    /// further lines.
    const std::vector<uint32_t>& GetIndents() const { return indents_; }

protected:
    std::vector<uint32_t> indents_;
};

/// Draws something before a line. `point` is the start of the line on its baseline. The engine
/// itself does not call this.
class CustomDrawCapability {
public:
    virtual ~CustomDrawCapability() = default;
    virtual void CustomDraw(CanvasHolder& canvas, QORPaint& paint, bool firstLine,
                            const QORPaint::FontMetrics& metrics, const QORPoint& point) const = 0;
};

/// Replaces its characters by an object.
class ReplaceMentCapability {
public:
    /// The position of the object in its line. Any other value means ALIGN_TOP.
    enum ImageAlign : uint8_t { ALIGN_TOP, ALIGN_CENTER, ALIGN_BASELINE, ALIGN_BOTTOM };

    virtual ~ReplaceMentCapability() = default;
    virtual uint32_t GetWidth() const = 0;
    virtual uint32_t GetHeight() const = 0;
    virtual uint8_t GetImageAlign() const = 0;
};

/// Draws the object that replaces its characters. `point` is its left end on the baseline.
class ReplaceDrawCapability {
public:
    virtual ~ReplaceDrawCapability() = default;
    virtual void ReplaceDraw(CanvasHolder& canvas, const QORPaint::FontMetrics& metrics,
                             const QORPoint& point) const = 0;
};

/// Draws the background of a line. Leaves `paint` unchanged.
class CustomDrawLineBGCapability {
public:
    virtual ~CustomDrawLineBGCapability() = default;
    virtual void CustomDrawLineBG(CanvasHolder& canvas, QORPaint& paint,
                                  const Rect& line) const = 0;
};

/// Has the tab stops of its paragraphs, in pixels.
class TabStopCapability {
public:
    TabStopCapability(std::vector<uint32_t> tabStops, uint32_t defaultTabStop)
        : tabStops_(std::move(tabStops)), defaultTabStop_(defaultTabStop) {}
    virtual ~TabStopCapability() = default;
    const std::vector<uint32_t>& GetTabStops() const { return tabStops_; }
    /// After the last listed stop, there is one at each multiple of this distance.
    uint32_t GetDefaultTabStop() const { return defaultTabStop_; }

private:
    std::vector<uint32_t> tabStops_;
    uint32_t defaultTabStop_;
};

/// Makes its characters a link.
class OnClickCapability {
public:
    using Callback = std::function<void(const UIComponent*)>;

    virtual ~OnClickCapability() = default;

    void OnClick(const UIComponent* component) const { CallIfSet(onClick_, component); }
    void SetOnClickCallback(Callback callback) { onClick_ = std::move(callback); }

    uint32_t GetLinkColor() const { return linkColor_; }
    /// Called by the component that shows the text, with its colour for links. Does nothing if the
    /// style has a colour of its own.
    void SetDefaultLinkColor(uint32_t argb) {
        if (!hasOwnColor_) {
            linkColor_ = argb;
        }
    }

protected:
    bool HasLinkColor() const { return linkColor_ != 0 || hasOwnColor_; }

    uint32_t linkColor_ = 0;    // ARGB; 0 until a component or the style itself sets it
    bool hasOwnColor_ = false;  // set if `linkColor_` is not that of a component

private:
    Callback onClick_;
};

/// Receives the touches on its characters.
class OnTouchCapability {
public:
    using Callback = std::function<bool(const UIComponent*, const TouchEvent&)>;

    virtual ~OnTouchCapability() = default;
    /// Returns whether the touch was consumed.
    virtual bool OnTouch(const UIComponent* component, const TouchEvent& event) const = 0;

protected:
    Callback onTouch_;
};

/// Each function returns null if `style` is null or does not have the capability.
namespace RichStyleUtils {

UpdatePaintCapability* CastToUpdatePaint(RichStyle* style);
AlignmentCapability* CastToAlignment(RichStyle* style);
UpdateLineHeightCapability* CastToUpdateLineHeight(RichStyle* style);
IndentsCapability* CastToIndents(RichStyle* style);
CustomDrawCapability* CastToCustomDraw(RichStyle* style);
ReplaceMentCapability* CastToReplaceMent(RichStyle* style);
ReplaceDrawCapability* CastToReplaceDraw(RichStyle* style);
CustomDrawLineBGCapability* CastToCustomDrawLineBG(RichStyle* style);
TabStopCapability* CastToTabStop(RichStyle* style);
OnClickCapability* CastToOnClick(RichStyle* style);
OnTouchCapability* CastToOnTouch(RichStyle* style);

}  // namespace RichStyleUtils

}  // namespace KIVO::QOR
