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

bool BoundarySupport::MayEndLoad(size_t virtualChildren) {
    // The layout manager leaves out the first child when it checks whether the viewport is full.
    // With a header, that is only a line, so an item would be missing, and with a footer its line.
    if (extraChildren_ > 0) {
        --extraChildren_;
        return false;
    }
    const bool endsWithLine = IsLine(virtualChildren - 1);
    return !enabled || endsWithLine == footer;
}

UIComponent* BoundarySupport::Make(LayoutAxis axis) {
    // A thickness of MATCH_PARENT, which is negative, has become a huge unsigned number.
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
