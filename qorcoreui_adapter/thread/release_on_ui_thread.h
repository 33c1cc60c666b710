#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace KIVO::QOR {

/// Runs the task at once if the caller is on the UI thread or there is no UI thread yet. Otherwise
/// posts it to the UI thread.
void RunOnUiThread(std::function<void()> task);

/// Posts the task to the UI thread, even if the caller is on it. The task runs in a message of its
/// own, so that no function of the engine is on the stack. If there is no UI thread yet, it runs at
/// once.
void RunLaterOnUiThread(std::function<void()> task);

/// Deletes the object with RunLaterOnUiThread. Use this for all objects that can call the host:
/// those that the host releases, and those that the engine no longer needs. So an object still
/// exists when its call to the host returns, even if the host has released it during the call.
/// Components have a function PreDestructor, which is called first.
template <typename T>
void ReleaseOnUiThread(T* object) {
    RunLaterOnUiThread([object] {
        if constexpr (requires { object->PreDestructor(); }) {
            if (object != nullptr) {
                object->PreDestructor();
            }
        }
        delete object;
    });
}

template <typename T>
void ReleaseOnUiThread(std::unique_ptr<T> object) {
    if (object != nullptr) {
        ReleaseOnUiThread(object.release());
    }
}

/// Releases this shared pointer with RunLaterOnUiThread. The object may have other owners.
template <typename T>
void ReleaseOnUiThread(std::shared_ptr<T> pointer) {
    if (pointer != nullptr) {
        RunLaterOnUiThread([pointer = std::move(pointer)] {});
    }
}

}  // namespace KIVO::QOR
