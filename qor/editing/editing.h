#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "qor/editing/text_bubbles.h"
#include "qor/editing/text_cursor.h"
#include "qor/editing/text_drag_and_drop.h"
#include "qor/editing/text_selection.h"
#include "qor/editing/text_touches.h"

namespace KIVO::QOR {

/// What a text has once it is editable or selectable, which most never are. It ties the text to the
/// UI thread: a plain label may live on any.
struct Editing {
    explicit Editing(UIText& text);
    /// Gives the handles back, and deletes the editor.
    ~Editing();

    /// The preset one, or else one that it makes.
    void BindEditor();
    void OnFocusChanged(bool focused);

    UIText& text;

    TextBubbles bubbles;
    TextCursor cursor;
    TextSelection selection;
    TextTouches touches;
    TextDragAndDrop dragAndDrop;

    bool showsCursorAround = false;  // the scrollers around are to show it with the next frame

    UITextFieldHelper* presetEditor = nullptr;
    UITextFieldHelper* editor = nullptr;  // owned; from the time that the text was first editable

    // The host's.
    std::function<void(uint32_t, uint32_t)> onCursorChange;
    std::function<void(const std::u16string&)> onCopy;
    std::function<bool()> isCopyHeard;  // may be empty
    std::function<void()> onPaste;
    std::function<void()> onEditStart;
    std::function<void()> onEditEnd;
};

}  // namespace KIVO::QOR
