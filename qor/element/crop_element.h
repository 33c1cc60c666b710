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

    /// Uses `props` from now on, or a copy of them if `copy` is set: see
    /// SharedPropsSlot::ReplaceProps. Sets the rank to the initial rank of the new properties.
    /// Returns the properties in use.
    CropElementSharedProps* SetSharedProps(CropElementSharedProps* props, bool copy);

    /// Sets the gravity of the visible part within the whole element.
    void SetAlignment(uint64_t gravity) { Change(props_->alignment, gravity); }
    uint64_t GetAlignment() const { return props_->alignment; }
    void SetCropOrientation(Orientation orientation) { Change(props_->orientation, orientation); }
    Orientation GetCropOrientation() const { return props_->orientation; }
    /// Sets the rank, and stores it in the shared properties. Changes neither, and returns false,
    /// if `rank` is the initial rank already or if SetRank returns false.
    bool SetInitialRank(int rank);
    int GetInitialRank() const { return props_->initialRank; }

    int GetType() const override { return TYPE_CROP; }
    const Element* Unwrap() const override { return this; }

protected:
    /// Returns true, whatever the host's listener returns.
    bool OnRankChange(int rank) override;

private:
    SharedPropsSlot<CropElementSharedProps> props_;
};

}  // namespace KIVO::QOR
