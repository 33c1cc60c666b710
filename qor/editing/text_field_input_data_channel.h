#pragma once

#include <cstdint>
#include <mutex>
#include <string>

#include "qor/editing/ui_text_field_helper.h"

namespace KIVO::QOR {

struct KeyEvent;

/// What an input method edits a text through. It belongs to the text's editor; while that has no
/// text, it returns false, 0 or an empty string. Otherwise an edit returns true, whatever came of
/// it.
///
/// The marked range is what is being composed: the next commit takes its place. No input pushes
/// other text out: what does not fit is dropped.
class UITextFieldHelper::TextFieldInputDataChannel {
public:
    explicit TextFieldInputDataChannel(UITextFieldHelper* owner) : owner_(owner) {}
    virtual ~TextFieldInputDataChannel() = default;

    // Committing and deleting. --------------------------------------------------------------------

    /// Replaces the marked range, or else the selection. Leaves out the first U+0000 of the text.
    bool InsertText(const std::u16string& text);
    /// Deletes as much as `length` presses of Backspace.
    bool DeleteBackward(int length);
    /// Deletes as much as `length` presses of Delete. While a range is marked, a cursor that is not
    /// at its end deletes nothing.
    bool DeleteForward(int length);
    /// Not supported: only logged.
    bool ReviseText(int offset, const std::u16string& oldText, const std::u16string& newText);

    // Composing. ----------------------------------------------------------------------------------

    /// Marks the range between two offsets, in either order and clamped to the text. In an empty
    /// text it only logs.
    bool MarkText(int start, int end);
    bool UnmarkText();
    bool IsTextMarking() const { return markStart_ != NO_MARK || markEnd_ != NO_MARK; }
    /// Without a marked range, in place of the selection. What the filters leave of the new text is
    /// marked, and the cursor stands behind it.
    bool ReplaceMarkedText(const std::u16string& text);
    /// The editor calls this when `after` units have replaced `before` units at `start`. The marked
    /// range stays on its text, and ends when all of that was replaced.
    void MoveMark(int start, int before, int after);

    // Reading and selecting. ----------------------------------------------------------------------

    std::u16string GetTextBeforeCursor(unsigned length) const;
    std::u16string GetTextAfterCursor(unsigned length) const;
    std::u16string GetSelectedText(int flags) const;
    /// See TextUtils::DetermineCapsMode; at the start of the selection.
    int GetAutoCapitalizeMode(int requestedModes) const;
    /// Clamps both offsets. With the shift key down, two equal offsets move only the selection's
    /// end.
    bool SelectText(int start, int end);
    bool SetCursorPosition(unsigned position);

    // Keys and actions. ---------------------------------------------------------------------------

    enum EditorAction : int { ACTION_NEXT = 5, ACTION_DONE = 6, ACTION_PREVIOUS = 7 };

    /// Uses keys that go down: the arrows, Home and End after Ctrl, and also Shift and Ctrl, which
    /// count for the next of the others.
    bool SendKeyEvent(const KeyEvent& event);
    bool IsSoftKeyboardShiftPressed() const { return softKeyboardShiftPressed_; }
    bool IsSoftKeyboardCtrlPressed() const { return softKeyboardCtrlPressed_; }
    /// Releases Shift and Ctrl, whatever `states` holds.
    bool ClearNoncharacterKeyState(int states);
    /// Calls the editor's action listener. Without one, an action that is no EditorAction counts as
    /// Enter.
    bool SendKeyFunction(int action);
    void HandleImeNextAction();
    void HandleImePreviousAction();

    // The session. --------------------------------------------------------------------------------

    enum CaretContextMode : int { CARET_AT_ONCE = 0x1, CARET_ON_CHANGE = 0x2 };

    /// False, with a log line, for any other bit.
    bool SubscribeCaretContext(int mode);
    /// A batch of the editor. An Unlock too many is logged.
    bool Lock();
    bool Unlock();
    /// Ends the composing, and all batches that were opened here.
    void Close();

private:
    static constexpr int NO_MARK = -1;

    UIText* Text() const { return owner_->GetNativeText(); }
    /// Returns the text. If there is none or it is empty, logs that for `operation` and returns
    /// null.
    UIText* RequireTextWithContent(const char* operation) const;
    /// Orders the marks, and clamps them to a text of that length.
    void EnsureMarkIndex(int length);
    /// A selection gives way to a cursor at the end of the marked range.
    void CollapseSelectionToMark();
    bool PressDeleteKey(int32_t keyCode, int times);
    bool MoveByArrow(UIText& text, int32_t keyCode);
    bool MoveToEdge(UIText& text, bool left);

    UITextFieldHelper* const owner_;
    std::recursive_mutex mutex_;  // over `lockCount_`; a report may be answered with another batch
    int lockCount_ = 0;
    bool softKeyboardShiftPressed_ = false;
    bool softKeyboardCtrlPressed_ = false;
    int markStart_ = NO_MARK;
    int markEnd_ = NO_MARK;
    bool replacingMark_ = false;  // the next change is that of the marked text itself
};

}  // namespace KIVO::QOR
