#pragma once

#include <memory>
#include <vector>

#include "qorcoreui_adapter/host/global_wrapper.h"
#include "qorcoreui_adapter/host/host_call.h"

namespace KIVO::QOR {

/// Keeps the host objects of these alive, though the host may have let go of them. Each may be
/// null.
template <typename... T>
std::shared_ptr<void> HoldHostObjects(T*... natives) {
    const HostCall host;
    if (!host) {
        return nullptr;
    }
    return std::make_shared<std::vector<GlobalWrapper>>(
        std::initializer_list<GlobalWrapper>{GlobalWrapper(host.Find(natives))...});
}

}  // namespace KIVO::QOR
