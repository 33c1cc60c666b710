#include "qor/layout/ui_directional_layout_manager.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <utility>

#include "base/call_if_set.h"
#include "qor/layout/layout_config_conversion.h"
#include "qor/layout/layout_pass.h"
#include "qor/layout/ui_directional_layout_config.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

/// AT_MOST with a size that no measured size can exceed.
constexpr uint32_t UNLIMITED_SPEC = AT_MOST | ~MODE_MASK;

/// Returns 0 if the weight is not above 0.
float WeightOf(const UIComponent& child) {
    const float weight = GetConfigOrDefaults<UIDirectionalLayoutConfig>(child).weight;
    return weight > 0 ? weight : 0;
}

/// Divides a length by weights. Each share is computed from the rest of the length, so that the
/// last one includes all rounding errors.
class Shares {
public:
    Shares(int length, float weightSum)
        : remaining_(length), divisor_(weightSum), weightSum_(weightSum) {}

    int Take(float weight) {
        if (IsUsedUp()) {
            return 0;
        }
        const int share = TruncToInt(static_cast<float>(remaining_) * weight / divisor_);
        remaining_ = SaturatingSubtract(remaining_, share);
        divisor_ -= weight;
        taken_ += weight;
        return share;
    }

private:
    /// Returns whether the shares have reached the sum of the weights. Allows for rounding errors:
    /// three times 0.1 is not quite 0.3, and the difference must not become the divisor.
    bool IsUsedUp() const {
        return divisor_ == 0 || std::fabs(weightSum_ - taken_) <= weightSum_ * EPSILON;
    }

    int remaining_;
    float divisor_;
    double weightSum_;
    double taken_ = 0;  // the sum of the weights so far, more precise than the divisor
};

/// Runs `measure` while the child's configuration has this size.
template <typename Call>
void WithConfiguredSize(UIComponent& child, LayoutAxis axis, int size, const Call& measure) {
    const int configured = std::exchange(axis.ConfiguredSize(child), size);
    measure();
    if (axis.ConfiguredSize(child) == size) {  // or else a callback has set a new size
        axis.ConfiguredSize(child) = configured;
    }
}

}  // namespace

/// The input of one measure pass.
struct UIDirectionalLayoutManager::MeasureProps {
    LayoutPass pass;
    LayoutAxis major;
    LayoutAxis minor;
    uint32_t majorSpec;
    uint32_t minorSpec;

    bool IsLengthExact() const { return GetMode(majorSpec) == EXACTLY; }
    bool IsBreadthExact() const { return GetMode(minorSpec) == EXACTLY; }
};

/// The results of a measure pass so far.
struct UIDirectionalLayoutManager::MeasureResults {
    size_t visitedCount = 0;  // all children, or fewer if the viewport-filled callback has stopped
    int shownCount = 0;
    int64_t totalSpacing = 0;  // the margins, and what GetNextLocationOffset adds to them
    int largestChildLength = 0;
    int64_t consumedExcessSpace = 0;  // the length of children with a weight; it is shared again
    float totalWeight = 0;
    uint32_t childState = 0;

    int maxBreadth = 0;
    int alternativeMaxBreadth = 0;  // children that match the parent count only with their margins
    bool allMatchParent = true;
    bool matchBreadth = false;  // a child matches a breadth that is not known yet

    /// Raises the greatest breadths so that they include this child.
    void ComputeMaxChildBreadth(const UIComponent& child, const MeasureProps& input) {
        int breadth = input.minor.MeasuredSizeWithMargins(child);
        maxBreadth = std::max(maxBreadth, breadth);
        if (input.minor.ConfiguredSize(child) != MATCH_PARENT) {
            allMatchParent = false;
        } else if (!input.IsBreadthExact()) {
            matchBreadth = true;
            breadth = input.minor.Margins(child).Sum();
        }
        alternativeMaxBreadth = std::max(alternativeMaxBreadth, breadth);
    }
};

/// How far the children of a row reach above and below their baselines at most.
struct UIDirectionalLayoutManager::Baselines {
    int maxAscent = NO_BASELINE;
    int maxDescent = NO_BASELINE;
};

void UIDirectionalLayoutManager::SetGravity(uint64_t gravity) {
    if (gravity == gravity_) {
        return;
    }
    gravity_ = CompleteGravity(gravity);
    if (container_ != nullptr) {
        container_->RequestLayout();
    }
}

void UIDirectionalLayoutManager::VerifyLayoutConfig(UIComponent& child,
                                                    UILayoutConfig& config) const {
    VerifyLayoutConfigAs<UIDirectionalLayoutConfig>(child, config);
}

Vector2<int> UIDirectionalLayoutManager::GetRequestedContentSize() const {
    return GetMajorAxis().Join(totalLength_, 0);
}

size_t UIDirectionalLayoutManager::CalcProbablyIndex(const Vector2<int>& offset,
                                                     const Vector2<int>& size) const {
    const LayoutAxis axis(IsVerticalScrollable());
    return CalcProbablyIndexInternal(axis.Of(offset), axis.Of(size), GetVirtualChildCount(),
                                     /*itemsPerLine=*/1);
}

// Measuring. --------------------------------------------------------------------------------------

void UIDirectionalLayoutManager::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    const LayoutAxis major = GetMajorAxis();
    const LayoutAxis minor = major.Cross();
    const MeasureProps input{LayoutPass(*this), major, minor, major.Of(widthSpec, heightSpec),
                             minor.Of(widthSpec, heightSpec)};
    MeasureResults results;
    if (!input.pass) {
        return;
    }

    // 1. Measure the children with the sizes that they ask for. Their sum decides the length.
    CalculateLayoutSize(input, results);
    if (!input.pass) {
        return;
    }
    const uint32_t length = UIComponent::ResolveSizeAndState(
        std::max(totalLength_, major.SuggestedMinimum(*container_)), input.majorSpec,
        /*childState=*/0);

    // 2. Share the free length by weight.
    if (results.totalWeight > 0) {
        const int64_t excess =
            (length & MEASURED_SIZE_MASK) + results.consumedExcessSpace - totalLength_;
        RecalculateLayoutSize(input, results, SaturatedInt(excess));
    }
    if (!input.pass) {
        return;
    }

    // 3. Decide the breadth. Children that match the parent count only if there are no others.
    const int contentBreadth =
        results.allMatchParent ? results.maxBreadth : results.alternativeMaxBreadth;
    const uint32_t breadth =
        minor.ResolveSizeAndState(std::max(contentBreadth, minor.SuggestedMinimum(*container_)),
                                  input.minorSpec, results.childState);
    // A row also reports that a child needs a greater length than it has. A column does not:
    // callers may rely on that.
    const uint32_t lengthState = major.Of(results.childState & MEASURED_STATE_MASK, 0u);
    const Vector2<uint32_t> size = major.Join(length | lengthState, breadth);
    SetMeasuredDimension(size.x, size.y);

    // 4. Measure the children that match the parent again, now that its breadth is known.
    if (results.matchBreadth) {
        ForceUniformBreadth(input, results.visitedCount);
    }
}

bool UIDirectionalLayoutManager::UsesLargestChild(const MeasureProps& input) const {
    return measureWithLargestChild_ && !input.IsLengthExact();
}

void UIDirectionalLayoutManager::CalculateLayoutSize(const MeasureProps& input,
                                                     MeasureResults& results) {
    totalLength_ = 0;
    // The length that fills the viewport: that of the spec or, if the spec sets no limit, at least
    // the suggested minimum.
    const int unlimitedLength =
        std::max(input.major.SuggestedMinimum(*container_), MeasureSpec::GetSize(input.majorSpec));
    int64_t fillingLength = UIComponent::GetDefaultSize(unlimitedLength, input.majorSpec);
    const size_t count = GetVirtualChildCount();
    bool shouldStop = false;
    while (input.pass && !shouldStop && results.visitedCount < count) {
        UIComponent* child = GetVirtualChildAt(results.visitedCount++);
        if (child == nullptr || !input.pass || IsHidden(*child)) {
            continue;
        }
        AddChildLength(*child, input, results);
        if (++results.shownCount == 1) {
            // The first child may be scrolled out of view but for its last pixel. So it does not
            // count for filling the viewport.
            fillingLength += totalLength_;
            firstItemLength_ = totalLength_;
        }
        const bool isFilled = input.pass && totalLength_ >= fillingLength;
        shouldStop = isFilled && CallIfSet(viewPortFilled_, results.visitedCount);
    }
    if (input.pass && UsesLargestChild(input)) {
        totalLength_ = SaturatedInt(int64_t{results.shownCount} * results.largestChildLength +
                                    results.totalSpacing);
    }
}

void UIDirectionalLayoutManager::AddChildLength(UIComponent& child, const MeasureProps& input,
                                                MeasureResults& results) {
    const LayoutAxis major = input.major;
    const float weight = WeightOf(child);
    results.totalWeight += weight;

    int length = 0;
    if (weight == 0 || !input.IsLengthExact()) {
        // After a child with a weight, it is not known yet how much of the length is used.
        const Vector2<int> used =
            major.Join(NearlyEqual(results.totalWeight, 0) ? totalLength_ : 0, 0);
        const Vector2<uint32_t> specs = major.Join(input.majorSpec, input.minorSpec);
        const auto measure = [&] {
            MeasureChildBeforeLayout(&child, specs.x, used.x, specs.y, used.y);
        };
        const bool byWeightAlone = weight > 0 && major.ConfiguredSize(child) == 0;
        if (byWeightAlone) {
            WithConfiguredSize(child, major, MATCH_CONTENT, measure);
        } else {
            measure();
        }
        length = major.MeasuredSize(child);
    }

    const int64_t spacing = int64_t{major.Margins(child).Sum()} + GetNextLocationOffset(&child);
    totalLength_ = SaturatedInt(totalLength_ + spacing + length);
    results.totalSpacing += spacing;
    results.largestChildLength = std::max(results.largestChildLength, length);
    results.consumedExcessSpace += weight > 0 ? length : 0;
    results.childState |= child.GetMeasuredState();
    results.ComputeMaxChildBreadth(child, input);
}

void UIDirectionalLayoutManager::MeasureChildBeforeLayout(UIComponent* child, uint32_t widthSpec,
                                                          int widthUsed, uint32_t heightSpec,
                                                          int heightUsed) {
    // The items of a data container, such as a list, may be larger than the container.
    if (child != nullptr && IsInstanceOf<UIBaseDataComponent>(container_)) {
        const UILayoutConfig& config = *child->GetLayoutConfig();
        widthSpec = config.width == MATCH_CONTENT ? UNLIMITED_SPEC : widthSpec;
        heightSpec = config.height == MATCH_CONTENT ? UNLIMITED_SPEC : heightSpec;
    }
    MeasureChildWithMargins(child, widthSpec, widthUsed, heightSpec, heightUsed);
}

void UIDirectionalLayoutManager::RecalculateLayoutSize(const MeasureProps& input,
                                                       MeasureResults& results, int remaining) {
    const LayoutAxis major = input.major;
    const LayoutAxis minor = input.minor;
    // The bits of a measured state that tell whether the length is too small.
    const uint32_t lengthStateMask =
        major.Of(MEASURED_STATE_MASK, MEASURED_STATE_MASK >> MEASURED_HEIGHT_STATE_SHIFT);
    Shares shares(remaining, weightSum_ > 0 ? weightSum_ : results.totalWeight);
    totalLength_ = 0;
    results.maxBreadth = 0;
    results.alternativeMaxBreadth = 0;

    const auto add = [&](UIComponent& child) {
        if (const float weight = WeightOf(child); weight > 0) {
            const int length =
                UsesLargestChild(input) ? results.largestChildLength : shares.Take(weight);
            const Vector2<uint32_t> specs =
                major.Join(Make(std::max(length, 0), EXACTLY),
                           GetChildMeasureSpec(input.minorSpec, minor.Margins(child).Sum(),
                                               minor.ConfiguredSize(child)));
            child.Measure(specs.x, specs.y);
            results.childState |= child.GetMeasuredState() & lengthStateMask;
        }
        totalLength_ = SaturatingAdd(totalLength_, major.MeasuredSizeWithMargins(child),
                                     GetNextLocationOffset(&child));
        results.ComputeMaxChildBreadth(child, input);
    };
    input.pass.ForEachShownChild(add, /*first=*/0, results.visitedCount);
}

void UIDirectionalLayoutManager::ForceUniformBreadth(const MeasureProps& input, size_t count) {
    const LayoutAxis major = input.major;
    const Vector2<uint32_t> specs =
        major.Join(input.majorSpec, Make(input.minor.MeasuredSize(*container_), EXACTLY));
    const auto stretch = [&](UIComponent& child) {
        if (input.minor.ConfiguredSize(child) == MATCH_PARENT) {
            WithConfiguredSize(child, major, major.MeasuredSize(child), [&] {
                MeasureChildWithMargins(&child, specs.x, /*widthUsed=*/0, specs.y,
                                        /*heightUsed=*/0);
            });
        }
    };
    input.pass.ForEachShownChild(stretch, /*first=*/0, count);
}

// Placing. ----------------------------------------------------------------------------------------

uint64_t UIDirectionalLayoutManager::ExtractGravity(const UIComponent& child) const {
    const uint64_t alignment = GetConfigOrDefaults<UIDirectionalLayoutConfig>(child).alignment;
    return UIGravity::GetAbsoluteGravity(
        alignment != UIDirectionalLayoutConfig::NO_ALIGNMENT ? alignment : gravity_,
        container_->GetLayoutDirection());
}

template <typename Placer>
bool UIDirectionalLayoutManager::PlaceInOrder(const RectT<int>& rect, size_t first, size_t last,
                                              const Placer& place) {
    const LayoutAxis major = GetMajorAxis();
    const LayoutAxis minor = major.Cross();
    int64_t position =
        major.Place(UIGravity::GetAbsoluteGravity(gravity_, container_->GetLayoutDirection()),
                    totalLength_, major.ContentSize(*container_));
    const auto visit = [&](UIComponent& child) {
        const int along = SaturatedInt(position + major.Margins(child).before);
        const int across = minor.Place(ExtractGravity(child), minor.MeasuredSize(child),
                                       minor.Length(rect), minor.Margins(child));
        position += major.MeasuredSizeWithMargins(child);
        place(child, major.Join(along, across));
    };
    const bool backwards = !IsVertical() && container_->IsLayoutRtl();
    return LayoutPass(*this).ForEachShownChild(visit, first, last, backwards);
}

void UIDirectionalLayoutManager::OnLayout(const RectT<int>& rect, size_t first, size_t last) {
    if (container_ == nullptr) {
        return;
    }
    if (last < first) {  // stands for all children
        first = 0;
        last = SIZE_MAX;
    }

    // 1. Place the children. Only then does a text know its baseline. The items of a data container
    //    are not aligned: the common baseline would change while it scrolls.
    const bool alignsBaselines =
        baselined_ && !IsVertical() && !IsInstanceOf<UIBaseDataComponent>(container_);
    Baselines baselines;
    const auto place = [&](UIComponent& child, const Vector2<int>& origin) {
        PlaceAt(child, origin);
        const int baseline = alignsBaselines ? child.GetBaseLine() : NO_BASELINE;
        if (baseline != NO_BASELINE) {
            const int descent = SaturatingSubtract(child.GetMeasuredHeight(), baseline);
            baselines.maxAscent = std::max(baselines.maxAscent, baseline);
            baselines.maxDescent = std::max(baselines.maxDescent, descent);
        }
    };
    if (!PlaceInOrder(rect, first, last, place) || baselines.maxAscent == NO_BASELINE ||
        baselines.maxDescent == NO_BASELINE) {
        return;
    }

    // 2. Move the children that have a baseline onto a common one.
    PlaceInOrder(rect, first, last, [&](UIComponent& child, const Vector2<int>& origin) {
        if (const int baseline = child.GetBaseLine(); baseline != NO_BASELINE) {
            const int shift = GetBaselineShift(child, baseline, baselines);
            PlaceAt(child, {origin.x, SaturatingAdd(origin.y, shift)});
        }
    });
}

int UIDirectionalLayoutManager::GetBaselineShift(const UIComponent& child, int baseline,
                                                 const Baselines& baselines) const {
    switch (Y_AXIS.SideOf(ExtractGravity(child))) {
        case LayoutAxis::Side::NEAR:
            return SaturatingSubtract(baselines.maxAscent, baseline);
        case LayoutAxis::Side::FAR:
            return SaturatingSubtract(child.GetMeasuredHeight(), baseline, baselines.maxDescent);
        default:
            return 0;
    }
}

}  // namespace KIVO::QOR
