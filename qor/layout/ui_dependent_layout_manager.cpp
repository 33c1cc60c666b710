#include "qor/layout/ui_dependent_layout_manager.h"

#include <algorithm>
#include <array>
#include <climits>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "qor/label/ui_text.h"
#include "qor/layout/layout_config_conversion.h"
#include "qor/layout/layout_pass.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

using Config = UIDependentLayoutConfig;
using Rules = Config::Rules;
using enum Config::Property;

/// An edge that no rule has fixed.
constexpr int NOT_SET = INT_MIN;
/// The size of a layout that was given no limit.
constexpr int UNKNOWN = -1;

enum class Edge { NEAR, FAR };

/// Ties an edge of the child to an edge of its anchor.
struct AnchorRule {
    Config::Property rule;
    Edge edge;
    Edge anchorEdge;
};

/// The rules of one axis. Of two that fix the same edge, the later one wins.
struct AxisRules {
    std::array<AnchorRule, 4> anchored;
    Config::Property parentNear;
    Config::Property parentFar;
    Config::Property center;
};

constexpr AxisRules HORIZONTAL_RULES{{{{LEFT_OF, Edge::FAR, Edge::NEAR},
                                       {RIGHT_OF, Edge::NEAR, Edge::FAR},
                                       {ALIGN_LEFT, Edge::NEAR, Edge::NEAR},
                                       {ALIGN_RIGHT, Edge::FAR, Edge::FAR}}},
                                     ALIGN_PARENT_LEFT,
                                     ALIGN_PARENT_RIGHT,
                                     HORIZONTAL_CENTER};
constexpr AxisRules VERTICAL_RULES{{{{ABOVE, Edge::FAR, Edge::NEAR},
                                     {BELOW, Edge::NEAR, Edge::FAR},
                                     {ALIGN_TOP, Edge::NEAR, Edge::NEAR},
                                     {ALIGN_BOTTOM, Edge::FAR, Edge::FAR}}},
                                   ALIGN_PARENT_TOP,
                                   ALIGN_PARENT_BOTTOM,
                                   VERTICAL_CENTER};

/// The two edges of one axis.
struct Span {
    int near = NOT_SET;
    int far = NOT_SET;

    static Span From(int64_t near, int size) {
        return {SaturatedInt(near), SaturatedInt(near + size)};
    }
    static Span Of(const Sides& edges, LayoutAxis axis) {
        return axis.Of(Span{edges.left, edges.right}, Span{edges.top, edges.bottom});
    }
    void StoreIn(Sides& edges, LayoutAxis axis) const {
        (axis.IsVertical() ? edges.top : edges.left) = near;
        (axis.IsVertical() ? edges.bottom : edges.right) = far;
    }

    int Get(Edge edge) const { return edge == Edge::NEAR ? near : far; }
    int Length() const { return SaturatingSubtract(far, near); }
    Span MovedBy(int64_t offset) const {
        const auto move = [offset](int edge) {
            return edge != NOT_SET ? SaturatedInt(edge + offset) : NOT_SET;
        };
        return {move(near), move(far)};
    }
    Span With(const AxisSides& margins) const {
        return {SaturatingSubtract(near, margins.before), SaturatingAdd(far, margins.after)};
    }
};

/// The spec of a child between these edges, or the layout's where they are not set.
uint32_t GetSpecBetween(const Span& span, LayoutAxis axis, const UIComponent& child, int mySize) {
    if (span.near != NOT_SET && span.far != NOT_SET) {
        return Make(std::max(span.Length(), 0), EXACTLY);
    }
    const int size = axis.ConfiguredSize(child);
    if (mySize < 0) {
        return size >= 0 ? Make(size, EXACTLY) : UNSPECIFIED;
    }
    const AxisSides margins = axis.Margins(child);
    const int64_t near = span.near != NOT_SET ? span.near : margins.before;
    const int64_t far = span.far != NOT_SET ? span.far : int64_t{mySize} - margins.after;
    const int available = SaturatedInt(far - near);
    if (size >= 0) {
        return Make(available >= 0 ? std::min(size, available) : size, EXACTLY);
    }
    if (size == MATCH_PARENT) {
        return Make(std::max(available, 0), EXACTLY);
    }
    return size == MATCH_CONTENT && available >= 0 ? Make(available, AT_MOST) : UNSPECIFIED;
}

constexpr int NO_LIMIT = INT_MAX;

/// The largest size under the spec. Zero at most is no limit.
int GetLimit(uint32_t spec) {
    const int size = GetSize(spec);
    return GetMode(spec) == EXACTLY || (GetMode(spec) == AT_MOST && size > 0) ? size : NO_LIMIT;
}

/// For finding the width, while top and bottom are still open.
uint32_t GetProvisionalHeightSpec(const UIComponent& child, int myHeight) {
    if (myHeight < 0) {
        return GetSpecBetween({}, Y_AXIS, child, myHeight);
    }
    const int available = SaturatingSubtract(myHeight, Y_AXIS.Margins(child).Sum());
    return Make(std::max(available, 0),
                Y_AXIS.ConfiguredSize(child) == MATCH_PARENT ? EXACTLY : AT_MOST);
}

}  // namespace

/// One measuring of the layout.
///
/// A size that follows the content is known only after the children have been measured. What waits
/// for it is then placed again: a child in the middle, one at the end that is not known as long as
/// there is no limit, and those that are tied to them.
///
/// From right to left the children are placed from the far end of the width that is offered, and
/// only at the end moved into the width that is taken.
class UIDependentLayoutManager::Measuring {
public:
    Measuring(UIDependentLayoutManager& manager, uint32_t widthSpec, uint32_t heightSpec)
        : manager_(manager),
          pass_(manager),
          container_(*manager.container_),
          direction_(container_.GetLayoutDirection()),
          x_(X_AXIS, HORIZONTAL_RULES, manager.sortedHorizontal_, widthSpec),
          y_(Y_AXIS, VERTICAL_RULES, manager.sortedVertical_, heightSpec) {
        const uint64_t horizontal = manager.gravity_ & GRAVITY_HORIZONTAL_MASK;
        const uint64_t vertical = manager.gravity_ & GRAVITY_VERTICAL_MASK;
        x_.backwards = direction_ == LAYOUT_DIRECTION_RTL;
        x_.hasGravity = horizontal != 0 && horizontal != GRAVITY_START;
        y_.hasGravity = vertical != 0 && vertical != GRAVITY_TOP;
        if ((x_.hasGravity || y_.hasGravity) && manager.ignoreGravity_ != NO_ID) {
            ignored_ = container_.FindComponentById(manager.ignoreGravity_);
        }
    }

    void Run() {
        // 1. Left and right of each child, then top and bottom.
        ForEachShown(x_, [this](UIComponent& child) { MeasureHorizontally(child); });
        Settle(x_);
        ForEachShown(y_, [this](UIComponent& child) { MeasureVertically(child); });
        Settle(y_);

        // 2. A text knows its baseline only once it has been laid out, and its height may then
        // depend on that, which moves the baseline.
        for (int round = 0; manager_.baselineUsed_ && round < MOST_ROUNDS && LayOutTexts();
             ++round) {
            y_.Reopen();
            ForEachShown(y_, [this](UIComponent& child) { MeasureVertically(child); });
            Settle(y_);
        }
        if (!pass_) {
            return;
        }

        // 3. The children move as a block: by the gravity, and into the width that is taken.
        ForEachShown(y_, [this](UIComponent& child) { AddToBlock(child); });
        ApplyGravity(x_);
        ApplyGravity(y_);
        if (const int origin = x_.GetOrigin(); origin != 0) {
            ForEachShown(x_, [&](UIComponent& child) { Move(x_, child, -origin); });
        }
        manager_.SetMeasuredDimension(x_.size, y_.size);
    }

private:
    /// A centred text comes half as near again to its baseline with each round.
    static constexpr int MOST_ROUNDS = 16;

    /// What is known of one axis.
    struct Extent {
        Extent(LayoutAxis axis, const AxisRules& rules, const RelationGraph::Components& sorted,
               uint32_t spec)
            : axis(axis),
              rules(rules),
              sorted(sorted),
              spec(spec),
              mySize(GetMode(spec) != UNSPECIFIED && IsRealLimit(GetSize(spec)) ? GetSize(spec)
                                                                                : UNKNOWN),
              settled(GetMode(spec) == EXACTLY),
              size(settled ? mySize : 0) {}

        /// Where the size that is taken begins.
        int GetOrigin() const { return backwards ? mySize - size : 0; }
        bool IsCentered(const Rules& set) const {
            return set[rules.center] != 0 || set[CENTER_IN_PARENT] != 0;
        }
        /// An end of the layout. Without a limit there is only the first one until the size is
        /// settled.
        std::optional<int> GetEnd(Edge edge) const {
            if (settled) {
                return Span::From(GetOrigin(), size).Get(edge);
            }
            const Edge first = backwards ? Edge::FAR : Edge::NEAR;
            const bool known = mySize != UNKNOWN || edge == first;
            return known ? std::optional(Span{0, mySize}.Get(edge)) : std::nullopt;
        }
        /// For measuring once more.
        void Reopen() {
            settled = GetMode(spec) == EXACTLY;
            size = settled ? mySize : 0;
            waiting.clear();
            doubledCentres.clear();
        }

        const LayoutAxis axis;
        const AxisRules& rules;
        const RelationGraph::Components& sorted;
        const uint32_t spec;
        const int mySize;  // what is offered
        bool settled;      // the size does not follow the content any more
        int size;          // what is taken
        bool backwards = false;
        bool hasGravity = false;
        std::unordered_set<const UIComponent*> waiting;  // for the size
        /// Twice the provisional centre of the centred child that each child depends on (or is).
        /// Once the size is known, it moves by (size - this) / 2.
        std::unordered_map<const UIComponent*, int64_t> doubledCentres;
        Span bounds{INT_MAX, INT_MIN};  // of the block that the gravity places
    };

    template <typename Visitor>
    void ForEachShown(const Extent& extent, const Visitor& visit) {
        for (size_t i = 0; pass_ && i < extent.sorted.size(); ++i) {
            UIComponent* child = extent.sorted[i].Get();
            if (child != nullptr && child->GetParent() == &container_ && !IsHidden(*child)) {
                visit(*child);
            }
        }
    }

    Rules GetRules(const UIComponent& child) const {
        Config* config = QorDynamicCast<Config>(child.GetLayoutConfig());
        return config != nullptr ? config->GetRules(direction_) : Rules{};
    }
    const UIComponent* FindAnchor(const UIComponent& child, Config::Property rule,
                                  const Rules& rules) const {
        return manager_.graph_.GetRelatedComponent(child, rule, rules[rule], direction_);
    }
    Span GetSpan(const Extent& extent, const UIComponent& child) const {
        return Span::Of(manager_.GetEdges(child), extent.axis);
    }
    void SetSpan(const Extent& extent, const UIComponent& child, const Span& span) {
        span.StoreIn(manager_.GetEdges(child), extent.axis);
    }
    void Move(const Extent& extent, const UIComponent& child, int64_t offset) {
        SetSpan(extent, child, GetSpan(extent, child).MovedBy(offset));
    }

    void MeasureHorizontally(UIComponent& child) {
        const Rules rules = GetRules(child);
        const Span span = ApplySizeRules(x_, child, rules);
        const Vector2<uint32_t> specs(
            GetSpecBetween(GetAvailableSpan(x_, child, span), X_AXIS, child, x_.mySize),
            GetProvisionalHeightSpec(child, y_.mySize));
        manager_.MeasureKeepingEdges(child, specs);
        SetSpan(x_, child, Position(x_, child, rules, span, child.GetMeasuredWidth()));
        Enclose(x_, child);
    }

    void MeasureVertically(UIComponent& child) {
        const Rules rules = GetRules(child);
        const Span span = ApplySizeRules(y_, child, rules);
        Span room = GetAvailableSpan(y_, child, span, child.GetMeasuredHeight());
        if (rules[ALIGN_BASELINE] != 0 && room.near != NOT_SET &&
            Y_AXIS.ConfiguredSize(child) == MATCH_PARENT) {
            // Also one that its baseline lifts over the layout is no higher than that.
            room.near = std::max(room.near, Y_AXIS.Margins(child).before);
        }
        SetSpan(y_, child, room);
        manager_.MeasureChild(child, x_.mySize, y_.mySize);
        SetSpan(y_, child, Position(y_, child, rules, span, child.GetMeasuredHeight()));
        Enclose(y_, child);
    }

    /// The span to measure the child in. If its anchor is still to be centred, this is at most the
    /// room left when the layout takes all it is offered. A larger size would have to be measured
    /// again, and that doubles with each nested layout. A child `expected` to need less keeps
    /// `span`, so its earlier measurement still holds.
    static Span GetAvailableSpan(const Extent& extent, const UIComponent& child, const Span& span,
                                 int expected = NO_LIMIT) {
        const auto centre = extent.doubledCentres.find(&child);
        if (extent.mySize == UNKNOWN || centre == extent.doubledCentres.end()) {
            return span;
        }
        const Span atMost = span.MovedBy((extent.mySize - centre->second) / 2);
        const auto getLimit = [&](const Span& between) {
            return GetLimit(GetSpecBetween(between, extent.axis, child, extent.mySize));
        };
        const int room = getLimit(atMost);
        const int offered = getLimit(span);
        return offered == NO_LIMIT || (room < offered && room <= expected) ? atMost : span;
    }

    /// The edges that the rules fix.
    Span ApplySizeRules(Extent& extent, const UIComponent& child, const Rules& rules) {
        if (const auto top =
                extent.axis.IsVertical() ? GetTopOnBaseline(child, rules) : std::nullopt) {
            return {*top, NOT_SET};
        }
        const AxisSides margins = extent.axis.Margins(child);
        Span span;
        const auto tie = [&](Edge edge, int64_t to) {
            if (edge == Edge::NEAR) {
                span.near = SaturatedInt(to + margins.before);
            } else {
                span.far = SaturatedInt(to - margins.after);
            }
        };
        // What counts from an unknown end lies on the other side of 0 for now.
        const auto tieToParent = [&](Edge edge) {
            const std::optional<int> end = extent.GetEnd(edge);
            tie(edge, end.value_or(0));
            if (!end) {
                extent.waiting.insert(&child);
            }
        };

        for (const auto& [rule, edge, anchorEdge] : extent.rules.anchored) {
            if (rules[rule] == 0) {
                continue;
            }
            if (const UIComponent* anchor = FindAnchor(child, rule, rules)) {
                // Beside its anchor a child also keeps that one's margin.
                const AxisSides gap =
                    edge != anchorEdge ? extent.axis.Margins(*anchor) : AxisSides();
                tie(edge, GetSpan(extent, *anchor).With(gap).Get(anchorEdge));
                DeferWithAnchor(extent, child, *anchor);
            } else if (OwnFieldsOf<Config>(child).alignWithParent) {
                tieToParent(edge);
            }
        }
        if (rules[extent.rules.parentNear] != 0) {
            tieToParent(Edge::NEAR);
        }
        if (rules[extent.rules.parentFar] != 0) {
            tieToParent(Edge::FAR);
        }
        const bool isBetweenEnds = span.near != NOT_SET && span.far != NOT_SET;
        if (isBetweenEnds && !extent.settled && extent.mySize == UNKNOWN &&
            extent.waiting.contains(&child)) {
            (extent.backwards ? span.near : span.far) = NOT_SET;
        }
        return span;
    }

    /// A child waits with its anchor.
    static void DeferWithAnchor(Extent& extent, const UIComponent& child,
                                const UIComponent& anchor) {
        if (extent.settled || !extent.waiting.contains(&anchor)) {
            return;
        }
        extent.waiting.insert(&child);
        if (const auto centre = extent.doubledCentres.find(&anchor);
            centre != extent.doubledCentres.end()) {
            extent.doubledCentres[&child] = centre->second;
        }
    }

    /// Nothing without an anchor that has a baseline.
    std::optional<int> GetTopOnBaseline(const UIComponent& child, const Rules& rules) {
        const UIComponent* anchor = FindAnchor(child, ALIGN_BASELINE, rules);
        if (anchor == nullptr) {
            return std::nullopt;
        }
        manager_.baselineUsed_ = true;
        if (!textsLaidOut_ && (IsInstanceOf<UIText>(&child) || IsInstanceOf<UIText>(anchor))) {
            return std::nullopt;  // or else the last layout would decide
        }
        const int baseline = anchor->GetBaseLine();
        if (baseline == NO_BASELINE) {
            return std::nullopt;
        }
        const int own = child.GetBaseLine();
        return SaturatedInt(int64_t{GetSpan(y_, *anchor).near} + baseline -
                            (own != NO_BASELINE ? own : 0));
    }

    /// Where a child of that size lies.
    static Span Position(Extent& extent, const UIComponent& child, const Rules& rules,
                         const Span& fixed, int size) {
        if (fixed.near != NOT_SET) {
            return fixed.far != NOT_SET ? fixed : Span::From(fixed.near, size);
        }
        if (fixed.far != NOT_SET) {
            return Span::From(int64_t{fixed.far} - size, size);
        }
        const bool centered = extent.IsCentered(rules);
        if (extent.settled && centered) {
            return Span::From(extent.GetOrigin() + (int64_t{extent.size} - size) / 2, size);
        }
        const AxisSides margins = extent.axis.Margins(child);
        const Span span =
            extent.backwards
                ? Span::From(int64_t{*extent.GetEnd(Edge::FAR)} - margins.after - size, size)
                : Span::From(margins.before, size);
        if (centered) {
            extent.waiting.insert(&child);
            extent.doubledCentres[&child] = int64_t{span.near} + span.far;
        }
        return span;
    }

    /// Grows the layout around the child.
    void Enclose(Extent& extent, const UIComponent& child) const {
        if (!extent.settled) {
            extent.size = std::max(extent.size, GetReach(extent, child));
        }
    }

    /// The size that it needs.
    int GetReach(const Extent& extent, const UIComponent& child) const {
        const Span span = GetSpan(extent, child).With(extent.axis.Margins(child));
        const Span fromFirst =
            extent.backwards ? Span{span.near, extent.mySize} : Span{0, span.far};
        if (!extent.waiting.contains(&child)) {
            return fromFirst.Length();
        }
        const auto centre = extent.doubledCentres.find(&child);
        if (centre == extent.doubledCentres.end()) {
            const Span fromOther = extent.backwards ? Span{0, span.far} : Span{span.near, 0};
            return std::max(fromFirst.Length(), fromOther.Length());
        }
        if (extent.IsCentered(GetRules(child))) {
            return fromFirst.Length();
        }
        return SaturatedInt(std::max(2 * int64_t{span.far} - centre->second,
                                     centre->second - 2 * int64_t{span.near}));
    }

    /// Takes a size that follows the content, and places the children that waited for it.
    void Settle(Extent& extent) {
        if (extent.settled) {
            return;
        }
        const LayoutAxis axis = extent.axis;
        extent.size =
            UIComponent::ResolveSize(std::max({extent.size, axis.ConfiguredSize(container_),
                                               axis.SuggestedMinimum(container_)}),
                                     extent.spec);
        extent.settled = true;
        ForEachShown(extent, [&](UIComponent& child) {
            if (extent.waiting.contains(&child)) {
                PlaceAgain(extent, child);
            }
        });
    }

    void PlaceAgain(Extent& extent, UIComponent& child) {
        const Rules rules = GetRules(child);
        const Span fixed = ApplySizeRules(extent, child, rules);
        const uint32_t spec =
            GetSpecBetween(fixed.MovedBy(-extent.GetOrigin()), extent.axis, child, extent.size);
        const int measured = extent.axis.MeasuredSize(child);
        const int size = GetMode(spec) == EXACTLY   ? GetSize(spec)
                         : GetMode(spec) == AT_MOST ? std::min(measured, GetSize(spec))
                                                    : measured;
        SetSpan(extent, child, Position(extent, child, rules, fixed, size));
        if (extent.axis.IsVertical() && size != measured) {  // a width counts with the height
            manager_.MeasureChild(child, x_.mySize, y_.mySize);
        }
    }

    /// Gives the texts their sizes, where they lie. Returns whether that may move baselines.
    bool LayOutTexts() {
        const bool first = !std::exchange(textsLaidOut_, true);
        bool changed = first;
        ForEachShown(y_, [&](UIComponent& child) {
            const int height = GetSpan(y_, child).Length();
            const bool resized = SaturatingSubtract(child.GetBottom(), child.GetTop()) != height;
            if (IsInstanceOf<UIText>(&child) && (first || resized)) {
                child.Layout(
                    {child.GetLeft(), child.GetTop(), GetSpan(x_, child).Length(), height});
                changed = true;
            }
        });
        return changed;
    }

    void AddToBlock(const UIComponent& child) {
        // Not a slip: with vertical gravity the ignored child counts for the left and top edge,
        // with horizontal gravity for the right and bottom edge.
        for (Extent* extent : {&x_, &y_}) {
            const Span span = GetSpan(*extent, child).With(extent->axis.Margins(child));
            if (&child != ignored_ || y_.hasGravity) {
                extent->bounds.near = std::min(extent->bounds.near, span.near);
            }
            if (&child != ignored_ || x_.hasGravity) {
                extent->bounds.far = std::max(extent->bounds.far, span.far);
            }
        }
    }

    void ApplyGravity(const Extent& extent) {
        if (!extent.hasGravity) {
            return;
        }
        RectT<int> box;
        UIGravity::Apply(UIGravity::GetAbsoluteGravity(manager_.gravity_, direction_),
                         x_.bounds.Length(), y_.bounds.Length(),
                         {x_.GetOrigin(), 0, x_.size, y_.size}, 0, 0, box);
        const int64_t offset = int64_t{extent.axis.Of(box.x, box.y)} - extent.bounds.near;
        ForEachShown(y_, [&](UIComponent& child) {
            if (&child != ignored_) {
                Move(extent, child, offset);
            }
        });
    }

    UIDependentLayoutManager& manager_;
    const LayoutPass pass_;
    UIComponentContainer& container_;
    const int direction_;
    Extent x_;
    Extent y_;
    const UIComponent* ignored_ = nullptr;  // only compared
    bool textsLaidOut_ = false;
};

void UIDependentLayoutManager::SetGravity(uint64_t gravity) {
    if (gravity == gravity_) {
        return;
    }
    gravity_ = CompleteGravity(gravity);
    if (container_ != nullptr) {
        container_->RequestLayout();
    }
}

void UIDependentLayoutManager::SetGravityPart(uint64_t gravity, uint64_t mask) {
    if (container_ == nullptr || (gravity & mask) == (gravity_ & mask)) {
        return;
    }
    gravity_ = (gravity_ & ~mask) | (gravity & mask);
    container_->RequestLayout();
}

void UIDependentLayoutManager::SetIgnoreGravity(int id) {
    if (std::exchange(ignoreGravity_, id) != id && container_ != nullptr) {
        container_->RequestLayout();
    }
}

void UIDependentLayoutManager::VerifyLayoutConfig(UIComponent& child,
                                                  UILayoutConfig& config) const {
    VerifyLayoutConfigAs<Config>(child, config);
}

void UIDependentLayoutManager::SortChildren() {
    foreignEdges_.clear();
    graph_.Clear();
    container_->ForEachVirtualChild([this](UIComponent& child) { graph_.Add(child); }, 0,
                                    GetVirtualChildCount());
    sortedVertical_ = graph_.GetSortedComponents(Config::RULES_VERTICAL);
    sortedHorizontal_ = graph_.GetSortedComponents(Config::RULES_HORIZONTAL);
}

Sides& UIDependentLayoutManager::GetEdges(const UIComponent& child) {
    Config* config = QorDynamicCast<Config>(child.GetLayoutConfig());
    return config != nullptr ? config->edges : foreignEdges_[&child];
}

void UIDependentLayoutManager::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    if (container_ == nullptr) {
        return;
    }
    if (std::exchange(dirtyHierarchy_, false)) {
        SortChildren();
    }
    Measuring(*this, widthSpec, heightSpec).Run();
}

void UIDependentLayoutManager::MeasureChild(UIComponent& child, uint32_t myWidth,
                                            uint32_t myHeight) {
    const auto getSpec = [&](LayoutAxis axis, uint32_t mySize) {
        return GetSpecBetween(Span::Of(GetEdges(child), axis), axis, child,
                              static_cast<int>(mySize));
    };
    MeasureKeepingEdges(child, {getSpec(X_AXIS, myWidth), getSpec(Y_AXIS, myHeight)});
}

void UIDependentLayoutManager::MeasureKeepingEdges(UIComponent& child,
                                                   const Vector2<uint32_t>& specs) {
    // A callback may give the child a new configuration, which comes without edges.
    const Sides edges = GetEdges(child);
    child.Measure(specs.x, specs.y);
    GetEdges(child) = edges;
}

void UIDependentLayoutManager::OnLayout(const RectT<int>& /*rect*/) {
    LayoutPass(*this).ForEachShownChild([this](UIComponent& child) {
        const Sides& edges = GetEdges(child);
        PlaceAt(child, {edges.left, edges.top});
    });
}

}  // namespace KIVO::QOR
