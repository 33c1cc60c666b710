#pragma once

#include <functional>
#include <memory>
#include <mutex>

#include "qor/editing/input_method_impl_interface.h"

namespace KIVO::QOR {

/// Connects all texts of the process with the host's input method. Each operation calls one of the
/// functions that the host has set, or returns false or 0 if that is empty.
class UIInputMethodWrapper {
public:
    using CursorCoordinate = InputMethodImplInterface::CursorCoordinate;
    using EditingText = InputMethodImplInterface::EditingText;

    /// The functions of the host. A function may replace itself while it runs.
    struct InputMethodCallback {
        std::function<void(const CursorCoordinate&)> notifyCursorChanged;
        std::function<void(int start, int end)> notifySelectionChanged;
        std::function<bool(int flags)> startInput;
        std::function<bool(int flags)> stopInput;
        std::function<bool(int flags)> restartInput;
        std::function<int()> getKeyboardWindowHeight;
        std::function<int()> isFullScreenMode;  ///< True unless it returns 0.
        std::function<void(int mode)> setCursorNotifyMode;
        std::function<bool()> isCursorSubscribed;
        std::function<bool()> isAvailable;
        std::function<void(const EditingText&)> notifyEditingTextChanged;
    };

    /// Never null.
    static UIInputMethodWrapper* GetInstance();

    /// Returns the functions, for the host to set them. The host must do so on the UI thread, or
    /// while it holds LockCallback.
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
    /// Calls the functions in `callback_`.
    class InputMethodBridgeImpl;

    UIInputMethodWrapper();

    std::mutex mutex_;  // guards `callback_`; not held while one of its functions runs
    InputMethodCallback callback_;
    const std::unique_ptr<InputMethodImplInterface> bridge_;
};

}  // namespace KIVO::QOR
