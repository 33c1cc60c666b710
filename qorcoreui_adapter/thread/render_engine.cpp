/*
 * Makes both the manager and its engine on first use. The manager is held by a static pointer, so
 * no destructor runs for either at exit.
 */
#include "qorcoreui_adapter/thread/render_engine.h"

namespace KIVO::QOR {

RenderEngineManager& RenderEngineManager::GetInstance() {
    static RenderEngineManager* const manager = new RenderEngineManager();
    return *manager;
}

RenderEngine& RenderEngineManager::GetEngine() {
    if (engine_ == nullptr) {
        engine_ = CreateEngine();
    }
    return *engine_;
}

std::unique_ptr<RenderEngine> RenderEngineManager::CreateEngine() {
    return std::make_unique<RenderEngineWin32>();  // despite its name, for all systems
}

}  // namespace KIVO::QOR
