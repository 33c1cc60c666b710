#include "qor/component/cursor_in_view.h"

#include <algorithm>
#include <utility>

#include "qor/component/part_to_show.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_focus.h"
#include "qor/component/window_scene_manager.h"

namespace KIVO::QOR {

namespace {

/// How many frames a list may take to lay out the item with the text field again.
constexpr int MAX_FRAMES_TO_SHOW_CURSOR = 5;

/// Returns the sizes of the viewports around the field, from the inside out. 0 x 0 stands for a
/// container that does not scroll.
std::vector<SizeT<int>> GetViewportSizes(UIComponent& field) {
    std::vector<SizeT<int>> sizes;
    for (PartToShow part(field); part.GoToParent();) {
        sizes.push_back({part.GetViewport().width, part.GetViewport().height});
    }
    return sizes;
}

bool IsCursorInView(UIComponent& field) {
    PartToShow cursor(field, field.GetCursorRect());
    while (cursor.GoToParent()) {
        if (!cursor.IsInView()) {
            return false;
        }
    }
    return true;
}

/// Returns whether all scrollers around the field are large enough to show it as a whole.
bool FitsInto(const std::vector<SizeT<int>>& viewportSizes, const UIComponent& field) {
    return std::ranges::all_of(viewportSizes, [&](const SizeT<int>& size) {
        const bool scrolls = size != SizeT<int>();
        return !scrolls || (field.GetWidth() <= size.width && field.GetHeight() <= size.height);
    });
}

/// Containers around the field that can scroll. The *suspended* ones do not follow the cursor for
/// now, because the application has scrolled them.
using Scrollers = std::vector<const UIComponentContainer*>;

bool Contains(const Scrollers& scrollers, const UIComponentContainer& scroller) {
    return std::ranges::find(scrollers, &scroller) != scrollers.end();
}

/// Returns those of `scrollers` that lie around the field and still scroll.
Scrollers GetMoving(const Scrollers& scrollers, UIComponent& field) {
    Scrollers moving;
    for (PartToShow part(field); !scrollers.empty() && part.GoToParent();) {
        const UIComponentContainer& each = part.GetContainer();
        if (Contains(scrollers, each) && each.GetRemainingScroll() != Vector2<int>()) {
            moving.push_back(&each);
        }
    }
    return moving;
}

bool IsDragged(const UIComponentContainer& container) {
    return container.GetScrollState() == UIComponent::ScrollState::DRAGGING;
}

/// Makes the lists around `inner` bring back the item in which the user types, if it has left their
/// view. The outermost list comes first: until its item is back, no layout reaches the lists inside
/// it. Returns whether a list still has to lay out the item.
bool ScrollListsBackToEdited(UIComponent& inner, const Scrollers& suspended) {
    UIComponentContainer* const outer = inner.GetParent();
    if (outer == nullptr) {
        return false;
    }
    if (ScrollListsBackToEdited(*outer, suspended)) {
        return true;
    }
    return !IsDragged(*outer) && !Contains(suspended, *outer) && outer->ScrollBackToEdited(inner);
}

/// Ends the flings of the scrollers around the field, which would move the cursor out of view.
/// Other running scrolls go on: a call of ScrollAtOnce with the distance 0 only ends a fling.
void EndFlings(UIComponent& field) {
    for (UIComponentContainer* each = field.GetParent(); each != nullptr;
         each = each->GetParent()) {
        if (!IsDragged(*each)) {
            each->ScrollAtOnce({});
        }
    }
}

/// Scrolls to the cursor. Leaves out the suspended scrollers, and those that a finger drags.
void ShowCursor(UIComponent& field, const Scrollers& suspended) {
    PartToShow part(field, field.GetCursorRect());
    // Where the whole field fits into the view, all of it is shown.
    part.SetSurroundings({0, 0, field.GetWidth(), field.GetHeight()});
    while (part.GoToParent()) {
        UIComponentContainer& scroller = part.GetContainer();
        if (!Contains(suspended, scroller)) {
            const Vector2<int> distance = part.GetMoveDistance();
            if (distance != Vector2<int>() && !IsDragged(scroller)) {
                scroller.ScrollAtOnce(distance);
            }
        } else if (!part.IsInView()) {
            return;  // a scroller that hides the cursor hides it from those around it too
        }
    }
}

}  // namespace

void CursorInView::FollowCursor(UIComponentContainer& root) {
    // Each scroll in this function calls Suspend. What that adds to `suspended_` is dropped at the
    // end.
    Scrollers suspended = std::exchange(suspended_, {});
    UIComponent* field = root.HasFocus() ? root.FindFocus() : nullptr;
    if (field == nullptr || field->GetCursorRect().IsEmpty()) {
        field_ = nullptr;
        framesToShowCursor_ = 0;
        return;
    }
    // 1. Find out whether the scrollers have to follow the cursor.
    std::vector<SizeT<int>> viewportSizes = GetViewportSizes(*field);
    const bool isResized = field_ == field && viewportSizes != viewportSizes_;
    if (field->TakeCursorMove()) {
        framesToShowCursor_ = MAX_FRAMES_TO_SHOW_CURSOR;
        suspended.clear();  // the user types: all scrollers follow the cursor again
        EndFlings(*field);
    } else if (isResized && isCursorInView_) {
        framesToShowCursor_ = MAX_FRAMES_TO_SHOW_CURSOR;
    }
    // 2. Scroll to it, or wait for the next frame if a list has to lay out the item first.
    if (framesToShowCursor_ > 0) {
        if (!ScrollListsBackToEdited(*field, suspended)) {
            ShowCursor(*field, suspended);
            // ShowCursor also completes running scrolls. One of them may have led away from the
            // item with the field.
            ScrollListsBackToEdited(*field, suspended);
        }
        // Try again while a layout is due. A list may lay out the item only then, and other items
        // may change their sizes, which can push the cursor out of view.
        framesToShowCursor_ = root.NeedLayout() ? framesToShowCursor_ - 1 : 0;
    }
    // 3. Store the state for the next frame. A scroller remains suspended while it still moves. If
    //    the next frame tries again to show the cursor, all of them remain suspended for it.
    field_ = field;
    viewportSizes_ = std::move(viewportSizes);
    isCursorInView_ = IsCursorInView(*field);
    suspended_ = framesToShowCursor_ > 0 ? std::move(suspended) : GetMoving(suspended, *field);
}

void CursorInView::OnFocused(UIComponent& field) {
    suspended_.clear();
    if (field.GetCursorRect().IsEmpty()) {
        return;
    }
    if (field_ != &field) {
        field_ = &field;
        viewportSizes_ = GetViewportSizes(field);
        isCursorInView_ = IsCursorInView(field);
    }
    // A scroller that is smaller than the field may show a part of it without the cursor. So the
    // next frame scrolls to the cursor, unless the engine has moved the focus by itself: in a
    // layout, to the successor of a component that has lost it, or back to the field.
    const bool isRequested =
        !field.GetSceneRoot()->IsInLayout() && IsAskedFor(GetFocusCause(field));
    if (isRequested && field.isCurrentViewEditable() && !FitsInto(viewportSizes_, field)) {
        framesToShowCursor_ = MAX_FRAMES_TO_SHOW_CURSOR;
        field.RequestInvalidate();
    }
}

void CursorInView::Suspend(UIComponentContainer& scroller) {
    WindowSceneManager* const window = scroller.GetWindowSceneManager().get();
    const UIComponentContainer* root = scroller.GetSceneRoot();
    // In a layout, the engine scrolls, and not the application.
    if (window == nullptr || root == nullptr || root->IsInLayout()) {
        return;
    }
    if (UIComponent* field = scroller.HasFocus() ? scroller.FindFocus() : nullptr) {
        CursorInView& cursor = window->GetCursorInView();
        if (field->TakeCursorMove()) {  // the other scrollers still follow that move
            cursor.framesToShowCursor_ = MAX_FRAMES_TO_SHOW_CURSOR;
        }
        if (!cursor.IsSuspended(scroller)) {
            cursor.suspended_.push_back(&scroller);
        }
    }
}

bool CursorInView::IsSuspended(const UIComponentContainer& scroller) const {
    return Contains(suspended_, scroller);
}

}  // namespace KIVO::QOR
