/*
 * Holds the look of a corner mark in two layers, one for the background and one for the text, and
 * asks the component that shows the mark to refresh when something changes. The getters read from
 * the layers, so there is no second copy of the values to keep in step. The mark and its component
 * refer to each other, and the mark acts on the component only while both sides agree.
 */
#include "qor/component/ui_corner_mark.h"

#include "qor/component/ui_component.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

namespace {

constexpr uint32_t CENTERED_ON_BOTH_AXES =
    QORPaint::ALIGN_HORIZONTAL_CENTER | QORPaint::ALIGN_VERTICAL_CENTER;

/// Deletes the layer, or leaves that to the layer group that still shows it.
void DeleteOrLeaveToGroup(std::unique_ptr<UILayer> layer) {
    // A layer with a parent is still in a group. Deleting it here would leave the group with a
    // dangling pointer, so release gives up the ownership and the flag passes it to the group.
    if (layer->GetParent() != nullptr) {
        layer.release()->deletedWithParent = true;
    }
}

}  // namespace

UICornerMark::UICornerMark()
    : backgroundLayer_(std::make_unique<UIElementLayer>()),
      textLayer_(std::make_unique<UITextLayer>()) {
    // While the mark lives, it owns both layers. A group that is deleted earlier must not delete
    // them too.
    backgroundLayer_->deletedWithParent = false;
    textLayer_->deletedWithParent = false;
    textLayer_->SetTextAlignment(CENTERED_ON_BOTH_AXES);
    textLayer_->SetTextSize(DEFAULT_TEXT_SIZE);
}

UICornerMark::~UICornerMark() {
    // Null if the component already shows another mark, whose pointer must not be cleared.
    if (UIComponent* component = GetComponent()) {
        component->cornerMark_ = nullptr;
    }
    DeleteOrLeaveToGroup(std::move(backgroundLayer_));
    DeleteOrLeaveToGroup(std::move(textLayer_));
}

void UICornerMark::SetText(const std::u16string& text) {
    if (text != GetText()) {
        textLayer_->SetText(text);
        UpdateUI();
    }
}

const std::u16string& UICornerMark::GetText() const {
    return textLayer_->GetText();
}

void UICornerMark::SetTextSize(int pixels) {
    if (pixels != GetTextSize()) {
        textLayer_->SetTextSize(static_cast<uint32_t>(pixels));
        UpdateUI();
    }
}

int UICornerMark::GetTextSize() const {
    return static_cast<int>(textLayer_->GetTextSize());
}

void UICornerMark::SetTextColor(const Colors::RgbColor& color) {
    textLayer_->SetTextColor(color);
    UpdateUI();
}

Colors::RgbColor UICornerMark::GetTextColor() const {
    return textLayer_->GetTextColor();
}

void UICornerMark::SetWidth(int width) {
    if (width != GetWidth()) {
        backgroundLayer_->SetWidth(width);
        // Both layers keep the same size, so text centered in its layer is also centered on the
        // background.
        textLayer_->SetWidth(width);
        UpdateUI();
    }
}

void UICornerMark::SetHeight(int height) {
    if (height != GetHeight()) {
        backgroundLayer_->SetHeight(height);
        textLayer_->SetHeight(height);
        UpdateUI();
    }
}

int UICornerMark::GetWidth() const {
    return backgroundLayer_->GetWidth();
}

int UICornerMark::GetHeight() const {
    return backgroundLayer_->GetHeight();
}

void UICornerMark::SetElement(Element* element) {
    element_ = element;
    // Refreshes even if the pointer is the same as before.
    UpdateUI();
}

void UICornerMark::UpdateUI() {
    // Without a component, the new values simply wait in the layers.
    if (UIComponent* component = GetComponent()) {
        component->RefreshCornerMark();
    }
}

UIComponent* UICornerMark::GetComponent() const {
    // The component may be gone or may have received another mark since, so shownOn_ alone does
    // not prove that this mark is in use.
    return shownOn_ && shownOn_->GetCornerMark() == this ? shownOn_.Get() : nullptr;
}

void UICornerMark::ReLayoutText(UIComponent* component) {
    MakeLayout(static_cast<float>(textLayer_->GetWidth()), component);
}

void UICornerMark::MakeLayout(float width, UIComponent* component) {
    if (component != nullptr) {  // the layout does not depend on the component itself
        // The limit has to be set before the layout is made with it.
        textLayer_->SetWidthLimit(width);
        textLayer_->CreateOrUpdateLayout();
    }
}

}  // namespace KIVO::QOR
