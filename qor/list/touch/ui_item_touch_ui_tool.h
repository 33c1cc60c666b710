#pragma once

namespace KIVO::QOR {

class CanvasHolder;
class UIComponent;
class UIListComponent;

/// Shows an item that is swiped, dragged or on its way to rest.
class UIItemTouchUITool {
public:
    virtual ~UIItemTouchUITool() = default;

    /// `dx` and `dy` count from the item's frame. It is `active` while a finger has it.
    virtual void OnDraw(CanvasHolder& canvas, UIListComponent& list, UIComponent& item, float dx,
                        float dy, int touchState, bool active) = 0;
    virtual void OnDrawOver(CanvasHolder& canvas, UIListComponent& list, UIComponent& item,
                            float dx, float dy, int touchState, bool active) = 0;
    /// Undoes all that the others have done to the item.
    virtual void ClearView(UIComponent& item) = 0;
    virtual void OnSelected(UIComponent& item) = 0;
};

/// Translates the item, and neither draws nor raises it.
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
