#pragma once

#include <climits>
#include <optional>
#include <string>

#include "qor/editing/text_range.h"
#include "qor/text/selection.h"

namespace KIVO::QOR {

class TextBubbles;
class TextCursor;
class UIText;

/// The selection of a text. If both ends are equal, it is only a cursor.
///
/// Each change calls Update. That updates the highlight, the cursor and the bubbles, scrolls to the
/// end that has moved, and informs the editor, which reports to the input method. While the text
/// does not have the focus, Update only hides the highlight and the cursor.
class TextSelection {
public:
    TextSelection(UIText& text, TextCursor& cursor, TextBubbles& bubbles);

    Selection& GetSelection() { return selection_; }
    /// Returns both ends in ascending order. They are clamped to the text, which may have become
    /// shorter.
    TextRange GetRange() const;
    std::u16string GetText() const;

    /// Lets the user select. The text becomes scrollable, clickable, long-clickable and focusable.
    void MakeSelectable();
    /// No longer lets the user select. The text gets its earlier settings back. An editable text
    /// only stops taking long clicks, because it still needs the other settings.
    void MakeUnselectable(bool isEditable);
    /// Restores the settings that the text had before it became selectable or editable.
    void RestoreSettings();
    bool IsSelectable() const { return selectable_; }
    /// Sets whether the whole text is selected when it gets the focus, and again by the first click
    /// after that.
    void SetAutoSelect(bool on) { selectsAll_ = on; }
    bool IsAutoSelect() const { return selectsAll_; }

    /// Returns whether text is selected, so that the selection is not only a cursor.
    bool IsActive() const { return active_; }
    /// Updates IsActive. An empty selection is active too while the user drags one of its ends.
    void UpdateActive();

    void Update();
    /// Called when the text has got the focus. Attaches the bubbles to it. Selects the whole text
    /// if IsAutoSelect.
    void UpdateWithNewFocus();

private:
    void UpdateWithFocus();
    void UpdateWithoutFocus();
    /// Moves the cursor even while it is hidden.
    void MoveCursorToSelectionEnd();

    UIText& text_;
    TextCursor& cursor_;
    TextBubbles& bubbles_;
    Selection selection_;
    // The ends that were last reported to the bubbles and the editor, in ascending order.
    int lastStart_ = INT_MAX;
    int lastEnd_ = INT_MAX;
    bool hasNewFocus_ = false;  // the next Update is the first since the text got the focus
    bool selectable_ = false;
    struct Settings {
        bool scrollable;
        unsigned focusable;
        bool focusableInTouchMode;
    };
    std::optional<Settings> settingsBefore_;  // set while the text is selectable or editable
    bool selectsAll_ = false;
    bool active_ = false;
};

}  // namespace KIVO::QOR
