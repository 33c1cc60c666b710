// Long presses on a text component: selecting words, and dragging the selection elsewhere.
#include <algorithm>
#include <utility>

#include "base/delayed_ref_singleton.h"
#include "base/numbers.h"
#include "qor/component/drag_feedback_provider.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/editing/editing.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

constexpr size_t MAX_DRAGGED_UNITS = 21;
/// By so many pixels the letters of a shadow are larger.
constexpr int SHADOW_GROWTH = 2;

DragFeedbackProvider& Provider() {
    return *DelayedRefSingleton<DragFeedbackProvider>::GetInstance();
}

/// Where the corner of something is that the finger holds at `grip`.
Vector2<int> CornerOf(Vector2<float> finger, Vector2<int> grip) {
    return {RestOf(TruncToInt(finger.x), grip.x), RestOf(TruncToInt(finger.y), grip.y)};
}

}  // namespace

// The press. -------------------------------------------------------------------------------------

void UIText::HandleLongPressStart(const LongPressInfo& info) {
    // Read before the base handler runs, so that a drag needs a selection that was there before
    // this press.
    const bool wasSelected = textSelected_;
    if (editing_ != nullptr) {
        editing_->motionSelectionRange.reset();  // a press that was cancelled had no end
    }
    UIComponent::HandleLongPressStart(info);
    if (wasSelected && IsFocused() && IsClickInSelection(info.localPoint)) {
        StartSelectionDrag(info.globalPoint);
        return;
    }

    if (GetEditor() != nullptr && !IsTextDisplayedWithPassword()) {
        // Beside the letters of an editable text with a visible cursor, the press puts the cursor
        // at the end, for instance at 6 in a text of six letters, and OnLongClick is skipped, so
        // no word gets selected.
        const bool beside = IsEditable() && IsCursorVisible() && !IsClickOnText(info.localPoint);
        GetEditor()->PerformLongClick(beside);
        if (beside) {
            TakeFocus();
            SetSelectText(Length(), Length());
            return;
        }
    }
    OnLongClick(info.localPoint);
}

void UIText::OnLongClick(Vector2<float> point) {
    handleState_ = HandleState::LONG_CLICKED;
    const bool tookFocus = TakeFocus();
    if (IsBubbleDragged() || !textSelectable_) {
        return;
    }
    // CountClick stands first so that the press is counted whether or not selectAll is set.
    if (CountClick() && editing_->selectAll) {
        SelectAllText();
        return;
    }
    if (!IsClickOnText(point)) {
        CaptureCursorBubble();
        UpdateCursorAndBubbleVisibility();
        return;
    }

    const uint32_t offset = GetCursorOffsetByCoordinates(point);
    TEXT_TRACE("%s Long push recognized position: %f %f cursor: %d", point.x, point.y, offset);
    // A text that gets the focus by this very press skips this branch and has a word selected, or
    // all of it if it holds a password.
    if (!tookFocus && IsClickInSelection(point)) {
        SetSelectText(offset, offset);
    } else if (IsPasswordTextInputType(textInputType_)) {
        SelectAllText();
    } else {
        FindWordByIndex(offset);
    }
}

void UIText::HandleLongPressMotion(const LongPressInfo& info) {
    UIComponent::HandleLongPressMotion(info);
    if (!textSelected_) {
        return;
    }
    // The range from before the first motion is kept for the whole press, and the selection is
    // that range stretched to the finger. With 4 to 8 at first, a finger at 12 gives 4 to 12, at 2
    // gives 2 to 8, and at 6 gives 4 to 8 again.
    std::optional<Range>& first = editing_->motionSelectionRange;
    if (!first) {
        first = GetSelectedRange();
    }
    const uint32_t offset = GetCursorOffsetByCoordinates(info.localPoint);
    SetSelectText(std::min(offset, first->start), std::max(offset, first->end));
}

void UIText::HandleLongPressEnd(const LongPressInfo& info) {
    if (handleState_ == HandleState::DRAGGING_SELECTION) {
        handleState_ = HandleState::IDLE;
        // Letting go over something else, or without a scene root, drops the selection; a press
        // that was taken away leaves it.
        if (!info.takenAway && !IsUnderFinger(info.globalPoint)) {
            SetSelectText(0, 0);
        }
    }
    UIComponent::HandleLongPressEnd(info);
    if (editing_ != nullptr) {
        editing_->motionSelectionRange.reset();
        ReleaseOnUiThread(std::move(editing_->dragShadowText));
    }
    if (!abandonActionUp_ && !info.takenAway) {
        OnTouchReleased();
    }
}

bool UIText::IsUnderFinger(Vector2<float> finger) {
    UIComponentContainer* root = GetSceneRoot();
    if (root == nullptr) {
        return false;
    }
    return root->FindZOrderedComponentByPoint(TruncToInt(finger.x), TruncToInt(finger.y)) == this;
}

// The dragged selection. -------------------------------------------------------------------------

void UIText::StartSelectionDrag(Vector2<float> finger) {
    // The state and the grip are set first because the shadow positions are computed from them,
    // and the shadow must be in the provider before the drag starts.
    handleState_ = HandleState::DRAGGING_SELECTION;
    editing_->longPressStartPoint = finger;
    // CornerOf works in reverse here: finger minus text corner gives the grip. A finger at 60 and
    // the first selected letter at 50 give 10; when the finger is at 85, the shadow's corner is at
    // 75.
    editing_->dragShift =
        CornerOf(finger, GetAbsoluteCursorCoordsByPosition(GetSelectedRange().start));
    UpdateDragFeedbackProvider();
    StartDragAndDrop(Provider());
}

void UIText::UpdateDragFeedbackProvider() {
    ReleaseOnUiThread(std::exchange(editing_->dragShadowText, std::make_unique<UIText>()));
    UIText& shadow = *editing_->dragShadowText;
    if (IsTextDisplayedWithPassword()) {
        shadow.SetTextConversion(ConversionType::PASSWORD);
    }
    shadow.SetText(std::u16string(Head(GetSelectedText(), MAX_DRAGGED_UNITS)));
    shadow.SetTextSize(SumOf(GetTextSize(), SHADOW_GROWTH));
    shadow.SetTextColor(textColor_);
    shadow.SetTextAlignment(ALIGN_LAYOUT_RELATIVE | ALIGN_LEFT | ALIGN_TOP);
    // The provider gets a bare pointer while editing_ owns the shadow, so the shadow has to
    // outlive the drag; HandleLongPressEnd gives it up.
    Provider().AddDragShadow(&shadow);
}

Vector2<int> UIText::GetShadowComponentStartPosition() const {
    return handleState_ == HandleState::DRAGGING_SELECTION
               ? CornerOf(editing_->longPressStartPoint, editing_->dragShift)
               : UIComponent::GetShadowComponentStartPosition();
}

Vector2<int> UIText::GetShadowComponentUpdatePosition(const LongPressInfo& info) const {
    return handleState_ == HandleState::DRAGGING_SELECTION && IsAddedToScene()
               ? CornerOf(info.globalPoint, editing_->dragShift)
               : UIComponent::GetShadowComponentUpdatePosition(info);
}

void UIText::HandleShadowComponentUpdate(const LongPressInfo& info) {
    const RectT<int> finger(TruncToInt(info.globalPoint.x), TruncToInt(info.globalPoint.y), 0, 0);
    if (GetLayerGroup().GetClipRect().Contains(finger)) {
        // Moving the cursor also empties the selection, by which HandleShadowComponentDrop can
        // tell that the letters were moved.
        const uint32_t offset = GetCursorOffsetByCoordinates(info.localPoint);
        SetSelectText(offset, offset);
    }
}

void UIText::HandleShadowComponentDrop(const LongPressInfo& /*info*/) {
    const UIComponentContainer* root = GetSceneRoot();
    if (!IsEditable() || root == nullptr) {
        return;
    }
    const UIText* shadow = QorDynamicCast<UIText>(root->GetDragShadow());
    // Its own letters with the selection still there were dropped without a move, so nothing is
    // inserted and the selection stays.
    if (shadow == nullptr || (shadow == editing_->dragShadowText.get() && textSelected_)) {
        return;
    }
    if (IsFocused()) {
        Insert(shadow->GetText(), AT_CURSOR);
        return;
    }

    const Vector2<int> corner = FromScreen(*shadow, GetLocationOnScreen());
    // Without the focus, the offset comes from the shadow's corner, not from the finger. A shadow
    // whose left is 120, with this text at 100 in the same coordinates, gives 20.
    const uint32_t offset = GetCursorOffsetByCoordinates(
        Vector2<double>(RestOf(shadow->GetLeft(), corner.x), RestOf(shadow->GetTop(), corner.y)));
    SetCursorVisible(true);
    Insert(shadow->GetText(), offset);
    RequestFocus();
}

}  // namespace KIVO::QOR
