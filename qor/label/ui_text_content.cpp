// The source of a text component, and how the shown text is made from it.
#include "base/call_if_set.h"
#include "qor/accessibility/accessibility_client.h"
#include "qor/device/barrierfree_records.h"
#include "qor/editing/input_filter.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/label/text_conversion.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/text/bidi/bidi_utils.h"
#include "qor/text/rich/rich_text.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

// The source. ------------------------------------------------------------------------------------

const std::u16string& UIText::GetText() const {
    static const std::u16string NO_TEXT;
    if (!isRichText_) {
        return text_;
    }
    return richText_ ? richText_->GetText() : NO_TEXT;
}

std::wstring UIText::GetWstrText() const {
    return TextUtils::U16ToWstring(GetText());
}

const std::u16string& UIText::GetDisplayText() const {
    return textLayer_->GetText();
}

void UIText::SetText(const std::u16string& text) {
    if (!isRichText_ && text == text_) {
        TEXT_TRACE("same text.");
        return;
    }
    isRichText_ = false;
    richText_ = nullptr;
    const std::u16string oldText = std::exchange(text_, text);
    if (autoFontSize_) {
        textLayer_->SetTextSize(textSize_);  // the next automatic sizing tries this size first
    }
    const uint32_t oldLength = shownLength_;
    ResetToNewSource();
    ReportNewSource(oldLength, /*observedOldLength=*/static_cast<uint32_t>(oldText.size()),
                    oldText);
}

void UIText::SetText(const std::wstring& text) {
    SetText(TextUtils::WstringToU16(text));
}

void UIText::SetRichText(RichText* richText) {
    if (richText == nullptr) {
        return;
    }
    if (richText == richText_.Get()) {
        TEXT_TRACE("Same rich text : %d", richText->Length());
    } else {
        TEXT_TRACE("Different rich text: %d", richText->Length());
    }
    isRichText_ = true;
    richText_ = richText;
    // Reported as the old text, which is not known: a rich text may have changed in place.
    const std::u16string newText = GetText();
    const uint32_t oldLength = shownLength_;
    ResetToNewSource();
    ReportNewSource(oldLength, /*observedOldLength=*/Length(), /*oldText=*/newText);
}

void UIText::ResetToNewSource() {
    const bool hasLinks = PropagateLinkColor();
    OnTextUpdateInternal();
    if (IsTextSelectable() || IsEditable()) {
        TEXT_TRACE("selection clear when set text: %d", GetCursorPosition());
        SetSelectText(0, 0);
    }
    if (hasLinks) {
        SetHyperLinkClickable(true);
    } else {
        SetTakesClicks(FOR_CONTENT, /*on=*/false);
    }
}

void UIText::ReportNewSource(uint32_t oldLength, uint32_t observedOldLength,
                             const std::u16string& oldText) {
    const int length = static_cast<int>(Length());
    // First the editor, then the observers: an observer may change the text again. The editor only
    // notes the change, and reports it to the input method later.
    NotifyEditorOfTextChange(/*start=*/0, static_cast<int>(oldLength), length);
    NotifyTextObservers(/*start=*/0, observedOldLength, length);
    SendBarrierfreeEventOnTextChange(oldText, length);
}

void UIText::SetHint(const std::u16string& hint) {
    if (hint == *hint_) {
        return;
    }
    hint_.Edit() = hint;
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->CheckEditingTextChange();  // reports earlier changes now, not with the next frame
    }
    OnTextUpdateInternal();
}

void UIText::SetTextConversion(ConversionType type) {
    if (type == conversionType_) {
        return;
    }
    StoreConversion(type);
    OnTextUpdateInternal();
}

void UIText::StoreConversion(ConversionType type) {
    conversionType_ = type;
    isAllUppercase_ = type == ConversionType::UPPER_CASE;
}

void UIText::SetHyperLinkClickable(bool clickable) {
    hyperLinkClickable_ = clickable;
    SetTakesClicks(FOR_CONTENT, clickable);
}

// From the source to the text layer. -------------------------------------------------------------

void UIText::OnTextUpdateInternal() {
    ShowSource();
    scrollsToCursorAfterLayout_ = true;
}

void UIText::ShowSource() {
    DoInputFilter();
    if (richText_) {
        TEXT_TRACE("set rich text");
        DoRichTextConversion();
        textLayer_->SetRichText(displayRichText_.get());
    } else {
        TEXT_TRACE("set normal text");
        textLayer_->SetText(DoTextConversion());
    }
    shownLength_ = Length();
    RequestLayout();
    OnStateColorUpdateInternal();  // the hint may be shown or hidden now
}

void UIText::DoInputFilter() {
    TEXT_TRACE("[%s] inputFilters_.size()=%d", GetDescription(),
               static_cast<int>(inputFilters_->size()));
    for (const SharedDataPointer<InputFilter>& filter : *inputFilters_) {
        TEXT_TRACE("inputFilters_[%td].NativePtr=%p", &filter - inputFilters_->data(),
                   static_cast<void*>(filter.Get()));
        if (!filter) {
            continue;
        }
        // Each filter may change the length. A rich text that was destroyed is not filtered.
        const StringIndex whole{0, static_cast<int32_t>(Length())};
        if (richText_) {
            filter->Filter(*richText_, whole, /*dest=*/RichText(), /*destRange=*/{});
        } else if (!isRichText_) {
            filter->Filter(text_, whole, /*dest=*/{}, /*destRange=*/{});
        }
    }
}

template <typename Text>
void UIText::Convert(Text& text) const {
    if (conversionType_ == ConversionType::PASSWORD) {
        TEXT_TRACE(" TextConversion::PasswordConvert(text_)");
        TextConversion::PasswordConvert(text);
    }
    if (conversionType_ == ConversionType::UPPER_CASE) {
        TEXT_TRACE(" TextConversion::UpperCaseConvert(text_)");
        TextConversion::UpperCaseConvert(text, /*locale=*/"");
    }
    if (singleLine_ || conversionType_ == ConversionType::SINGLE_LINE) {
        TEXT_TRACE(" TextConversion::SingleLineConvert(text_)");
        TextConversion::SingleLineConvert(text);
    }
    if (conversionType_ == ConversionType::CRLF_TO_LF) {
        TEXT_TRACE(" TextConversion::CRLF2LFConvert(text_)");
        TextConversion::CRLF2LFConvert(text);
    }
}

std::u16string UIText::DoTextConversion() const {
    std::u16string shown = GetText();
    if (shown.empty()) {
        return *hint_;
    }
    Convert(shown);
    return shown;
}

void UIText::DoRichTextConversion() {
    if (displayRichText_ == nullptr) {
        TEXT_TRACE("new displayRichText_");
        displayRichText_ = std::make_unique<RichText>();
    } else {
        TEXT_TRACE("displayRichText_ = richText_  displayRichText_->Leng()=%d",
                   static_cast<int>(displayRichText_->Length()));
    }
    *displayRichText_ = *richText_;
    if (richText_->Length() == 0) {
        TEXT_TRACE("richText_->Length() == 0 , need display hint");
        displayRichText_->Insert(0, *hint_);
    } else {
        TEXT_TRACE("Start RichText Conversion");
        Convert(*displayRichText_);
    }
}

// Reporting a change. ----------------------------------------------------------------------------

void UIText::AddTextObserver(std::shared_ptr<TextObserver> observer) {
    if (observer != nullptr) {
        textObservers_.Edit().push_back(std::move(observer));
        ResumeTextUpdates();  // a clock out of view may have stopped updating its text
    }
}

void UIText::ResumeTextUpdates() {
    textLayer_->Invalidate();
}

void UIText::NotifyTextObservers(uint32_t start, uint32_t before, int count) {
    if (textObservers_->empty()) {
        return;
    }
    // Copies, because an observer may change the text and the list of observers.
    const std::u16string text = GetText();
    const auto observers = *textObservers_;
    for (const auto& observer : observers) {
        if (observer->enabled_) {
            CallIfSet(observer->onTextChanged_, text, start, before, count);
        }
    }
}

void UIText::SendBarrierfreeEventOnTextChange(const std::u16string& oldText, uint32_t addedCount) {
    // Outside a scene, where texts are often set for the first time, there is no accessibility
    // service.
    if (!IsAddedToScene() || !AccessibilityClient::GetInstance()->IsEnable()) {
        return;
    }
    auto event = std::make_unique<BarrierfreeEvent>();
    event->type = BarrierfreeEvent::TEXT_CHANGED;
    event->index = 0;
    event->beforeText = TextUtils::U16ToWstring(oldText);
    event->removedCount = static_cast<int32_t>(oldText.size());
    event->addedCount = static_cast<int32_t>(addedCount);
    SendBarrierfreeEvent(event, /*force=*/false);
}

// Password types and direction. ------------------------------------------------------------------

bool UIText::IsPasswordTextInputType(unsigned type) {
    switch (type & (INPUT_CLASS_MASK | INPUT_VARIATION_MASK)) {
        case INPUT_CLASS_NUMBER | INPUT_VARIATION_NUMBER_PASSWORD:
        case INPUT_CLASS_TEXT | INPUT_VARIATION_TEXT_PASSWORD:
        case INPUT_CLASS_TEXT | INPUT_VARIATION_TEXT_WEB_PASSWORD:
            return true;
        default:
            return (type & INPUT_CLASS_MASK) == INPUT_CLASS_PASSWORD;
    }
}

bool UIText::IsTextRtl() const {
    return !IsPasswordTextInputType(textInputType_) &&
           BidiAnalyzer::IsRtl(textLayer_->GetBidiStrategy(), GetText(), /*locale=*/"");
}

bool UIText::IsFirstCharRTL() const {
    const std::u16string& text = GetText().empty() ? *hint_ : GetText();
    if (text.empty()) {
        return IsLayoutRtl();
    }
    std::vector<uint8_t> levels(text.size());
    BidiUtils(std::wstring(text.begin(), text.end())).GetLevels(levels.data());
    return levels.front() == 1;  // a right-to-left letter; a number before such letters has 2
}

}  // namespace KIVO::QOR
