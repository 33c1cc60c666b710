#pragma once

#include <vector>

namespace KIVO::QOR {

class UIListComponent;

/// Collects the positions of the items that a layout manager expects to need next.
class UILayoutPrefetchRegistry {
public:
    /// `pixelDistance` is how far the item is from coming into view. With a negative position or
    /// distance, logs an error and adds nothing.
    virtual void AddPosition(int layoutPosition, int pixelDistance) = 0;
    virtual ~UILayoutPrefetchRegistry() = default;
};

/// The prefetch registry of a list. It also stores the last scroll step, which tells the layout
/// manager where to look for the next items.
class UILayoutPrefetchRegistryImpl : public UILayoutPrefetchRegistry {
public:
    struct Entry {
        int position;
        int distance;

        bool operator==(const Entry&) const = default;
    };

    /// Sets the last scroll step of the list, in pixels.
    void SetPrefetchVector(int dx, int dy);
    /// Despite its name, returns a distance: the sum of the last scroll step along both axes, in
    /// pixels. Never negative.
    int GetVelocity() const;

    /// Clears the positions, and asks the layout manager of the list for new ones: those that come
    /// after the last scroll step or, with `nested`, those that the list will show first. Collects
    /// none while changes of the data wait for the next layout.
    void CollectPrefetchPositionsFromView(UIListComponent* list, bool nested);
    void AddPosition(int layoutPosition, int pixelDistance) override;
    /// Returns the positions in the order in which they were added.
    const std::vector<Entry>& GetPositions() const { return positions_; }
    /// Returns whether the position is among those that were collected last.
    bool LastPrefetchIncludedPosition(int position) const;
    void ClearPrefetchPositions() { positions_.clear(); }

private:
    // The last scroll step.
    int lastDx_ = 0;
    int lastDy_ = 0;

    std::vector<Entry> positions_;
};

}  // namespace KIVO::QOR
