#include "qor/widget/surface/ui_root_container_view.h"
#include "qor/widget/surface/ui_surface_provider.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

class SurfaceProvider : public InputFixture {
protected:
    /// Returns a listener that records `name` and the numbers that it gets.
    static auto NumbersRecorder(std::string name) {
        return [name](auto... numbers) {
            std::string note = name;
            (note.append(" ").append(std::to_string(numbers)), ...);
            Note(note);
        };
    }

    UIComponentContainer& parent_ = Add<UIComponentContainer>(root_, {5, 5, 190, 190});
    // The provider is a transparent hole in the white window. On the screen, it begins at (15, 25).
    UISurfaceProvider& provider_ = Add<UISurfaceProvider>(parent_, {10, 20, 100, 50});
};

TEST_F(SurfaceProvider, HoleFollowsSizeOfProvider) {
    Draw();
    EXPECT_EQ(received.At(15, 25), SK_ColorTRANSPARENT);   // the first pixel of the hole
    EXPECT_EQ(received.At(114, 74), SK_ColorTRANSPARENT);  // its last pixel
    EXPECT_EQ(received.At(114, 75), SK_ColorWHITE);

    provider_.SetWidth(50);
    provider_.SetHeight(80);
    Draw();
    EXPECT_EQ(received.At(64, 104), SK_ColorTRANSPARENT);  // its last pixel now
    EXPECT_EQ(received.At(65, 30), SK_ColorWHITE);
}

TEST_F(SurfaceProvider, FirstLayoutIsReportedOnceThenOnlyChangedSizes) {
    provider_.SetOnSetWidthCallback(NumbersRecorder("width"));
    provider_.SetOnSetHeightCallback(NumbersRecorder("height"));
    provider_.SetAfterLayoutCallback(EventRecorder("first"));
    Draw();
    EXPECT_EQ(TakeEvents(), "first");

    provider_.SetHeight(80);
    Draw();
    EXPECT_EQ(TakeEvents(), "height 80");

    provider_.OnRemoveFromWindow();  // makes the next layout count as the first again
    provider_.SetWidth(30);
    Draw();
    EXPECT_EQ(TakeEvents(), "width 30, first");
}

TEST_F(SurfaceProvider, MoveOfParentIsReported) {
    Draw();
    // The callback removes itself while it runs.
    provider_.SetOnSetPositionCallback([this, record = NumbersRecorder("at")](int x, int y) {
        provider_.SetOnSetPositionCallback(nullptr);
        record(x, y);
    });
    provider_.SetOnSetAbsPosition(NumbersRecorder("corner"));

    parent_.SetPosition({1, 2});  // moves the provider, which is at (10, 20) in it, to (11, 22)
    Draw();
    EXPECT_EQ(TakeEvents(), "at 11 22, corner 11 22");
}

TEST_F(SurfaceProvider, VisibilityOfParentIsReported) {
    Draw();
    provider_.SetOnParentVisibilityChangedCallback(
        [](UIComponent*, int visibility) { NumbersRecorder("parent")(visibility); });
    parent_.SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(TakeEvents(), "parent 2");  // 2 is HIDDEN
}

TEST_F(SurfaceProvider, EachCallbackMayReleaseProvider) {
    for (const std::string releasing : {"first", "width", "height", "position"}) {
        HostOwned<UISurfaceProvider>& provider = AddHostOwned<UISurfaceProvider>({1, 2, 30, 40});
        const auto makeCallback = [&](const char* name) {
            return [&provider, releases = name == releasing](auto...) {
                if (releases) {
                    provider.reset();
                }
            };
        };
        provider->SetAfterLayoutCallback(makeCallback("first"));
        provider->SetOnSetWidthCallback(makeCallback("width"));
        provider->SetOnSetHeightCallback(makeCallback("height"));
        provider->SetOnSetPositionCallback(makeCallback("position"));

        Draw();
        if (provider != nullptr) {
            provider->Layout({1, 2, 50, 60});  // the first layout has not reported the size
        }
        EXPECT_EQ(provider, nullptr) << releasing;
    }
}

TEST_F(SurfaceProvider, PositionCallbackMayRemoveProvider) {
    Draw();
    provider_.SetOnSetPositionCallback([this](int, int) { parent_.RemoveComponent(&provider_); });

    parent_.SetPosition({1, 2});
    Draw();  // calls the callback
    Draw();
    EXPECT_EQ(received.At(50, 50), SK_ColorWHITE);  // the hole is gone
}

class RootContainerView : public InputFixture {
protected:
    using DragMode = UIComponent::DragMode;

    RootContainerView() {
        root_.AddComponent(&view_);
        Draw();
    }

    /// Drags a finger to the right and then another one down. Returns "across", "down", both or
    /// nothing: the drags that the view has reported.
    std::string DragAcrossAndDown() {
        Drag("across", /*dx=*/1, /*dy=*/0);
        Drag("down", /*dx=*/0, /*dy=*/1);
        return TakeEvents();
    }

    UIRootContainerView& view_ = Make<UIRootContainerView>();

private:
    /// Drags a finger in the direction (dx, dy), and records `name` if the drag is reported.
    void Drag(const char* name, float dx, float dy) {
        // A second call for the same drag would be recorded as "again".
        view_.SetOnSlideCallback([this, record = EventRecorder(name)](UIRootContainerView*) {
            view_.SetOnSlideCallback(EventRecorder("again"));
            record();
        });
        touch_.Down({20, 20});
        for (const float distance : {40, 80}) {
            Advance(FRAME);
            touch_.Move({20 + dx * distance, 20 + dy * distance});
            Draw();
        }
        touch_.Up();
    }
};

TEST_F(RootContainerView, FillsItsParent) {
    EXPECT_EQ(view_.GetRect(), RectT<int>(0, 0, 200, 200));
}

TEST_F(RootContainerView, ReportsOnlyDragsOfItsMode) {
    const std::pair<DragMode, const char*> CASES[] = {{DragMode::BOTH, "across, down"},
                                                      {DragMode::HORIZONTAL, "across"},
                                                      {DragMode::VERTICAL, "down"},
                                                      {DragMode::NONE, ""}};
    for (const auto& [mode, reported] : CASES) {
        view_.SetSlideRecognizerMode(static_cast<int>(mode));
        EXPECT_EQ(DragAcrossAndDown(), reported) << static_cast<int>(mode);
    }
}

TEST_F(RootContainerView, UnknownModeKeepsPreviousMode) {
    view_.SetSlideRecognizerMode(static_cast<int>(DragMode::HORIZONTAL));
    for (const int unknown : {4, -1}) {
        view_.SetSlideRecognizerMode(unknown);
        EXPECT_EQ(DragAcrossAndDown(), "across") << unknown;
    }
}

}  // namespace
}  // namespace KIVO::QOR
