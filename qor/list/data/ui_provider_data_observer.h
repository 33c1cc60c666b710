#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Hears how the data of a UIProvider has changed. It unregisters before it ends.
class UIProviderDataObserver {
public:
    virtual ~UIProviderDataObserver() = default;

    /// Anything may have changed.
    virtual void OnChanged() = 0;
    virtual void OnItemRangeChanged(int start, int count, int64_t crabId) = 0;
    virtual void OnItemRangeInserted(int start, int count) = 0;
    virtual void OnItemRangeRemoved(int start, int count) = 0;
    virtual void OnItemRangeMoved(int from, int to, int count) = 0;
};

}  // namespace KIVO::QOR
