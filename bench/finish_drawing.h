#pragma once

#include <future>
#include <memory>

#include "qorcoreui_adapter/thread/qor_renderer_thread.h"

namespace KIVO::QOR::Bench {

/// Returns when the render thread has done all that it was given.
inline void FinishDrawing() {
    const auto done = std::make_shared<std::promise<void>>();
    QORRendererThread::Instance()->PostDrawTask([done] { done->set_value(); }, true);
    done->get_future().wait();
}

}  // namespace KIVO::QOR::Bench
