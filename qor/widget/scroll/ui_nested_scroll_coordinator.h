#pragma once

#include <optional>

#include "qor/layout/ui_directional_layout.h"

namespace KIVO::QOR {

/// A directional layout with a header that shrinks while the user scrolls. The header is the first
/// child that is added. The scroll position tells by how much it is smaller than its full height;
/// it can't get smaller than its minimum height. A UINestedScrollView in the layout first shrinks
/// the header, and then scrolls its own content.
class UINestedScrollCoordinator : public UIDirectionalLayout {
    QOR_TYPE(UINestedScrollCoordinator, UIDirectionalLayout)

public:
    UINestedScrollCoordinator();

    /// Also sets the drag mode to this orientation.
    void SetOrientation(int orientation) override;

    /// Makes the header `y` pixels lower than its full height, but not lower than its minimum
    /// height. Does nothing without a header, or while its full height is not known.
    void ScrollTo(int x, int y) override;
    /// Returns by how much the full height of the header exceeds its minimum height. 0 if there is
    /// no visible header, or if a weight decides its height.
    int ComputeVerticalScrollRange() const override;
    int GetScrollContentHeight() const override;
    /// Sets `consumedY` to the part of `delta` by which the header can still shrink or grow. Does
    /// not scroll: the caller does so with ScrollTo. Returns false if the header can do neither.
    bool CanConsumeScrolling(int axis, int delta, int& consumedX, int& consumedY) override;

    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    /// Returns false for a drag that can't change the height of the header, such as any horizontal
    /// one. A scroller around this one can then take it.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    /// Scrolls the header or the nested views by the wheel.
    bool OnMouseEvent(const MouseEvent& event) override;
    /// If there is no component above the focus, the up arrow brings the header back to its full
    /// height. The focus stays where it is until the next key.
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side) override;
    /// Brings the header back if the component with the focus is in its hidden part. Does nothing
    /// in touch mode.
    void ScrollByFocusChange() override;
    void OnComponentAdded(UIComponent* child) override;
    void OnComponentRemoved(UIComponent* child) override;
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void AfterLayout() override;

private:
    void UpdateDragMode();
    /// Returns whether ScrollTo has made the header lower than its full height, and the application
    /// has not set another height since.
    bool IsShrunkByScroll() const;

    UIComponent* header_ = nullptr;
    std::optional<int> fullHeight_;  // in pixels; may be empty until the header is laid out
    /// The height that the application has set for the header, such as MATCH_CONTENT. ScrollTo sets
    /// it again when the header is back at its full height.
    int applicationHeight_ = 0;
    Vector2<int> lastDragPoint_;
};

}  // namespace KIVO::QOR
