#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace KIVO::QOR {

/// Runs the task: at once on the UI thread, or where there is none, else later on that thread.
void RunOnUiThread(std::function<void()> task);

/// Runs the task in a message of its own on the UI thread, when no function of the engine is on the
/// stack. At once where there is no such thread yet.
void RunLaterOnUiThread(std::function<void()> task);

/// Deletes the object in a message of its own on the UI thread. This is how everything ends that
/// can call the host: what the host releases, and what the engine gives up while a listener may
/// have been called from it. So whoever calls the host still exists afterwards.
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

/// Holds this share until then.
template <typename T>
void ReleaseOnUiThread(std::shared_ptr<T> share) {
    if (share != nullptr) {
        RunLaterOnUiThread([share = std::move(share)] {});
    }
}

}  // namespace KIVO::QOR
