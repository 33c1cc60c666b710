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

bool IsInSight(UIComponent& field) {
    SoughtPart cursor(field, field.GetCursorRect());
    while (cursor.Rise()) {
        if (!cursor.IsInSight()) {
            return false;
        }
    }
    return true;
}

/// Whether a scroller around it is on its way to some place.
bool IsScrolling(UIComponent& field) {
    for (SoughtPart part(field); part.Rise();) {
        if (part.GetContainer().GetRemainingScroll() != Vector2<int>()) {
            return true;
        }
    }
    return false;
}

/// Whether all of it can be seen at once.
bool FitsInto(const std::vector<SizeT<int>>& rooms, const UIComponent& field) {
    return std::ranges::all_of(rooms, [&](const SizeT<int>& room) {
        const bool scrolls = room != SizeT<int>();
        return !scrolls || (field.GetWidth() <= room.width && field.GetHeight() <= room.height);
    });
}

bool IsDragged(const UIComponentContainer& container) {
    return container.GetScrollState() == UIComponent::ScrollState::DRAGGING;
}

/// Whether an item around the field has to come back. That outside is the first: until then no
/// layout reaches those in it.
bool BringBack(UIComponent& inner) {
    UIComponentContainer* outer = inner.GetParent();
    return outer != nullptr &&
           (BringBack(*outer) || (!IsDragged(*outer) && outer->BringBack(inner)));
}

void ShowCursor(UIComponent& field) {
    SoughtPart part(field, field.GetCursorRect());
    part.ShowAround({0, 0, field.GetWidth(), field.GetHeight()});
    while (part.Rise()) {
        if (!IsDragged(part.GetContainer())) {
            part.GetContainer().ScrollAtOnce(part.GetWay());
        }
    }
}

}  // namespace

void CursorInView::Keep(UIComponentContainer& root) {
    UIComponent* field = root.HasFocus() ? root.FindFocus() : nullptr;
    if (field == nullptr || field->GetCursorRect().IsEmpty()) {
        field_ = nullptr;
        framesToReturn_ = 0;
        sentAway_ = false;
        return;
    }
    std::vector<SizeT<int>> rooms = GetRoomsAround(*field);
    const bool resized = field_ == field && rooms != rooms_;
    const bool wasSentAway = sentAway_;
    if (field->TakeCursorMove() || (resized && inSight_ && !wasSentAway)) {
        framesToReturn_ = MOST_FRAMES_TO_RETURN;
    }
    if (const int frames = framesToReturn_; frames > 0) {
        bool waits = BringBack(*field);
        if (!waits) {
            ShowCursor(*field);
            waits = BringBack(*field);  // that has ended the way to items far from this one
        }
        framesToReturn_ = waits ? frames - 1 : 0;
    }
    field_ = field;
    rooms_ = std::move(rooms);
    inSight_ = IsInSight(*field);
    sentAway_ = wasSentAway && IsScrolling(*field);
}

void CursorInView::Begin(UIComponent& field) {
    sentAway_ = false;
    if (field.GetCursorRect().IsEmpty()) {
        return;
    }
    if (field_ != &field) {
        field_ = &field;
        rooms_ = GetRoomsAround(field);
        inSight_ = IsInSight(field);
    }
    const bool isAsked = !field.GetSceneRoot()->IsInLayout() && !IsFocusHandedOver(field);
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
        field->TakeCursorMove();
        window->GetCursorInView().framesToReturn_ = 0;
        window->GetCursorInView().sentAway_ = true;
    }
}

}  // namespace KIVO::QOR
