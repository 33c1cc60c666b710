#pragma once

#include "qor/element/element_wrapper.h"
#include "qor/element/shared_props_slot.h"

namespace KIVO::QOR {

/// Wraps an element, and makes its bounds smaller than those of the wrapper. The distances between
/// the two are the inlays, one for each side.
class InlaidElement : public ElementWrapper {
    QOR_TYPE(InlaidElement, ElementWrapper)

public:
    /// The inlay of one side: a number of pixels plus a share of the bounds.
    class InlayValue {
    public:
        /// A negative value becomes 0.
        void SetAbsolutePart(int pixels);
        /// A value outside [0, 1) becomes 0.
        void SetProportionPart(float share);
        int GetAbsolutePart() const { return absolutePart_; }
        float GetProportionPart() const { return proportionPart_; }
        /// Returns the inlay in pixels. `size` is the width or the height of the bounds.
        int GetInlay(int size) const;

    private:
        int absolutePart_ = 0;
        float proportionPart_ = 0;
    };

    struct InlaidElementSharedProps : SharedProps {
        void CopyFrom(const InlaidElementSharedProps& from);
        void SetAbsoluteInlay(int l, int t, int r, int b);
        void SetProportionInlay(float l, float t, float r, float b);
        /// Makes the edges of `inlay` the four inlays. Returns whether one of them is not 0. The
        /// shares count as 0 while the bounds are not set.
        bool GetInlay(const RectT<int>& bounds, RectT<int>& inlay) const;

        InlayValue left;
        InlayValue top;
        InlayValue right;
        InlayValue bottom;
    };

    explicit InlaidElement(Element* element = nullptr) : ElementWrapper(element) {}

    /// Uses `props`, or a copy of them with `copy`. Null stands for new defaults. Returns the
    /// properties in use. The caller has to delete what this call creates.
    InlaidElementSharedProps* SetSharedProps(InlaidElementSharedProps* props, bool copy);

    /// Sets the pixels of the four inlays. Their shares stay.
    void SetInlay(int left, int top, int right, int bottom);
    /// Sets the shares of the four inlays. Their pixels stay.
    void SetInlay(float left, float top, float right, float bottom);
    /// Returns `bounds` without the inlays, or unset bounds as they are. While IsMirrored, the left
    /// and the right inlay change sides. The size is negative if the inlays overlap.
    RectT<int> GetElementBounds(const RectT<int>& bounds) const override;

    // Other wrappers return the type of the wrapped element, and Unwrap returns that element. This
    // one has a type of its own, so Unwrap returns the wrapper.
    int GetType() const override;
    const Element* Unwrap() const override { return this; }
    // The padding and the optimal size are those of the wrapped element plus the inlays.
    bool GetPadding(RectT<int>& padding) const override;
    int GetOptimalWidth() const override;
    int GetOptimalHeight() const override;
    /// Sets the flag of this element, and that of the wrapped element.
    void SetAutoMirror(bool value) override;
    bool GetAutoMirror() const override { return props_->GetAutoMirror(); }

protected:
    bool OnLayoutDirectionChanged(int direction) override;

private:
    SharedPropsSlot<InlaidElementSharedProps> props_;
};

}  // namespace KIVO::QOR
