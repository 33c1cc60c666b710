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

/// What belongs to the host. To reset it is to release it as the host does: it ends with the next
/// tasks of the UI thread.
template <typename T>
using HostOwned = std::unique_ptr<T, HostRelease>;

template <typename T, typename... Arguments>
HostOwned<T> MakeHostOwned(Arguments&&... arguments) {
    return HostOwned<T>(new T(std::forward<Arguments>(arguments)...));
}

}  // namespace KIVO::QOR
