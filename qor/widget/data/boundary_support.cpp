#include "qor/widget/data/boundary_support.h"

#include <climits>

#include "base/numbers.h"
#include "qor/layout/ui_directional_layout_config.h"

namespace KIVO::QOR {
namespace {

/// Returns the thickness of a line that shows the element. It comes from the element's bounds or,
/// if they are not set, from its optimal size.
int ThicknessOf(const Element& element, LayoutAxis axis) {
    const int boundsLength = axis.Length(element.GetBounds());
    return boundsLength != INT_MAX ? boundsLength
                                   : axis.Of(element.GetOptimalWidth(), element.GetOptimalHeight());
}

}  // namespace

bool BoundarySupport::TakeSkip() {
    if (skips_ == 0) {
        return false;
    }
    --skips_;
    return true;
}

UIComponent* BoundarySupport::Make(LayoutAxis axis) {
    const int length = custom ? ThicknessOf(*custom, axis) : SaturatedInt(thickness);
    const Vector2<int> size =
        axis.Join<int>(length == INT_MAX ? MATCH_PARENT : length, MATCH_PARENT);
    const UIDirectionalLayoutConfig config(size.x, size.y);
    plain_.SetColor(color);
    UIComponent* line = lines_.emplace_back(std::make_unique<UIComponent>()).get();
    line->SetLayoutConfig(&config);
    line->SetBackground(custom ? custom.Get() : &plain_);
    line->SetFocusable(/*mode=*/0);
    return line;
}

void BoundarySupport::HideUnused(size_t items) {
    for (size_t i = CountWithLines(items) - items; i < lines_.size(); ++i) {
        lines_[i]->SetVisibility(UIComponent::INVISIBLE);
    }
}

}  // namespace KIVO::QOR
