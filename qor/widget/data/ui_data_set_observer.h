#pragma once

#include <cstddef>

namespace KIVO::QOR {

/// Gets the changes that a provider reports.
class UIDataSetObserver {
public:
    virtual ~UIDataSetObserver() = default;

    /// Called when any of the items may have changed, also their number and order.
    virtual void OnChanged() {}
    /// Called when the data are no longer valid. No provider of the engine reports that.
    virtual void OnInvalidated() {}
    virtual void OnItemChanged(size_t position) { OnItemRangeChanged(position, 1); }
    virtual void OnItemInserted(size_t position) { OnItemRangeInserted(position, 1); }
    virtual void OnItemRemoved(size_t position) { OnItemRangeRemoved(position, 1); }
    virtual void OnItemRangeChanged(size_t /*start*/, size_t /*count*/) {}
    virtual void OnItemRangeInserted(size_t /*start*/, size_t /*count*/) {}
    virtual void OnItemRangeRemoved(size_t /*start*/, size_t /*count*/) {}
};

}  // namespace KIVO::QOR
