#pragma once

#include <memory>
#include <utility>

#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

struct HostRelease {
    template <typename T>
    void operator()(T* object) const {
        ReleaseOnUiThread(object);
    }
};

/// Owns an object as the host does. Resetting it releases the object: the UI thread destroys it
/// with its next tasks.
template <typename T>
using HostOwned = std::unique_ptr<T, HostRelease>;

template <typename T, typename... Arguments>
HostOwned<T> MakeHostOwned(Arguments&&... arguments) {
    return HostOwned<T>(new T(std::forward<Arguments>(arguments)...));
}

}  // namespace KIVO::QOR
