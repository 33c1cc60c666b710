#pragma once

#include <functional>
#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/editing/ui_input_method_wrapper.h"

namespace KIVO::QOR {

class UIComponent;
class UIText;

/// The editor of a text. It informs the input method of changes, and makes the cursor blink. The
/// input method edits the text through the editor's TextFieldInputDataChannel. The text owns the
/// editor. UI thread only.
///
/// A change of the text goes this way:
/// 1. The text calls OnEditingTextChange, which only records the change.
/// 2. At the end of the frame, the text calls UpdateCurosrInfo and CheckEditingTextChange. These
///    report the cursor, and all recorded changes as one.
///
/// A change of the selection is reported at once, by NotifySelectionChanged. During a batch of
/// edits, changes of text and selection wait until the batch ends.
class UITextFieldHelper {
public:
    class TextFieldInputDataChannel;

    /// `text` may be null. The editor then has no effect until SetNativeTextPtr is called.
    explicit UITextFieldHelper(UIText* text = nullptr);
    virtual ~UITextFieldHelper();

    /// Sets the text. Null is logged and ignored.
    virtual void SetNativeTextPtr(UIText* text);
    /// Returns null if no text was set, or if it was destroyed.
    UIText* GetNativeText() const;
    /// Creates the channel at the first call. The editor owns it.
    TextFieldInputDataChannel* GetInputDataChannel();

    // Batches. ------------------------------------------------------------------------------------

    /// Begins a batch of edits. Batches can be nested.
    virtual void Lock();
    /// Ends the innermost batch. The end of the outermost one reports the changes of text and
    /// selection. Does nothing outside a batch.
    virtual void Unlock();

    // Reports to the input method. ----------------------------------------------------------------

    /// A bit of `capability`: the input method wants reports of the text.
    static constexpr int CAPABILITY_REPORT_TEXT = 0x1;

    /// Sets which reports the input method wants. Each report of the text contains `token`.
    void SetEditingCapability(int token, int capability);
    /// Records that `after` units have replaced `before` units at `start`.
    virtual void OnEditingTextChange(int start, int before, int after);
    /// Reports all recorded changes as one. Returns false if there are none, or if the input method
    /// does not want them.
    virtual bool UpdateEditingText();
    /// Despite its name, calls UpdateEditingText. Does nothing during a batch, or while no input
    /// method is available.
    virtual void CheckEditingTextChange();
    /// Reports the position of the cursor if it has changed. Does nothing unless the bubbles are
    /// attached to this text, and the input method has subscribed to the cursor.
    virtual void UpdateCurosrInfo();
    /// Reports the selection if it has changed. Does nothing during a batch.
    virtual void NotifySelectionChanged();

    // The input method. ---------------------------------------------------------------------------

    /// Despite its name, returns the functions that the host has set for the input method. All
    /// editors of the process share them.
    UIInputMethodWrapper::InputMethodCallback* GetIMWrapper() const {
        return inputMethod_->GetCallback();
    }
    bool IsInFullScreenMode() const { return inputMethod_->IsFullScreenMode(); }
    bool ExtractedTextModeWillBeStarted() const { return IsInFullScreenMode(); }
    /// Despite its name, sets whether UIText::RequestInputMethodShowKeyboard may show the keyboard.
    /// True at first.
    void SetSoftInputVisible(bool visible) { softInputVisible_ = visible; }
    virtual bool IsSoftInputVisible() { return softInputVisible_; }

    /// The listener replaces the usual effect of Enter and of the input method's actions. What it
    /// returns is ignored.
    virtual void SetOnEditorActionListener(const std::function<bool(int)>& listener) {
        editorActionListener_ = listener;
    }
    virtual std::function<bool(int)>& GetOnEditorActionListener() { return editorActionListener_; }
    /// Called for an action of the input method that has the effect of Enter. Inserts a line break
    /// if the text allows it. If not, moves the focus to the next editable component, or stops the
    /// input if there is no other.
    void OnEnterKeyAction();

    // Focus and blinking. -------------------------------------------------------------------------

    /// Starts or stops the blinking. Also ends all batches.
    virtual void OnFocusChanged(bool focused);
    /// Starts or stops the blinking. Also ends all batches if the window has lost the focus.
    virtual void OnWindowFocusChanged(bool focused);
    /// Called when a long press begins. A hook for subclasses: here it only returns `handled`.
    virtual bool PerformLongClick(bool handled) { return handled; }
    /// Starts the blinking if ShouldBlink returns true.
    virtual void MakeBlink();
    /// Returns whether the text has the focus and shows a cursor.
    bool ShouldBlink() const;

private:
    /// All edits since the last report, as one: the text between `start` and `end` was replaced.
    /// Both are offsets in the text before the first of these edits.
    struct Change {
        static constexpr int NONE = -1;

        int start = NONE;
        int end = NONE;
        int growth = 0;  // the new length of the text minus the old one
    };

    /// Returns the text. If there is none, returns null and logs an error that names `operation`.
    UIText* RequireText(const char* operation) const;
    /// Reports what has changed during the batch that has ended.
    void FinishLock();
    /// Ends the outermost batch, and all batches inside it.
    void EndAllBatches();
    /// Reports what `change` replaced. If its start is NONE, reports the whole text.
    bool UpdateEditingTextInternal(const Change& change);

    int editingToken_ = 0;
    int editingCapability_ = 0;
    SharedDataPointer<UIComponent> text_;  // to a UIText
    UIInputMethodWrapper* const inputMethod_ = UIInputMethodWrapper::GetInstance();
    std::unique_ptr<TextFieldInputDataChannel> channel_;
    int lockDepth_ = 0;
    bool textChanged_ = false;  // since the last call of UpdateEditingText
    /// What has changed since the last report. If the input method wants no reports, the next batch
    /// drops these changes.
    Change change_;
    InputMethodImplInterface::CursorCoordinate lastCursorCoordinate_;
    int lastNotifiedSelectionStart_ = 0;
    int lastNotifiedSelectionEnd_ = 0;
    bool softInputVisible_ = true;
    std::function<bool(int)> editorActionListener_;
};

}  // namespace KIVO::QOR
