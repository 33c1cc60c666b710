#pragma once

#include <string>
#include <utility>

#include "qor/text/rich/character_styles.h"

// The styles that call a listener.

namespace KIVO::QOR {

/// Underlined text in the link colour, which calls a listener when it is clicked.
class LinkRichStyle : public PaintRichStyle, public OnClickCapability {
public:
    void UpdatePaint(QORPaint& paint) const override;

protected:
    explicit LinkRichStyle(TypeID type)
        : PaintRichStyle(type, AFFECT_METRICS | DECORATION | ON_CLICK) {}
};

class ClickRichStyle : public LinkRichStyle {
public:
    ClickRichStyle() : LinkRichStyle(TypeID::CLICK) {}
};

/// A link with an address. It is up to the listener to open that.
class UrlRichStyle : public LinkRichStyle {
public:
    explicit UrlRichStyle(std::u16string url) : LinkRichStyle(TypeID::URL), url_(std::move(url)) {}

    const std::u16string& GetUrl() const { return url_; }
    /// Gives the link a colour of its own, which replaces that of the component.
    void SetLinkColor(uint32_t argb);

private:
    std::u16string url_;
};

/// Passes the touches on its text to a callback.
class TouchRichStyle : public RichStyle, public OnTouchCapability {
public:
    TouchRichStyle() : RichStyle(TypeID::TOUCH, ON_TOUCH) {}

    /// Returns false if there is no callback.
    bool OnTouch(const UIComponent* component, const TouchEvent& event) const override;
    void SetOnTouchCallback(Callback callback) { onTouch_ = std::move(callback); }
};

}  // namespace KIVO::QOR
