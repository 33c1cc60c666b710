// Scaling: of single children, or of all as a whole.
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

ScaleChildInfo UITreskDirectionalLayoutManager::ScaleChildSpec::GetBox() const {
    return {id, SumOf(width, margins.left, margins.right),
            SumOf(height, margins.top, margins.bottom)};
}

void UITreskDirectionalLayoutManager::ScaleChildSpec::Dump() const {
    LogDebug("scalechildspec-id:%d,width:%d,height:%d,aspect:%f", id, width, height,
             GetBox().GetAspect());
}

void UITreskDirectionalLayoutManager::UpdateScaleStatus(const Pass& pass) {
    if (!HasOption(SCALE) || pass.GetRoom().x == 0 || pass.GetRoom().y == 0) {
        return;
    }
    CheckAndSaveEachScaleChild(pass);
    if (pass) {
        ScaleEachChild(pass);
    }
    if (!pass) {
        return;
    }
    if (HasOption(SPECIFIED_CHILD_SCALE)) {
        LogWarn("scale specified child");
    } else {
        UpdateAllChildrenScaleStatus(pass);
    }
}

std::optional<UITreskDirectionalLayoutManager::ScaleChildSpec>
UITreskDirectionalLayoutManager::SaveChildSpec(UIComponent& child) {
    const int paddingStart = child.GetPaddingStart();  // first: it may ask the host
    const Config* config = ConfigOf(child);
    if (config == nullptr) {
        return std::nullopt;
    }
    const AxisSides vertical = Y_AXIS.Margins(child);
    const ScaleChildSpec spec{
        child.GetId(),
        child.GetMeasuredWidth(),
        child.GetMeasuredHeight(),
        {config->GetMarginStart(), vertical.before, config->GetMarginEnd(), vertical.after},
        {paddingStart, child.GetPaddingTop(), child.GetPaddingEnd(), child.GetPaddingBottom()}};
    spec.Dump();
    return spec;
}

void UITreskDirectionalLayoutManager::UpdateScaleChildSpec(UIComponent& child,
                                                           const ScaleChildSpec& spec,
                                                           float ratio) {
    auto* config = QorDynamicCast<UIMarginLayoutConfig>(child.GetLayoutConfig());
    if (config == nullptr) {
        return;
    }
    spec.Dump();
    const Sides margins = ScaledSides(spec.margins, ratio);
    const Sides padding = ScaledSides(spec.padding, ratio);
    config->SetMarginsRelative(margins.left, margins.top, margins.right, margins.bottom);
    config->ResolveLayoutDirection(child.GetLayoutDirection());
    ChangeSize(child, {Scaled(spec.width, ratio), Scaled(spec.height, ratio)});
    Adapt([&] {
        child.SetPaddingRelative(padding.left, padding.top, padding.right, padding.bottom);
    });
    MeasureAsConfigured(child);
}

// Single children. --------------------------------------------------------------------------------

void UITreskDirectionalLayoutManager::CheckAndSaveEachScaleChild(const Pass& pass) {
    SetOption(SPECIFIED_CHILD_SCALE, false);
    container_->ForEachVirtualChild(
        [&](UIComponent& child) {
            if (!pass) {
                return;
            }
            const Config* config = ConfigOf(child);
            if (config == nullptr || !config->HasScaleRatios()) {
                LogWarn("%s", config == nullptr ? "child layout config is null"
                                                : "not set child scale ratio of width or height");
                return;
            }
            SetOption(SPECIFIED_CHILD_SCALE, true);
            const bool hasSize = child.GetMeasuredWidth() != 0 && child.GetMeasuredHeight() != 0;
            if (!hasSize || RecordOf(child).scaledAlone) {
                return;
            }
            RecordOf(child).scaledAlone = SaveChildSpec(child);
        },
        0, GetVirtualChildCount());
}

void UITreskDirectionalLayoutManager::ScaleEachChild(const Pass& pass) {
    container_->ForEachVirtualChild(
        [&](UIComponent& child) {
            if (!pass || !RecordOf(child).scaledAlone) {
                return;
            }
            const ScaleChildSpec spec = *RecordOf(child).scaledAlone;
            spec.Dump();
            const Config* config = ConfigOf(child);
            if (config == nullptr) {
                LogWarn("child config is null");
                return;
            }
            if (!config->HasScaleRatios()) {
                return;
            }
            const ScaleChildInfo box = spec.GetBox();
            const Vector2<int> target(Scaled(pass.GetRoom().x, config->widthScaleRatio),
                                      Scaled(pass.GetRoom().y, config->heightScaleRatio));
            ScaleMinMaxInfo limits{config->GetScaleWidthLimits(), config->GetScaleHeightLimits()};
            limits.DropContradictions(box.GetAspect());
            UpdateScaleChildSpec(child, spec, box.CalcScaleRatio(target, limits));
        },
        0, GetVirtualChildCount());
}

// All as a whole. ---------------------------------------------------------------------------------

std::optional<ScaleChildInfo> UITreskDirectionalLayoutManager::SaveAllChildrenSpecs(
    const Pass& pass) {
    Children fresh;
    const auto save = [&](UIComponent& child, const Config&) {
        if (RecordOf(child).scaledWithAll) {
            return;
        }
        if (const std::optional<ScaleChildSpec> spec = SaveChildSpec(child)) {
            RecordOf(child).scaledWithAll = spec;
            fresh.push_back(&child);
        }
    };
    if (!ForEach(pass, GetChildren(Among::SHOWN), save)) {
        return std::nullopt;
    }

    int64_t length = 0;
    int breadth = 0;
    pass.ForEachShownChild([&](UIComponent& child) {
        if (const std::optional<ScaleChildSpec>& spec = RecordOf(child).scaledWithAll) {
            const ScaleChildInfo box = spec->GetBox();
            length += pass.axis.Of(box.width, box.height);
            breadth = std::max(breadth, pass.axis.Cross().Of(box.width, box.height));
        }
    });
    if (length <= 0 || breadth == 0) {  // they are looked at again when they have content
        ForEach(pass, fresh, [this](UIComponent& child, const Config&) {
            RecordOf(child).scaledWithAll.reset();
        });
        return std::nullopt;
    }
    const Vector2<int> size = pass.axis.Join(SaturatedInt(length), breadth);
    return ScaleChildInfo{0, size.x, size.y};
}

void UITreskDirectionalLayoutManager::UpdateAllChildrenScaleStatus(const Pass& pass) {
    const std::optional<ScaleChildInfo> whole = SaveAllChildrenSpecs(pass);
    if (!whole) {
        return;
    }
    ScaleMinMaxInfo limits{GetFilteredLimits(X_AXIS), GetFilteredLimits(Y_AXIS)};
    limits.DropContradictions(whole->GetAspect());
    SetFilteredMin(X_AXIS, limits.horizontal.min);
    SetFilteredMin(Y_AXIS, limits.vertical.min);

    const float ratio = whole->CalcScaleRatio(pass.GetRoom(), limits);
    container_->ForEachVirtualChild(
        [&](UIComponent& child) {
            if (pass && RecordOf(child).scaledWithAll) {
                UpdateScaleChildSpec(child, *RecordOf(child).scaledWithAll, ratio);
            }
        },
        0, GetVirtualChildCount());
}

}  // namespace KIVO::QOR
