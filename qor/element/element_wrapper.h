#pragma once

#include "qor/element/element.h"
#include "qor/element/part_callback.h"

namespace KIVO::QOR {

/// Stands in front of another element, which it does not own, and passes nearly everything on to
/// it. Once that element has ended, the wrapper wraps nothing.
class ElementWrapper : public ElementWithPlugin {
    QOR_TYPE(ElementWrapper, ElementWithPlugin)

public:
    explicit ElementWrapper(Element* element = nullptr);

    /// The element takes the wrapper's visibility, direction, state and bounds. One that contains
    /// the wrapper is logged and refused.
    void SetElement(Element* element);
    Element* GetElement() const { return element_.Get(); }
    /// Where the element stands within the wrapper's bounds.
    virtual RectT<int> GetElementBounds(const RectT<int>& bounds) const { return bounds; }

    // Kept, and passed on.
    void UpdateState(UIComponentState state) override;
    bool SetVisible(bool visible, bool restart) override;

    // Passed on. Without an element the setters do nothing, and the getters return as a new
    // element does.
    int GetType() const override;
    const Element* Unwrap() const override;
    SharedProps* GetElementProps() const override;
    bool IsStateful() const override;
    bool HasFocusStateSpecified() const override;
    void SetStateColor(const UIStateColor& color) override;
    void SetBlendMode(SkBlendMode mode) override;
    void SetTintList(UIComponentState state) override;
    sk_sp<SkColorFilter> GetTintList() const override;
    bool IsTintEnabled() const override;
    void SetColorFilter(const float* matrix) override;
    const float* GetColorFilter() const override;
    void SetAlpha(int alpha) override;
    int GetAlpha() const override;
    bool GetAlphaEnable() const override;
    void SkipAnimation() override;
    int GetOptimalWidth() const override;
    int GetOptimalHeight() const override;
    bool GetPadding(RectT<int>& padding) const override;
    void SetAutoMirror(bool value) override;
    bool GetAutoMirror() const override;

protected:
    bool OnLayoutDirectionChanged(int direction) override;
    void OnBoundsChange(const RectT<int>& bounds) override;

private:
    SharedDataPointer<Element> element_;
    UIComponentState state_ = 0;
    PartCallback elementCallback_;
};

}  // namespace KIVO::QOR
