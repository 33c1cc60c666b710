#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIProvider;

/// Stores owners, by view type, until a list needs them for other items. Several lists may share a
/// pool. It also records how long it takes to create and to bind an owner, so that prefetching can
/// keep its deadline.
class UIListComponentPool {
public:
    static constexpr int DEFAULT_MAX_CACHED_SIZE = 5;

    /// Despite its name, belongs to the pool and not to a drip list: the owners of one view type,
    /// and how long it takes to create and to bind one.
    struct DripData {
        std::vector<SharedDataPointer<UIComponentOwner>> owners;  // the oldest first
        int maximum = DEFAULT_MAX_CACHED_SIZE;
        int64_t createAverageNs = 0;  // 0 until it is measured
        int64_t bindAverageNs = 0;
    };

    virtual ~UIListComponentPool() = default;
    const SelfReference<UIListComponentPool>& GetSelfReference() const { return self_; }

    // Keeping owners alive. -----------------------------------------------------------------------
    //
    // The pool only links to its owners. A subclass has to keep an owner alive from
    // HoldComponentOwner to ReleaseComponentOwner.

    /// Called by a list after PutCachedView.
    virtual void HoldComponentOwner(UIComponentOwner* /*owner*/) {}
    /// Called by a list after GetCachedView.
    virtual void ReleaseComponentOwner(UIComponentOwner* /*owner*/) {}
    virtual void ReleaseAllComponentOwner() {}

    // Owners. -------------------------------------------------------------------------------------

    /// Resets the owner and adds it. Returns false if the pool already has the maximum of its view
    /// type.
    bool PutCachedView(UIComponentOwner& owner);
    /// Removes the newest owner of the view type and returns it, or null. Skips an owner whose
    /// component is in another container than the owner's list.
    UIComponentOwner* GetCachedView(int viewType);
    int GetCachedViewCount(int viewType);
    /// Returns the number of owners of all view types.
    int Size() const;
    /// Sets how many owners of the view type the pool can have; 5 by default. If it has more, drops
    /// the newest ones. Does not call ReleaseComponentOwner for these, and callers may rely on
    /// that. A negative maximum counts as 0.
    void SetMaxCachedSize(int viewType, int max);
    /// Removes and releases all owners. Keeps the maximums and the measured times.
    void Clear();
    /// Never returns null: creates the data at the first call for a view type.
    std::shared_ptr<DripData> GetDripDataOfType(int viewType);

    // Times, in nanoseconds. ----------------------------------------------------------------------

    /// Returns the average after another sample. The sample counts for a quarter, unless it is the
    /// first one: `average` is 0 then.
    static int64_t CalcWeightAverageInternal(int64_t average, int64_t sample);
    /// Adds the time that it took to create an owner to the average of its view type.
    void CalcWeightAverageAboutCreateTime(int viewType, int64_t ns);
    /// Like CalcWeightAverageAboutCreateTime, for binding an owner.
    void CalcWeightAverageAboutBindTime(int viewType, int64_t ns);
    /// Returns whether an owner that is created now will probably be ready before the deadline.
    /// Returns true if no time has been measured yet.
    bool WillCreateComponentOwnerInTime(int viewType, int64_t approxCurrentNs, int64_t deadlineNs);
    /// Like WillCreateComponentOwnerInTime, for binding an owner.
    bool WillBindComponentOwnerIntime(int viewType, int64_t approxCurrentNs, int64_t deadlineNs);

    // The lists that use the pool. ----------------------------------------------------------------
    //
    // The pool counts those that have a provider.

    void Bound() { ++attachCount_; }
    void Unbound() { --attachCount_; }
    /// Called when a list gets another provider. If no other list uses the pool, and the new
    /// provider can't bind the owners of the old one, clears the pool.
    void OnProviderChanged(UIProvider* oldProvider, UIProvider* newProvider,
                           bool compatibleWithPrevious);

private:
    SelfReference<UIListComponentPool> self_{this};
    std::map<int, std::shared_ptr<DripData>> dataByViewType_;
    int attachCount_ = 0;  // how many lists with a provider use the pool
};

}  // namespace KIVO::QOR
