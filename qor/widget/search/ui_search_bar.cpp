#include "qor/widget/search/ui_search_bar.h"

#include <algorithm>
#include <memory>

#include "base/call_if_set.h"
#include "qor/editing/ui_text_field.h"
#include "qor/widget/image/ui_image.h"

namespace KIVO::QOR {

namespace {

void Show(const SharedDataPointer<UIComponent>& part, bool shown) {
    if (part) {
        part->SetVisibility(shown ? UIComponent::VISIBLE : UIComponent::HIDDEN);
    }
}

/// Returns an exact spec: the preferred size, if `spec` allows it.
uint32_t GetExactSpec(uint32_t spec, int preferred) {
    const uint32_t mode = MeasureSpec::GetMode(spec);
    if (mode == MeasureSpec::EXACTLY) {
        return spec;
    }
    return MeasureSpec::Make(
        mode == MeasureSpec::AT_MOST ? std::min(MeasureSpec::GetSize(spec), preferred) : preferred,
        MeasureSpec::EXACTLY);
}

}  // namespace

UISearchBar::UISearchBar() {
    SetClassName("UISearchBar");
    UIDirectionalLayout::SetOrientation(UILayoutManager::HORIZONTAL);
}

// The parts. --------------------------------------------------------------------------------------

void UISearchBar::SetSearchText(UITextField* field) {
    if (field != nullptr) {
        field_ = field;
    }
}

void UISearchBar::SetSearchIcon(UIImage* icon) {
    if (icon != nullptr) {
        searchIcon_ = icon;
    }
}

void UISearchBar::SetButton(Link& link, UIImage* button) {
    if (button != nullptr) {
        link = button;
        button->SetClickable(true);
    }
}

UITextField* UISearchBar::GetField() const {
    // A text field that is being destroyed still loses the focus and leaves its parent. By then it
    // is only a plain component.
    return field_ && !field_->IsBeingDestroyed() ? static_cast<UITextField*>(field_.Get())
                                                 : nullptr;
}

void UISearchBar::InitSearchBar() {
    if (!HasMainParts() || !closeButton_ || !submitButton_) {
        return;
    }
    // UpdateTextColor sets the final colour. Colour observers of the field may rely on getting
    // black first.
    GetField()->SetTextColor(Colors::RgbPalette::Black());
    GetField()->SetTextAlignment(UIText::ALIGN_VERTICAL_CENTER);
    ListenToParts();
    UpdateTextSize();
    UpdateTextColor();
    UpdateQueryHint();
    ConfigureParts();
    UpdateComponentsVisibility(iconifiedByDefault_);
}

void UISearchBar::ListenToParts() {
    // The parts keep these functions, and may outlive the bar.
    const auto whileBarExists = [this](auto function) {
        return [bar = SharedDataPointer<UISearchBar>(this), function](const auto&... arguments) {
            if (bar) {
                function(arguments...);
            }
        };
    };
    const auto observer = std::make_shared<UIText::TextObserver>();
    observer->onTextChanged_ =
        whileBarExists([this](const std::u16string& text, auto...) { OnTextChanged(text); });
    GetField()->AddTextObserver(observer);
    field_->SetOnFocusChangedCallback(whileBarExists(
        [this](UIComponent* field, bool focused) { CallIfSet(focusListener_, field, focused); }));
    searchButton_->SetOnClickCallback(whileBarExists([this](UIComponent*) { Expand(); }));
    closeButton_->SetOnClickCallback(whileBarExists([this](UIComponent*) { ClearOrCollapse(); }));
    submitButton_->SetOnClickCallback(whileBarExists([this](UIComponent*) { Submit(); }));
}

void UISearchBar::ConfigureParts() {
    UIDirectionalLayoutConfig remainingWidth(0, MATCH_PARENT);
    remainingWidth.weight = 1;
    field_->SetLayoutConfig(&remainingWidth);
    const UIDirectionalLayoutConfig asWideAsPicture(MATCH_CONTENT, MATCH_PARENT);
    for (const Link& image : {searchButton_, searchIcon_, closeButton_, submitButton_}) {
        static_cast<UIImage&>(*image).SetScaleMode(ScaleModeCalculater::CENTER_INSIDE);
        image->SetLayoutConfig(&asWideAsPicture);
    }
}

// The query. --------------------------------------------------------------------------------------

void UISearchBar::SetQuery(const std::u16string& text, bool submit) {
    UITextField* field = GetField();
    if (field == nullptr) {
        return;
    }
    field->SetText(text);
    if (submit && !text.empty()) {
        Submit();
    }
}

std::u16string UISearchBar::GetQuery() const {
    const UITextField* field = GetField();
    return field != nullptr ? field->GetText() : u"";
}

bool UISearchBar::HasQuery() const {
    const UITextField* field = GetField();
    return field != nullptr && !field->GetText().empty();
}

void UISearchBar::SetQueryHint(const std::u16string& hint) {
    queryHint_ = hint;
    UpdateQueryHint();
}

void UISearchBar::UpdateQueryHint() {
    if (UITextField* field = GetField()) {
        field->SetHint(queryHint_);
    }
}

void UISearchBar::SetTextColor(const Colors::RgbColor& color) {
    textColor_ = color;
    UpdateTextColor();
}

void UISearchBar::UpdateTextColor() {
    if (UITextField* field = GetField()) {
        field->SetTextColor(textColor_);
    }
}

void UISearchBar::SetTextSize(int size) {
    textSize_ = size;
    UpdateTextSize();
}

int UISearchBar::GetTextSize() const {
    const UITextField* field = GetField();
    return field != nullptr ? field->GetTextSize() : 0;
}

void UISearchBar::UpdateTextSize() {
    if (UITextField* field = GetField()) {
        field->SetTextSize(textSize_);
    }
}

// The visible parts. ------------------------------------------------------------------------------

// An iconified bar is collapsed to its search button.

void UISearchBar::SetIconified(bool iconified) {
    if (!HasMainParts()) {
        iconified_ = iconified;  // UpdateComponentsVisibility does not store it without the parts
    }
    if (iconified) {
        ClearOrCollapse();
    } else {
        Expand();
    }
}

void UISearchBar::SetIconifiedByDefault(bool byDefault) {
    if (byDefault == iconifiedByDefault_) {
        return;
    }
    iconifiedByDefault_ = byDefault;
    // A bar that can't be collapsed any more opens.
    UpdateComponentsVisibility(byDefault && iconified_);
}

void UISearchBar::SetSubmitButtonEnabled(bool enabled) {
    submitButtonEnabled_ = enabled;
    UpdateComponentsVisibility(iconified_);
}

void UISearchBar::UpdateSubmitButton(bool hasText) {
    Show(submitButton_, !iconified_ && hasText && submitButtonEnabled_);
}

void UISearchBar::UpdateCloseButton(bool hasText) {
    Show(closeButton_, !iconified_ && (hasText || iconifiedByDefault_));
}

void UISearchBar::UpdateButtons(bool hasText) {
    UpdateSubmitButton(hasText);
    UpdateCloseButton(hasText);
}

void UISearchBar::UpdateComponentsVisibility(bool iconified) {
    if (!HasMainParts()) {
        return;
    }
    // Hiding a part may take the focus from it. A focus listener may then call the bar and change
    // `iconified_`, so each line reads the member.
    iconified_ = iconified;
    Show(searchButton_, iconified_);
    Show(searchIcon_, !iconified_ && !iconifiedByDefault_);
    Show(field_, !iconified_);
    UpdateButtons(HasQuery());
}

// Events. -----------------------------------------------------------------------------------------

void UISearchBar::OnTextChanged(std::u16string text) {
    UpdateButtons(!text.empty());
    if (text != lastQuery_) {
        lastQuery_ = text;
        CallIfSet(changeListener_, text);
    }
}

void UISearchBar::Expand() {
    if (GetField() == nullptr) {
        return;
    }
    UpdateComponentsVisibility(/*iconified=*/false);
    field_->RequestFocus();
    CallIfSet(searchClickListener_, this);
}

void UISearchBar::ClearOrCollapse() {
    UITextField* field = GetField();
    if (field == nullptr) {
        return;
    }
    if (HasQuery()) {
        field->SetText(std::u16string());
        field->RequestFocus();
    } else if (iconifiedByDefault_) {
        const bool staysOpen = CallIfSet(closeListener_);
        if (!staysOpen) {
            field->ClearFocus();
            UpdateComponentsVisibility(/*iconified=*/true);
        }
    }
}

void UISearchBar::Submit() {
    if (GetField() != nullptr) {
        CallIfSet(submitListener_, GetQuery());
    }
}

// Measuring. --------------------------------------------------------------------------------------

void UISearchBar::SetMaxWidth(int width) {
    maxWidth_ = width;
    RequestLayout();
}

void UISearchBar::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    if (!iconified_) {
        const bool capped = maxWidth_ > 0;
        widthSpec = GetExactSpec(widthSpec, capped ? maxWidth_ : GetPreferredWidth());
        if (capped && MeasureSpec::GetSize(widthSpec) > maxWidth_) {
            widthSpec = MeasureSpec::Make(maxWidth_, MeasureSpec::EXACTLY);
        }
        heightSpec = GetExactSpec(heightSpec, GetPreferredHeight());
    }
    UIDirectionalLayout::OnMeasureContent(widthSpec, heightSpec);
}

}  // namespace KIVO::QOR
