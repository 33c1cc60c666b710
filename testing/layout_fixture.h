#pragma once

#include <cstdint>
#include <functional>
#include <ostream>
#include <vector>

#include "base/call_if_set.h"
#include "qor/component/ui_margin_layout_config.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {

constexpr uint32_t Exactly(int size) {
    return MeasureSpec::Make(size, MeasureSpec::EXACTLY);
}
constexpr uint32_t AtMost(int size) {
    return MeasureSpec::Make(size, MeasureSpec::AT_MOST);
}
/// The size sets no limit, but some layouts read it or pass it on to their children.
constexpr uint32_t Unspecified(int size = 0) {
    return MeasureSpec::Make(size, MeasureSpec::UNSPECIFIED);
}

/// The position and size of a component. Test failures print it as "30x20 at 0,10".
struct Area {
    int x;
    int y;
    int width;
    int height;

    bool operator==(const Area&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Area& area) {
        return out << area.width << "x" << area.height << " at " << area.x << "," << area.y;
    }
};
using Areas = std::vector<Area>;

inline Area AreaOf(const UIComponent& component) {
    return {component.GetLeft(), component.GetTop(), component.GetRight() - component.GetLeft(),
            component.GetBottom() - component.GetTop()};
}

/// Returns the areas of the children, without those whose visibility is HIDDEN.
inline Areas AreasIn(const UIComponentContainer& container) {
    Areas areas;
    for (size_t i = 0; i < container.GetChildCount(); ++i) {
        if (container.GetChildAt(i)->GetVisibility() != UIComponent::HIDDEN) {
            areas.push_back(AreaOf(*container.GetChildAt(i)));
        }
    }
    return areas;
}

/// A component whose content has a given size. Counts how often it is measured.
struct Tile : UIComponent {
    explicit Tile(int width = 0, int height = 0) : content(width, height) {}

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        ++measures;
        specs = {widthSpec, heightSpec};
        SetContentMeasuredDimension(ResolveSizeAndState(content.x, widthSpec, /*childState=*/0),
                                    ResolveSizeAndState(content.y, heightSpec, /*childState=*/0));
        CallIfSet(onMeasure);
    }
    int GetBaseLine() const override { return baseline; }

    Vector2<int> content;
    int baseline = -1;
    int measures = 0;
    Vector2<uint32_t> specs;          // for width and height, from the last measure
    std::function<void()> onMeasure;  // called at the end of each measure
};

/// A window with a layout, which the test measures and lays out by calling LayOut.
template <typename Layout>
class LayoutFixture : public RootFixture {
protected:
    LayoutFixture() { AddNewLayout(); }

    /// Adds an empty layout to the root and stores it in `layout_`. A test with a table of cases
    /// calls this for each case.
    void AddNewLayout(int direction = LAYOUT_DIRECTION_LTR) {
        layout_ = &Make<Layout>();
        root_.AddComponent(layout_);
        layout_->SetLayoutDirection(direction);
    }

    /// Appends a tile to `layout_`.
    template <typename Config>
    Tile& AddTile(Config config, const Sides& margins = {}, Vector2<int> content = {10, 10}) {
        Tile& tile = Make<Tile>(content.x, content.y);
        if (margins != Sides()) {
            config.SetMargins(margins.left, margins.top, margins.right, margins.bottom);
        }
        layout_->AddComponent(&tile, &config);
        return tile;
    }

    /// Measures the layout with these specs, lays it out at (0, 0) and returns its area.
    Area LayOut(uint32_t widthSpec, uint32_t heightSpec) {
        layout_->RequestLayout();
        layout_->Measure(widthSpec, heightSpec);
        layout_->Layout({0, 0, layout_->GetMeasuredWidth(), layout_->GetMeasuredHeight()});
        return AreaOf(*layout_);
    }
    Areas Children() const { return AreasIn(*layout_); }

    Layout* layout_ = nullptr;
};

}  // namespace KIVO::QOR
