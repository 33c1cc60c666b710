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

std::vector<SizeT<int>> GetRoomsAround(UIComponent& field) {
    std::vector<SizeT<int>> rooms;
    for (SoughtPart part(field); part.Rise();) {
        rooms.push_back({part.GetWindow().width, part.GetWindow().height});
    }
    return rooms;
}

bool IsInView(UIComponent& field) {
    SoughtPart cursor(field, field.GetCursorRect());
    while (cursor.Rise()) {
        if (!cursor.IsInView()) {
            return false;
        }
    }
    return true;
}

/// Whether all of it can be seen at once.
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
    for (SoughtPart part(field); !scrollers.empty() && part.Rise();) {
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
bool ScrollBackToEdited(UIComponent& inner, const Scrollers& sentAway) {
    UIComponentContainer* outer = inner.GetParent();
    return outer != nullptr && (ScrollBackToEdited(*outer, sentAway) ||
                                (!IsDragged(*outer) && !Contains(sentAway, *outer) &&
                                 outer->ScrollBackToEdited(inner)));
}

void ShowCursor(UIComponent& field, const Scrollers& sentAway) {
    SoughtPart part(field, field.GetCursorRect());
    part.ShowAround({0, 0, field.GetWidth(), field.GetHeight()});
    while (part.Rise()) {
        UIComponentContainer& scroller = part.GetContainer();
        if (!Contains(sentAway, scroller)) {
            if (!IsDragged(scroller)) {
                scroller.ScrollAtOnce(part.GetMoveDistance());
            }
        } else if (!part.IsInView()) {
            return;  // nor is it in what those around show
        }
    }
}

}  // namespace

void CursorInView::Keep(UIComponentContainer& root) {
    Scrollers sentAway = std::exchange(sentAway_, {});  // what scrolls below is no command
    UIComponent* field = root.HasFocus() ? root.FindFocus() : nullptr;
    if (field == nullptr || field->GetCursorRect().IsEmpty()) {
        field_ = nullptr;
        framesToReturn_ = 0;
        return;
    }
    std::vector<SizeT<int>> rooms = GetRoomsAround(*field);
    const bool resized = field_ == field && rooms != rooms_;
    if (field->TakeCursorMove()) {
        framesToReturn_ = MOST_FRAMES_TO_RETURN;
        sentAway.clear();
    } else if (resized && inSight_) {
        framesToReturn_ = MOST_FRAMES_TO_RETURN;
    }
    if (framesToReturn_ > 0) {
        bool waits = ScrollBackToEdited(*field, sentAway);
        if (!waits) {
            ShowCursor(*field, sentAway);
            // That has ended the way to items far from this one.
            waits = ScrollBackToEdited(*field, sentAway);
        }
        framesToReturn_ = waits ? framesToReturn_ - 1 : 0;
    }
    field_ = field;
    rooms_ = std::move(rooms);
    inSight_ = IsInView(*field);
    sentAway_ = framesToReturn_ > 0 ? std::move(sentAway) : GetMoving(sentAway, *field);
}

void CursorInView::Begin(UIComponent& field) {
    sentAway_.clear();
    if (field.GetCursorRect().IsEmpty()) {
        return;
    }
    if (field_ != &field) {
        field_ = &field;
        rooms_ = GetRoomsAround(field);
        inSight_ = IsInView(field);
    }
    const bool isAsked = !field.GetSceneRoot()->IsInLayout() && !IsFocusGoingToSuccessor(field);
    if (isAsked && field.isCurrentViewEditable() && !FitsInto(rooms_, field)) {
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
        if (!cursor.IsSentAway(scroller)) {
            cursor.sentAway_.push_back(&scroller);
        }
    }
}

bool CursorInView::IsSentAway(const UIComponentContainer& scroller) const {
    return Contains(sentAway_, scroller);
}

}  // namespace KIVO::QOR
