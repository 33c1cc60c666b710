#include "qor/text/rich/interactive_styles.h"

#include "base/fire.h"

namespace KIVO::QOR {

void LinkRichStyle::UpdatePaint(QORPaint& paint) const {
    paint.SetColor(linkColor_);
    paint.SetUnderline(true);
    paint.SetDecorationColor(linkColor_);
}

void UrlRichStyle::SetLinkColor(uint32_t argb) {
    linkColor_ = argb;
    customColor_ = true;
}

bool TouchRichStyle::OnTouch(const UIComponent* component, const TouchEvent& event) const {
    return Fire(onTouch_, component, event);
}

}  // namespace KIVO::QOR
