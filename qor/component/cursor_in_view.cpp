#include "qor/component/cursor_in_view.h"

#include <utility>

#include "qor/component/sought_part.h"
#include "qor/component/ui_component_container.h"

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

/// Whether the scroller that is nearest to it glides or has been sent elsewhere.
bool IsScrolledAway(UIComponent& field) {
    SoughtPart part(field);
    while (part.Rise()) {
        if (!part.GetWindow().IsEmpty()) {
            return part.GetContainer().GetRestOfWay() != Vector2<int>();
        }
    }
    return false;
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
            part.GetContainer().MoveScrollWindow(part.GetWay());
        }
    }
}

}  // namespace

void CursorInView::Keep(UIComponentContainer& root) {
    UIComponent* field = root.HasFocus() ? root.FindFocus() : nullptr;
    if (field == nullptr || field->GetCursorRect().IsEmpty()) {
        field_ = nullptr;
        framesToReturn_ = 0;
        return;
    }
    std::vector<SizeT<int>> rooms = GetRoomsAround(*field);
    const bool resized = field_ == field && rooms != rooms_;
    if (field->TakeCursorMove() || (resized && inSight_)) {
        framesToReturn_ = MOST_FRAMES_TO_RETURN;
    } else if (framesToReturn_ > 0 && IsScrolledAway(*field)) {
        framesToReturn_ = 0;  // since the last frame
    }
    if (framesToReturn_ > 0) {
        bool waits = BringBack(*field);
        if (!waits) {
            ShowCursor(*field);
            waits = BringBack(*field);  // that has ended the way to items far from this one
        }
        framesToReturn_ = waits ? framesToReturn_ - 1 : 0;
    }
    field_ = field;
    rooms_ = std::move(rooms);
    inSight_ = IsInSight(*field);
}

void CursorInView::Begin(UIComponent& field) {
    if (field_ != &field && !field.GetCursorRect().IsEmpty()) {
        field_ = &field;
        rooms_ = GetRoomsAround(field);
        inSight_ = IsInSight(field);
    }
}

}  // namespace KIVO::QOR
