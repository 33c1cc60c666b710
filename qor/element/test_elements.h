#pragma once

#include <ostream>
#include <utility>

#include "qor/element/element.h"

namespace KIVO::QOR {

inline void PrintTo(const RectT<int>& rect, std::ostream* out) {
    *out << '{' << rect.x << ", " << rect.y << ", " << rect.width << ", " << rect.height << '}';
}

/// Counts the invalidations of an element. To the element, it looks like a visible layer.
struct ChangeCounter : Element::AttributesChangedCallback {
    explicit ChangeCounter(Element& element) { element.AddAttributesChangedCallBack(this); }
    void OnAttributeChanged() override { changes++; }
    bool CanBeSeen() const override { return true; }
    /// Returns the number of changes since the last call.
    int Take() { return std::exchange(changes, 0); }

    int changes = 0;
};

/// An element with an optimal size and a padding, which tests can set. A length of -1 stands for an
/// element without a size of its own.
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
    UIComponentState state = 0;  // of the last UpdateState
};

/// Returns the padding in the form of GetPadding: {left, top, right - left, bottom - top}.
inline RectT<int> PaddingOf(const Element& element) {
    RectT<int> padding(9, 9, 9, 9);  // GetPadding must replace these values
    element.GetPadding(padding);
    return padding;
}

}  // namespace KIVO::QOR
