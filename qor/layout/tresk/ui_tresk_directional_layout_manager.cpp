// The two passes, and the modes that need little: stretching, weights and folding.
#include "qor/layout/tresk/ui_tresk_directional_layout_manager.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

constexpr char NO_MARGINS_TO_SAVE[] =
    "UITreskDirectionalLayoutManager::SaveChildrenMargins child has no params";

/// Answers those that it had. No layout is asked for.
RelativeSides ExchangeMargins(UIMarginLayoutConfig& config, const RelativeSides& margins) {
    const RelativeSides old = config.GetMargins();
    if (margins.start != RelativeSides::NOT_SET) {
        config.SetMarginsRelative(margins.start, margins.top, margins.end, margins.bottom);
    } else {
        config.SetMargins(margins.left, margins.top, margins.right, margins.bottom);
    }
    return old;
}

}  // namespace

UITreskDirectionalLayoutManager::~UITreskDirectionalLayoutManager() {
    inner_.SetComponentContainer(nullptr);  // or its end would take the container's manager off
}

void UITreskDirectionalLayoutManager::SetComponentContainer(UIComponentContainer* container) {
    records_.clear();
    foldManager_.reset();
    UITreskLayoutManager::SetComponentContainer(container);
    inner_.SetComponentContainer(container_);
}

void UITreskDirectionalLayoutManager::SetOrientation(unsigned orientation) {
    UITreskLayoutManager::SetOrientation(orientation);
    inner_.SetOrientation(orientation_);
}

void UITreskDirectionalLayoutManager::SetAlignment(uint64_t gravity) {
    UITreskLayoutManager::SetAlignment(gravity);
    inner_.SetGravity(gravity);
}

// The passes. -------------------------------------------------------------------------------------

void UITreskDirectionalLayoutManager::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    const Pass pass{LayoutPass(*this),
                    LayoutAxis(IsVertical()),
                    {UpdateMeasureSpec(X_AXIS, widthSpec), UpdateMeasureSpec(Y_AXIS, heightSpec)}};
    if (!pass) {
        return;
    }
    ForgetFormerChildren();
    SaveChildrenMargins();
    PriorityProcess();

    // 1. The children take their natural sizes, where the mode goes by them.
    if (HasOption(FOLD) || HasOption(SCALE)) {
        inner_.OnMeasure(pass.specs.x, pass.specs.y);
    }
    // 2. The mode adapts them.
    if (pass) {
        CalcSpaceAfterMeasure(pass);
    }
    // 3. They are measured as they are now.
    if (pass) {
        inner_.OnMeasure(pass.specs.x, pass.specs.y);
    }
    if (pass) {
        AdjustHeightIfNecessary(widthSpec);
    }
}

void UITreskDirectionalLayoutManager::CalcSpaceAfterMeasure(const Pass& pass) {
    using Self = UITreskDirectionalLayoutManager;
    for (const auto step :
         {&Self::UpdateStretchStatus, &Self::UpdateExtendStatus, &Self::UpdateLayoutHideStatus,
          &Self::FoldMeasure, &Self::UpdateWeightStatus, &Self::UpdateScaleStatus,
          &Self::UpdateEqualizeMargin}) {
        if (pass) {
            (this->*step)(pass);
        }
    }
}

void UITreskDirectionalLayoutManager::OnLayout(const RectT<int>& rect) {
    const LayoutPass pass(*this);
    if (!pass) {
        return;
    }
    ForgetFormerChildren();
    RequestStretchedLayout(rect);
    if (IsNeedFoldProcess() && foldManager_) {
        FoldLayout(pass, rect);
        return;
    }
    ReapplyAdaptedMargins();
    inner_.OnLayout(rect);
    if (pass) {
        RecoveryChildrenMargins();
    }
}

// The children. -----------------------------------------------------------------------------------

UITreskLayoutConfig* UITreskDirectionalLayoutManager::ConfigOf(const UIComponent& child,
                                                               const char* error) {
    Config* config = QorDynamicCast<Config>(child.GetLayoutConfig());
    if (config == nullptr && error != nullptr) {
        LogError("%s", error);
    }
    return config;
}

int UITreskDirectionalLayoutManager::GetNeededLength(LayoutAxis axis, const UIComponent& child) {
    return std::max(axis.MeasuredSize(child), axis.Of(child.GetMinWidth(), child.GetMinHeight()));
}

void UITreskDirectionalLayoutManager::MeasureAsConfigured(UIComponent& child) {
    const UILayoutConfig& config = *child.GetLayoutConfig();
    child.Measure(Make(std::max(config.width, 0), EXACTLY),
                  Make(std::max(config.height, 0), EXACTLY));
}

void UITreskDirectionalLayoutManager::ChangeSize(UIComponent& child, const Vector2<int>& size) {
    UILayoutConfig& config = *child.GetLayoutConfig();
    if (Vector2(config.width, config.height) != size) {
        config.width = size.x;
        config.height = size.y;
        Adapt([&] { child.SetLayoutConfig(&config); });
    }
}

UITreskDirectionalLayoutManager::Children UITreskDirectionalLayoutManager::GetChildren(
    Among among, const char* error) const {
    Children children;
    children.reserve(GetVirtualChildCount());
    for (size_t i = 0; i < GetVirtualChildCount(); ++i) {
        UIComponent* child = GetVirtualChildAt(i);
        if (child != nullptr && ConfigOf(*child, error) != nullptr &&
            (among == Among::ALL || !IsHidden(*child))) {
            children.push_back(child);
        }
    }
    return children;
}

UITreskDirectionalLayoutManager::Record& UITreskDirectionalLayoutManager::RecordOf(
    UIComponent& child) {
    Record& record = records_[&child];
    if (!record.child) {  // new, or that of one that has ended at this address
        record = Record();
        record.child = &child;
    }
    return record;
}

void UITreskDirectionalLayoutManager::ForgetFormerChildren() {
    std::erase_if(records_, [this](const auto& entry) {
        const SharedDataPointer<UIComponent>& child = entry.second.child;
        return !child || child->GetParent() != container_;
    });
}

void UITreskDirectionalLayoutManager::SaveChildrenMargins() {
    const auto save = [this](UIComponent& child, const Config& config) {
        Record& record = RecordOf(child);
        record.ownMargins = record.ownMargins.value_or(config.GetMargins());
        record.adaptedMargins.reset();
    };
    ForEach(LayoutPass(*this), GetChildren(Among::ALL, NO_MARGINS_TO_SAVE), save);
}

void UITreskDirectionalLayoutManager::ReapplyAdaptedMargins() {
    for (auto& [child, record] : records_) {
        const std::optional<RelativeSides> adapted =
            std::exchange(record.adaptedMargins, std::nullopt);
        if (Config* config = adapted ? ConfigOf(*child) : nullptr) {
            record.ownMargins = ExchangeMargins(*config, *adapted);
        }
    }
}

void UITreskDirectionalLayoutManager::RecoveryChildrenMargins() {
    container_->ForEachVirtualChild(
        [this](UIComponent& child) {
            Record& record = RecordOf(child);
            const std::optional<RelativeSides> own = std::exchange(record.ownMargins, std::nullopt);
            if (Config* config = ConfigOf(child, NO_MARGINS_TO_SAVE); config != nullptr && own) {
                record.adaptedMargins = ExchangeMargins(*config, *own);
            }
        },
        0, GetVirtualChildCount());
}

// Stretching. -------------------------------------------------------------------------------------

void UITreskDirectionalLayoutManager::UpdateStretchStatus(const Pass& pass) {
    const auto stretch = [this](LayoutAxis axis, Option option, const char* whenOff) {
        if (!HasOption(option)) {
            LogWarn("%s", whenOff);
            return;
        }
        if (std::exchange(axis.ConfiguredSize(*container_), MATCH_PARENT) != MATCH_PARENT) {
            stretched_ = true;
            Adapt([this] { container_->SetLayoutConfig(container_->GetLayoutConfig()); });
        }
    };
    stretch(X_AXIS, HORIZONTAL_STRETCH, "Horizontal stretch not open");
    if (pass) {
        stretch(Y_AXIS, VERTICAL_STRETCH, "Vertical stretch not open");
    }
}

// The parent had read the size before it changed, and what is asked for while measuring ends with
// that pass. But a parent may write a size of its own each time: then asking again is in vain.
void UITreskDirectionalLayoutManager::RequestStretchedLayout(const RectT<int>& rect) {
    if (!std::exchange(stretched_, false)) {
        stretchedFrom_.reset();
    } else if (std::exchange(stretchedFrom_, rect) != rect) {
        container_->RequestLayout();
    }
}

// Weights. ----------------------------------------------------------------------------------------

void UITreskDirectionalLayoutManager::UpdateWeightStatus(const Pass& pass) {
    const LayoutAxis axis = pass.axis;
    if (!HasOption(WEIGHT)) {
        LogWarn("%s", axis.Of("Horizontal weight not open", "Vertical weight not open"));
        return;
    }
    const auto setLength = [this, axis](UIComponent& child, Config& config, int length) {
        config.weight = 0;
        ChangeSize(child, axis.Join(length, axis.Cross().ConfiguredSize(child)));
    };

    // 1. The margins are not shared. In a column, hidden children keep their part.
    const Children children = GetChildren(axis.Of(Among::SHOWN, Among::ALL));
    int64_t rest = pass.GetLength();
    for (const UIComponent* child : children) {
        rest -= axis.Margins(*child).Sum();
    }
    const int available = std::max(SaturatedInt(rest), 0);

    // 2. Those with a ratio take their part.
    Children others;
    rest = available;
    ForEach(pass, children, [&](UIComponent& child, Config& config) {
        if (config.weightRatio < 0) {
            others.push_back(&child);
            return;
        }
        const int length = Scaled(available, config.weightRatio);
        rest -= length;
        setLength(child, config, length);
    });

    // 3. The others share what is left.
    ForEach(pass, others, [&](UIComponent& child, Config& config) {
        const int each = SaturatedInt(std::max<int64_t>(rest, 0) / std::ssize(others));
        setLength(child, config, each);
        if (!axis.IsVertical()) {
            MeasureAsConfigured(child);
        }
    });
}

// Folding. ----------------------------------------------------------------------------------------

void UITreskDirectionalLayoutManager::FoldMeasure(const Pass& pass) {
    if (!IsNeedFoldProcess()) {
        return;
    }
    UITreskFoldManager& lines = foldManager_.emplace(GetFoldDirection() != 0);
    UITreskFoldManager::Line line;
    for (size_t i = 0; i < GetVirtualChildCount(); ++i) {
        UIComponent* child = GetVirtualChildAt(i);
        if (child == nullptr || IsHidden(*child)) {
            continue;
        }
        const Config* config =
            ConfigOf(*child, "UITreskDirectionalLayoutManager::FoldMeasure child has no params");
        if (config == nullptr) {
            return;
        }
        const int reference = config->GetReferenceSize();
        const int width = reference > 0 ? reference : X_AXIS.MeasuredExtent(*child);
        const bool overflows = line.referenceWidth + width > pass.GetLength();
        const bool first = line.children.empty();
        if (overflows && !first) {
            lines.Add(std::exchange(line, {}));
        }
        line.AddChild(*child, reference);
        if (overflows && first) {
            lines.Add(std::exchange(line, {}));
        }
    }
    lines.Add(std::move(line));
}

void UITreskDirectionalLayoutManager::AdjustHeightIfNecessary(uint32_t widthSpec) {
    if (IsNeedFoldProcess() && foldManager_ &&
        Y_AXIS.ConfiguredSize(*container_) == MATCH_CONTENT) {
        SetMeasuredDimension(GetSize(widthSpec), foldManager_->GetTotalHeight());
    }
}

void UITreskDirectionalLayoutManager::FoldLayout(const LayoutPass& pass, const RectT<int>& rect) {
    for (auto& [child, record] : records_) {
        record.ownMargins.reset();  // folding has left them as they are
    }
    for (const auto& [child, origin] : foldManager_->Arrange(
             rect, GetAlignment(), GetFoldAlignment(), container_->GetLayoutDirection())) {
        if (pass && child->GetParent() == container_ && ConfigOf(*child) != nullptr) {
            PlaceAt(*child, origin);
        }
    }
}

}  // namespace KIVO::QOR
