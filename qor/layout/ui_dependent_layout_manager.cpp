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

/// NEAR is the left or the top edge, FAR the right or the bottom one.
enum class Edge { NEAR, FAR };

/// Ties an edge of the child to an edge of its anchor.
struct AnchorRule {
    Config::Property rule;
    Edge edge;
    Edge anchorEdge;
};

/// The rules of one axis. If two rules fix the same edge, the later one wins.
struct AxisRules {
    std::array<AnchorRule, 4> anchored;
    Config::Property parentNear;
    Config::Property parentFar;
    Config::Property center;
};

constexpr AxisRules X_RULES{{{{LEFT_OF, Edge::FAR, Edge::NEAR},
                              {RIGHT_OF, Edge::NEAR, Edge::FAR},
                              {ALIGN_LEFT, Edge::NEAR, Edge::NEAR},
                              {ALIGN_RIGHT, Edge::FAR, Edge::FAR}}},
                            ALIGN_PARENT_LEFT,
                            ALIGN_PARENT_RIGHT,
                            HORIZONTAL_CENTER};
constexpr AxisRules Y_RULES{{{{ABOVE, Edge::FAR, Edge::NEAR},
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
    Span GrownBy(const AxisSides& margins) const {
        return {SaturatingSubtract(near, margins.before), SaturatingAdd(far, margins.after)};
    }
};

/// Returns the spec for a child between these edges. The edges of a layout with `layoutSize`, which
/// may be UNKNOWN, replace those that are not set.
uint32_t GetSpecBetween(const Span& span, LayoutAxis axis, const UIComponent& child,
                        int layoutSize) {
    if (span.near != NOT_SET && span.far != NOT_SET) {
        return Make(std::max(span.Length(), 0), EXACTLY);
    }
    const int size = axis.ConfiguredSize(child);
    if (layoutSize < 0) {
        return size >= 0 ? Make(size, EXACTLY) : UNSPECIFIED;
    }
    const AxisSides margins = axis.Margins(child);
    const int64_t near = span.near != NOT_SET ? span.near : margins.before;
    const int64_t far = span.far != NOT_SET ? span.far : int64_t{layoutSize} - margins.after;
    const int available = SaturatedInt(far - near);
    if (size >= 0) {  // between edges in the wrong order, the child keeps its whole size
        return Make(available >= 0 ? std::min(size, available) : size, EXACTLY);
    }
    if (size == MATCH_PARENT) {
        return Make(std::max(available, 0), EXACTLY);
    }
    return size == MATCH_CONTENT && available >= 0 ? Make(available, AT_MOST) : UNSPECIFIED;
}

/// Returns the largest size that the spec allows, or ENDLESS. Components treat AT_MOST with 0 as no
/// limit.
int GetLimit(uint32_t spec) {
    const int size = GetSize(spec);
    return GetMode(spec) == EXACTLY || (GetMode(spec) == AT_MOST && size > 0) ? size : ENDLESS;
}

/// Returns a height spec for measuring the width, while the top and bottom edges are not known.
uint32_t GetProvisionalHeightSpec(const UIComponent& child, int layoutHeight) {
    if (layoutHeight < 0) {
        return GetSpecBetween({}, Y_AXIS, child, layoutHeight);
    }
    const int available = SaturatingSubtract(layoutHeight, Y_AXIS.Margins(child).Sum());
    return Make(std::max(available, 0),
                Y_AXIS.ConfiguredSize(child) == MATCH_PARENT ? EXACTLY : AT_MOST);
}

}  // namespace

/// Measures the layout once: see Run.
///
/// If the size of the layout depends on its content, it is known only after the children have been
/// measured. Some children wait for it, and Settle places them again: centred children, those at
/// the end of a layout that has no limit, and those whose anchor waits.
///
/// If the layout runs from right to left, the children are first placed from the right edge of the
/// width that is offered. At the end they are moved into the width that the layout takes.
class UIDependentLayoutManager::Measuring {
public:
    Measuring(UIDependentLayoutManager& manager, uint32_t widthSpec, uint32_t heightSpec)
        : manager_(manager),
          pass_(manager),
          container_(*manager.container_),
          direction_(container_.GetLayoutDirection()),
          x_(X_AXIS, X_RULES, manager.sortedHorizontal_, widthSpec),
          y_(Y_AXIS, Y_RULES, manager.sortedVertical_, heightSpec) {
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
        // 1. Find the left and right edges of the children, and then the top and bottom edges.
        FindHorizontalEdges();
        FindVerticalEdges();

        // 2. Align to the baselines of texts. A text knows its baseline only after it has been laid
        //    out. Its height may depend on the alignment, and then the baseline moves again.
        for (int round = 0; manager_.alignsBaselines_ && round < MOST_ROUNDS; ++round) {
            if (!LayOutTexts()) {
                break;  // no baseline can have moved
            }
            y_.Reopen();
            FindVerticalEdges();
        }
        if (!pass_) {
            return;
        }

        // 3. Move the children as a block: by the gravity, and into the width that is taken.
        //    Children in a cycle of vertical rules are not among the sorted ones of `y_`, so they
        //    do not belong to the block.
        ForEachShown(y_, [this](UIComponent& child) { AddToBlock(child); });
        ApplyGravity(x_);
        ApplyGravity(y_);
        if (const int origin = x_.GetOrigin(); origin != 0) {
            ForEachShown(x_, [&](UIComponent& child) { Move(x_, child, -origin); });
        }
        manager_.SetMeasuredDimension(x_.takenSize, y_.takenSize);
    }

private:
    /// With each round, a centred text halves its distance to the right position. So these bring it
    /// there from anywhere on a screen.
    static constexpr int MOST_ROUNDS = 16;

    /// What is known about one axis so far.
    struct AxisState {
        AxisState(LayoutAxis axis, const AxisRules& rules, const RelationGraph::Components& sorted,
                  uint32_t spec)
            : axis(axis),
              rules(rules),
              sorted(sorted),
              spec(spec),
              offeredSize(GetMode(spec) != UNSPECIFIED && IsRealLimit(GetSize(spec)) ? GetSize(spec)
                                                                                     : UNKNOWN),
              settled(GetMode(spec) == EXACTLY),
              takenSize(settled ? offeredSize : 0) {}

        /// Returns where the taken size begins in the offered one.
        int GetOrigin() const { return backwards ? offeredSize - takenSize : 0; }
        bool IsCentered(const Rules& childRules) const {
            return childRules[rules.center] != 0 || childRules[CENTER_IN_PARENT] != 0;
        }
        /// Returns an edge of the layout. Without a limit, the edge where the layout ends is not
        /// known until the size is settled.
        std::optional<int> GetLayoutEdge(Edge edge) const {
            if (settled) {
                return Span::From(GetOrigin(), takenSize).Get(edge);
            }
            const Edge start = backwards ? Edge::FAR : Edge::NEAR;
            if (offeredSize == UNKNOWN && edge != start) {
                return std::nullopt;
            }
            return Span{0, offeredSize}.Get(edge);
        }
        /// Resets the size and the waiting children, for measuring once more.
        void Reopen() {
            settled = GetMode(spec) == EXACTLY;
            takenSize = settled ? offeredSize : 0;
            waiting.clear();
            doubledCentres.clear();
        }

        const LayoutAxis axis;
        const AxisRules& rules;
        const RelationGraph::Components& sorted;
        const uint32_t spec;
        /// UNKNOWN (-1) without a limit. A layout from right to left begins at this x.
        const int offeredSize;
        bool settled;            // the content no longer changes takenSize
        int takenSize;           // the size of the layout, as far as it is known
        bool backwards = false;  // from right to left
        bool hasGravity = false;
        std::unordered_set<const UIComponent*> waiting;  // the children that wait for the size
        /// For each waiting child that is centred, or depends on a centred child: twice the
        /// provisional centre of the centred one.
        std::unordered_map<const UIComponent*, int64_t> doubledCentres;
        Span bounds{INT_MAX, INT_MIN};  // the edges of the block that the gravity places
    };

    /// Visits the sorted children of this axis, except for hidden ones.
    template <typename Visitor>
    void ForEachShown(const AxisState& state, const Visitor& visit) {
        for (size_t i = 0; pass_ && i < state.sorted.size(); ++i) {
            UIComponent* child = state.sorted[i].Get();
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
    Span GetSpan(const AxisState& state, const UIComponent& child) const {
        return Span::Of(manager_.GetEdges(child), state.axis);
    }
    void SetSpan(const AxisState& state, const UIComponent& child, const Span& span) {
        span.StoreIn(manager_.GetEdges(child), state.axis);
    }
    void Move(const AxisState& state, const UIComponent& child, int64_t offset) {
        SetSpan(state, child, GetSpan(state, child).MovedBy(offset));
    }

    void FindHorizontalEdges() {
        ForEachShown(x_, [this](UIComponent& child) { MeasureHorizontally(child); });
        Settle(x_);
    }
    void FindVerticalEdges() {
        ForEachShown(y_, [this](UIComponent& child) { MeasureVertically(child); });
        Settle(y_);
    }

    void MeasureHorizontally(UIComponent& child) {
        const Rules rules = GetRules(child);
        const Span fixed = ApplyRules(x_, child, rules);
        const Vector2<uint32_t> specs(
            GetSpecBetween(GetAvailableSpan(x_, child, fixed), X_AXIS, child, x_.offeredSize),
            GetProvisionalHeightSpec(child, y_.offeredSize));
        manager_.MeasureKeepingEdges(child, specs);
        SetSpan(x_, child, CompleteEdges(x_, child, rules, fixed, child.GetMeasuredWidth()));
        Enclose(x_, child);
    }

    void MeasureVertically(UIComponent& child) {
        const Rules rules = GetRules(child);
        const Span fixed = ApplyRules(y_, child, rules);
        Span available = GetAvailableSpan(y_, child, fixed, child.GetMeasuredHeight());
        if (rules[ALIGN_BASELINE] != 0 && available.near != NOT_SET &&
            Y_AXIS.ConfiguredSize(child) == MATCH_PARENT) {
            // The baseline may put the top above the layout. The child still gets no taller than
            // the layout.
            available.near = std::max(available.near, Y_AXIS.Margins(child).before);
        }
        SetSpan(y_, child, available);  // MeasureChild reads it
        manager_.MeasureChild(child, x_.offeredSize, y_.offeredSize);
        SetSpan(y_, child, CompleteEdges(y_, child, rules, fixed, child.GetMeasuredHeight()));
        Enclose(y_, child);
    }

    /// Returns the edges between which to measure the child: usually those in `fixed`.
    ///
    /// Until the size of the layout is known, a centred child is at the start of the layout, and a
    /// child beside it seems to have more room than in the end. To measure that child only once, it
    /// gets the room that it has if the layout takes the whole offered size.
    static Span GetAvailableSpan(const AxisState& state, const UIComponent& child,
                                 const Span& fixed, int measuredSize = ENDLESS) {
        const auto centre = state.doubledCentres.find(&child);
        if (state.offeredSize == UNKNOWN || centre == state.doubledCentres.end()) {
            return fixed;
        }
        const Span inWholeSize = fixed.MovedBy((state.offeredSize - centre->second) / 2);
        const auto getRoom = [&](const Span& between) {
            return GetLimit(GetSpecBetween(between, state.axis, child, state.offeredSize));
        };
        const int roomInTheEnd = getRoom(inWholeSize);
        const int roomNow = getRoom(fixed);
        const bool fitsInTheEnd = measuredSize < roomInTheEnd;
        const bool hasTooMuchRoom = roomInTheEnd < roomNow && !fitsInTheEnd;
        return roomNow == ENDLESS || hasTooMuchRoom ? inWholeSize : fixed;
    }

    /// Returns the edges that the rules fix. Adds the child to the waiting ones if it depends on an
    /// edge that is not known yet.
    Span ApplyRules(AxisState& state, const UIComponent& child, const Rules& rules) {
        // A baseline replaces all other vertical rules.
        if (const auto top =
                state.axis.IsVertical() ? GetTopOnBaseline(child, rules) : std::nullopt) {
            return {*top, NOT_SET};
        }

        const AxisSides margins = state.axis.Margins(child);
        Span span;
        const auto fix = [&](Edge edge, int64_t position) {
            if (edge == Edge::NEAR) {
                span.near = SaturatedInt(position + margins.before);
            } else {
                span.far = SaturatedInt(position - margins.after);
            }
        };
        const auto fixToParent = [&](Edge edge) {
            const std::optional<int> layoutEdge = state.GetLayoutEdge(edge);
            // An unknown edge counts as 0 for now. GetReach considers that.
            fix(edge, layoutEdge.value_or(0));
            if (!layoutEdge) {
                state.waiting.insert(&child);
            }
        };

        // 1. The rules with an anchor.
        for (const auto& [rule, edge, anchorEdge] : state.rules.anchored) {
            if (rules[rule] == 0) {
                continue;
            }
            if (const UIComponent* anchor = FindAnchor(child, rule, rules)) {
                // A child beside its anchor also keeps the margin of the anchor.
                const AxisSides gap =
                    edge != anchorEdge ? state.axis.Margins(*anchor) : AxisSides();
                fix(edge, GetSpan(state, *anchor).GrownBy(gap).Get(anchorEdge));
                DeferWithAnchor(state, child, *anchor);
            } else if (GetConfigOrDefaults<Config>(child).alignWithParent) {
                fixToParent(edge);  // in place of the missing anchor
            }
        }

        // 2. The rules for the edges of the layout.
        if (rules[state.rules.parentNear] != 0) {
            fixToParent(Edge::NEAR);
        }
        if (rules[state.rules.parentFar] != 0) {
            fixToParent(Edge::FAR);
        }

        const bool hasBothEdges = span.near != NOT_SET && span.far != NOT_SET;
        if (hasBothEdges && !state.settled && state.offeredSize == UNKNOWN &&
            state.waiting.contains(&child)) {
            // The distance between a known and an unknown edge means nothing yet.
            (state.backwards ? span.near : span.far) = NOT_SET;
        }
        return span;
    }

    /// Makes the child wait if its anchor waits.
    static void DeferWithAnchor(AxisState& state, const UIComponent& child,
                                const UIComponent& anchor) {
        if (state.settled || !state.waiting.contains(&anchor)) {
            return;
        }
        state.waiting.insert(&child);
        if (const auto centre = state.doubledCentres.find(&anchor);
            centre != state.doubledCentres.end()) {
            state.doubledCentres[&child] = centre->second;
        }
    }

    /// Returns the top edge that puts the child on the baseline of its anchor, if that has one.
    /// Also sets alignsBaselines_ if the child has such an anchor.
    std::optional<int> GetTopOnBaseline(const UIComponent& child, const Rules& rules) {
        const UIComponent* anchor = FindAnchor(child, ALIGN_BASELINE, rules);
        if (anchor == nullptr) {
            return std::nullopt;
        }
        manager_.alignsBaselines_ = true;
        if (!textsLaidOut_ && (IsInstanceOf<UIText>(&child) || IsInstanceOf<UIText>(anchor))) {
            return std::nullopt;  // the baseline is still that of the previous layout
        }
        const int baseline = anchor->GetBaseLine();
        if (baseline == NO_BASELINE) {
            return std::nullopt;
        }
        const int childBaseline = child.GetBaseLine();
        return SaturatedInt(int64_t{GetSpan(y_, *anchor).near} + baseline -
                            (childBaseline != NO_BASELINE ? childBaseline : 0));
    }

    /// Returns both edges of a child of this size, of which `fixed` has those that the rules fix.
    /// Adds a centred child to the waiting ones if the size of the layout is not settled.
    static Span CompleteEdges(AxisState& state, const UIComponent& child, const Rules& rules,
                              const Span& fixed, int size) {
        if (fixed.near != NOT_SET) {
            return fixed.far != NOT_SET ? fixed : Span::From(fixed.near, size);
        }
        if (fixed.far != NOT_SET) {
            return Span::From(int64_t{fixed.far} - size, size);
        }
        const bool centered = state.IsCentered(rules);
        if (state.settled && centered) {
            return Span::From(state.GetOrigin() + (int64_t{state.takenSize} - size) / 2, size);
        }
        const AxisSides margins = state.axis.Margins(child);
        const Span span =
            state.backwards
                ? Span::From(int64_t{*state.GetLayoutEdge(Edge::FAR)} - margins.after - size, size)
                : Span::From(margins.before, size);
        if (centered) {
            state.waiting.insert(&child);
            state.doubledCentres[&child] = int64_t{span.near} + span.far;
        }
        return span;
    }

    /// Grows the layout so that the child fits into it, unless its size is settled.
    void Enclose(AxisState& state, const UIComponent& child) const {
        if (!state.settled) {
            state.takenSize = std::max(state.takenSize, GetReach(state, child));
        }
    }

    /// Returns the size that the layout needs for this child.
    int GetReach(const AxisState& state, const UIComponent& child) const {
        const Span span = GetSpan(state, child).GrownBy(state.axis.Margins(child));
        const int reachFromStart =
            state.backwards ? SaturatingSubtract(state.offeredSize, span.near) : span.far;
        if (!state.waiting.contains(&child)) {
            return reachFromStart;
        }
        const auto centre = state.doubledCentres.find(&child);
        if (centre == state.doubledCentres.end()) {
            // The child was placed from the end of the layout, for which 0 stands.
            const int reachFromEnd = state.backwards ? span.far : SaturatingSubtract(0, span.near);
            return std::max(reachFromStart, reachFromEnd);
        }
        if (state.IsCentered(GetRules(child))) {
            return reachFromStart;
        }
        // The child depends on a centred one. The layout needs as much room on the other side.
        return SaturatedInt(std::max(2 * int64_t{span.far} - centre->second,
                                     centre->second - 2 * int64_t{span.near}));
    }

    /// Sets a size that depends on the content, and places the children that wait for it.
    void Settle(AxisState& state) {
        if (state.settled) {
            return;
        }
        const LayoutAxis axis = state.axis;
        state.takenSize =
            UIComponent::ResolveSize(std::max({state.takenSize, axis.ConfiguredSize(container_),
                                               axis.SuggestedMinimum(container_)}),
                                     state.spec);
        state.settled = true;
        ForEachShown(state, [&](UIComponent& child) {
            if (state.waiting.contains(&child)) {
                PlaceAgain(state, child);
            }
        });
    }

    void PlaceAgain(AxisState& state, UIComponent& child) {
        const Rules rules = GetRules(child);
        const Span fixed = ApplyRules(state, child, rules);
        // GetSpecBetween expects edges that count from the layout's own near edge.
        const uint32_t spec =
            GetSpecBetween(fixed.MovedBy(-state.GetOrigin()), state.axis, child, state.takenSize);
        const int measured = state.axis.MeasuredSize(child);
        const int size = GetMode(spec) == EXACTLY   ? GetSize(spec)
                         : GetMode(spec) == AT_MOST ? std::min(measured, GetSize(spec))
                                                    : measured;
        SetSpan(state, child, CompleteEdges(state, child, rules, fixed, size));
        // A changed width needs no measuring here: MeasureVertically follows.
        if (state.axis.IsVertical() && size != measured) {
            manager_.MeasureChild(child, x_.offeredSize, y_.offeredSize);
        }
    }

    /// Lays out the texts with their new sizes, at their old positions, so that they know their
    /// baselines. Returns whether that can have moved a baseline.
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
        // Existing layouts rely on this asymmetry: with vertical gravity the ignored child counts
        // for the left and top edges, with horizontal gravity for the right and bottom edges.
        for (AxisState* state : {&x_, &y_}) {
            const Span span = GetSpan(*state, child).GrownBy(state->axis.Margins(child));
            if (&child != ignored_ || y_.hasGravity) {
                state->bounds.near = std::min(state->bounds.near, span.near);
            }
            if (&child != ignored_ || x_.hasGravity) {
                state->bounds.far = std::max(state->bounds.far, span.far);
            }
        }
    }

    void ApplyGravity(const AxisState& state) {
        if (!state.hasGravity) {
            return;
        }
        RectT<int> box;
        UIGravity::Apply(UIGravity::GetAbsoluteGravity(manager_.gravity_, direction_),
                         x_.bounds.Length(), y_.bounds.Length(),
                         {x_.GetOrigin(), 0, x_.takenSize, y_.takenSize}, /*xAdjust=*/0,
                         /*yAdjust=*/0, box);
        const int64_t offset = int64_t{state.axis.Of(box.x, box.y)} - state.bounds.near;
        ForEachShown(y_, [&](UIComponent& child) {
            if (&child != ignored_) {
                Move(state, child, offset);
            }
        });
    }

    UIDependentLayoutManager& manager_;
    const LayoutPass pass_;  // false once a callback has given the container another manager
    UIComponentContainer& container_;
    const int direction_;
    AxisState x_;
    AxisState y_;
    /// The child that the gravity does not move. It may have been destroyed: only compare it.
    const UIComponent* ignored_ = nullptr;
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

void UIDependentLayoutManager::MeasureChild(UIComponent& child, uint32_t layoutWidth,
                                            uint32_t layoutHeight) {
    const auto getSpec = [&](LayoutAxis axis, uint32_t layoutSize) {
        return GetSpecBetween(Span::Of(GetEdges(child), axis), axis, child,
                              static_cast<int>(layoutSize));
    };
    MeasureKeepingEdges(child, {getSpec(X_AXIS, layoutWidth), getSpec(Y_AXIS, layoutHeight)});
}

void UIDependentLayoutManager::MeasureKeepingEdges(UIComponent& child,
                                                   const Vector2<uint32_t>& specs) {
    // A callback may give the child a new configuration, which has no edges.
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
