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

/// The base class of buttons that can be checked, such as checkboxes and switches. The state shows
/// in the colour of the text, and in the *box*: a layer with an element of its own.
class UIAbsButton : public UIButton {
    QOR_TYPE(UIAbsButton, UIButton)

public:
    UIAbsButton();

    std::string GetClassName() const override { return "UIAbsButton"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // The state. ----------------------------------------------------------------------------------

    /// If the state changes, updates the elements, and then calls the two callbacks below and
    /// Update, in this order.
    virtual void SetChecked(bool checked);
    virtual void Toggle() { SetChecked(!IsChecked()); }
    /// The callback gets the new state after each change, whether by a tap or by a call.
    void SetOnCheckedStateChangedCallback(std::function<void(UIAbsButton*, bool)> callback) {
        checkedStateChangedCallback_ = std::move(callback);
    }
    /// Sets the callback of the radio container that holds the button. It gets the unique id of the
    /// button after each change of the state.
    void SetGroupCallback(std::function<void(uint64_t)> callback) {
        groupCallback_ = std::move(callback);
    }
    /// Calls the click listener, and then toggles the state.
    void HandleTap() override;

    // Appearance. ---------------------------------------------------------------------------------

    /// Sets the element of the box. It may be null. The caller owns it, and may destroy it before
    /// the button.
    virtual void SetButtonElement(Element* element);
    Element* GetButtonElement() const;
    /// Never null.
    UIElementLayer* GetBoxLayer() const { return boxLayer_; }

    // The text colours for the checked and for the unchecked state. Each change of the state sets
    // one of them, and so replaces the colour that SetTextColor has set. Both are black at first,
    // and translucent while the button is disabled.
    void SetTextColorOn(const Colors::RgbColor& color);
    void SetTextColorOff(const Colors::RgbColor& color);
    Colors::RgbColor GetTextColorOn() const;
    Colors::RgbColor GetTextColorOff() const;

    /// Shows the state in the colour of the text, but not in the elements.
    virtual void Update(bool checked);

    // Layout. -------------------------------------------------------------------------------------

    void OnLayout(const RectT<int>& rect) override;
    /// Places the box at the start of the text, or in the middle if there is no text.
    virtual void UpdateSublayerAttribute();
    /// Returns the size of the box, which is that of its element's bounds. If they were never set,
    /// returns a square of half the text size. Without an element, the width is 0.
    virtual Vector2<int> GetBoxLayerSize() const;
    /// Despite its name, returns twice the width of the box. The text leaves this space free, for
    /// the box and for a gap on each side.
    virtual int GetBoxSize() const;
    /// Returns the height of the box's element or, if it is higher, of the element at the start of
    /// the text.
    int GetCompoundElementStartHeight() const override;

    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

protected:
    /// Returns nothing if the element is null or its bounds were never set.
    static std::optional<Vector2<int>> SizeOfBounds(const Element* element);
    /// Gives the layer this rectangle, which its element then fills.
    static void PlaceLayer(UIElementLayer& layer, const RectT<int>& rect);
    /// Sets the element of the layer, and requests a layout.
    void ShowElement(UIElementLayer& layer, Element* element);

    // The text colours for the checked and for the unchecked state. Each of them has one colour for
    // the enabled and one for the disabled button.
    UIStateColor textColorOn_{*GetTextStateColor()};
    UIStateColor textColorOff_{*GetTextStateColor()};

private:
    std::function<void(UIAbsButton*, bool)> checkedStateChangedCallback_;
    std::function<void(uint64_t)> groupCallback_;
    UIElementLayer* boxLayer_;  // destroyed with the component's layers
    /// The element of the box until SetButtonElement is called.
    CheckedShapes defaultElement_{ShapeElement::OVAL, Colors::RgbPalette::Black(),
                                  Colors::RgbPalette::White()};
};

}  // namespace KIVO::QOR
