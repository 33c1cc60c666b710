#pragma once

#include <functional>
#include <memory>
#include <mutex>

#include "qor/editing/input_method_impl_interface.h"

namespace KIVO::QOR {

/// Where the texts of the process meet the host's input method. Each operation calls one function
/// of the host, and returns false or 0 while that is empty.
class UIInputMethodWrapper {
public:
    using CursorCoordinate = InputMethodImplInterface::CursorCoordinate;
    using EditingText = InputMethodImplInterface::EditingText;

    /// A function may replace itself while it runs.
    struct InputMethodCallback {
        std::function<void(const CursorCoordinate&)> notifyCursorChanged;
        std::function<void(int start, int end)> notifySelectionChanged;
        std::function<bool(int)> startInput;
        std::function<bool(int)> stopInput;
        std::function<bool(int)> restartInput;
        std::function<int()> getKeyboardWindowHeight;
        std::function<int()> isFullScreenMode;  ///< Anything but 0 is yes.
        std::function<void(int mode)> setCursorNotifyMode;
        std::function<bool()> isCursorSubscribed;
        std::function<bool()> isAvailable;
        std::function<void(const EditingText&)> notifyEditingTextChanged;
    };

    /// Never null.
    static UIInputMethodWrapper* GetInstance();

    /// To be filled in place on the UI thread, or under LockCallback on any.
    InputMethodCallback* GetCallback() { return &callback_; }
    [[nodiscard]] std::unique_lock<std::mutex> LockCallback() { return std::unique_lock(mutex_); }

    bool StartInput(int flags) { return bridge_->StartInput(flags); }
    bool RestartInput(int flags) { return bridge_->RestartInput(flags); }
    bool StopInput(int flags) { return bridge_->StopInput(flags); }
    void SetCursorNotifyMode(int mode) { bridge_->SetCursorNotifyMode(mode); }
    int GetKeyboardWindowHeight() { return bridge_->GetKeyboardWindowHeight(); }
    bool IsFullScreenMode() { return bridge_->IsFullScreenMode(); }
    bool IsCursorSubscribed() { return bridge_->IsCursorSubscribed(); }
    bool IsAvailable() { return bridge_->IsAvailable(); }
    void NotifyCursorChanged(const CursorCoordinate& cursor) {
        bridge_->NotifyCursorChanged(cursor);
    }
    void NotifySelectionChanged(int start, int end) { bridge_->NotifySelectionChanged(start, end); }
    void NotifyEditingTextChanged(const EditingText& text) {
        bridge_->NotifyEditingTextChanged(text);
    }

private:
    class InputMethodBridgeImpl;

    UIInputMethodWrapper();

    std::mutex mutex_;  // over `callback_`; never held while one of its functions runs
    InputMethodCallback callback_;
    const std::unique_ptr<InputMethodImplInterface> bridge_;
};

}  // namespace KIVO::QOR
