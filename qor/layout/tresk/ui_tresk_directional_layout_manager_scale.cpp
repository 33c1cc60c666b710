// The mode that scales the children. If some have scale ratios, only these are scaled, each by
// itself. Otherwise all children are scaled by the same factor.
#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/layout/tresk/ui_tresk_directional_layout_manager.h"

namespace KIVO::QOR {

namespace {

Sides ScaledSides(const Sides& sides, float ratio) {
    return {Scaled(sides.left, ratio), Scaled(sides.top, ratio), Scaled(sides.right, ratio),
            Scaled(sides.bottom, ratio)};
}

}  // namespace

// The box includes the margins, so a child is fitted together with the space around it. A width of
// 100 with margins of 10 and 20 gives a box width of 130. The additions saturate, so huge margins
// cannot wrap around to a negative size.
ScaleChildInfo UITreskDirectionalLayoutManager::NaturalSize::GetBox() const {
    return {id, SaturatingAdd(width, margins.left, margins.right),
            SaturatingAdd(height, margins.top, margins.bottom)};
}

void UITreskDirectionalLayoutManager::NaturalSize::Dump() const {
    LogDebug("scalechildspec-id:%d,width:%d,height:%d,aspect:%f", id, width, height,
             GetBox().GetAspect());
}

// Works from the sizes that the children have already measured, so they must be measured before
// this runs. It only changes configurations and paddings, and the new sizes take effect when the
// children are measured again.
void UITreskDirectionalLayoutManager::UpdateScaleStatus(const Pass& pass) {
    if (!HasOption(SCALE)) {
        return;
    }
    // One bounded axis is enough, but neither may be 0. With (ENDLESS, 300) the scaling goes on,
    // while (ENDLESS, ENDLESS) and (400, 0) return before any child is touched.
    const Vector2<int> available = pass.available;
    const bool hasLimit = available.x != ENDLESS || available.y != ENDLESS;
    if (!hasLimit || available.x == 0 || available.y == 0) {
        return;
    }
    // Scale the children that have both scale ratios. The option tells whether there are any.
    SetOption(SPECIFIED_CHILD_SCALE, false);
    container_->ForEachVirtualChild(
        [&](UIComponent& child) {
            if (!pass) {  // the container has got another manager
                return;
            }
            const Config* config = FindConfig(child);
            if (config == nullptr || !config->HasScaleRatios()) {
                LogWarn("%s", config == nullptr ? "child layout config is null"
                                                : "not set child scale ratio of width or height");
                return;
            }
            // This counts even if ScaleAlone then skips the child because it is hidden or has
            // measured 0. One such child is enough to keep the others from being scaled together.
            SetOption(SPECIFIED_CHILD_SCALE, true);
            ScaleAlone(available, child);
        },
        /*first=*/0, /*last=*/GetVirtualChildCount());
    // The return inside the lambda ends only the call for one child, so the pass must be checked
    // again before the remaining work.
    if (!pass) {
        return;
    }
    if (HasOption(SPECIFIED_CHILD_SCALE)) {
        LogWarn("scale specified child");
    } else {
        UpdateAllChildrenScaleStatus(pass, available);
    }
}

// Takes a snapshot of the child before anything is scaled. In both Sides, left and right hold the
// start and end values, which is why ScaleChild and ApplyScaledPadding hand them to the relative
// setters. Without a configuration there are no margins to read, and the result is empty.
std::optional<UITreskDirectionalLayoutManager::NaturalSize>
UITreskDirectionalLayoutManager::FindNaturalSize(UIComponent& child) {
    // Read the paddings before the configuration: GetPaddingStart may call the host, which may
    // replace the configuration.
    const int paddingStart = child.GetPaddingStart();
    const Config* config = FindConfig(child);
    if (config == nullptr) {
        return std::nullopt;
    }
    const AxisSides vertical = Y_AXIS.Margins(child);
    const NaturalSize natural{
        child.GetId(),
        child.GetMeasuredWidth(),
        child.GetMeasuredHeight(),
        {config->GetMarginStart(), vertical.before, config->GetMarginEnd(), vertical.after},
        {paddingStart, child.GetPaddingTop(), child.GetPaddingEnd(), child.GetPaddingBottom()}};
    natural.Dump();
    return natural;
}

// Computes every value from the snapshot and not from the child, so nothing is scaled twice. With
// a ratio of 0.5, a natural width of 200 and a start margin of 10 become a configured width of 100
// and a margin of 5.
void UITreskDirectionalLayoutManager::ScaleChild(UIComponent& child, const NaturalSize& natural,
                                                 float ratio) {
    // Looked up again here, because reading the paddings of another child after the snapshot may
    // have replaced the configuration.
    Config* config = FindConfig(child);
    if (config == nullptr) {
        return;
    }
    AdaptConfig(child, *config, [&] {
        const Sides margins = ScaledSides(natural.margins, ratio);
        config->SetMarginsRelative(margins.left, margins.top, margins.right, margins.bottom);
        config->ResolveLayoutDirection(child.GetLayoutDirection());
        config->width = Scaled(natural.width, ratio);
        config->height = Scaled(natural.height, ratio);
    });
    const Sides padding = ScaledSides(natural.padding, ratio);
    // Paddings that scaling leaves as they are, such as zeros, need no record and nothing to
    // restore later.
    if (padding == natural.padding) {
        return;
    }
    GetOrCreateRecord(child).padding = {natural.padding, padding};
    // The next layout applies the scaled padding. But a child that is smaller than its own padding
    // needs the scaled one to be measured.
    const bool ownPaddingFits = child.GetHPadding() <= Scaled(natural.width, ratio) &&
                                child.GetVPadding() <= Scaled(natural.height, ratio);
    // For example, a child 100 wide with a horizontal padding of 60 and a ratio of 0.5 gets a
    // width of 50, which is less than its own padding. It must have the scaled padding of 30
    // before it is measured.
    if (!ownPaddingFits) {
        ApplyScaledPadding(child);
    }
}

void UITreskDirectionalLayoutManager::ScaleAlone(const Vector2<int>& available,
                                                 UIComponent& child) {
    if (child.GetMeasuredWidth() == 0 || child.GetMeasuredHeight() == 0 || IsHidden(child)) {
        return;
    }
    const std::optional<NaturalSize> natural = FindNaturalSize(child);
    if (!natural) {
        return;
    }
    // Fetched only after FindNaturalSize, which may cause the configuration to be replaced. That
    // it returned a value means that it found a configuration.
    const Config& config = *FindConfig(child);
    const ScaleChildInfo box = natural->GetBox();
    // The target is a share of the available space on each axis and holds for the box with its
    // margins. With 400 by 300 available and ratios of 0.5 and 0.25, it is 200 by 75.
    const Vector2<int> target(Scaled(available.x, config.widthScaleRatio),
                              Scaled(available.y, config.heightScaleRatio));
    ScaleMinMaxInfo limits{config.GetScaleWidthLimits(), config.GetScaleHeightLimits()};
    limits.DropContradictions(box.GetAspect());
    ScaleChild(child, *natural, box.CalcScaleRatio(target, limits));
}

// Treats the shown children as one box: lengths add up along the axis, and the largest breadth
// counts across it. In a row, boxes of 100 by 50 and 60 by 80 make 160 by 80. The sizes are
// collected first, because the common ratio is known only after the last child.
void UITreskDirectionalLayoutManager::UpdateAllChildrenScaleStatus(const Pass& pass,
                                                                   const Vector2<int>& available) {
    std::vector<std::pair<UIComponent*, NaturalSize>> sizes;
    int64_t length = 0;
    int breadth = 0;
    const auto add = [&](UIComponent& child, const Config&) {
        if (const std::optional<NaturalSize> natural = FindNaturalSize(child)) {
            const ScaleChildInfo box = natural->GetBox();
            length += pass.axis.Of(box.width, box.height);
            breadth = std::max(breadth, pass.axis.Cross().Of(box.width, box.height));
            sizes.emplace_back(&child, *natural);
        }
    };
    // Without shown children the length stays 0, and negative margins can even make it negative.
    // The breadth starts at 0 and only grows, so a comparison with 0 is enough.
    if (!ForEach(pass, GetChildren(Among::SHOWN), add) || length <= 0 || breadth == 0) {
        return;
    }
    const Vector2<int> size = pass.axis.Join(SaturatedInt(length), breadth);
    const ScaleChildInfo whole{/*id=*/0, size.x, size.y};
    ScaleMinMaxInfo limits{GetFilteredLimits(X_AXIS), GetFilteredLimits(Y_AXIS)};
    limits.DropContradictions(whole.GetAspect());
    // The minimums that were dropped must not limit the layout itself either.
    SetFilteredMin(X_AXIS, limits.horizontal.min);
    SetFilteredMin(Y_AXIS, limits.vertical.min);

    const float ratio = whole.CalcScaleRatio(available, limits);
    for (const auto& [child, natural] : sizes) {
        ScaleChild(*child, natural, ratio);
    }
}

// The paddings. -----------------------------------------------------------------------------------

// With new paddings, a child discards the sizes that it has measured. So the layout sets most of
// them, after all measuring.
bool UITreskDirectionalLayoutManager::ApplyScaledPadding(UIComponent& child) {
    std::optional<ScaledPadding>& padding = GetOrCreateRecord(child).padding;
    // The exchange marks the padding as applied and yields the earlier state, so a second call
    // returns false. A child whose padding ScaleChild has already applied is therefore not
    // measured again by ApplyScaledPaddings.
    if (!padding || std::exchange(padding->isApplied, true)) {
        return false;
    }
    const Sides scaled = padding->scaled;
    RunWithoutLayoutRequests([&] {
        child.SetPaddingRelative(scaled.left, scaled.top, scaled.right, scaled.bottom);
        child.ResolveRtlPropertiesIfNeeded();
    });
    return true;
}

void UITreskDirectionalLayoutManager::ApplyScaledPaddings(const LayoutPass& pass) {
    ForEach(pass, GetChildren(Among::SHOWN), [this](UIComponent& child, const Config&) {
        if (ApplyScaledPadding(child)) {
            // Asks for the same size again, so that the new padding changes the room for the
            // content and not the space that the child takes.
            child.Measure(MeasureSpec::Make(child.GetMeasuredWidth(), MeasureSpec::EXACTLY),
                          MeasureSpec::Make(child.GetMeasuredHeight(), MeasureSpec::EXACTLY));
        }
    });
}

// Clears the record even if the scaled padding was never applied, so that a later layout cannot
// apply an outdated one. If it was applied, each side is decided separately from its own, its
// scaled and its current value.
void UITreskDirectionalLayoutManager::RestoreOwnPadding(UIComponent& child) {
    const std::optional<ScaledPadding> padding =
        std::exchange(GetOrCreateRecord(child).padding, std::nullopt);
    if (!padding || !padding->isApplied) {
        return;
    }
    const auto& [own, scaled, isApplied] = *padding;
    const Sides restored{GetValueToRestore(own.left, scaled.left, child.GetPaddingStart()),
                         GetValueToRestore(own.top, scaled.top, child.GetPaddingTop()),
                         GetValueToRestore(own.right, scaled.right, child.GetPaddingEnd()),
                         GetValueToRestore(own.bottom, scaled.bottom, child.GetPaddingBottom())};
    RunWithoutLayoutRequests([&] {
        child.SetPaddingRelative(restored.left, restored.top, restored.right, restored.bottom);
    });
}

}  // namespace KIVO::QOR
