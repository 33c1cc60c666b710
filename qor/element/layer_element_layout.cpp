#include <algorithm>
#include <vector>

#include "qor/element/layer_element.h"

namespace KIVO::QOR {
namespace {

using Child = LayerElement::Child;

/// One axis of a layer: the margins that inlays and the paddings below it leave, and its size.
struct Extent {
    int64_t before = 0;  // left or top
    int64_t after = 0;
    int64_t size = 0;
    bool takesAll = false;  // no size was given
    bool counts = false;    // for the size of the content

    int64_t GetDemand() const { return counts ? before + size + after : 0; }
};

struct MeasuredLayer {
    Extent x;
    Extent y;
};

/// Where a layer stands on one axis. The edge is its left or top, and from the right its right.
struct Span {
    int64_t edge;
    int64_t size;
};

/// The left and the right inlay of a layer, neither below 0.
std::pair<int, int> GetElementInlay(const Child& child, bool rtl) {
    const int left = rtl ? child.inlay.end : child.inlay.start;
    const int right = rtl ? child.inlay.start : child.inlay.end;
    return {std::max(left >= 0 ? left : child.inlay.left, 0),
            std::max(right >= 0 ? right : child.inlay.right, 0)};
}

bool CheckSizesAreEmpty(const std::vector<Child>& children) {
    return std::ranges::all_of(children, [](const Child& child) {
        return child.width == LayerElement::UNSET && child.height == LayerElement::UNSET;
    });
}

std::vector<MeasuredLayer> Measure(const std::vector<Child>& children, SizeT<int> drawSize,
                                   bool nested, bool rtl) {
    const bool asksElements = CheckSizesAreEmpty(children);
    std::vector<MeasuredLayer> layers;
    layers.reserve(children.size());
    MeasuredLayer below;  // the paddings of the layers so far
    for (const Child& child : children) {
        const bool fromElement = asksElements && child.element;
        const SizeT<int> intrinsic = fromElement ? SizeT<int>{child.element->GetOptimalWidth(),
                                                              child.element->GetOptimalHeight()}
                                                 : drawSize;
        const auto extent = [fromElement](int64_t before, int64_t after, int given, int otherwise) {
            return Extent{before, after, given >= 0 ? given : otherwise, given < 0,
                          fromElement ? otherwise >= 0 : given > 0};
        };
        const auto [left, right] = GetElementInlay(child, rtl);
        layers.push_back(
            {extent(below.x.before + left, below.x.after + right, child.width, intrinsic.width),
             extent(below.y.before + child.inlay.top, below.y.after + child.inlay.bottom,
                    child.height, intrinsic.height)});
        if (nested) {
            const LayerElement::Sides padding = child.GetPadding();
            below.x.before += padding.left;
            below.x.after += padding.right;
            below.y.before += padding.top;
            below.y.after += padding.bottom;
        }
    }
    return layers;
}

/// Start and end as left and right. A relative fill, which holds the bits of both, stays a fill.
uint64_t ResolveGravity(uint64_t gravity, int direction) {
    const bool fills = (gravity & GRAVITY_HORIZONTAL_FILL) == GRAVITY_HORIZONTAL_FILL;
    return fills ? gravity : UIGravity::GetAbsoluteGravity(gravity, direction);
}

/// `axisBits` is an absolute gravity. Without one, a layer stays at the side that it is laid out
/// from.
Span Place(const Extent& extent, int64_t content, uint64_t axisBits, bool fromRight) {
    const int64_t room = std::max<int64_t>(content - extent.before - extent.after, 0);
    Span span{fromRight ? content - extent.after : extent.before,
              extent.takesAll ? room : std::min(extent.size, room)};
    const int64_t space = room - span.size;
    const int64_t away = fromRight ? -1 : 1;
    const uint64_t pull = axisBits & GRAVITY_HORIZONTAL_FILL;
    if (pull == GRAVITY_HORIZONTAL_FILL) {
        return {fromRight ? content : 0, content};
    }
    if (pull == (fromRight ? GRAVITY_LEFT : GRAVITY_RIGHT)) {
        span.edge += away * space;
    } else if (pull == GRAVITY_HORIZONTAL_CENTER) {
        span.edge += away * ((space + span.size) / 2 - span.size / 2);
    }
    if ((axisBits & UIGravity::AXIS_CLIP) == 0) {
        return span;
    }
    if ((axisBits & UIGravity::AXIS_PULL_AFTER) == 0) {
        span.edge = std::max<int64_t>(span.edge, 0);
    }
    if ((axisBits & UIGravity::AXIS_PULL_BEFORE) == 0) {
        span.size = std::min(span.size, content);
    }
    return span;
}

/// Scales the content evenly into the drawing size, and centres it there.
class Fit {
public:
    Fit(SizeT<int> content, SizeT<int> draw) : scale_(Ratio(draw.width, content.width)) {
        int height = Scaled(content.height);
        if (height > draw.height) {
            const float excess = static_cast<float>(int64_t{height} - draw.height);
            const int width = TruncToInt(static_cast<float>(draw.width) -
                                         excess * Ratio(content.width, content.height));
            if (const int before = Scaled(content.width); before != 0) {
                scale_ = scale_ * static_cast<float>(width) / static_cast<float>(before);
            }
            offsetX_ = (int64_t{draw.width} - width) / 2;
            height = Scaled(content.height);
        }
        offsetY_ = std::max<int64_t>(int64_t{draw.height} - height, 0) / 2;
    }

    /// The height follows the width, so that the layer keeps its shape.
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
    // 1. What each layer asks for.
    const std::vector<Child>& children = props_->children_;
    const std::vector<MeasuredLayer> layers =
        Measure(children, drawSize, GetPaddingMode() == DEPENDENT, IsLayoutRtl());

    // 2. Scaled content is as large as its largest layer, any other as the drawing.
    const auto contentSize = [&](Extent MeasuredLayer::*axis, int whole) {
        int64_t demand = 0;
        for (const MeasuredLayer& layer : layers) {
            demand = std::max(demand, (layer.*axis).GetDemand());
        }
        return scaled && demand != 0 ? SaturatedInt(demand) : whole;
    };
    const SizeT<int> content{contentSize(&MeasuredLayer::x, drawSize.width),
                             contentSize(&MeasuredLayer::y, drawSize.height)};

    // 3. Each layer is placed in the content, and that in the drawing.
    const Fit fit(content, drawSize);
    std::vector<RendererDataItem> items;
    items.reserve(layers.size());
    for (size_t index = 0; index < layers.size(); index++) {
        const Child& child = children[index];
        const uint64_t gravity = ResolveGravity(child.gravity, GetLayoutDirection());
        const Span x = Place(layers[index].x, content.width, gravity, IsLayoutRtl());
        const Span y =
            Place(layers[index].y, content.height, gravity >> UIGravity::VERTICAL_SHIFT, false);
        items.push_back({fit.Map(x, y, IsLayoutRtl()), child.element.Get()});
    }
    return items;
}

}  // namespace KIVO::QOR
