#pragma once

#include "qor/element/element_wrapper.h"
#include "qor/element/shared_props_slot.h"

namespace KIVO::QOR {

/// Shows as much of its element as its rank says: nothing at 0, all of it at MAX_RANK.
class CropElement : public ElementWrapper {
    QOR_TYPE(CropElement, ElementWrapper)

public:
    /// The axes along which the element is cut, as bits.
    enum Orientation : uint32_t { HORIZONTAL = 1, VERTICAL = 2, BOTH = HORIZONTAL | VERTICAL };

    struct CropElementSharedProps : SharedProps {
        void CopyFrom(const CropElementSharedProps& from);

        Orientation orientation = HORIZONTAL;
        uint64_t alignment = GRAVITY_LEFT;
        int initialRank = 0;
    };

    explicit CropElement(Element* element = nullptr) : ElementWrapper(element) {}

    /// As SharedPropsSlot::ReplaceProps; the element then takes their initial rank. Returns those
    /// in use.
    CropElementSharedProps* SetSharedProps(CropElementSharedProps* props, bool copy);

    /// The gravity of the part that shows.
    void SetAlignment(uint64_t gravity) { Change(props_->alignment, gravity); }
    uint64_t GetAlignment() const { return props_->alignment; }
    void SetCropOrientation(Orientation orientation) { Change(props_->orientation, orientation); }
    Orientation GetCropOrientation() const { return props_->orientation; }
    /// Sets the rank, and keeps it for those that take these properties. False for the initial rank
    /// and for what SetRank refuses.
    bool SetInitialRank(int rank);
    int GetInitialRank() const { return props_->initialRank; }

    int GetType() const override { return TYPE_CROP; }
    const Element* Unwrap() const override { return this; }

protected:
    /// True, whatever the host's listener returns.
    bool OnRankChange(int rank) override;

private:
    SharedPropsSlot<CropElementSharedProps> props_;
};

}  // namespace KIVO::QOR
