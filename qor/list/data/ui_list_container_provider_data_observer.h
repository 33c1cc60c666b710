#pragma once

#include "base/shared_data_pointer.h"
#include "qor/list/data/ui_provider_data_observer.h"

namespace KIVO::QOR {

class UIListComponent;

/// Despite its name, observes the provider of a UIListComponent. Queues the reports in the list's
/// UIProviderUpdateManager, and requests the pass that applies them. Does nothing if the list has
/// been destroyed.
class UIListContainerProviderDataObserver : public UIProviderDataObserver {
public:
    explicit UIListContainerProviderDataObserver(UIListComponent* list);

    void OnChanged() override;
    void OnItemRangeChanged(int start, int count, int64_t payload) override;
    void OnItemRangeInserted(int start, int count) override;
    void OnItemRangeRemoved(int start, int count) override;
    void OnItemRangeMoved(int from, int to, int count) override;

    /// Has the queued reports applied with the next frame: by a task if the list is in a window and
    /// has a fixed size, otherwise by a layout of the tree.
    void TriggerDataUpdateProcessor();

private:
    /// Passes a report to `operation`, a member function of the update manager.
    template <typename Operation, typename... Arguments>
    void Report(Operation operation, Arguments... arguments);

    SharedDataPointer<UIListComponent> list_;
};

}  // namespace KIVO::QOR
