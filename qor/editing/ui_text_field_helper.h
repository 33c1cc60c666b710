#pragma once

#include <functional>
#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/editing/ui_input_method_wrapper.h"

namespace KIVO::QOR {

class UIComponent;
class UIText;

/// The editor of a text, which owns it. It keeps the input method informed of text, selection and
/// cursor, groups edits into batches, and starts and stops the blinking. For the UI thread.
class UITextFieldHelper {
public:
    class TextFieldInputDataChannel;

    /// Without a text, it does nothing until SetNativeTextPtr.
    explicit UITextFieldHelper(UIText* text = nullptr);
    virtual ~UITextFieldHelper();

    /// Null is logged and refused.
    virtual void SetNativeTextPtr(UIText* text);
    /// Null without one.
    UIText* GetNativeText() const;
    /// Made when first asked for; it ends with the editor.
    TextFieldInputDataChannel* GetInputDataChannel();

    // Batches. They nest; reports wait until the outermost ends. ----------------------------------

    virtual void Lock();
    /// Does nothing outside a batch.
    virtual void Unlock();

    // Reports to the input method. ----------------------------------------------------------------

    /// A bit of the capability: changes of the text are wanted.
    static constexpr int CAPABILITY_REPORT_TEXT = 0x1;

    /// The token comes back with each report of the text.
    void SetEditingCapability(int token, int capability);
    /// Notes that `after` units stand at `start` in place of `before`.
    virtual void OnEditingTextChange(int start, int before, int after);
    /// Reports all that was noted as one change. False when there is none, or it is not wanted.
    virtual bool UpdateEditingText();
    /// Despite its name, reports a change of the text, outside a batch and while an input method is
    /// available.
    virtual void CheckEditingTextChange();
    /// Reports only what differs from the last report. The cursor is reported for the
    /// text that has the handles, to an input method that has subscribed.
    virtual void UpdateCurosrInfo();
    virtual void NotifySelectionChanged();

    // The input method. ---------------------------------------------------------------------------

    /// Despite its name, returns the callbacks for the input method. The process has one set, which
    /// the host fills.
    UIInputMethodWrapper::InputMethodCallback* GetIMWrapper() const {
        return wrapper_->GetCallback();
    }
    bool IsInFullScreenMode() const { return wrapper_->IsFullScreenMode(); }
    bool ExtractedTextModeWillBeStarted() const { return IsInFullScreenMode(); }
    /// As the host last said; true at first.
    void SetSoftInputVisible(bool visible) { softInputVisible_ = visible; }
    virtual bool IsSoftInputVisible() { return softInputVisible_; }

    /// Takes the place of what Enter and the input method's actions do by themselves.
    virtual void SetOnEditorActionListener(const std::function<bool(int)>& listener) {
        editorActionListener_ = listener;
    }
    virtual std::function<bool(int)>& GetOnEditorActionListener() { return editorActionListener_; }
    /// Breaks the line where that is allowed. Elsewhere goes on to the next editable component, or
    /// stops the input when there is no other.
    void OnEnterKeyAction();

    // Focus and blinking. -------------------------------------------------------------------------

    /// Ends an open batch.
    virtual void OnFocusChanged(bool focused);
    /// So does losing this one.
    virtual void OnWindowFocusChanged(bool focused);
    virtual bool PerformLongClick(bool handled) { return handled; }
    /// Starts the blinking, if the text is focused and its cursor visible.
    virtual void MakeBlink();
    bool ShouldBlink() const;

private:
    /// Several edits as one. The ends count in the text as it was before the first.
    struct Change {
        static constexpr int NONE = -1;

        int start = NONE;
        int end = NONE;
        int offset = 0;  // by how much the text has grown
    };

    /// Null is logged for that operation.
    UIText* RequireText(const char* operation) const;
    void FinishLock();
    /// Ends all levels at once.
    void CloseBatch();
    bool UpdateEditingTextInternal(int start, int end, int offset);

    int editingToken_ = 0;
    int editingCapability_ = 0;
    SharedDataPointer<UIComponent> nativeText_;
    UIInputMethodWrapper* const wrapper_ = UIInputMethodWrapper::GetInstance();
    std::unique_ptr<TextFieldInputDataChannel> channel_;
    int lockDepth_ = 0;
    bool textChanged_ = false;  // a report is due
    Change change_;
    InputMethodImplInterface::CursorCoordinate lastCursorCoordinate_;
    int lastNotifiedSelectionStart_ = 0;
    int lastNotifiedSelectionEnd_ = 0;
    bool softInputVisible_ = true;
    std::function<bool(int)> editorActionListener_;
};

}  // namespace KIVO::QOR
