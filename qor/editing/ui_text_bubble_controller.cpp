// The bubble controller: which text has the bubbles, where they are, and when they show.
#include "qor/editing/ui_text_bubble_controller.h"

#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "qor/component/own_coordinates.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/gesture/gesture_listeners.h"
#include "qor/label/ui_text.h"
#include "qorcoreui/geometry2d/qor_shapes.h"

namespace KIVO::QOR {

namespace {

constexpr Bubble::BubbleType ALL_TYPES[] = {Bubble::CURSOR, Bubble::LEFT, Bubble::RIGHT};

void MakeOneShot(std::optional<VsyncTimer>& timer, int ms, std::function<void()> callback) {
    timer.emplace();
    timer->SetInterval(ms);
    timer->SetNumberOfRepeats(1);
    timer->SetCallback(std::move(callback));
}

int GetDistance(const Vector2<int>& a, const Vector2<int>& b) {
    return TruncToInt(std::round(std::hypot(a.x - b.x, a.y - b.y)));
}

/// Returns whether a component draws something at `point`. A container does if it has a background,
/// or if one of its children does.
bool ShowsAt(UIComponent& component, const QorVec2& point) {
    if (!component.IsShown() || component.GetAlpha() == 0 || !component.IsHotZoneHit(point)) {
        return false;
    }
    auto* container = QorDynamicCast<UIComponentContainer>(&component);
    if (container == nullptr) {
        // The group for the content is always there. If it is empty and the only layer, the
        // component draws nothing, and only takes touches.
        return component.GetLayerGroup().GetChildrenCount() > 1 ||
               component.GetContentLayerGroup().GetChildrenCount() > 0;
    }
    return container->GetBackground() != nullptr ||
           std::ranges::any_of(container->GetVirtualChildrenByZOrder(),
                               [&](UIComponent* child) { return ShowsAt(*child, point); });
}

void LeaveParent(Bubble& bubble) {
    if (UIComponentContainer* parent = bubble.GetParent()) {
        parent->RemoveComponent(&bubble);
    }
}

}  // namespace

UITextBubbleController* UITextBubbleController::GetInstance() {
    return DelayedRefSingleton<UITextBubbleController>::GetInstance();
}

void UITextBubbleController::InitBubbleController() {
    if (bubbles_[Bubble::CURSOR] != nullptr) {
        return;
    }
    for (const BubbleType type : ALL_TYPES) {
        bubbles_[type] = std::make_unique<Bubble>(type);
        const auto listener = std::make_shared<OnDragListener>();
        ConfigureBubbleListener(*bubbles_[type], *listener);
        bubbles_[type]->SetMoveRecognizer(listener);
    }
    MakeOneShot(cursorBubbleTimer_, CURSOR_BUBBLE_TIMEOUT_MS, [this] { OnCursorBubbleTimer(); });
    MakeOneShot(dragTimer_, DRAG_TIMEOUT_MS, [this] { OnBubbleDragTimer(); });
}

Bubble* UITextBubbleController::GetTargetBubble(BubbleType type) {
    InitBubbleController();
    return bubbles_[type == Bubble::LEFT || type == Bubble::RIGHT ? type : Bubble::CURSOR].get();
}

// The focused text. ------------------------------------------------------------------------------

UIText* UITextBubbleController::RequireText(const char* operation) const {
    if (focusedText_ == nullptr) {
        LogError("%s No focused text !", operation);
    }
    return focusedText_;
}

UIComponentContainer* UITextBubbleController::RequireRoot(const char* operation) const {
    UIComponentContainer* root = focusedText_->GetSceneRoot();
    if (root == nullptr) {
        LogError("%s Manager or root null !", operation);
    }
    return root;
}

void UITextBubbleController::SetFocusedText(UIText* text) {
    if (text == nullptr) {
        return;
    }
    InitBubbleController();
    if (focusedText_ != nullptr && focusedText_ != text) {  // such as a text in another window
        RemoveBubble();
    }
    focusedText_ = text;
    textVisible_ = text->GetVisibility() == UIComponent::VISIBLE;
    AddBubble();
}

void UITextBubbleController::ClearFocusedText(UIText* text) {
    if (text == nullptr) {
        LogError("%s text is null !", __func__);
    } else if (text == focusedText_) {
        RemoveBubble();
        focusedText_ = nullptr;
    }
}

void UITextBubbleController::AddBubble() {
    if (RequireText(__func__) == nullptr) {
        return;
    }
    UIComponentContainer* root = RequireRoot(__func__);
    for (const BubbleType type : ALL_TYPES) {
        Bubble& bubble = *bubbles_[type];
        if (root != nullptr) {
            LeaveParent(bubble);
            root->AddComponent(&bubble);
        }
        bubble.InitBubbleSize();  // depends on the density, which it only knows in a scene
    }
    UpdateBubbleElement();
    UpdateBubbleSize();
}

void UITextBubbleController::RemoveBubble() {
    if (RequireText(__func__) == nullptr) {
        return;
    }
    ResetDrag();
    cursorBubbleTimer_->Stop();
    cursorBubbleMayShow_ = false;
    for (const BubbleType type : ALL_TYPES) {
        LeaveParent(*bubbles_[type]);
        // Reset the bubble for the next text.
        bubbles_[type]->SetWanted(false);
        bubbles_[type]->SetVisibility(UIComponent::HIDDEN);
        bubbles_[type]->SetCursorOffset(Bubble::NO_OFFSET);
    }
}

void UITextBubbleController::CheckBubbleParentState() {
    if (focusedText_ == nullptr) {
        LogError("%s No focused text ! No need to check", __func__);
        return;
    }
    UIComponentContainer* root = RequireRoot(__func__);
    for (const std::unique_ptr<Bubble>& bubble : bubbles_) {
        if (root != nullptr && bubble->GetParent() == nullptr) {
            root->AddComponent(bubble.get());
        }
    }
}

void UITextBubbleController::NotifyShadowComponentDrop(const LongPressInfo& info) {
    if (UIText* text = RequireText(__func__)) {
        text->HandleShadowComponentDrop(info);
    }
}

// The look. --------------------------------------------------------------------------------------

void UITextBubbleController::UpdateBubbleElement() {
    const UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    for (const BubbleType type : ALL_TYPES) {
        Element* element = text->GetBubbleLook(static_cast<UIText::BubbleKind>(type)).element.Get();
        ArrangeBubbleElement(element != nullptr ? *element : *GetDefaultBubbleElement(type), type);
    }
}

void UITextBubbleController::UpdateBubbleSize() {
    const UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    for (const BubbleType type : ALL_TYPES) {
        const auto& look = text->GetBubbleLook(static_cast<UIText::BubbleKind>(type));
        SetTargetBubbleSize(look.width, look.height, type);
    }
}

void UITextBubbleController::SetTargetBubbleSize(int width, int height, BubbleType type) {
    Bubble& bubble = *GetTargetBubble(type);
    if (width < 0) {
        bubble.ResetWidth();
    } else {
        bubble.SetBubbleWidth(width);
    }
    if (height < 0) {
        bubble.ResetHeight();
    } else {
        bubble.SetBubbleHeight(height);
    }
}

// Position. --------------------------------------------------------------------------------------

void UITextBubbleController::SetCursorBubblePosition(unsigned start, unsigned end) {
    const UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    const bool selected = text->IsTextSelected();
    if (selected) {
        SetBubbleCursorOffset(start, Bubble::LEFT);
        SetBubbleCursorOffset(end, Bubble::RIGHT);
    }
    // While the user drags one end of a selection to the other, IsTextSelected stays true, although
    // the selection is only a cursor.
    if (text->IsEditable() && (!selected || start == end)) {
        SetBubbleCursorOffset(start, Bubble::CURSOR);
    }
    if (focusedText_ == text) {  // a cursor listener may have moved the focus
        UpdateCursorAndBubbleVisibility();
    }
}

void UITextBubbleController::SetBubbleCursorOffset(unsigned offset, BubbleType type) {
    UIText* text = focusedText_;
    if (text == nullptr) {
        return;
    }
    Bubble& bubble = *GetTargetBubble(type);
    const bool cursor = bubble.GetType() == Bubble::CURSOR;
    if (cursor && !text->IsEditable()) {
        LogWarn("%s Can not set cursor in uneditable text: %d", __func__, static_cast<int>(offset));
        return;
    }
    if (offset > text->Length()) {
        LogWarn("%s position %d more then text length.", __func__, static_cast<int>(offset));
        offset = text->Length();
    }
    if (bubble.GetCursorOffset() != static_cast<int>(offset)) {
        bubble.SetCursorOffset(static_cast<int>(offset));
        if (cursor) {
            text->OnCursorChange(offset);
        }
    }
    if (focusedText_ == text) {  // a cursor listener may have moved the focus
        UpdateCursorBubblePosition(bubble);
    }
}

void UITextBubbleController::UpdateCursorBubblePosition(Bubble& bubble) {
    UIText* text = RequireText(__func__);
    if (text == nullptr || bubble.GetCursorOffset() == Bubble::NO_OFFSET) {
        return;
    }
    const auto offset = static_cast<uint32_t>(bubble.GetCursorOffset());
    Vector2<int> position = text->GetCursorPositionByOffset(offset);
    int shift = 0;  // how far the cursor is moved sideways to stay inside the text
    CalculateFixWidth(position, shift);
    if (bubble.GetType() == Bubble::CURSOR) {
        text->SetCursorPosition(offset);
        text->SetCursorPosition(position);  // moves the drawn cursor
        text->SetCursorHeight(offset);      // adapts its height to the line at `offset`
    }
    if (IsBubbleDragging() && IsDragged(bubble.GetType())) {
        bubble.SetCursorShift(shift);  // the bubble itself follows the finger
    } else {
        UpdateBubblePosition(bubble, shift);
    }
}

void UITextBubbleController::CalculateFixWidth(Vector2<int>& position, int& shift) const {
    const UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    const int width = text->GetCursorWidth();
    // The cursor stands with its middle at the offset. It is higher than its line by its own width,
    // and half of that is above the line.
    position -= {width / 2, width / 2};

    // If the cursor sticks out, move it inside. But a single line scrolls sideways: a cursor more
    // than its own width outside was scrolled out of view and stays there.
    const RectT<int> content = text->GetTextContentRect();
    const bool isMultipleLine = text->IsMultipleLine();
    const auto moveTo = [&](int x) {
        shift = SaturatingSubtract(x, position.x);
        position.x = x;
    };
    if (position.x < content.x &&
        (isMultipleLine || SaturatingSubtract(content.x, position.x) <= width)) {
        moveTo(content.x);
    }
    const int right = content.Right();  // 0 before the first layout
    if (right > 0 && position.x > right - width && (isMultipleLine || position.x <= right)) {
        moveTo(right - width);
    }
}

void UITextBubbleController::UpdateBubblePosition(Bubble& bubble, int shift) {
    const auto offset = static_cast<uint32_t>(bubble.GetCursorOffset());
    CheckBubbleState(bubble);  // adds the bubbles to the root again if this one has no parent
    const auto [upper, lower] = GetStemAt(offset, shift);
    const int length = GetDistance(upper, lower);
    // A bubble has a stem, which spans a line of text, and a knob at one end of it. The stem is
    // always upright, even if the text is turned. Then only the end beside the knob fits the line:
    // the upper end of the left bubble, and the lower end of the others.
    const Vector2<int> top = bubble.GetType() == Bubble::LEFT
                                 ? upper
                                 : Vector2(lower.x, SaturatingSubtract(lower.y, length));
    bubble.SetBubblePosition(ScreenToPosition(bubble, top), length, shift);
}

std::pair<Vector2<int>, Vector2<int>> UITextBubbleController::GetStemAt(unsigned offset,
                                                                        int shift) const {
    const UIText& text = *focusedText_;
    const int height = focusedText_->GetLineHeightByOffset(offset);
    Vector2<int> head = text.GetCursorPositionByOffset(offset) +
                        Vector2<int>(text.GetContentLeft(), text.GetContentTop());
    head.x += shift - text.GetCursorWidth() / 2;
    const Vector2<int> foot(head.x,
                            SaturatingAdd(head.y, height != 0 ? height : text.GetLineHeight()));
    Vector2<int> upper = LocalPointInWindow(text, head);
    Vector2<int> lower = LocalPointInWindow(text, foot);
    if (upper.y > lower.y) {  // the text is upside down
        std::swap(upper, lower);
    }
    return {upper, lower};
}

int UITextBubbleController::GetStemLengthAt(unsigned offset) const {
    const auto [upper, lower] = GetStemAt(offset, /*shift=*/0);
    return GetDistance(upper, lower);
}

void UITextBubbleController::CheckBubbleState(Bubble& bubble) {
    if (bubble.GetParent() == nullptr) {
        LogError("%s target bubble parent gone: %d, will re-add bubble.", __func__,
                 bubble.GetType());
        AddBubble();
        return;
    }
    RectT<int> visible;
    bubble.GetLocalVisibleRect(visible);
    LogInfo("%s type %d, in scene %d, in window %d, visibility %u, shows (%d, %d, %d, %d)",
            __func__, bubble.GetType(), bubble.IsAddedToScene(), bubble.IsAttachedToWindow(),
            bubble.GetVisibility(), visible.x, visible.y, visible.width, visible.height);
}

// Visibility. ------------------------------------------------------------------------------------

void UITextBubbleController::UpdateCursorAndBubbleVisibility() {
    const UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    // Checks the range first. Showing a bubble and hiding it again below would request frame after
    // frame.
    const auto show = [this](bool wanted, BubbleType type) {
        SetBubbleAndCursorVisibility(wanted && textVisible_ && !IsOutOfRange(type), type);
    };
    const bool selected = text->IsTextSelected();
    show(!selected && text->IsEditable() && text->IsCursorVisible(), Bubble::CURSOR);
    if (text->IsTextSelectable()) {
        show(selected, Bubble::LEFT);
        show(selected, Bubble::RIGHT);
    }
    CheckCursorBubbleRangeState();  // also hides the bubbles of a text that is out of view
}

void UITextBubbleController::SetBubbleAndCursorVisibility(bool visible, BubbleType type) {
    UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    if (type == Bubble::LEFT || type == Bubble::RIGHT) {
        SetBubbleVisibility(visible, type);
    } else if (!visible) {
        text->HideCursor();
        SetBubbleVisibility(false, type);
    } else if (text->IsCursorVisible()) {
        text->ShowCursor();
        if (text->IsCursorShowable()) {
            text->StartCursor();  // the blinking ended when the cursor went out of view
        }
        if (cursorBubbleMayShow_) {  // the bubble itself shows only after a touch
            SetBubbleVisibility(true, type);
        }
    }
}

void UITextBubbleController::SetBubbleVisibility(bool visible, BubbleType type) {
    GetTargetBubble(type)->SetWanted(visible);
}

bool UITextBubbleController::IsTargetBubbleVisible(BubbleType type) {
    return GetTargetBubble(type)->GetVisibility() == UIComponent::VISIBLE;
}

bool UITextBubbleController::IsBubbleShowing() {
    return std::ranges::any_of(ALL_TYPES,
                               [this](BubbleType type) { return IsTargetBubbleVisible(type); });
}

bool UITextBubbleController::IsCovered(const Bubble& bubble) const {
    const int offset = bubble.GetCursorOffset();
    if (focusedText_ == nullptr || offset == Bubble::NO_OFFSET || IsDragged(bubble.GetType())) {
        return false;
    }
    const auto [upper, lower] = GetStemAt(offset, bubble.GetCursorShift());
    const QorVec2 middle((static_cast<float>(upper.x) + static_cast<float>(lower.x)) / 2,
                         (static_cast<float>(upper.y) + static_cast<float>(lower.y)) / 2);
    // Look at all that is drawn above the text, and above each container around it. The topmost
    // child comes first.
    UIComponent* inner = focusedText_;
    while (UIComponentContainer* outer = inner->GetParent()) {
        for (UIComponent* child : outer->GetVirtualChildrenByZOrder()) {
            if (child == inner) {
                break;
            }
            if (!IsFloating(*child) && ShowsAt(*child, middle)) {
                return true;
            }
        }
        inner = outer;
    }
    return false;
}

void UITextBubbleController::CheckCursorBubbleRangeState() {
    const UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    // Hide the bubbles that are scrolled out of view.
    if (text->IsTextSelected()) {
        CheckTargetCursorBubbleRangeState(Bubble::LEFT);
        CheckTargetCursorBubbleRangeState(Bubble::RIGHT);
    } else {
        CheckTargetCursorBubbleRangeState(Bubble::CURSOR);
    }
    if (RectT<int> visible; !text->GetLocalVisibleRect(visible)) {
        HideCurrentBubble();
    }
}

bool UITextBubbleController::IsOutOfRange(BubbleType type) const {
    const Bubble& bubble = *bubbles_[type];
    return focusedText_->IsTargetCursorPositionOutOfRange(bubble.GetCursorOffset(),
                                                          bubble.GetCursorShift());
}

void UITextBubbleController::CheckTargetCursorBubbleRangeState(BubbleType type) {
    if (!IsOutOfRange(type)) {
        return;
    }
    if (IsDragged(type)) {
        LogWarn("%s Dragging bubble out of range: %d", __func__, type);
    }
    SetBubbleAndCursorVisibility(false, type);
}

void UITextBubbleController::HideCurrentBubble() {
    const UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    if (text->IsTextSelected()) {
        SetBubbleVisibility(false, Bubble::LEFT);
        SetBubbleVisibility(false, Bubble::RIGHT);
    } else {
        SetBubbleVisibility(false, Bubble::CURSOR);
    }
}

void UITextBubbleController::HandleCaptured(bool startTimer) {
    UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    text->SetCursorVisibility(true, /*force=*/true);
    cursorBubbleMayShow_ = true;
    if (startTimer) {
        cursorBubbleTimer_->Stop();  // the time starts again with each touch
        cursorBubbleTimer_->Start();
    }
}

void UITextBubbleController::HideCursorBubbleAfterTyping() {
    if (cursorBubbleMayShow_ && !IsBubbleDragging()) {
        HideCursorBubble();
    }
}

void UITextBubbleController::HideCursorBubble() {
    cursorBubbleTimer_->Stop();
    OnCursorBubbleTimer();  // as if the time of the bubble was over
}

void UITextBubbleController::OnCursorBubbleTimer() {
    SetBubbleVisibility(false, Bubble::CURSOR);
    cursorBubbleMayShow_ = false;
}

void UITextBubbleController::HandleEnded() {
    if (IsTargetBubbleVisible(Bubble::CURSOR)) {
        HideCursorBubble();
    } else if (IsTargetBubbleVisible(Bubble::LEFT)) {
        SetBubbleVisibility(false, Bubble::LEFT);
        SetBubbleVisibility(false, Bubble::RIGHT);
    } else {
        LogWarn("%s No visible bubble to hide.", __func__);
    }
}

}  // namespace KIVO::QOR
