#pragma once

#include <optional>

#include "qor/layout/ui_directional_layout.h"

namespace KIVO::QOR {

/// A directional layout whose first child is a header. Scrolling shrinks that from its full height
/// to its minimum height; a UINestedScrollView below it does so before it scrolls itself.
class UINestedScrollCoordinator : public UIDirectionalLayout {
    QOR_TYPE(UINestedScrollCoordinator, UIDirectionalLayout)

public:
    UINestedScrollCoordinator();

    /// The drag mode follows.
    void SetOrientation(int orientation) override;

    /// Nothing scrolls without a header, or before its full height is known.
    void ScrollTo(int x, int y) override;
    int ComputeVerticalScrollRange() const override;
    int GetScrollContentHeight() const override;
    bool CanConsumeScrolling(int axis, int delta, int& consumedX, int& consumedY) override;

    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    /// A drag that cannot change the header is left to the scrollers around.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    /// The wheel scrolls the header, and nested views beside it.
    bool OnMouseEvent(const MouseEvent& event) override;
    /// Above the content of a nested view, an arrow first brings the header back.
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side) override;
    /// Brings the header back if the component with the focus is in the hidden part of it.
    void ScrollByFocusChange() override;
    void OnComponentAdded(UIComponent* child) override;
    void OnComponentRemoved(UIComponent* child) override;
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void AfterLayout() override;

private:
    void FollowOrientation();
    /// Whether the header's height is the application's, which may set a new one at any time.
    bool HasOwnHeight() const;

    UIComponent* header_ = nullptr;
    std::optional<int> fullHeight_;  // a header without a fixed height has none until its layout
    int ownHeight_ = 0;              // as the application has set it, which may be MATCH_CONTENT
    Vector2<int> lastDragPoint_;
};

}  // namespace KIVO::QOR
