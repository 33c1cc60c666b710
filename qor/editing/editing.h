#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "qor/editing/text_bubbles.h"
#include "qor/editing/text_cursor.h"
#include "qor/editing/text_drag_and_drop.h"
#include "qor/editing/text_selection.h"
#include "qor/editing/text_touches.h"

namespace KIVO::QOR {

/// The state of a text that is editable or selectable, and the helpers that handle cursor,
/// selection, bubbles and touches. Most texts never need it. A text that has it belongs to the UI
/// thread; a plain label may live on any thread.
struct Editing {
    explicit Editing(UIText& text);
    /// Detaches the bubbles, and deletes the editor.
    ~Editing();

    /// Starts to use `nextEditor`. If that is null, creates an editor unless there is one.
    void BindEditor();
    void OnFocusChanged(bool focused);

    UIText& text;

    TextBubbles bubbles;
    TextCursor cursor;
    TextSelection selection;
    TextTouches touches;
    TextDragAndDrop dragAndDrop;

    /// Set when a key or an edit has moved the cursor, until the containers around the text have
    /// been told to bring it into view.
    bool cursorMoved = false;

    // The editor connects the text with the input method.
    UITextFieldHelper* nextEditor = nullptr;  // set by UIText::SetEditor, which tells who owns it
    UITextFieldHelper* editor = nullptr;      // in use; null until the first call of BindEditor
    /// The editor that BindEditor has created, or null. It is kept after it was replaced: the host
    /// may replace it in a callback that this editor is still running.
    std::unique_ptr<UITextFieldHelper> defaultEditor;

    // Callbacks of the host.
    std::function<void(uint32_t, uint32_t)> onCursorChange;
    std::function<void(const std::u16string&)> onCopy;
    std::function<bool()> hasCopyListener;  // nothing is copied while it returns false
    std::function<void()> onPaste;
    std::function<void()> onEditStart;
    std::function<void()> onEditEnd;
};

}  // namespace KIVO::QOR
