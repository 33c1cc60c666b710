#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "qor/element/ui_state_color.h"
#include "qor/widget/button/checked_shapes.h"
#include "qor/widget/button/ui_button.h"

namespace KIVO::QOR {

/// A button that is checked or not. An element in a layer of its own, the box, shows which, and so
/// does the colour of the text.
class UIAbsButton : public UIButton {
    QOR_TYPE(UIAbsButton, UIButton)

public:
    UIAbsButton();

    std::string GetClassName() const override { return "UIAbsButton"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // The state. ----------------------------------------------------------------------------------

    /// A change reaches the elements, the listener, the group and Update, in this order.
    virtual void SetChecked(bool checked);
    virtual void Toggle() { SetChecked(!IsChecked()); }
    /// Hears of each change, whether by a tap or by a call.
    void SetOnCheckedStateChangedCallback(std::function<void(UIAbsButton*, bool)> callback) {
        checkedStateChangedCallback_ = std::move(callback);
    }
    /// For a radio container: is given the button's unique id after each change.
    void SetGroupCallback(std::function<void(uint64_t)> callback) {
        groupCallback_ = std::move(callback);
    }
    /// The click listener still sees the old state.
    void HandleTap() override;

    // The look. -----------------------------------------------------------------------------------

    /// Stays with the caller. May be null, and may end first.
    virtual void SetButtonElement(Element* element);
    Element* GetButtonElement() const;
    /// Never null.
    UIElementLayer* GetBoxLayer() const { return boxLayer_; }

    /// Each change of the state gives the text one of these colours, in place of what SetTextColor
    /// has set. Both are black at first, and gray while the button is disabled.
    void SetTextColorOn(const Colors::RgbColor& color);
    void SetTextColorOff(const Colors::RgbColor& color);
    Colors::RgbColor GetTextColorOn() const;
    Colors::RgbColor GetTextColorOff() const;

    /// Shows the state in all but the elements.
    virtual void Update(bool checked);

    // Layout. -------------------------------------------------------------------------------------

    void OnLayout(const RectT<int>& rect) override;
    /// Places the box: at the start of the text, or in the middle when there is none.
    virtual void UpdateSublayerAttribute();
    /// The size of the element's bounds; without any, a square of half the text size.
    virtual Vector2<int> GetBoxLayerSize() const;
    /// Despite its name, returns the room beside the text: the width of the box, and half of it on
    /// each side.
    virtual int GetBoxSize() const;
    /// The higher of the box's element and the one at the start of the text.
    int GetCompoundElementStartHeight() const override;

    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

protected:
    /// None for null, and for bounds that were never set.
    static std::optional<Vector2<int>> SizeOfBounds(const Element* element);
    /// The layer's element fills the rectangle.
    static void PlaceLayer(UIElementLayer& layer, const RectT<int>& rect);
    /// Gives the layer the element, and asks for a layout.
    void ShowElement(UIElementLayer& layer, Element* element);

    /// The text's colours while the button is checked, and while it is not: enabled and disabled.
    UIStateColor textColorOn_{*GetTextStateColor()};
    UIStateColor textColorOff_{*GetTextStateColor()};

private:
    std::function<void(UIAbsButton*, bool)> checkedStateChangedCallback_;
    std::function<void(uint64_t)> groupCallback_;
    UIElementLayer* boxLayer_;  // ends with the component's layers
    CheckedShapes defaultElement_{ShapeElement::OVAL, Colors::RgbPalette::Black(),
                                  Colors::RgbPalette::White()};
};

}  // namespace KIVO::QOR
