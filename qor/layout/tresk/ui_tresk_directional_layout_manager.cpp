// The two passes, and the modes that need little: stretching, weights and folding.
#include "qor/layout/tresk/ui_tresk_directional_layout_manager.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/label/ui_text.h"
#include "qor/layout/ui_adaptive_box_layout.h"
#include "qor/layout/ui_scroll_layout_manager.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

constexpr char NO_CONFIG[] =
    "UITreskDirectionalLayoutManager::SaveChildrenMargins child has no params";

/// Whether the child fills any length, and loses nothing.
bool FitsAnyLength(LayoutAxis axis, const UIComponent& child) {
    const auto* container = QorDynamicCast<UIComponentContainer>(&child);
    const auto* tresk = container != nullptr
                            ? QorDynamicCast<UITreskLayoutManager>(container->GetLayoutManager())
                            : nullptr;
    return axis.ConfiguredSize(child) == MATCH_PARENT ||
           IsInstanceOf<UIAdaptiveBoxLayout>(&child) ||
           (tresk != nullptr && tresk->HasOption(UITreskLayoutManager::SCALE));
}

/// Whether there is text in it that goes on in another line, where its own is too short.
bool HasTextThatWraps(const UIComponent& component) {
    if (const auto* text = QorDynamicCast<UIText>(&component)) {
        return text->IsMultipleLine();
    }
    const auto* container = QorDynamicCast<UIComponentContainer>(&component);
    for (size_t i = 0; container != nullptr && i < container->GetChildCount(); ++i) {
        if (HasTextThatWraps(*container->GetChildAt(i))) {
            return true;
        }
    }
    return false;
}

}  // namespace

UITreskDirectionalLayoutManager::~UITreskDirectionalLayoutManager() {
    inner_.SetComponentContainer(nullptr);  // or its end would take the container's manager off
}

void UITreskDirectionalLayoutManager::SetComponentContainer(UIComponentContainer* container) {
    GiveBackOwnConfigs();
    for (UIComponent* child : GetChildren(Among::ALL)) {
        GiveBackOwnPadding(*child);
        TakeOutOfHiding(*child);
    }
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
    const Vector2<uint32_t> specs(UpdateMeasureSpec(X_AXIS, widthSpec),
                                  UpdateMeasureSpec(Y_AXIS, heightSpec));
    const Pass pass{LayoutPass(*this), LayoutAxis(IsVertical()), specs, GetAvailableSizes(specs)};
    if (!pass) {
        return;
    }
    ForgetFormerChildren();
    const auto startAnew = [this](UIComponent& child, const Config&) {
        Record& record = RecordOf(child);
        GiveBackOwnConfig(record);  // a callback of another pass may have begun this one
        record.adapted.reset();
        GiveBackOwnPadding(child);
    };
    ForEach(pass, GetChildren(Among::ALL, NO_CONFIG), startAnew);
    PriorityProcess();
    if (!HasOption(HIDE)) {
        ForEach(pass, GetChildren(Among::ALL),
                [this](UIComponent& child, const Config&) { TakeOutOfHiding(child); });
    }

    // 1. The children take their natural sizes, where the mode goes by them.
    const bool folds = IsNeedFoldProcess();
    if (folds || HasOption(SCALE)) {
        inner_.SetOverflowing(true);
        inner_.OnMeasure(pass.specs.x, pass.specs.y);
    }
    // 2. The mode adapts them.
    if (pass) {
        CalcSpaceAfterMeasure(pass);
    }
    // 3. They are measured as they are now.
    inner_.SetOverflowing(folds || (HasOption(EXTEND) && HasOption(EXTEND_REVEAL)));
    if (pass) {
        inner_.OnMeasure(pass.specs.x, pass.specs.y);
    }
    if (pass) {
        AdjustHeightIfNecessary(widthSpec);
    }
    GiveBackOwnConfigs();
}

Vector2<int> UITreskDirectionalLayoutManager::GetAvailableSizes(
    const Vector2<uint32_t>& specs) const {
    const UIComponentContainer* parent = container_ != nullptr ? container_->GetParent() : nullptr;
    const int offered = GetSize(specs.y);
    // A scroll view sets no limit, but offers its own height. What lies deeper in its content is
    // offered the rest of the first screenful, which is no size to go by.
    const bool isOfferedViewport =
        parent != nullptr && IsInstanceOf<UIScrollLayoutManager>(parent->GetLayoutManager()) &&
        offered > 0 && IsRealLimit(offered);
    return {GetAvailableSize(X_AXIS, specs.x),
            isOfferedViewport ? offered : GetAvailableSize(Y_AXIS, specs.y)};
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
    ShowScaledPaddings(pass);
    ReapplyAdaptedConfigs();
    inner_.OnLayout(rect);
    GiveBackOwnConfigs();
}

/// A child that does not fit beside its siblings is measured in the whole length. Text that fills
/// even that wraps in the rest.
void UITreskDirectionalLayoutManager::Inner::MeasureChildBeforeLayout(
    UIComponent* child, uint32_t widthSpec, int widthUsed, uint32_t heightSpec, int heightUsed) {
    const LayoutAxis axis(IsVertical());
    const int length = GetSize(axis.Of(widthSpec, heightSpec));
    const int used = axis.Of(widthUsed, heightUsed);
    const int left = SaturatingSubtract(length, used);
    const auto measureInRest = [&] {
        UIDirectionalLayoutManager::MeasureChildBeforeLayout(child, widthSpec, widthUsed,
                                                             heightSpec, heightUsed);
        return axis.MeasuredExtent(*child);
    };
    if (!overflowing_ || used <= 0) {
        measureInRest();
        return;
    }
    if (left > 0 && (measureInRest() < left || FitsAnyLength(axis, *child))) {
        return;
    }
    UIDirectionalLayoutManager::MeasureChildBeforeLayout(child, widthSpec, 0, heightSpec, 0);
    if (left > 0 && axis.MeasuredExtent(*child) >= length && HasTextThatWraps(*child)) {
        measureInRest();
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
        const Record& record = entry.second;
        // A disappearing child shows its scaled paddings until it is released.
        return !record.child || (record.child->GetParent() != container_ && !record.padding);
    });
}

void UITreskDirectionalLayoutManager::Release(UIComponent& child) {
    if (!child.IsBeingDestroyed()) {
        GiveBackOwnConfig(RecordOf(child));
        GiveBackOwnPadding(child);
        TakeOutOfHiding(child);
    }
    records_.erase(&child);
}

// Their configurations. ---------------------------------------------------------------------------

UITreskDirectionalLayoutManager::Place::Place(const Config& config)
    : size(config.width, config.height), weight(config.weight), margins(config.GetMargins()) {}

void UITreskDirectionalLayoutManager::Place::GiveTo(Config& config) const {
    config.width = size.x;
    config.height = size.y;
    config.weight = weight;
    if (margins.start != RelativeSides::NOT_SET) {
        config.SetMarginsRelative(margins.start, margins.top, margins.end, margins.bottom);
    } else {
        config.SetMargins(margins.left, margins.top, margins.right, margins.bottom);
    }
}

void UITreskDirectionalLayoutManager::ReapplyAdaptedConfigs() {
    for (auto& [key, record] : records_) {
        Config* config = record.adapted && record.child ? ConfigOf(*record.child) : nullptr;
        if (config != nullptr) {
            record.own.emplace(*config);
            record.adapted->GiveTo(*config);
            record.adapted.emplace(*config);  // in the present direction
        }
    }
}

void UITreskDirectionalLayoutManager::GiveBackOwnConfigs() {
    for (auto& [key, record] : records_) {
        GiveBackOwnConfig(record);
    }
}

void UITreskDirectionalLayoutManager::GiveBackOwnConfig(Record& record) {
    std::optional<Place> own = std::exchange(record.own, std::nullopt);
    Config* config = own && record.child ? ConfigOf(*record.child) : nullptr;
    if (config == nullptr) {
        return;
    }
    const Place now(*config);
    own->size = {Restored(own->size.x, record.adapted->size.x, now.size.x),
                 Restored(own->size.y, record.adapted->size.y, now.size.y)};
    own->weight = Restored(own->weight, record.adapted->weight, now.weight);
    own->margins = Restored(own->margins, record.adapted->margins, now.margins);
    own->GiveTo(*config);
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
        AdaptConfig(child, config, [&] {
            config.weight = 0;
            axis.ConfiguredSize(child) = length;
        });
    };

    // 1. The margins are not shared. In a column, hidden children keep their part.
    const Children children = GetChildren(axis.Of(Among::SHOWN, Among::ALL));
    if (pass.GetLength() == ENDLESS) {  // then there is nothing to share
        ForEach(pass, children, [&](UIComponent& child, Config& config) {
            const int length = axis.ConfiguredSize(child);
            setLength(child, config, length != 0 ? length : MATCH_CONTENT);
        });
        return;
    }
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
        const int width = GetAvailableSize(X_AXIS, widthSpec);
        SetMeasuredDimension(width != ENDLESS ? width : container_->GetContentMeasuredWidth(),
                             foldManager_->GetTotalHeight());
    }
}

void UITreskDirectionalLayoutManager::FoldLayout(const LayoutPass& pass, const RectT<int>& rect) {
    for (const auto& [child, origin] : foldManager_->Arrange(
             rect, GetAlignment(), GetFoldAlignment(), container_->GetLayoutDirection())) {
        if (pass && child->GetParent() == container_ && ConfigOf(*child) != nullptr) {
            PlaceAt(*child, origin);
        }
    }
}

}  // namespace KIVO::QOR
