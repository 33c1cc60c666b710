#include "qor/text/rich/interactive_styles.h"

#include "base/call_if_set.h"

namespace KIVO::QOR {

void LinkRichStyle::UpdatePaint(QORPaint& paint) const {
    // Without a component, nothing has set the link colour yet: the text keeps its own colour.
    const uint32_t color = linkColor_ != 0 || hasOwnColor_ ? linkColor_ : paint.GetColor();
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
