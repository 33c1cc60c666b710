#pragma once

#include <memory>

namespace KIVO::QOR {

/// Prepares the render thread for drawing.
class RenderEngine {
public:
    virtual ~RenderEngine() = default;
    virtual void Initialize() = 0;
};

/// Despite its name, serves all systems. Frames are drawn by the processor, which needs no
/// preparation.
class RenderEngineWin32 : public RenderEngine {
public:
    void Initialize() override {}
};

/// Owns the only RenderEngine of the process.
class RenderEngineManager {
public:
    /// Never destroyed: the render thread may be starting while the process ends.
    static RenderEngineManager& GetInstance();

    /// Creates the engine at the first call.
    RenderEngine& GetEngine();

private:
    static std::unique_ptr<RenderEngine> CreateEngine();

    std::unique_ptr<RenderEngine> engine_;
};

}  // namespace KIVO::QOR
