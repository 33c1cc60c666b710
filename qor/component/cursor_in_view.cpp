#include "qor/component/cursor_in_view.h"

#include <algorithm>
#include <utility>

#include "qor/component/sought_part.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_focus.h"
#include "qor/component/window_scene_manager.h"

namespace KIVO::QOR {

namespace {

constexpr int MOST_FRAMES_TO_RETURN = 5;

std::vector<SizeT<int>> GetViewportSizes(UIComponent& field) {
    std::vector<SizeT<int>> rooms;
    for (SoughtPart part(field); part.GoToParent();) {
        rooms.push_back({part.GetWindow().width, part.GetWindow().height});
    }
    return rooms;
}

bool IsInView(UIComponent& field) {
    SoughtPart cursor(field, field.GetCursorRect());
    while (cursor.GoToParent()) {
        if (!cursor.IsInView()) {
            return false;
        }
    }
    return true;
}

/// Returns whether all scrollers around the field are large enough to show it as a whole.
bool FitsInto(const std::vector<SizeT<int>>& rooms, const UIComponent& field) {
    return std::ranges::all_of(rooms, [&](const SizeT<int>& room) {
        const bool scrolls = room != SizeT<int>();
        return !scrolls || (field.GetWidth() <= room.width && field.GetHeight() <= room.height);
    });
}

using Scrollers = std::vector<const UIComponentContainer*>;

bool Contains(const Scrollers& scrollers, const UIComponentContainer& scroller) {
    return std::ranges::find(scrollers, &scroller) != scrollers.end();
}

/// Returns those of `scrollers` that lie around the field and still scroll.
Scrollers GetMoving(const Scrollers& scrollers, UIComponent& field) {
    Scrollers moving;
    for (SoughtPart part(field); !scrollers.empty() && part.GoToParent();) {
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

/// Has the lists around the field show its item again if it has left their view. The outermost list
/// comes first: until its item is back, no layout reaches the lists in it. Returns whether an item
/// has to come back.
bool ScrollBackToEdited(UIComponent& inner, const Scrollers& suspended) {
    UIComponentContainer* outer = inner.GetParent();
    return outer != nullptr && (ScrollBackToEdited(*outer, suspended) ||
                                (!IsDragged(*outer) && !Contains(suspended, *outer) &&
                                 outer->ScrollBackToEdited(inner)));
}

/// Ends the flings of the scrollers around the field, which would carry the cursor out of view. A
/// scroll by 0 leaves their scrolls to a target alone.
void EndFlings(UIComponent& field) {
    for (UIComponentContainer* each = field.GetParent(); each != nullptr;
         each = each->GetParent()) {
        if (!IsDragged(*each)) {
            each->ScrollAtOnce({});
        }
    }
}

void ShowCursor(UIComponent& field, const Scrollers& suspended) {
    SoughtPart part(field, field.GetCursorRect());
    part.SetSurroundings({0, 0, field.GetWidth(), field.GetHeight()});
    while (part.GoToParent()) {
        UIComponentContainer& scroller = part.GetContainer();
        if (!Contains(suspended, scroller)) {
            const Vector2<int> distance = part.GetMoveDistance();
            if (distance != Vector2<int>() && !IsDragged(scroller)) {
                scroller.ScrollAtOnce(distance);
            }
        } else if (!part.IsInView()) {
            return;  // nor is it in what those around show
        }
    }
}

}  // namespace

void CursorInView::FollowCursor(UIComponentContainer& root) {
    // The scrolls in this function are not the application's, and suspend nothing.
    Scrollers suspended = std::exchange(suspended_, {});
    UIComponent* field = root.HasFocus() ? root.FindFocus() : nullptr;
    if (field == nullptr || field->GetCursorRect().IsEmpty()) {
        field_ = nullptr;
        framesToReturn_ = 0;
        return;
    }
    std::vector<SizeT<int>> rooms = GetViewportSizes(*field);
    const bool resized = field_ == field && rooms != viewportSizes_;
    if (field->TakeCursorMove()) {
        framesToReturn_ = MOST_FRAMES_TO_RETURN;
        suspended.clear();
        EndFlings(*field);
    } else if (resized && isCursorInView_) {
        framesToReturn_ = MOST_FRAMES_TO_RETURN;
    }
    if (framesToReturn_ > 0) {
        bool waits = ScrollBackToEdited(*field, suspended);
        if (!waits) {
            ShowCursor(*field, suspended);
            // This has ended any scroll of a list to items far from this one.
            waits = ScrollBackToEdited(*field, suspended);
        }
        framesToReturn_ = waits ? framesToReturn_ - 1 : 0;
    }
    field_ = field;
    viewportSizes_ = std::move(rooms);
    isCursorInView_ = IsInView(*field);
    suspended_ = framesToReturn_ > 0 ? std::move(suspended) : GetMoving(suspended, *field);
}

void CursorInView::Begin(UIComponent& field) {
    suspended_.clear();
    if (field.GetCursorRect().IsEmpty()) {
        return;
    }
    if (field_ != &field) {
        field_ = &field;
        viewportSizes_ = GetViewportSizes(field);
        isCursorInView_ = IsInView(field);
    }
    const bool isAsked = !field.GetSceneRoot()->IsInLayout() && !IsFocusGoingToSuccessor(field);
    if (isAsked && field.isCurrentViewEditable() && !FitsInto(viewportSizes_, field)) {
        framesToReturn_ = MOST_FRAMES_TO_RETURN;
        field.RequestInvalidate();
    }
}

void CursorInView::Forget(UIComponentContainer& scroller) {
    WindowSceneManager* const window = scroller.GetWindowSceneManager().get();
    const UIComponentContainer* root = scroller.GetSceneRoot();
    // Within a layout it is the engine that scrolls.
    if (window == nullptr || root == nullptr || root->IsInLayout()) {
        return;
    }
    if (UIComponent* field = scroller.HasFocus() ? scroller.FindFocus() : nullptr) {
        CursorInView& cursor = window->GetCursorInView();
        if (field->TakeCursorMove()) {  // the scrollers around still follow
            cursor.framesToReturn_ = MOST_FRAMES_TO_RETURN;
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
