// Finds out where a LayerElement draws its layers: elements on top of each other, which have
// nothing to do with UILayer. The layers are first placed in a rectangle, the content. Then the
// content is scaled to fit into the area of the LayerElement, the drawing.
#include <algorithm>
#include <vector>

#include "qor/element/layer_element.h"

namespace KIVO::QOR {
namespace {

using Child = LayerElement::Child;

/// Size and margins of a layer on one axis. A margin is the inlay that was set for the layer plus,
/// in DEPENDENT mode, the paddings of the layers below it.
struct Extent {
    int64_t before = 0;  // the left or top margin
    int64_t after = 0;   // the right or bottom margin
    /// If UNSET, the layer fills the space between its margins.
    int64_t size = LayerElement::UNSET;
    /// The optimal size of the element, or UNSET. It only says how large the content has to be.
    int64_t optimalSize = LayerElement::UNSET;

    /// Returns how large the content has to be for the layer, or 0 if the layer has neither size.
    int64_t GetNeededContent() const {
        const bool hasSize = size > 0 || optimalSize >= 0;
        return hasSize ? before + std::max(size, optimalSize) + after : 0;
    }
};

struct MeasuredLayer {
    Extent x;
    Extent y;
};

/// The place of a layer on one axis. `edge` is its left or top edge. On the horizontal axis of a
/// right-to-left layout, it is the right edge.
struct Span {
    int64_t edge;
    int64_t size;
};

/// Returns the left and the right inlay of a layer. Negative inlays count as 0.
std::pair<int, int> GetElementInlay(const Child& child, bool rtl) {
    const int left = rtl ? child.inlay.end : child.inlay.start;
    const int right = rtl ? child.inlay.start : child.inlay.end;
    return {std::max(left >= 0 ? left : child.inlay.left, 0),
            std::max(right >= 0 ? right : child.inlay.right, 0)};
}

/// Returns whether no child has a width or a height of its own.
bool CheckSizesAreEmpty(const std::vector<Child>& children) {
    return std::ranges::all_of(children, [](const Child& child) {
        return child.width == LayerElement::UNSET && child.height == LayerElement::UNSET;
    });
}

/// Measures each layer. The optimal sizes of the elements are used only if no layer has a size.
std::vector<MeasuredLayer> Measure(const std::vector<Child>& children, bool addsPaddings,
                                   bool rtl) {
    const bool usesOptimalSizes = CheckSizesAreEmpty(children);
    std::vector<MeasuredLayer> layers;
    layers.reserve(children.size());
    MeasuredLayer below;  // the paddings of the layers below this one, added up
    for (const Child& child : children) {
        SizeT<int> optimal{LayerElement::UNSET, LayerElement::UNSET};
        if (usesOptimalSizes && child.element) {
            optimal = {child.element->GetOptimalWidth(), child.element->GetOptimalHeight()};
        }
        const auto [left, right] = GetElementInlay(child, rtl);
        layers.push_back({.x = {.before = below.x.before + left,
                                .after = below.x.after + right,
                                .size = child.width,
                                .optimalSize = optimal.width},
                          .y = {.before = below.y.before + child.inlay.top,
                                .after = below.y.after + child.inlay.bottom,
                                .size = child.height,
                                .optimalSize = optimal.height}});
        if (addsPaddings) {
            const LayerElement::Sides padding = child.GetPadding();
            below.x.before += padding.left;
            below.x.after += padding.right;
            below.y.before += padding.top;
            below.y.after += padding.bottom;
        }
    }
    return layers;
}

/// Returns the gravity with left and right in place of start and end. A fill has the bits of both,
/// and stays a fill.
uint64_t ResolveGravity(uint64_t gravity, int direction) {
    const bool fills = (gravity & GRAVITY_HORIZONTAL_FILL) == GRAVITY_HORIZONTAL_FILL;
    return fills ? gravity : UIGravity::GetAbsoluteGravity(gravity, direction);
}

/// Applies the clip flag of a gravity to a layer on one axis:
/// - The edge is at least 0, unless the layer is pulled to the right or the bottom.
/// - The size is at most that of the content, unless the layer is pulled to the left or the top.
///
/// UIGravity::Apply does the reverse: it does not clip the side to which something is pulled. Hosts
/// may rely on both.
Span Clip(Span span, int64_t contentSize, uint64_t axisBits) {
    if ((axisBits & UIGravity::AXIS_PULL_AFTER) == 0) {
        span.edge = std::max<int64_t>(span.edge, 0);
    }
    if ((axisBits & UIGravity::AXIS_PULL_BEFORE) == 0) {
        span.size = std::min(span.size, contentSize);
    }
    return span;
}

/// Places a layer on one axis of the content. Without gravity, the layer is at its left or top
/// margin or, with `fromRight`, at its right margin.
///
/// The lowest bits of `axisBits` are those of an absolute gravity for this axis. On the vertical
/// axis, GRAVITY_LEFT stands for the top and GRAVITY_RIGHT for the bottom.
Span Place(const Extent& extent, int64_t contentSize, uint64_t axisBits, bool fromRight) {
    const uint64_t pull = axisBits & GRAVITY_HORIZONTAL_FILL;
    if (pull == GRAVITY_HORIZONTAL_FILL) {
        return {fromRight ? contentSize : 0, contentSize};  // ignores the margins
    }
    const int64_t available = std::max<int64_t>(contentSize - extent.before - extent.after, 0);
    const bool fillsSpace = extent.size == LayerElement::UNSET;
    Span span{fromRight ? contentSize - extent.after : extent.before,
              fillsSpace ? available : std::min(extent.size, available)};
    const int64_t unused = available - span.size;
    const int64_t inwards = fromRight ? -1 : 1;
    const bool isPulledToOtherMargin = pull == (fromRight ? GRAVITY_LEFT : GRAVITY_RIGHT);
    if (isPulledToOtherMargin) {
        span.edge += inwards * unused;
    } else if (pull == GRAVITY_HORIZONTAL_CENTER) {
        span.edge += inwards * (available / 2 - span.size / 2);
    }
    const bool clips = (axisBits & UIGravity::AXIS_CLIP) != 0;
    return clips ? Clip(span, contentSize, axisBits) : span;
}

/// Scales the content to fit into the drawing, and centres it there. Both axes have the same scale.
class Fit {
public:
    Fit(SizeT<int> content, SizeT<int> draw) : scale_(Ratio(draw.width, content.width)) {
        // The content has the width of the drawing now. If it is too high, make it smaller. (The
        // smaller of two ratios would be simpler, but would round some edges to other pixels.)
        int height = Scaled(content.height);
        if (height > draw.height) {
            const float excess = static_cast<float>(int64_t{height} - draw.height);
            const int fittingWidth = TruncToInt(static_cast<float>(draw.width) -
                                                excess * Ratio(content.width, content.height));
            if (const int fullWidth = Scaled(content.width); fullWidth != 0) {
                scale_ = scale_ * static_cast<float>(fittingWidth) / static_cast<float>(fullWidth);
            }
            offsetX_ = (int64_t{draw.width} - fittingWidth) / 2;
            height = Scaled(content.height);
        }
        offsetY_ = std::max<int64_t>(int64_t{draw.height} - height, 0) / 2;
    }

    /// Returns the place of a layer in the drawing. The height is computed from the scaled width,
    /// so that the layer keeps its aspect ratio.
    RectT<int> Map(Span x, Span y, bool fromRight) const {
        const int width = Scaled(x.size);
        return {SaturatedInt(Scaled(x.edge) + offsetX_ - (fromRight ? width : 0)),
                SaturatedInt(Scaled(y.edge) + offsetY_), width,
                x.size == 0 ? 0 : SaturatedInt(int64_t{width} * SaturatedInt(y.size) / x.size)};
    }

private:
    static float Ratio(int a, int b) {
        return b == 0 ? 1 : static_cast<float>(a) / static_cast<float>(b);
    }
    int Scaled(int64_t length) const { return TruncToInt(static_cast<float>(length) * scale_); }

    float scale_;
    int64_t offsetX_ = 0;
    int64_t offsetY_ = 0;
};

}  // namespace

std::vector<LayerElement::RendererDataItem> LayerElement::GetItems(SizeT<int> drawSize,
                                                                   bool scaled) const {
    // 1. Measure the layers.
    const std::vector<Child>& children = props_->children_;
    const std::vector<MeasuredLayer> layers =
        Measure(children, GetPaddingMode() == DEPENDENT, IsLayoutRtl());

    // 2. Find the size of the content. If it is scaled later, it is as large as the layers need.
    // Otherwise it is as large as the drawing.
    const auto contentSize = [&](Extent MeasuredLayer::*axis, int drawLength) {
        int64_t needed = 0;
        for (const MeasuredLayer& layer : layers) {
            needed = std::max(needed, (layer.*axis).GetNeededContent());
        }
        return scaled && needed != 0 ? SaturatedInt(needed) : drawLength;
    };
    const SizeT<int> content{contentSize(&MeasuredLayer::x, drawSize.width),
                             contentSize(&MeasuredLayer::y, drawSize.height)};

    // 3. Place each layer in the content, and the content in the drawing.
    const Fit fit(content, drawSize);
    std::vector<RendererDataItem> items;
    items.reserve(layers.size());
    for (size_t index = 0; index < layers.size(); index++) {
        const Child& child = children[index];
        const uint64_t gravity = ResolveGravity(child.gravity, GetLayoutDirection());
        const Span x = Place(layers[index].x, content.width, gravity, IsLayoutRtl());
        const Span y = Place(layers[index].y, content.height, gravity >> UIGravity::VERTICAL_SHIFT,
                             /*fromRight=*/false);
        items.push_back({fit.Map(x, y, IsLayoutRtl()), child.element.Get()});
    }
    return items;
}

}  // namespace KIVO::QOR
