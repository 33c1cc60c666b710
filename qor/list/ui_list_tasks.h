#pragma once

#include "base/shared_data_pointer.h"
#include "qor/list/ui_vsync_callback.h"

namespace KIVO::QOR {

class UIListComponent;

/// A frame task of one list. It does nothing once the list is gone.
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

/// Applies the provider's reports to a list of a fixed size, without a layout of its parents.
class UpdateChildViewsRunable final : public UIListTask {
public:
    using UIListTask::UIListTask;

private:
    void RunTask(UIListComponent& list) override;
};

/// Asks for a layout: items are scaled by their place only once the list has a size.
class UpdateScaleLayoutChildRunable final : public UIListTask {
public:
    using UIListTask::UIListTask;

private:
    void RunTask(UIListComponent& list) override;
};

}  // namespace KIVO::QOR
