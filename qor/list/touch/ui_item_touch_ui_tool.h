#pragma once

namespace KIVO::QOR {

class CanvasHolder;
class UIComponent;
class UIListComponent;

/// Shows an item that is swiped, dragged or sliding to its place. UIItemTouchExpandCallback calls
/// OnDraw and OnDrawOver for each such item whenever the list draws.
class UIItemTouchUITool {
public:
    virtual ~UIItemTouchUITool() = default;

    /// Draws on the canvas below the items. `dx` and `dy` tell how far the item is shown from its
    /// place, and `touchState` whether a swipe or a drag has moved it. `active` is true for the
    /// selected item, and false for a released one.
    virtual void OnDraw(CanvasHolder& canvas, UIListComponent& list, UIComponent& item, float dx,
                        float dy, int touchState, bool active) = 0;
    /// Like OnDraw, but draws on the canvas above the items.
    virtual void OnDrawOver(CanvasHolder& canvas, UIListComponent& list, UIComponent& item,
                            float dx, float dy, int touchState, bool active) = 0;
    /// Undoes all that the other functions have done to the item.
    virtual void ClearView(UIComponent& item) = 0;
    /// Called when a gesture has selected the item.
    virtual void OnSelected(UIComponent& item) = 0;
};

/// Moves the item by setting its translation, and draws nothing.
class UIItemTouchUIToolImpl : public UIItemTouchUITool {
public:
    void OnDraw(CanvasHolder& canvas, UIListComponent& list, UIComponent& item, float dx, float dy,
                int touchState, bool active) override;
    void OnDrawOver(CanvasHolder&, UIListComponent&, UIComponent&, float, float, int,
                    bool) override {}
    void ClearView(UIComponent& item) override;
    void OnSelected(UIComponent&) override {}
};

}  // namespace KIVO::QOR
