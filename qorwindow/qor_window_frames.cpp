// The output of a window, and its frames, from the tick to the pixel function.
#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/component/tracked_section.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qorcoreui/scene/render_target.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"
#include "qorcoreui_adapter/thread/qor_renderer_thread.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"
#include "qorwindow/qor_window.h"

namespace KIVO::QOR {
namespace {

/// Draws the window at each tick, and keeps the host's object alive.
class FrameVsyncCallback : public VsyncCallback {
public:
    FrameVsyncCallback(QORWindow* window, jobject host) : window_(window), host_(host) {}

    void OnVsync(long long /*timestampNs*/) override {
        if (window_) {
            window_->ScheduleDraw();
        }
    }

private:
    SharedDataPointer<QORWindow> window_;
    GlobalWrapper host_;
};

}  // namespace

// The output. -------------------------------------------------------------------------------------

void QORWindow::CreateOutput(PixelFunction function, int width, int height, int bufferWidth,
                             int bufferHeight) {
    if (function == nullptr || std::min({width, height, bufferWidth, bufferHeight}) < 1) {
        return;
    }
    LogDebug("Calling ThreadLooper::Create()");
    // Creates a message loop that lasts as long as the calling thread. StartRender may make this
    // thread the UI thread, which needs one.
    ThreadLooper::Create();
    std::unique_lock outputLock(outputMutex_);
    StopRender();
    ScaleRenderBuffer& scale = ScaleRenderBuffer::GetInstance();
    scale.scaleX = static_cast<float>(bufferWidth) / static_cast<float>(width);
    scale.scaleY = static_cast<float>(bufferHeight) / static_cast<float>(height);

    // The frames have the size of the window, or of the buffer if that is larger.
    NativeWindow* nativeWindow =
        new NativeWindowToJavaWin32(function, std::max(width, bufferWidth),
                                    std::max(height, bufferHeight), bufferWidth, bufferHeight);
    {
        const std::lock_guard lock(renderMutex_);
        nativeWindow_.reset(nativeWindow);
    }
    StartRender();
    SetRenderTarget(
        RenderTarget::MakeFromNativeWindow(reinterpret_cast<unsigned long>(nativeWindow)));
    outputLock.unlock();  // the host may draw at once, and then replace the output again
    RequestFrame();
}

void QORWindow::StartRender(jobject host) {
    AttachRendererThread();  // allows drawing
    if (QORUIDirector* director = QORUIDirector::InstanceForThread()) {
        director->SetRenderThreadInfo();
    }
    QORRendererThread::Instance()->Start(
        RenderStep([](QORWindow& window) { window.InitRenderTarget(); }));
    UpdateFrameCallback(host);
}

void QORWindow::StopRender() {
    DetachRendererThread();  // forbids drawing
    ResetRenderTarget();
    UpdateFrameCallback(nullptr);
}

/// Registers the frame callback if drawing is allowed, and otherwise removes it, on the UI thread.
/// Reads `attached_` only there: StartRender or StopRender may be called before the task runs.
void QORWindow::UpdateFrameCallback(jobject host) {
    RunOnUiThread([self = SharedDataPointer<QORWindow>(this), host = GlobalWrapper(host)] {
        if (!self) {
            return;
        }
        if (!self->attached_) {
            self->SetFrameCallback(nullptr);
        } else if (self->frameCallback_ == nullptr) {
            self->SetFrameCallback(std::make_shared<FrameVsyncCallback>(self.Get(), host.Get()));
        }
    });
}

void QORWindow::SetFrameCallback(std::shared_ptr<VsyncCallback> callback) {
    QORUIDirector* director = QORUIDirector::GetExistingInstance();
    if (director == nullptr) {
        return;
    }
    if (frameCallback_ != nullptr) {
        director->UnRegisterVsyncCallback(VsyncCallback::CallbackType::FRAME, frameCallback_);
    }
    frameCallback_ = std::move(callback);
    if (frameCallback_ != nullptr) {
        director->RegisterVsyncCallback(VsyncCallback::CallbackType::FRAME, frameCallback_);
    }
}

void QORWindow::SetRenderTarget(RenderTarget* target) {
    const RenderTarget* current = GetRenderTarget();
    if (target == current) {
        return;
    }
    std::unique_ptr<RenderTarget> owned(target);
    if (!attached_) {
        return;  // deletes `target`, because drawing is forbidden
    }
    if (QORUIDirector* director = QORUIDirector::InstanceForThread(); director && !current) {
        director->PostRenderThreadInfo();  // drawing begins, and the host learns on which thread
    }
    // After the swap, `owned` holds the old target. It deletes that after the mutex is released.
    const std::lock_guard lock(renderMutex_);
    renderTarget_.swap(owned);
    SetRenderTargetOfScenes();
}

RenderTarget* QORWindow::GetRenderTarget() const {
    const std::lock_guard lock(renderMutex_);
    return renderTarget_.get();
}

void QORWindow::ResetRenderTarget() {
    const std::lock_guard lock(renderMutex_);
    renderTarget_.reset();
    nativeWindow_.reset();
    SetRenderTargetOfScenes();
}

void QORWindow::SetRenderTargetOfScenes() {
    for (WindowSceneManager* scene : {backgroundScene_.get(), contentScene_}) {
        if (scene != nullptr) {
            scene->SetRenderTarget(renderTarget_.get());
        }
    }
}

void QORWindow::InitRenderTarget() {
    if (attached_ && renderTarget_ != nullptr) {
        renderTarget_->Init();
    }
}

// From the UI thread to the render thread. --------------------------------------------------------

void QORWindow::RequestFrame() {
    if (QORUIDirector* director = QORUIDirector::InstanceForThread()) {
        RunOnUiThread([director] { director->ScheduleDoFrame(/*force=*/false); });
    }
}

void QORWindow::PostRenderEvent() {
    if (contentScene_ != nullptr) {
        contentScene_->PostRenderEvent();
    }
}

void QORWindow::ScheduleDraw() {
    DoTraverseHierarchy();
    RunRenderStep(&QORWindow::DrawHoldingMutex);
}

void QORWindow::DoTraverseHierarchy() {
    if (backgroundScene_ != nullptr) {
        backgroundScene_->DoTraverseHierarchy();
    }
    if (contentScene_ != nullptr) {
        contentScene_->DoTraverseHierarchy();
    }
}

std::function<void()> QORWindow::RenderStep(std::function<void(QORWindow&)> step) const {
    return [link = renderLink_, step = std::move(step)] {
        const std::lock_guard lock(renderMutex_);
        if (*link != nullptr) {
            step(**link);
        }
    };
}

void QORWindow::RunRenderStep(std::function<void(QORWindow&)> step) {
    QORUIDirector* director = QORUIDirector::InstanceForThread();
    if (director == nullptr || !attached_ || !QORRendererThread::Instance()->IsRunning()) {
        return;  // without a render thread, the wait would never end
    }
    uiThreadWaits_ = true;
    if (director->ScheduleDraw(RenderStep(std::move(step)), /*append=*/false) != nullptr) {
        LockFrame();  // waits until the step calls UnlockFrame
    } else {
        uiThreadWaits_ = false;
    }
}

void QORWindow::LockFrame() {
    const FunctionTrace trace("QORWindow::LockFrame");
    std::unique_lock lock(frameMutex_);
    frameCondition_.wait(lock, [this] { return !uiThreadWaits_; });
}

void QORWindow::UnlockFrame() {
    const std::lock_guard lock(frameMutex_);
    if (uiThreadWaits_.exchange(false)) {
        frameCondition_.notify_all();
    }
}

// Drawing. ----------------------------------------------------------------------------------------

bool QORWindow::Draw() {
    const std::lock_guard lock(renderMutex_);
    return DrawHoldingMutex();
}

bool QORWindow::DrawHoldingMutex() {
    if (!attached_ || !renderTarget_ || !backgroundScene_ || contentScene_ == nullptr) {
        UnlockFrame();
        return false;
    }
    SyncScenes();
    const bool transparent = transparent_;
    UnlockFrame();  // the UI thread goes on, and may change transparent_

    if (!renderTarget_->BeginFrame()) {
        return true;  // there is nothing to draw on, but the changes were copied
    }
    if (transparent) {
        ClearDirtyRegion();
    }
    if (!contentScene_->HidesAllBelow()) {
        backgroundScene_->Process();
    }
    contentScene_->Process();
    RenderFrame();
    return true;
}

void QORWindow::SyncScenes() {
    const FunctionTrace trace("QORWindow::SyncScenes");
    renderTarget_->Init();  // creates the surface of a new output; later calls have no effect
    if (std::exchange(repaintAll_, false)) {
        renderTarget_->MergeDirty({0, 0, width_, height_});
    }
    backgroundScene_->Sync();
    contentScene_->Sync();
    if (UIComponentContainer* root = GetContentRoot()) {
        root->CallBlurEffect();
    }
    renderTarget_->SaveFrameDirty();
}

void QORWindow::ClearDirtyRegion() {
    PlatformCanvas& canvas = *renderTarget_->GetCanvas();
    for (const RectT<int>& part : renderTarget_->GetScreenDirtyParts()) {
        canvas.Save();
        canvas.ClipRegion(part.ToRect(), PlatformCanvas::INTERSECT);
        canvas.Clear();
        canvas.Restore();
    }
}

void QORWindow::RenderFrame() {
    const TrackedSection section("QORWindow::RenderFrame");
    renderTarget_->RenderFrame();
    renderTarget_->SwapBuffer();
}

}  // namespace KIVO::QOR
