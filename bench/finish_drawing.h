#pragma once

#include <future>
#include <memory>

#include "qorcoreui_adapter/thread/qor_renderer_thread.h"

namespace KIVO::QOR::Bench {

/// Waits until the render thread has run all tasks that were posted to it.
inline void FinishDrawing() {
    const auto done = std::make_shared<std::promise<void>>();
    QORRendererThread::Instance()->PostDrawTask([done] { done->set_value(); }, /*append=*/true);
    done->get_future().wait();
}

}  // namespace KIVO::QOR::Bench
