#pragma once

#include <ostream>

#include "qor/element/element.h"

namespace KIVO::QOR {

inline void PrintTo(const RectT<int>& rect, std::ostream* out) {
    *out << '{' << rect.x << ", " << rect.y << ", " << rect.width << ", " << rect.height << '}';
}

/// Counts the invalidations of an element, as its layer would hear them that is in view.
struct Listener : Element::AttributesChangedCallback {
    explicit Listener(Element& element) { element.AddAttributesChangedCallBack(this); }
    void OnAttributeChanged() override { count++; }
    bool CanBeSeen() const override { return true; }
    /// The count since the last call.
    int Take() { return std::exchange(count, 0); }

    int count = 0;
};

/// An element with a size and a padding of its own.
struct Box : Element {
    explicit Box(int width = -1, int height = -1) : size{width, height} {}
    int GetOptimalWidth() const override { return size.width; }
    int GetOptimalHeight() const override { return size.height; }
    bool GetPadding(RectT<int>& packed) const override {
        return PackSides(left, top, right, bottom, packed);
    }
    void UpdateState(UIComponentState value) override { state = value; }

    SizeT<int> size;
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;
    UIComponentState state = 0;
};

inline RectT<int> PaddingOf(const Element& element) {
    RectT<int> padding(9, 9, 9, 9);
    element.GetPadding(padding);
    return padding;
}

}  // namespace KIVO::QOR
