#pragma once

#include <functional>

namespace KIVO::QOR {

/// Runs the task: at once on the UI thread, or where there is none, else later on that thread.
void RunOnUiThread(std::function<void()> task);

/// Deletes what belongs to the UI thread. The host's cleaners run on threads of their own.
template <typename T>
void ReleaseOnUiThread(T* object) {
    RunOnUiThread([object] { delete object; });
}

}  // namespace KIVO::QOR
