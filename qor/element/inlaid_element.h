#pragma once

#include "qor/element/element_wrapper.h"
#include "qor/element/shared_props_slot.h"

namespace KIVO::QOR {

/// Sets its element in from the four sides of its bounds.
class InlaidElement : public ElementWrapper {
    QOR_TYPE(InlaidElement, ElementWrapper)

public:
    /// The inlay of one side: pixels, and a share of the bounds.
    class InlayValue {
    public:
        /// A negative value becomes 0.
        void SetAbsolutePart(int pixels);
        /// A value outside [0, 1) becomes 0.
        void SetProportionPart(float share);
        int GetAbsolutePart() const { return absolutePart_; }
        float GetProportionPart() const { return proportionPart_; }
        /// In pixels, for bounds of this size.
        int GetInlay(int size) const;

    private:
        int absolutePart_ = 0;
        float proportionPart_ = 0;
    };

    struct InlaidElementSharedProps : SharedProps {
        void CopyFrom(const InlaidElementSharedProps& from);
        void SetAbsoluteInlay(int l, int t, int r, int b);
        void SetProportionInlay(float l, float t, float r, float b);
        /// Writes and returns as GetPadding does. A share of unset bounds is 0.
        bool GetInlay(const RectT<int>& bounds, RectT<int>& inlay) const;

        InlayValue left;
        InlayValue top;
        InlayValue right;
        InlayValue bottom;
    };

    explicit InlaidElement(Element* element = nullptr) : ElementWrapper(element) {}

    /// As SharedPropsSlot::ReplaceProps. Returns those in use.
    InlaidElementSharedProps* SetSharedProps(InlaidElementSharedProps* props, bool copy);

    /// The pixels and the shares of the four sides, which add up.
    void SetInlay(int left, int top, int right, int bottom);
    void SetInlay(float left, float top, float right, float bottom);
    /// Left and right trade places while IsMirrored. The size is negative where the inlays overlap.
    RectT<int> GetElementBounds(const RectT<int>& bounds) const override;

    int GetType() const override;
    const Element* Unwrap() const override { return this; }
    // Padding and minimum sizes are the element's, with the inlays added.
    bool GetPadding(RectT<int>& padding) const override;
    int GetOptimalWidth() const override;
    int GetOptimalHeight() const override;
    /// The wrapper has a flag of its own, and gives the element the same.
    void SetAutoMirror(bool value) override;
    bool GetAutoMirror() const override { return props_->GetAutoMirror(); }

protected:
    bool OnLayoutDirectionChanged(int direction) override;

private:
    SharedPropsSlot<InlaidElementSharedProps> props_;
};

}  // namespace KIVO::QOR
