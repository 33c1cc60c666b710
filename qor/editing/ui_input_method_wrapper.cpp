/*
 * Forwards each input method operation to a function that the host has set. A single process-wide
 * wrapper owns the functions and their mutex, and its bridge copies a function under the lock,
 * then runs the copy without it.
 */
#include "qor/editing/ui_input_method_wrapper.h"

namespace KIVO::QOR {

class UIInputMethodWrapper::InputMethodBridgeImpl : public InputMethodImplInterface {
public:
    InputMethodBridgeImpl(const InputMethodCallback& host, std::mutex& mutex)
        : host_(host), mutex_(mutex) {}

    bool StartInput(int flags) override { return Call(host_.startInput, flags); }
    bool RestartInput(int flags) override { return Call(host_.restartInput, flags); }
    bool StopInput(int flags) override { return Call(host_.stopInput, flags); }
    void SetCursorNotifyMode(int mode) override { Call(host_.setCursorNotifyMode, mode); }
    int GetKeyboardWindowHeight() override { return Call(host_.getKeyboardWindowHeight); }
    // The host answers with an int: 2 or -1 also means true, and an empty function gives 0, so
    // false.
    bool IsFullScreenMode() override { return Call(host_.isFullScreenMode) != 0; }
    bool IsCursorSubscribed() override { return Call(host_.isCursorSubscribed); }
    bool IsAvailable() override { return Call(host_.isAvailable); }

    void NotifyEditingTextChanged(const EditingText& text) override {
        Call(host_.notifyEditingTextChanged, text);
    }
    void NotifyCursorChanged(const CursorCoordinate& coordinate) override {
        Call(host_.notifyCursorChanged, coordinate);
    }
    void NotifySelectionChanged(int start, int end) override {
        Call(host_.notifySelectionChanged, start, end);
    }

private:
    /// Calls a copy of the function, since the host may replace the original at any time. Returns
    /// false or 0 if the function is empty.
    template <typename Result, typename... Parameters, typename... Arguments>
    Result Call(const std::function<Result(Parameters...)>& original,
                const Arguments&... arguments) {
        // The lock covers only the copying. The mutex is not recursive, so a host function that
        // locks it to replace itself would deadlock if it were still held during the call.
        std::unique_lock lock(mutex_);
        const auto copy = original;
        lock.unlock();
        // With a void result, `Result()` is a valid void expression, so notifications can share
        // this template.
        return copy ? copy(arguments...) : Result();
    }

    const InputMethodCallback& host_;
    std::mutex& mutex_;
};

// The bridge keeps references to both members, so they must stay declared before it: built
// earlier, destroyed later.
UIInputMethodWrapper::UIInputMethodWrapper()
    : bridge_(std::make_unique<InputMethodBridgeImpl>(callback_, mutex_)) {}

UIInputMethodWrapper* UIInputMethodWrapper::GetInstance() {
    static UIInputMethodWrapper instance;
    return &instance;
}

}  // namespace KIVO::QOR
