#pragma once

#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/drag_infos.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {

/// A window in which tests drag scroll views.
class ScrollViewFixture : public InputFixture {
protected:
    using Point = Vector2<int>;
    using State = UIComponent::ScrollState;

    /// Adds a view of 200 x 200 pixels with content of this size, and lays it out.
    template <typename View = UIScrollView>
    View& AddView(Point contentSize) {
        View& view = Add<View>(root_, {0, 0, 200, 200});
        Fill(view, contentSize);
        RunUntilIdle();
        return view;
    }
    /// Adds a tile of this size to the view, and stores it in `content_`.
    void Fill(UIScrollView& view, Point size) {
        content_ = &Make<Tile>(size.x, size.y);
        UIStackLayoutConfig config;
        view.AddComponent(content_, &config);
    }

    /// Starts a drag, and moves it by `offset` in one step.
    static void Pull(UIComponent& view, Point offset) {
        view.HandleScrollStart({});
        view.HandleScrollUpdate(DragUpdate(offset));
    }
    static void Release(UIComponent& view, Point velocity = {}) {
        view.HandleScrollEnd(DragEnd(velocity));
    }
    /// Moves the finger up from one position to the other, by 10 pixels in each frame.
    void Swipe(float fromY, float toY) {
        for (float y = fromY - 10; y >= toY; y -= 10) {
            touch_.Move({100, y});
            Draw();
        }
    }

    Tile* content_ = nullptr;
};

}  // namespace KIVO::QOR
