#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIProvider;

/// Owners that wait to be bound again, by view type, for any number of lists. It also learns how
/// long creating and binding take, so that prefetching can keep its deadline.
class UIListComponentPool {
public:
    static constexpr int DEFAULT_MAX_CACHED_SIZE = 5;

    /// What is kept for one view type.
    struct DripData {
        std::vector<SharedDataPointer<UIComponentOwner>> owners;  // the oldest first
        int maximum = DEFAULT_MAX_CACHED_SIZE;
        int64_t createAverageNs = 0;  // 0 until it is measured
        int64_t bindAverageNs = 0;
    };

    virtual ~UIListComponentPool() = default;
    const SelfReference<UIListComponentPool>& GetSelfReference() const { return self_; }

    // The pool owns nothing: a subclass keeps an owner from hold to release. A list calls
    // the first two, around its puts and gets. ----------------------------------------------------

    virtual void HoldComponentOwner(UIComponentOwner* /*owner*/) {}
    virtual void ReleaseComponentOwner(UIComponentOwner* /*owner*/) {}
    virtual void ReleaseAllComponentOwner() {}

    // Owners. -------------------------------------------------------------------------------------

    /// Resets the owner and keeps it. False when its type is full.
    bool PutCachedView(UIComponentOwner& owner);
    /// Takes out the newest whose component hangs in no foreign container; null without one.
    UIComponentOwner* GetCachedView(int viewType);
    int GetCachedViewCount(int viewType);
    /// Over all types.
    int Size() const;
    /// Drops the newest beyond it, without releasing them. A negative one counts as 0.
    void SetMaxCachedSize(int viewType, int max);
    /// Releases all owners. Maximums and averages stay.
    void Clear();
    /// Made at the first use of the type.
    std::shared_ptr<DripData> GetDripDataOfType(int viewType);

    // Times, in nanoseconds. ----------------------------------------------------------------------

    /// The first sample as it is; each later one weighs a quarter.
    static int64_t CalcWeightAverageInternal(int64_t average, int64_t sample);
    void CalcWeightAverageAboutCreateTime(int viewType, int64_t ns);
    void CalcWeightAverageAboutBindTime(int viewType, int64_t ns);
    /// True as well while nothing has been measured.
    bool WillCreateComponentOwnerInTime(int viewType, int64_t approxCurrentNs, int64_t deadlineNs);
    bool WillBindComponentOwnerIntime(int viewType, int64_t approxCurrentNs, int64_t deadlineNs);

    // The count of the lists that use the pool and have a provider. -------------------------------

    void Bound() { ++attachCount_; }
    void Unbound() { --attachCount_; }
    /// Clears the pool when the last of them changes to a provider that is not compatible.
    void OnProviderChanged(UIProvider* oldProvider, UIProvider* newProvider,
                           bool compatibleWithPrevious);

private:
    SelfReference<UIListComponentPool> self_{this};
    std::map<int, std::shared_ptr<DripData>> dripData_;
    int attachCount_ = 0;
};

}  // namespace KIVO::QOR
