// The three ways in which a component shows that it has the focus: an animated border, a
// translucent shape in a smart window, and the default border, a plain stroke. See also
// WindowSceneManager::IsSmartWindow.
#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_relief.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/element/focus_element.h"
#include "qor/element/layer_element.h"
#include "qor/element/shape_element.h"
#include "qor/element/state_element.h"
#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {

namespace {

/// The radius of the default border around a component without background, in vp.
constexpr float BARE_RADIUS = 8;

// The look of a smart window. Lengths are in vp, colours are RGBA.
constexpr float SMART_STROKE_WIDTH = 1;
constexpr float SMART_RADIUS = 12;
constexpr uint32_t SHAPE_COLORS[] = {0x0A59F70A, 0xFFFFFF0A};

RectT<int> GetRectInSmartWindow(const UIComponent& component) {
    const float inset = UIComponent::SMART_FOCUS_INSET * component.GetDensity();
    return {TruncToInt(inset), TruncToInt(inset),
            TruncToInt(static_cast<float>(component.GetWidth()) - 2 * inset),
            TruncToInt(static_cast<float>(component.GetHeight()) - 2 * inset)};
}

RectT<int> GetBorderRect(const UIComponent& component) {
    if (component.IsInSmartWindow()) {
        return GetRectInSmartWindow(component);
    }
    const int64_t reach =
        int64_t{component.GetFocusBorderWidth()} + component.GetFocusBorderPadding();
    return {SaturatedInt(-reach), SaturatedInt(-reach),
            SaturatedInt(component.GetWidth() + 2 * reach),
            SaturatedInt(component.GetHeight() + 2 * reach)};
}

/// Deletes a focus shape, and the elements in it, which it does not own.
void DeleteWithContents(LayerElement* shape) {
    // Weak links: if the shape has an element twice, deleting the element clears both links.
    std::vector<SharedDataPointer<Element>> contents;
    for (size_t i = 0; i < shape->GetCount(); ++i) {
        contents.emplace_back(shape->GetElement(i));
    }
    delete shape;
    for (const SharedDataPointer<Element>& element : contents) {
        delete element.Get();
    }
}

/// Returns the corner radius of the background in pixels. Without a background, that is
/// BARE_RADIUS.
float GetCornerRadius(const Element* background, float density) {
    if (background == nullptr) {
        return BARE_RADIUS * density;
    }
    UIOutLine outline;
    background->GetOutLine(outline);
    return outline.GetRadius();
}

bool ShowsFocusItself(const Element* element) {
    return element != nullptr && element->IsStateful() && element->HasFocusStateSpecified();
}

}  // namespace

void UIComponent::ShowFocusDecoration(LayerSlot slot, Element* element, const RectT<int>& rect) {
    if (element == nullptr && GetSlotLayer(slot) == nullptr) {
        return;
    }
    UIElementLayer& layer = GetOrCreateElementLayer(slot);
    // The animated border may lie outside the component. So only the default border is clipped to
    // the component.
    if (slot != LAYER_SLOT_DEFAULT_FOCUS_BORDER) {
        layer.SetClipEnable(false);
    }
    layer.SetRect(rect);
    SetDirty();
    ShowElement(layer, element);
}

void UIComponent::ClearFocusDecorations() {
    ClearFocusBorder();
    ClearFocusShape();
}

// The border. -------------------------------------------------------------------------------------

void UIComponent::SetFocusBorderWidth(int width) {
    if (width > 0) {
        focusDecorations_.Edit().borderWidth = width;
    }
}

void UIComponent::SetFocusBorderPadding(int padding) {
    if (padding >= 0) {
        focusDecorations_.Edit().borderPadding = padding;
    }
}

void UIComponent::SetFocusBorderRadius(float radius) {
    if (radius >= 0) {
        focusDecorations_.Edit().borderRadii.assign(CORNER_RADII_COUNT, radius);
    }
}

void UIComponent::SetFocusBorderRadii(const std::vector<float>& radii) {
    if (radii.size() == CORNER_RADII_COUNT) {
        focusDecorations_.Edit().borderRadii = radii;
    }
}

std::vector<float> UIComponent::GetFocusBorderRadii() const {
    const std::vector<float>& radii = focusDecorations_->borderRadii;
    return radii.empty() ? std::vector<float>(CORNER_RADII_COUNT) : radii;
}

// - SetFocusBorder replaces the border, or removes it for null.
// - ReplaceFocusBorder does the same, and returns the previous border.
// - ShowFocusBorder starts the animation of the border, and creates one if there is none.
// - SwitchFocusBorder takes the border from the component that had the focus before.

void UIComponent::SetFocusBorder(FocusElement* border) {
    // A second shared_ptr to the present border would delete it twice.
    ReplaceFocusBorder(border == GetFocusBorder() ? focusDecorations_->border
                                                  : std::shared_ptr<FocusElement>(border));
}

std::shared_ptr<FocusElement> UIComponent::ReplaceFocusBorder(
    std::shared_ptr<FocusElement> border) {
    LogDebug("SetFocusBorder");
    if (border != nullptr && IsInSmartWindow()) {
        border->SetStrokeWidth(TruncToInt(SMART_STROKE_WIDTH * GetDensity()));
        border->SetCornerRadii(std::vector<float>(CORNER_RADII_COUNT, SMART_RADIUS * GetDensity()));
    } else if (border != nullptr) {
        border->SetStrokeWidth(GetFocusBorderWidth());
        border->SetCornerRadii(GetFocusBorderRadii());
    }
    ShowFocusDecoration(LAYER_SLOT_FOCUS_BORDER, border.get(), GetBorderRect(*this));
    if (border != focusDecorations_->border) {
        focusDecorations_.Edit().border.swap(border);
    }
    return border;  // the previous one
}

void UIComponent::ShowFocusBorder() {
    if (GetFocusBorder() == nullptr) {
        ReplaceFocusBorder(std::make_shared<FocusElement>());
    }
    GetFocusBorder()->StartAnimation();
}

void UIComponent::ClearFocusBorder() {
    LogDebug("ClearFocusBorder");
    SetFocusBorder(nullptr);  // deletes the border, which also ends its animation
}

void UIComponent::SwitchFocusBorder(UIComponent* old) {
    LogDebug("SwitchFocusBorder flag=%#x", stateFlags_);
    if (!GetFocusBorderEnable() || IsInTouchMode()) {
        if (old != nullptr) {
            old->ClearFocusBorder();
        } else {
            LogDebug("SwitchFocusBorder did nothing");
        }
        return;
    }
    std::shared_ptr<FocusElement> border =
        old != nullptr ? old->ReplaceFocusBorder(nullptr) : nullptr;
    if (border == nullptr) {
        border = std::make_shared<FocusElement>();
    }
    // The animation may still run for the old component, and begins anew for this one.
    border->StopAnimation();
    border->StartAnimation();
    ReplaceFocusBorder(std::move(border));
}

// The shape. --------------------------------------------------------------------------------------

void UIComponent::SetFocusShape(LayerElement* shape) {
    if (shape == nullptr) {
        ReplaceFocusShape(nullptr);
    } else if (shape != GetFocusShape()) {
        ReplaceFocusShape(std::shared_ptr<LayerElement>(shape, DeleteWithContents));
    }
}

std::shared_ptr<LayerElement> UIComponent::ReplaceFocusShape(std::shared_ptr<LayerElement> shape) {
    LogDebug("UIComponent SetFocusShape");
    ShowFocusDecoration(LAYER_SLOT_FOCUS_SHAPE, shape.get(), GetRectInSmartWindow(*this));
    if (shape != focusDecorations_->shape) {
        focusDecorations_.Edit().shape.swap(shape);
    }
    return shape;  // the previous one
}

void UIComponent::SwitchFocusShape(UIComponent* old) {
    LogDebug("UIComponent SwitchFocusShape flag=%#x", stateFlags_);
    if (old != nullptr && old->GetFocusShape() != nullptr) {
        ReplaceFocusShape(old->ReplaceFocusShape(nullptr));
    } else {
        SetFocusShape(CreateLayerShapeElement());
    }
}

void UIComponent::ClearFocusShape() {
    LogDebug("ClearFocusShape");
    SetFocusShape(nullptr);
}

LayerElement* UIComponent::CreateLayerShapeElement() const {
    auto* shape = new LayerElement();
    for (const uint32_t rgba : SHAPE_COLORS) {
        auto* fill = new ShapeElement();
        fill->SetColor(Colors::RgbColor(rgba));
        fill->SetCornerRadius(SMART_RADIUS * GetDensity());
        shape->AddElement(fill);
    }
    return shape;
}

// The default border. -----------------------------------------------------------------------------

void UIComponent::SetUseDefaultFocusBorderEnabled() {
    if (sceneManager_ == nullptr || sceneManager_->UsesDefaultFocusBorder()) {
        useDefaultFocusBorderEnabled_ = true;
    }
}

bool UIComponent::IsDefaultFocusBorderNeeded() {
    if (!useDefaultFocusBorderEnabled_) {
        LogDebug("useDefaultFocusBorderEnabled is false");
        return false;
    }
    if (GetFocusBorderEnable()) {
        LogDebug("focus border is enable");
        return false;
    }
    return !IsInTouchMode() && focusedEffect_ && !ShowsFocusItself(GetForeground()) &&
           !ShowsFocusItself(GetBackground());
}

Element* UIComponent::GetDefaultFocusBorderElement() {
    if (focusDecorations_->defaultBorder == nullptr) {
        if (sceneManager_ == nullptr) {
            LogDebug("Fail get default focus border element, manager_ is null");
            return nullptr;
        }
        const auto stroke = std::make_shared<ShapeElement>();
        stroke->SetStroke(sceneManager_->GetFocusBorderWidth(),
                          Colors::RgbColor::FromArgbInt(sceneManager_->GetFocusBorderColor()));
        // The border is an element with states, whose stroke shows only in the focused state.
        const auto border = std::make_shared<StateElement>();
        border->AddState({.required = STATE_FOCUSED}, stroke.get());
        focusDecorations_.Edit().defaultBorderShape = stroke;
        focusDecorations_.Edit().defaultBorder = border;
    }
    auto& stroke = static_cast<ShapeElement&>(*focusDecorations_->defaultBorderShape);
    const float radius = relief_ != nullptr && !relief_->GetOutLine().IsEmpty()
                             ? relief_->GetOutLine().GetRadius()
                             : GetCornerRadius(GetBackground(), GetDensity());
    // SetCornerRadius sets the radius in the middle of the stroke. The outer edge of the stroke is
    // to have the radius of the component.
    stroke.SetCornerRadius(std::max(radius - static_cast<float>(stroke.GetStrokeWidth()) / 2, 0.f));
    return focusDecorations_->defaultBorder.get();
}

void UIComponent::SetDefaultFocusBorder(Element* element) {
    ShowFocusDecoration(LAYER_SLOT_DEFAULT_FOCUS_BORDER, element, {0, 0, GetWidth(), GetHeight()});
}

void UIComponent::SetFocusedEffect(bool enabled) {
    if (enabled == focusedEffect_) {
        return;
    }
    focusedEffect_ = enabled;
    if (IsFocused()) {
        RefreshElementState();
        SwitchDefaultFocusBorder();
    }
}

void UIComponent::SwitchDefaultFocusBorder() {
    const bool shown = IsFocused() && IsDefaultFocusBorderNeeded();
    SetDefaultFocusBorder(shown ? GetDefaultFocusBorderElement() : nullptr);
}

}  // namespace KIVO::QOR
