#include "qor/component/cursor_in_view.h"

#include <utility>

#include "qor/component/sought_part.h"
#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

namespace {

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

void ShowCursor(UIComponent& field) {
    SoughtPart part(field, field.GetCursorRect());
    part.ShowAround({0, 0, field.GetWidth(), field.GetHeight()});
    while (part.Rise()) {
        if (part.GetContainer().GetScrollState() != UIComponent::ScrollState::DRAGGING) {
            part.GetContainer().MoveScrollWindow(part.GetWay());
        }
    }
}

}  // namespace

void CursorInView::Keep(UIComponentContainer& root) {
    UIComponent* field = root.HasFocus() ? root.FindFocus() : nullptr;
    if (field == nullptr || field->GetCursorRect().IsEmpty()) {
        field_ = nullptr;
        return;
    }
    std::vector<SizeT<int>> rooms = GetRoomsAround(*field);
    const bool resized = field_ == field && rooms != rooms_;
    if (field->TakeCursorMove() || (resized && inSight_)) {
        ShowCursor(*field);
    }
    field_ = field;
    rooms_ = std::move(rooms);
    inSight_ = IsInSight(*field);
}

}  // namespace KIVO::QOR
