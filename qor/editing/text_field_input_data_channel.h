#pragma once

#include <cstdint>
#include <mutex>
#include <string>

#include "qor/editing/ui_text_field_helper.h"

namespace KIVO::QOR {

struct KeyEvent;

/// Lets an input method read and edit a text. The editor of the text is its UITextFieldHelper.
///
/// The marked range is the text that the user is composing, such as letters for which the input
/// method still offers words. The next InsertText or ReplaceMarkedText replaces it.
///
/// While the editor has no text, all functions return false, 0 or an empty string. Otherwise, those
/// that insert, replace or delete return true, even if nothing has changed. If the text has a
/// limit, new input that exceeds it is dropped, and the old text stays.
class UITextFieldHelper::TextFieldInputDataChannel {
public:
    explicit TextFieldInputDataChannel(UITextFieldHelper* owner) : owner_(owner) {}
    virtual ~TextFieldInputDataChannel() = default;

    // Committing and deleting. --------------------------------------------------------------------

    /// Replaces the marked range, or the selection if nothing is marked. Leaves out the first
    /// U+0000 of `text`, but not the others: callers rely on it.
    bool InsertText(const std::u16string& text);
    /// Deletes what `length` presses of Backspace would delete.
    bool DeleteBackward(int length);
    /// Deletes what `length` presses of Delete would delete. While a range is marked, only does so
    /// if text is selected, or if the cursor is at the end of the marked range.
    bool DeleteForward(int length);
    /// Not supported: only logs a warning.
    bool ReviseText(int offset, const std::u16string& oldText, const std::u16string& newText);

    // Composing. ----------------------------------------------------------------------------------

    /// Marks the range between two offsets, which may be in either order. They are clamped to the
    /// text. In an empty text, only logs a warning.
    bool MarkText(int start, int end);
    bool UnmarkText();
    bool IsTextMarking() const { return markStart_ != NO_MARK || markEnd_ != NO_MARK; }
    /// Replaces the marked range, or the selection if nothing is marked. Marks the new text, as the
    /// filters have left it, and moves the cursor behind it.
    bool ReplaceMarkedText(const std::u16string& text);
    /// Called by the editor when `added` units have replaced `removed` units at `start`. The marked
    /// range moves with its text. If all of its text was replaced, removes the mark.
    void MoveMark(int start, int removed, int added);

    // Reading and selecting. ----------------------------------------------------------------------

    std::u16string GetTextBeforeCursor(unsigned length) const;
    std::u16string GetTextAfterCursor(unsigned length) const;
    std::u16string GetSelectedText(int flags) const;  // `flags` has no effect
    /// Calls TextUtils::DetermineCapsMode for the start of the selection.
    int GetAutoCapitalizeMode(int requestedModes) const;
    /// Clamps both offsets to the text. If they are equal while Shift is pressed, only moves the
    /// end of the selection there.
    bool SelectText(int start, int end);
    bool SetCursorPosition(unsigned position);

    // Keys and actions. ---------------------------------------------------------------------------

    enum EditorAction : int { ACTION_NEXT = 5, ACTION_DONE = 6, ACTION_PREVIOUS = 7 };

    /// Handles the keys of the input method that move the cursor, when they go down. Returns false
    /// for other keys, and for an arrow that moves nothing.
    /// - An arrow moves the cursor, or extends the selection after Shift.
    /// - Home and End do the same, but only after Ctrl.
    /// - Shift and Ctrl count as pressed until the next Home or End. An arrow releases only Shift.
    bool SendKeyEvent(const KeyEvent& event);
    bool IsSoftKeyboardShiftPressed() const { return softKeyboardShiftPressed_; }
    bool IsSoftKeyboardCtrlPressed() const { return softKeyboardCtrlPressed_; }
    /// Releases Shift and Ctrl, whatever `states` holds.
    bool ClearNoncharacterKeyState(int states);
    /// Calls the editor's action listener. Without a listener, performs the EditorAction, and
    /// treats any other number as Enter.
    bool SendKeyFunction(int action);
    void HandleImeNextAction();
    void HandleImePreviousAction();

    // The session. --------------------------------------------------------------------------------

    enum CaretContextMode : int { CARET_AT_ONCE = 0x1, CARET_ON_CHANGE = 0x2 };

    /// Tells the host which reports of the cursor the input method wants. `mode` has bits of
    /// CaretContextMode; any other bit is logged as an error, and returns false.
    bool SubscribeCaretContext(int mode);
    /// Lock begins a batch of edits in the editor, and Unlock ends it. Unlock without Lock is
    /// logged.
    bool Lock();
    bool Unlock();
    /// Removes the mark, and ends all batches that Lock has begun.
    void Close();

private:
    static constexpr int NO_MARK = -1;

    UIText* Text() const { return owner_->GetNativeText(); }
    /// Returns the text. If there is none, or it is empty, returns null and logs a warning that
    /// names `operation`.
    UIText* RequireTextWithContent(const char* operation) const;
    /// Sorts both ends of the marked range, and clamps them to a text of that length.
    void EnsureMarkIndex(int length);
    /// If text is selected, replaces the selection by a cursor at the end of the marked range.
    void CollapseSelectionToMark();
    bool PressDeleteKey(int32_t keyCode, int times);
    bool MoveByArrow(UIText& text, int32_t keyCode);
    bool MoveToEdge(UIText& text, bool left);

    UITextFieldHelper* const owner_;
    // Guards `lockCount_`. Recursive: Unlock may report a change to the input method, which may
    // begin another batch at once.
    std::recursive_mutex mutex_;
    int lockCount_ = 0;
    bool softKeyboardShiftPressed_ = false;
    bool softKeyboardCtrlPressed_ = false;
    int markStart_ = NO_MARK;
    int markEnd_ = NO_MARK;
    /// Set while ReplaceMarkedText changes the text, until MoveMark has marked the new text.
    bool replacingMark_ = false;
};

}  // namespace KIVO::QOR
