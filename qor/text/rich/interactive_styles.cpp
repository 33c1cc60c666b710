#include "qor/text/rich/interactive_styles.h"

#include "base/call_if_set.h"

namespace KIVO::QOR {

void LinkRichStyle::UpdatePaint(QORPaint& paint) const {
    // Until a component or the style itself has set a link colour, the link has the colour of the
    // text around it.
    const uint32_t color = HasLinkColor() ? linkColor_ : paint.GetColor();
    paint.SetColor(color);
    paint.SetUnderline(true);
    paint.SetDecorationColor(color);
}

void UrlRichStyle::SetLinkColor(uint32_t argb) {
    linkColor_ = argb;
    hasOwnColor_ = true;
}

bool TouchRichStyle::OnTouch(const UIComponent* component, const TouchEvent& event) const {
    return CallIfSet(onTouch_, component, event);
}

}  // namespace KIVO::QOR
