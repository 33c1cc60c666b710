#include "qor/list/ui_vsync_callback.h"

#include <utility>

#include "qorcoreui_adapter/thread/qor_ui_director.h"
#include "qorcoreui_adapter/thread/vsync_callback.h"

namespace KIVO::QOR {

/// The callback that the director calls for a UIVsyncCallback, the task. The director may keep it
/// for longer than the task exists, but no longer calls it then: the destructor of the task
/// unregisters it.
class VsyncCallbackForUI : public VsyncCallback,
                           public std::enable_shared_from_this<VsyncCallbackForUI> {
public:
    explicit VsyncCallbackForUI(UIVsyncCallback& task) : task_(task) {}

    void Post(bool force) {
        if (!director_) {
            return;
        }
        posted_ = true;
        director_->RegisterVsyncCallback(TYPE, shared_from_this());
        director_->ScheduleDoFrame(force);
    }

    bool UnRegister() {
        if (!std::exchange(posted_, false) || !director_) {
            return false;
        }
        director_->UnRegisterVsyncCallback(TYPE, shared_from_this());
        return true;
    }

    bool IsPosted() const { return posted_; }

    void OnVsync(long long timestampNs) override {
        if (UnRegister()) {  // each Post runs the task once
            task_.OnVsync(timestampNs);
        }
    }

private:
    static constexpr CallbackType TYPE = CallbackType::ANIMATION;

    UIVsyncCallback& task_;
    SharedDataPointer<QORUIDirector> director_{QORUIDirector::InstanceForThread()};
    bool posted_ = false;
};

UIVsyncCallback::UIVsyncCallback() : frameCallback_(std::make_shared<VsyncCallbackForUI>(*this)) {}

UIVsyncCallback::~UIVsyncCallback() {
    UnRegister();
}

void UIVsyncCallback::Post(bool force) {
    frameCallback_->Post(force);
}

bool UIVsyncCallback::UnRegister() {
    return frameCallback_->UnRegister();
}

bool UIVsyncCallback::IsPosted() const {
    return frameCallback_->IsPosted();
}

}  // namespace KIVO::QOR
