/*
 * Passes the calls for a window's frames on to a surface that is created late, by Init or
 * SetupRenderEngine. Each forwarding method checks for a missing surface first, so calls made too
 * early are harmless. The canvas pointer is only borrowed from the surface: BeginFrame fetches it
 * and SwapBuffer drops it.
 */
#include "qorcoreui/scene/render_target.h"

#include <utility>

#include "base/trace.h"
#include "qorcoreui_adapter/surface/surface.h"

namespace KIVO::QOR {

RenderTarget::RenderTarget(unsigned long nativeWindow) : nativeWindow_(nativeWindow) {}

// Destroy runs while the surface still exists; the unique_ptr deletes the object afterwards.
RenderTarget::~RenderTarget() {
    if (surface_ != nullptr) {
        surface_->Destroy();
    }
}

RenderTarget* RenderTarget::MakeFromNativeWindow(unsigned long nativeWindow) {
    return new RenderTarget(nativeWindow);
}

void RenderTarget::Init() {
    if (nativeWindow_ != 0) {
        // The exchange leaves 0 behind, so a second Init finds no window and keeps the present
        // surface.
        SetupRenderEngine(std::exchange(nativeWindow_, 0));
    }
}

void RenderTarget::SetupRenderEngine(unsigned long nativeWindow) {
    // The old canvas must not be used once its surface is replaced.
    canvas_ = nullptr;
    surface_.reset(CreateSurface(nativeWindow));
}

bool RenderTarget::BeginFrame() {
    if (surface_ == nullptr) {
        return false;
    }
    canvas_ = surface_->AcquireCanvas();
    // If the surface's BeginFrame fails, canvas_ stays set, so callers must go by the result and
    // not by GetCanvas.
    return canvas_ != nullptr && surface_->BeginFrame();
}

void RenderTarget::RenderFrame() {
    const Trace trace("RenderTarget::RenderFrame");
    if (surface_ != nullptr) {
        surface_->RenderFrame();
    }
}

void RenderTarget::SwapBuffer() {
    const Trace trace("RenderTarget::SwapBuffer");
    if (surface_ != nullptr) {
        surface_->SwapBuffers();
        surface_->ResetCanvas();
        canvas_ = nullptr;
    }
}

void RenderTarget::MakeCurrentIfNeeded() {
    if (surface_ != nullptr) {
        surface_->MakeCurrentIfNeeded();
    }
}

void RenderTarget::Reset() {
    if (surface_ != nullptr) {
        surface_->Reset();
    }
}

void RenderTarget::MergeDirty(const RectT<int>& rect) {
    if (surface_ != nullptr) {
        surface_->MergeDirty(rect);
    }
}

void RenderTarget::SetDirty(int x, int y, int width, int height) {
    if (surface_ != nullptr) {
        surface_->SetDirty(x, y, width, height);
    }
}

void RenderTarget::SaveFrameDirty() {
    if (surface_ != nullptr) {
        surface_->SaveFrameDirty();
    }
}

RectT<int> RenderTarget::GetDirty() const {
    return surface_ != nullptr ? surface_->GetDirty() : RectT<int>();
}

RectT<int> RenderTarget::GetScreenDirty() const {
    return surface_ != nullptr ? surface_->GetScreenDirty() : RectT<int>();
}

std::span<const RectT<int>> RenderTarget::GetScreenDirtyParts() const {
    // The span owns no rectangles, so don't keep it beyond the frame.
    return surface_ != nullptr ? surface_->GetScreenDirtyParts() : std::span<const RectT<int>>();
}

int RenderTarget::GetSurfaceWidth() const {
    return surface_ != nullptr ? surface_->GetWidth() : 0;
}

int RenderTarget::GetSurfaceHeight() const {
    return surface_ != nullptr ? surface_->GetHeight() : 0;
}

}  // namespace KIVO::QOR
