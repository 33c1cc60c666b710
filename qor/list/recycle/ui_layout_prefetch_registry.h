#pragma once

#include <vector>

namespace KIVO::QOR {

class UIListComponent;

/// Where a layout manager names the positions that it expects to need next.
class UILayoutPrefetchRegistry {
public:
    /// The distance is that of the item from the visible edge. Neither may be negative.
    virtual void AddPosition(int layoutPosition, int pixelDistance) = 0;
    virtual ~UILayoutPrefetchRegistry() = default;
};

/// The registry of one list.
class UILayoutPrefetchRegistryImpl : public UILayoutPrefetchRegistry {
public:
    struct Entry {
        int position;
        int distance;

        bool operator==(const Entry&) const = default;
    };

    /// The list's last scroll step.
    void SetPrefetchVector(int dx, int dy);
    /// Despite its name, returns a distance: the length of that step, both axes added, in pixels.
    int GetVelocity() const;

    /// Asks the list's layout manager anew: for what lies ahead of the last step, or, for a list
    /// nested in a prefetched item, for its first items. Nothing while updates are pending.
    void CollectPrefetchPositionsFromView(UIListComponent* list, bool nested);
    void AddPosition(int layoutPosition, int pixelDistance) override;
    /// In the order of their coming.
    const std::vector<Entry>& GetPositions() const { return positions_; }
    bool LastPrefetchIncludedPosition(int position) const;
    void ClearPrefetchPositions() { positions_.clear(); }

private:
    int prefetchDx_ = 0;
    int prefetchDy_ = 0;
    std::vector<Entry> positions_;
};

}  // namespace KIVO::QOR
