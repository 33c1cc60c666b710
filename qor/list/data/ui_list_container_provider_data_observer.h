#pragma once

#include "base/shared_data_pointer.h"
#include "qor/list/data/ui_provider_data_observer.h"

namespace KIVO::QOR {

class UIListComponent;

/// A list's ear at its provider: queues the reports, and sees to it that they are laid out. Does
/// nothing once the list is gone.
class UIListContainerProviderDataObserver : public UIProviderDataObserver {
public:
    explicit UIListContainerProviderDataObserver(UIListComponent* list);

    void OnChanged() override;
    void OnItemRangeChanged(int start, int count, int64_t crabId) override;
    void OnItemRangeInserted(int start, int count) override;
    void OnItemRangeRemoved(int start, int count) override;
    void OnItemRangeMoved(int from, int to, int count) override;

    /// Has the batch processed with the next frame: by a task if the list is in a window and has a
    /// fixed size, else by a layout.
    void TriggerDataUpdateProcessor();

private:
    /// Hands a report to this operation of the update manager.
    template <typename Operation, typename... Arguments>
    void Report(Operation operation, Arguments... arguments);

    SharedDataPointer<UIListComponent> list_;
};

}  // namespace KIVO::QOR
