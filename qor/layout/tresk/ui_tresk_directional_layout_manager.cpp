// Measuring and layout, and three of the modes: stretching, weights and folding.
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

/// Returns whether the child can be shown in any length without being cut.
bool FitsAnyLength(LayoutAxis axis, const UIComponent& child) {
    const auto* container = QorDynamicCast<UIComponentContainer>(&child);
    const auto* tresk = container != nullptr
                            ? QorDynamicCast<UITreskLayoutManager>(container->GetLayoutManager())
                            : nullptr;
    return axis.ConfiguredSize(child) == MATCH_PARENT ||
           IsInstanceOf<UIAdaptiveBoxLayout>(&child) ||
           (tresk != nullptr && tresk->HasOption(UITreskLayoutManager::SCALE));
}

/// Returns whether the component is, or contains, a text that can break into several lines.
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
    // Otherwise the destructor of directional_ would remove the layout manager of the container.
    directional_.SetComponentContainer(nullptr);
}

void UITreskDirectionalLayoutManager::SetComponentContainer(UIComponentContainer* container) {
    RestoreOwnConfigs();
    for (UIComponent* child : GetChildren(Among::ALL)) {
        RestoreOwnPadding(*child);
        UndoHiding(*child);
    }
    records_.clear();
    foldManager_.reset();
    UITreskLayoutManager::SetComponentContainer(container);
    directional_.SetComponentContainer(container_);
}

void UITreskDirectionalLayoutManager::SetOrientation(unsigned orientation) {
    UITreskLayoutManager::SetOrientation(orientation);
    directional_.SetOrientation(orientation_);
}

void UITreskDirectionalLayoutManager::SetAlignment(uint64_t gravity) {
    UITreskLayoutManager::SetAlignment(gravity);
    directional_.SetGravity(gravity);
}

void UITreskDirectionalLayoutManager::SetOption(Option option, bool enabled) {
    const bool wasHiding = IsInForce(HIDE);
    UITreskLayoutManager::SetOption(option, enabled);
    if (wasHiding && !IsInForce(HIDE)) {
        ForEach(LayoutPass(*this), GetChildren(Among::ALL),
                [this](UIComponent& child, const Config&) { UndoHiding(child); });
        RequestLayout();
    }
}

// The passes. -------------------------------------------------------------------------------------

void UITreskDirectionalLayoutManager::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    const Vector2<uint32_t> specs(ClampSpec(X_AXIS, widthSpec), ClampSpec(Y_AXIS, heightSpec));
    // Any call of a child may give the container another manager. From then on, `pass` is false.
    const Pass pass{LayoutPass(*this), LayoutAxis(IsVertical()), specs, GetAvailableSizes(specs)};
    if (!pass) {
        return;
    }

    // 1. Take back what the last measuring has changed, and switch off all modes but the strongest.
    ForgetFormerChildren();
    const auto undoLastMeasuring = [this](UIComponent& child, const Config&) {
        Record& record = GetOrCreateRecord(child);
        // Each pass restores the configurations at its end. So RestoreOwnConfig has an effect here
        // only if a callback measures the layout again during a pass.
        RestoreOwnConfig(record);
        record.adapted.reset();
        RestoreOwnPadding(child);
    };
    ForEach(pass, GetChildren(Among::ALL, NO_CONFIG), undoLastMeasuring);
    PriorityProcess();  // from here on, HasOption tells which mode is in force

    // 2. Measure the natural sizes of the children, if the mode needs them.
    const bool folds = IsNeedFoldProcess();
    if (folds || HasOption(SCALE)) {
        directional_.SetMayOverflow(true);
        directional_.OnMeasure(pass.specs.x, pass.specs.y);
    }
    // 3. Adapt the configurations of the children to the mode.
    if (pass) {
        ApplyModes(pass);
    }
    // 4. Measure the children with the adapted configurations. Then restore the configurations.
    //    Children that fold, or are revealed at the end, may be longer together than the layout.
    directional_.SetMayOverflow(folds || (HasOption(EXTEND) && HasOption(EXTEND_REVEAL)));
    if (pass) {
        directional_.OnMeasure(pass.specs.x, pass.specs.y);
    }
    if (pass) {
        AdjustHeightIfNecessary(widthSpec);
    }
    RestoreOwnConfigs();
}

Vector2<int> UITreskDirectionalLayoutManager::GetAvailableSizes(
    const Vector2<uint32_t>& specs) const {
    const UIComponentContainer* parent = container_ != nullptr ? container_->GetParent() : nullptr;
    const int offered = GetSize(specs.y);
    // Directly in a scroll view, the layout adapts to the height of the view, although the spec
    // sets no limit. Deeper in the content, the spec has only what is left of that height.
    const bool isHeightOfScrollView =
        parent != nullptr && IsInstanceOf<UIScrollLayoutManager>(parent->GetLayoutManager()) &&
        offered > 0 && IsRealLimit(offered);
    return {GetAvailableSize(X_AXIS, specs.x),
            isHeightOfScrollView ? offered : GetAvailableSize(Y_AXIS, specs.y)};
}

void UITreskDirectionalLayoutManager::ApplyModes(const Pass& pass) {
    // In this order, the steps belong to the modes stretching, extending, hiding, folding, weights,
    // scaling and equalizing. Only one mode is on. The steps of the others change nothing.
    using Self = UITreskDirectionalLayoutManager;
    for (const auto step : {&Self::StretchContainer, &Self::ExtendMargins,
                            &Self::UpdateLayoutHideStatus, &Self::FoldMeasure, &Self::ShareLength,
                            &Self::UpdateScaleStatus, &Self::EqualizeMargins}) {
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
    ApplyScaledPaddings(pass);
    ReapplyAdaptedConfigs();
    directional_.OnLayout(rect);
    RestoreOwnConfigs();
}

/// Measures a child, normally with the length that its siblings have left. While children may
/// overflow, tries up to three lengths.
void UITreskDirectionalLayoutManager::DirectionalManager::MeasureChildBeforeLayout(
    UIComponent* child, uint32_t widthSpec, int widthUsed, uint32_t heightSpec, int heightUsed) {
    const LayoutAxis axis(IsVertical());
    const int length = GetSize(axis.Of(widthSpec, heightSpec));
    const int used = axis.Of(widthUsed, heightUsed);
    const int remaining = SaturatingSubtract(length, used);
    const auto measureInRemaining = [&] {
        UIDirectionalLayoutManager::MeasureChildBeforeLayout(child, widthSpec, widthUsed,
                                                             heightSpec, heightUsed);
        return axis.MeasuredSizeWithMargins(*child);
    };
    if (!mayOverflow_ || used <= 0) {
        measureInRemaining();
        return;
    }
    // 1. The remaining length. If the child fills it, it may need more.
    if (remaining > 0 && (measureInRemaining() < remaining || FitsAnyLength(axis, *child))) {
        return;
    }
    // 2. The whole length of the layout, as if there were no siblings.
    UIDirectionalLayoutManager::MeasureChildBeforeLayout(child, widthSpec, /*widthUsed=*/0,
                                                         heightSpec, /*heightUsed=*/0);
    // 3. The remaining length again, for a text that fills even the whole length: it wraps.
    if (remaining > 0 && axis.MeasuredSizeWithMargins(*child) >= length &&
        HasTextThatWraps(*child)) {
        measureInRemaining();
    }
}

// The children. -----------------------------------------------------------------------------------

UITreskLayoutConfig* UITreskDirectionalLayoutManager::FindConfig(const UIComponent& child,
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
        if (child != nullptr && FindConfig(*child, error) != nullptr &&
            (among == Among::ALL || !IsHidden(*child))) {
            children.push_back(child);
        }
    }
    return children;
}

UITreskDirectionalLayoutManager::Record& UITreskDirectionalLayoutManager::GetOrCreateRecord(
    UIComponent& child) {
    Record& record = records_[&child];
    if (!record.child) {  // new, or left by a destroyed child that had the same address
        record = Record();
        record.child = &child;
    }
    return record;
}

void UITreskDirectionalLayoutManager::ForgetFormerChildren() {
    std::erase_if(records_, [this](const auto& entry) {
        const Record& record = entry.second;
        // A child that is still disappearing keeps its scaled paddings until ForgetChild is called.
        return !record.child || (record.child->GetParent() != container_ && !record.padding);
    });
}

void UITreskDirectionalLayoutManager::ForgetChild(UIComponent& child) {
    if (!child.IsBeingDestroyed()) {
        RestoreOwnConfig(GetOrCreateRecord(child));
        RestoreOwnPadding(child);
        UndoHiding(child);
    }
    records_.erase(&child);
}

// The configurations of the children. -------------------------------------------------------------

UITreskDirectionalLayoutManager::ConfigValues::ConfigValues(const Config& config)
    : size(config.width, config.height), weight(config.weight), margins(config.GetMargins()) {}

void UITreskDirectionalLayoutManager::ConfigValues::WriteTo(Config& config) const {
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
        Config* config = record.adapted && record.child ? FindConfig(*record.child) : nullptr;
        if (config != nullptr) {
            record.own.emplace(*config);
            record.adapted->WriteTo(*config);
            record.adapted.emplace(*config);  // left and right depend on the present direction
        }
    }
}

void UITreskDirectionalLayoutManager::RestoreOwnConfigs() {
    for (auto& [key, record] : records_) {
        RestoreOwnConfig(record);
    }
}

void UITreskDirectionalLayoutManager::RestoreOwnConfig(Record& record) {
    std::optional<ConfigValues> own = std::exchange(record.own, std::nullopt);
    Config* config = own && record.child ? FindConfig(*record.child) : nullptr;
    if (config == nullptr) {
        return;
    }
    // A value that the application has changed meanwhile stays.
    const ConfigValues now(*config);
    own->size = {GetValueToRestore(own->size.x, record.adapted->size.x, now.size.x),
                 GetValueToRestore(own->size.y, record.adapted->size.y, now.size.y)};
    own->weight = GetValueToRestore(own->weight, record.adapted->weight, now.weight);
    own->margins = GetValueToRestore(own->margins, record.adapted->margins, now.margins);
    own->WriteTo(*config);
}

// Stretching. -------------------------------------------------------------------------------------

void UITreskDirectionalLayoutManager::StretchContainer(const Pass& pass) {
    const auto stretch = [this](LayoutAxis axis, Option option, const char* whenOff) {
        if (!HasOption(option)) {
            LogWarn("%s", whenOff);  // with each measuring: stored logs contain it that often
            return;
        }
        if (std::exchange(axis.ConfiguredSize(*container_), MATCH_PARENT) != MATCH_PARENT) {
            stretched_ = true;
            // The configuration was changed in place, without a callback. Setting it again calls
            // the callback for a changed configuration.
            RunWithoutLayoutRequests(
                [this] { container_->SetLayoutConfig(container_->GetLayoutConfig()); });
        }
    };
    stretch(X_AXIS, HORIZONTAL_STRETCH, "Horizontal stretch not open");
    if (pass) {
        stretch(Y_AXIS, VERTICAL_STRETCH, "Vertical stretch not open");
    }
}

// When measuring stretches the container, the parent has already read its old configured size, and
// a layout requested while measuring has no effect. So the layout is requested here. But some
// parents set the size again in each measuring. Therefore the request is not repeated for the same
// rectangle: the frames would never end.
void UITreskDirectionalLayoutManager::RequestStretchedLayout(const RectT<int>& rect) {
    if (!std::exchange(stretched_, false)) {
        lastStretchRect_.reset();
    } else if (std::exchange(lastStretchRect_, rect) != rect) {
        container_->RequestLayout();
    }
}

// Weights. ----------------------------------------------------------------------------------------

void UITreskDirectionalLayoutManager::ShareLength(const Pass& pass) {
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

    // In a column hidden children get a share too, which callers rely on.
    const Children children = GetChildren(axis.Of(Among::SHOWN, Among::ALL));
    if (pass.GetLength() == ENDLESS) {  // without a limit there is nothing to share
        ForEach(pass, children, [&](UIComponent& child, Config& config) {
            // A length of 0 is for children whose weight decides. Here their content does.
            const int length = axis.ConfiguredSize(child);
            setLength(child, config, length != 0 ? length : MATCH_CONTENT);
        });
        return;
    }

    // 1. Take off the margins. The rest is shared.
    int64_t margins = 0;
    for (const UIComponent* child : children) {
        margins += axis.Margins(*child).Sum();
    }
    const int available = std::max(SaturatedInt(pass.GetLength() - margins), 0);

    // 2. Give the children with a ratio their part.
    Children others;
    int64_t rest = available;
    ForEach(pass, children, [&](UIComponent& child, Config& config) {
        if (config.weightRatio < 0) {
            others.push_back(&child);
            return;
        }
        const int length = Scaled(available, config.weightRatio);
        rest -= length;
        setLength(child, config, length);
    });

    // 3. Share the rest equally among the others.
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
    UITreskFoldManager& lines = foldManager_.emplace(/*upwards=*/GetFoldDirection() != 0);
    UITreskFoldManager::Line line;
    for (size_t i = 0; i < GetVirtualChildCount(); ++i) {
        UIComponent* child = GetVirtualChildAt(i);
        if (child == nullptr || IsHidden(*child)) {
            continue;
        }
        const Config* config =
            FindConfig(*child, "UITreskDirectionalLayoutManager::FoldMeasure child has no params");
        if (config == nullptr) {
            // The line that was begun and all further children get no place, which callers rely on.
            return;
        }
        // A child with the reference size 0 needs room for its real width, but then takes up none.
        const int reference = config->GetReferenceSize();
        const int neededWidth = reference > 0 ? reference : X_AXIS.MeasuredSizeWithMargins(*child);
        // A child that does not fit begins a new line. If it does not even fit into an empty line,
        // it gets that line for itself.
        const bool overflows = line.referenceWidth + neededWidth > pass.GetLength();
        const bool isFirstInLine = line.children.empty();
        if (overflows && !isFirstInLine) {
            lines.Add(std::exchange(line, {}));
        }
        line.AddChild(*child, reference);
        if (overflows && isFirstInLine) {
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
        if (pass && child->GetParent() == container_ && FindConfig(*child) != nullptr) {
            PlaceAt(*child, origin);
        }
    }
}

}  // namespace KIVO::QOR
