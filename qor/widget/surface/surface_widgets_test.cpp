#include "qor/widget/surface/ui_root_container_view.h"
#include "qor/widget/surface/ui_surface_provider.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

class SurfaceProvider : public InputFixture {
protected:
    static auto HearsNumbers(std::string what) {
        return [what](auto... numbers) {
            std::string note = what;
            (note.append(" ").append(std::to_string(numbers)), ...);
            Note(note);
        };
    }

    UIComponentContainer& parent_ = Add<UIComponentContainer>(root_, {5, 5, 190, 190});
    UISurfaceProvider& provider_ = Add<UISurfaceProvider>(parent_, {10, 20, 100, 50});
};

TEST_F(SurfaceProvider, TheHoleFollowsItsSize) {
    Draw();
    EXPECT_EQ(host.At(15, 25), SK_ColorTRANSPARENT);
    EXPECT_EQ(host.At(114, 74), SK_ColorTRANSPARENT);
    EXPECT_EQ(host.At(114, 75), SK_ColorWHITE);
    provider_.SetWidth(50);
    provider_.SetHeight(80);
    Draw();
    EXPECT_EQ(host.At(64, 104), SK_ColorTRANSPARENT);
    EXPECT_EQ(host.At(65, 30), SK_ColorWHITE);
}

TEST_F(SurfaceProvider, TheFirstLayoutIsReportedOnceAndLaterOnesByTheAxisThatChanged) {
    provider_.SetOnSetWidthCallback(HearsNumbers("width"));
    provider_.SetOnSetHeightCallback(HearsNumbers("height"));
    provider_.SetAfterLayoutCallback(EventRecorder("first"));
    Draw();
    EXPECT_EQ(TakeEvents(), "first");
    provider_.SetHeight(80);
    Draw();
    EXPECT_EQ(TakeEvents(), "height 80");
    provider_.OnRemoveFromWindow();
    provider_.SetWidth(30);
    Draw();
    EXPECT_EQ(TakeEvents(), "width 30, first");
}

TEST_F(SurfaceProvider, ItTellsOfItsParentsMovesAndVisibility) {
    Draw();
    provider_.SetOnSetPositionCallback([this, hear = HearsNumbers("at")](int x, int y) {
        provider_.SetOnSetPositionCallback(nullptr);
        hear(x, y);
    });
    provider_.SetOnSetAbsPosition(HearsNumbers("corner"));
    provider_.SetOnParentVisibilityChangedCallback(
        [](UIComponent*, int visibility) { HearsNumbers("parent")(visibility); });
    parent_.SetPosition({1, 2});
    Draw();
    parent_.SetVisibility(UIComponent::HIDDEN);
    EXPECT_EQ(TakeEvents(), "at 11 22, corner 11 22, parent 2");
}

TEST_F(SurfaceProvider, EachListenerMayReleaseItAndAPositionListenerRemoveIt) {
    for (const std::string last : {"first", "width", "height", "position"}) {
        HostOwned<UISurfaceProvider>& provider = AddHostOwned<UISurfaceProvider>({1, 2, 30, 40});
        const auto endsIfLast = [&](const char* name) {
            return [&, name](auto...) {
                if (name == last) {
                    provider.reset();
                }
            };
        };
        provider->SetAfterLayoutCallback(endsIfLast("first"));
        provider->SetOnSetWidthCallback(endsIfLast("width"));
        provider->SetOnSetHeightCallback(endsIfLast("height"));
        provider->SetOnSetPositionCallback(endsIfLast("position"));
        Draw();
        if (provider != nullptr) {
            provider->Layout({1, 2, 50, 60});
        }
        EXPECT_EQ(provider, nullptr) << last;
    }

    provider_.SetOnSetPositionCallback([this](int, int) { parent_.RemoveComponent(&provider_); });
    parent_.SetPosition({1, 2});
    Draw();
    Draw();
    EXPECT_EQ(host.At(50, 50), SK_ColorWHITE);
}

using RootContainerView = InputFixture;

TEST_F(RootContainerView, ItFillsItsParentAndReportsTheSlidesOfItsMode) {
    UIRootContainerView& view = Make<UIRootContainerView>();
    root_.AddComponent(&view);
    Draw();
    EXPECT_EQ(view.GetRect(), RectT<int>(0, 0, 200, 200));

    const auto slide = [&](const char* name, float dx, float dy) {
        view.SetOnSlideCallback([&view, hear = EventRecorder(name)](UIRootContainerView*) {
            view.SetOnSlideCallback(EventRecorder("again"));
            hear();
        });
        touch_.Down({20, 20});
        for (const float step : {40, 80}) {
            Advance(FRAME);
            touch_.Move({20 + dx * step, 20 + dy * step});
            Draw();
        }
        touch_.Up();
    };
    const std::pair<int, const char*> CASES[] = {{1, "across, down"}, {2, "across"}, {4, "across"},
                                                 {3, "down"},         {-1, "down"},  {0, ""}};
    for (const auto& [mode, heard] : CASES) {
        view.SetSlideRecognizerMode(mode);
        slide("across", 1, 0);
        slide("down", 0, 1);
        EXPECT_EQ(TakeEvents(), heard) << mode;
    }
}

}  // namespace
}  // namespace KIVO::QOR
