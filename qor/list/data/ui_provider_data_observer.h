#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Is notified when the data of a UIProvider change. Unregister an observer before it is destroyed.
class UIProviderDataObserver {
public:
    virtual ~UIProviderDataObserver() = default;

    /// Called when all data may have changed.
    virtual void OnChanged() = 0;
    /// Called when the data of `count` items from `start` on have changed. For `payload`, see
    /// UIProvider.
    virtual void OnItemRangeChanged(int start, int count, int64_t payload) = 0;
    virtual void OnItemRangeInserted(int start, int count) = 0;
    virtual void OnItemRangeRemoved(int start, int count) = 0;
    virtual void OnItemRangeMoved(int from, int to, int count) = 0;
};

}  // namespace KIVO::QOR
