#include "qor/editing/arrow_key_event_listener.h"

#include <algorithm>

#include "qor/component/ui_component_container.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/label/ui_text.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/selection.h"

namespace KIVO::QOR {

namespace {

/// Moves the cursor of a text, or extends the selection, to where a key leads.
class Movement {
public:
    Movement(UIText& text, Selection::LayoutPointer layout, bool extends)
        : text_(text),
          selection_(*text.GetSelection()),
          layout_(std::move(layout)),
          extends_(extends) {}

    bool Left() { return extends_ ? selection_.ExtendLeft(layout_) : selection_.MoveLeft(layout_); }
    bool Right() {
        return extends_ ? selection_.ExtendRight(layout_) : selection_.MoveRight(layout_);
    }
    bool Up() { return extends_ ? selection_.ExtendUp(layout_) : selection_.MoveUp(layout_); }
    bool Down() {
        return extends_ ? selection_.ExtendDown(layout_, text_.Length())
                        : selection_.MoveDown(layout_, text_.Length());
    }
    bool LeftEdge() {
        return extends_ ? selection_.ExtendToLeftEdge(layout_) : selection_.MoveToLeftEdge(layout_);
    }
    bool RightEdge() {
        return extends_ ? selection_.ExtendToRightEdge(layout_)
                        : selection_.MoveToRightEdge(layout_);
    }
    bool Top() { return JumpTo(0); }
    bool Bottom() { return JumpTo(static_cast<int>(text_.Length())); }
    bool PageUp() { return Page(&Movement::Up); }
    bool PageDown() { return Page(&Movement::Down); }

private:
    bool JumpTo(int offset) {
        if (extends_) {
            selection_.ExtendSelection(offset);
        } else {
            selection_.SetSelection(offset, selection_.GetColor());
        }
        return true;
    }

    /// Returns the height of the part of the text that is in view. If the text has been scrolled
    /// out of view, returns the greatest height that can be in view.
    int GetPageHeight() const {
        RectT<int> inView;
        if (text_.GetLocalVisibleRect(inView)) {
            return inView.height;
        }
        int height = text_.GetHeight();
        for (const UIComponentContainer* container = text_.GetParent(); container != nullptr;
             container = container->GetParent()) {
            height = std::min(height, container->GetHeight());
        }
        return height;
    }

    /// Repeats `step`, which moves by one line, until the cursor has moved by a page.
    bool Page(bool (Movement::*step)()) {
        const int page = GetPageHeight();
        const int64_t startTop = GetCurrentLineTop();
        bool moved = false;
        while (std::abs(GetCurrentLineTop() - startTop) < page) {
            const int lastOffset = selection_.GetSelectionEnd();
            moved = (this->*step)() || moved;
            if (selection_.GetSelectionEnd() == lastOffset) {
                break;
            }
        }
        return moved;
    }

    int GetCurrentLineTop() const {
        return TruncToInt(
            layout_->GetLineStartY(layout_->GetLineIndexByCharIndex(selection_.GetSelectionEnd())));
    }

    UIText& text_;
    Selection& selection_;
    const Selection::LayoutPointer layout_;
    const bool extends_;
};

struct MoveKey {
    int32_t code;
    bool (Movement::*withoutAlt)();
    bool (Movement::*withAlt)();
    bool allowsCtrlWithAlt;  // Ctrl without Alt is never handled here
};

constexpr MoveKey MOVE_KEYS[] = {
    {KeyCode::DPAD_LEFT, &Movement::Left, &Movement::LeftEdge, false},
    {KeyCode::DPAD_RIGHT, &Movement::Right, &Movement::RightEdge, false},
    {KeyCode::DPAD_UP, &Movement::Up, &Movement::Top, true},
    {KeyCode::DPAD_DOWN, &Movement::Down, &Movement::Bottom, true},
    {KeyCode::PAGE_UP, &Movement::PageUp, &Movement::Top, true},
    {KeyCode::PAGE_DOWN, &Movement::PageDown, &Movement::Bottom, true},
    {KeyCode::MOVE_HOME, &Movement::LeftEdge, &Movement::Top, true},
    {KeyCode::MOVE_END, &Movement::RightEdge, &Movement::Bottom, true},
};

const MoveKey* FindMoveKey(int32_t code) {
    const MoveKey* key = std::ranges::find(MOVE_KEYS, code, &MoveKey::code);
    return key != std::end(MOVE_KEYS) ? key : nullptr;
}

}  // namespace

ArrowKeyEventListener* ArrowKeyEventListener::GetInstance() {
    static ArrowKeyEventListener instance;
    return &instance;
}

bool ArrowKeyEventListener::IsMoveKey(int32_t keyCode) {
    return FindMoveKey(keyCode) != nullptr;
}

bool ArrowKeyEventListener::OnKeyDown(UIText& text, const KeyEvent& event) {
    const MoveKey* key = FindMoveKey(event.keyCode);
    if (key == nullptr) {
        return false;
    }
    if (event.ctrl && !(event.alt && key->allowsCtrlWithAlt)) {
        return false;
    }
    if (text.GetSelectionStart() == Selection::NONE) {  // nothing was selected yet
        text.SetSelectText(text.GetCursorPosition(), text.GetCursorPosition());
    }
    text.MarkCursorMoved();
    Selection::LayoutPointer layout = text.GetCurrentLayout();
    if (layout == nullptr) {
        return false;
    }
    Movement movement(text, std::move(layout), event.shift);
    return (movement.*(event.alt ? key->withAlt : key->withoutAlt))();
}

}  // namespace KIVO::QOR
