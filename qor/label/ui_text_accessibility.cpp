// What a text component reports to accessibility services.
#include "qor/device/barrierfree_records.h"
#include "qor/label/ui_text.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

void UIText::InitBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIComponent::InitBarrierfreeEventImpl(event);
    event.password = IsPasswordTextInputType(textInputType_);
}

void UIText::FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIComponent::FillDispatchBarrierfreeEventImpl(event);
    event.AddText(TextUtils::U16ToWstring(GetBarrierfreeText()));
}

void UIText::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    UIComponent::InitBarrierfreeNodeInfoImpl(info);
    info.text = TextUtils::U16ToWstring(GetBarrierfreeText());
    info.hint = TextUtils::U16ToWstring(*hint_);
    info.password = IsPasswordTextInputType(textInputType_);
    info.inputType = textInputType_;
    info.maxTextLength = maxCharacters_;
    info.editable = editable_;
    info.scrollable = scrollable_;
    info.focusable = true;  // a screen reader stops at every text, even if Tab does not
}

}  // namespace KIVO::QOR
