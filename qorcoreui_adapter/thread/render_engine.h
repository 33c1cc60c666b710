#pragma once

#include <memory>

namespace KIVO::QOR {

/// What the render thread sets up before it draws.
class RenderEngine {
public:
    virtual ~RenderEngine() = default;
    virtual void Initialize() = 0;
};

/// Draws with the processor: there is nothing to set up.
class RenderEngineWin32 : public RenderEngine {
public:
    void Initialize() override {}
};

/// Owns the process's engine.
class RenderEngineManager {
public:
    /// Never destroyed: the render thread may be starting while the process ends.
    static RenderEngineManager& GetInstance();

    /// Made when first asked for.
    RenderEngine& GetEngine();

private:
    static std::unique_ptr<RenderEngine> CreateEngine();

    std::unique_ptr<RenderEngine> engine_;
};

}  // namespace KIVO::QOR
