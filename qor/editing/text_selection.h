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

/// The selection of a text, and what follows when it changes: the highlight, the cursor, the
/// handles, scrolling, and a word to the editor.
class TextSelection {
public:
    TextSelection(UIText& text, TextCursor& cursor, TextBubbles& bubbles);

    /// The offsets of both ends. Setting them calls Show.
    Selection& GetOffsets() { return offsets_; }
    /// In order, and cut to the source, which may have shrunk.
    TextRange GetRange() const;
    std::u16string GetText() const;

    /// Whether the user can select. True makes the text take clicks, long clicks and the focus.
    /// False restores its earlier settings; a text that is `edited` only gives up long clicks.
    void SetSelectable(bool selectable, bool edited);
    /// Gives the text the settings back that it had before it became selectable or editable.
    void RestoreSettings();
    bool IsSelectable() const { return selectable_; }
    /// Whether all is selected when the focus comes, and with the first click after that.
    void SetAutoSelect(bool on) { selectsAll_ = on; }
    bool IsAutoSelect() const { return selectsAll_; }

    /// Whether there is more than a cursor.
    bool IsActive() const { return active_; }
    /// Updates IsActive. While the user drags one of its ends, even an empty selection is active.
    void UpdateActive();

    void Show();
    /// Call it when the text got the focus: takes the handles, and selects all if that is wanted.
    void ShowWithNewFocus();

private:
    void ShowWithFocus();
    void ShowWithoutFocus();
    /// Moves the cursor even while it is hidden.
    void MoveCursorToSelectionEnd();

    UIText& text_;
    TextCursor& cursor_;
    TextBubbles& bubbles_;
    Selection offsets_;
    int lastStart_ = INT_MAX;  // as last reported
    int lastEnd_ = INT_MAX;
    bool forceNotify_ = false;
    bool selectable_ = false;
    struct Settings {
        bool scrollable;
        unsigned focusable;
        bool focusableInTouchMode;
    };
    std::optional<Settings> settingsBefore_;  // of a text that is selectable or edited
    bool selectsAll_ = false;
    bool active_ = false;
};

}  // namespace KIVO::QOR
