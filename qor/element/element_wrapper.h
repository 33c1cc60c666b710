#pragma once

#include "qor/element/element.h"
#include "qor/element/part_callback.h"

namespace KIVO::QOR {

/// Wraps another element, which it does not own, and forwards nearly all calls to it. When that
/// element is destroyed, the wrapper is empty.
class ElementWrapper : public ElementWithPlugin {
    QOR_TYPE(ElementWrapper, ElementWithPlugin)

public:
    explicit ElementWrapper(Element* element = nullptr);

    /// Replaces the wrapped element; null removes it. The new one gets the visible flag, the layout
    /// direction, the state and the bounds of the wrapper. Logs an error, and changes nothing, if
    /// `element` contains the wrapper.
    void SetElement(Element* element);
    Element* GetElement() const { return element_.Get(); }
    /// Returns the bounds that the wrapped element gets if `bounds` are those of the wrapper.
    virtual RectT<int> GetElementBounds(const RectT<int>& bounds) const { return bounds; }

    // UpdateState and SetVisible also store the value, for an element that is set later.
    void UpdateState(UIComponentState state) override;
    bool SetVisible(bool visible, bool restart) override;

    // These functions act on the wrapped element. Without one, the setters do nothing, GetType
    // returns TYPE_EMPTY_WRAPPER, and the other getters return what a new element returns.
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
    UIComponentState state_ = 0;    // argument of the last UpdateState
    PartCallback elementCallback_;  // invalidates the wrapper when the element changes
};

}  // namespace KIVO::QOR
