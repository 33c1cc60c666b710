#pragma once

#include "base/shared_data_pointer.h"
#include "qor/list/ui_vsync_callback.h"

namespace KIVO::QOR {

class UIListComponent;

/// A task of a list for the next frame. Does nothing if the list has been destroyed.
class UIListTask : public UIVsyncCallback {
public:
    explicit UIListTask(UIListComponent* list);

    void OnVsync(long long timestampNs) final;

private:
    virtual void RunTask(UIListComponent& list) = 0;

    SharedDataPointer<UIListComponent> list_;
};

/// Starts the item animations that a layout pass has queued.
class ItemAnimationRunable final : public UIListTask {
public:
    using UIListTask::UIListTask;

private:
    void RunTask(UIListComponent& list) override;
};

/// Applies changes of the data to a list whose items can't change its size. So its parents need no
/// layout.
class UpdateChildViewsRunable final : public UIListTask {
public:
    using UIListTask::UIListTask;

private:
    void RunTask(UIListComponent& list) override;
};

/// Requests a layout. Posted when the items were to be scaled by their distance from the center,
/// but the list had no size yet.
class UpdateScaleLayoutChildRunable final : public UIListTask {
public:
    using UIListTask::UIListTask;

private:
    void RunTask(UIListComponent& list) override;
};

}  // namespace KIVO::QOR
