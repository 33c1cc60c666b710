#include "qor/component/ui_relief.h"

#include <algorithm>

#include "qor/component/ui_component_container.h"
#include "qor/element/shadow_element.h"
#include "qor/element/state_element.h"
#include "qor/layer/ui_shadow_layer.h"
#include "testing/capture_log.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

constexpr SkColor WHITE = SK_ColorWHITE;
constexpr SkColor RED = SK_ColorRED;
constexpr SkColor GREEN = SK_ColorGREEN;
constexpr auto SHADOW = UIComponent::LAYER_SLOT_SHADOW;
const RectT<int> PLACE{20, 20, 40, 40};

/// A component outside the scene. The tests add it to the root.
struct Box : UIComponentContainer {
    explicit Box(const RectT<int>& place = PLACE, Element* background = nullptr) {
        SetPosition({place.x, place.y});
        SetWidth(place.width);
        SetHeight(place.height);
        if (background != nullptr) {
            SetBackground(background);
        }
    }

    /// Lets the outline follow the background, as the host does for a component with a shadow.
    void FollowBackground() {
        GetRelief().SetOnContourRefreshCallBack([](UIComponent* self) {
            self->GetRelief().UpdateOutLineFromElement(self->GetBackground());
        });
    }
};

class ReliefTest : public RootFixture {
protected:
    ReliefTest() {
        red_.SetColor(Colors::RgbColor::FromArgbInt(RED));
        Draw();
        RunUntilIdle();
    }

    static SkColor At(int x, int y) { return received.At(x, y); }

    /// Expects the frames so far to have left the same picture as a whole repaint.
    void ExpectWholePicture() {
        RunUntilIdle();
        const std::vector<uint32_t> shown = received.last.pixels;
        root_.Invalidate();
        ASSERT_EQ(Draw(), WHOLE);
        EXPECT_TRUE(received.last.pixels == shown) << "the frames do not add up";
    }

    /// Returns the rectangle around all pixels that are not white.
    static RectT<int> Painted() {
        int left = SIZE, top = SIZE, right = 0, bottom = 0;
        for (int i = 0; i < SIZE * SIZE; ++i) {
            const int x = i % SIZE;
            const int y = i / SIZE;
            if (At(x, y) != WHITE) {
                left = std::min(left, x);
                top = std::min(top, y);
                right = std::max(right, x + 1);
                bottom = std::max(bottom, y + 1);
            }
        }
        return {left, top, right - left, bottom - top};
    }

    /// Expects a red box with a shadow on its left and below it. The light is high on the right.
    void ExpectShadowOf(const RectT<int>& box) {
        ExpectWholePicture();
        constexpr int REACH = 12;  // of the shadow, at most
        const RectT<int> all = Painted();
        EXPECT_TRUE(all.x < box.x && all.x >= box.x - REACH) << all.x;
        EXPECT_TRUE(all.y <= box.y && all.y >= box.y - REACH) << all.y;
        EXPECT_TRUE(all.Right() >= box.Right() && all.Right() <= box.Right() + REACH)
            << all.Right();
        EXPECT_TRUE(all.Bottom() > box.Bottom() && all.Bottom() <= box.Bottom() + REACH)
            << all.Bottom();
        EXPECT_EQ(At(box.x, box.y), RED);
        EXPECT_EQ(At(box.Right() - 1, box.Bottom() - 1), RED);
    }

    ShapeElement red_;
};

TEST_F(ReliefTest, ShadowShowsAfterAnyOrderOfSetup) {
    using Step = std::function<void(Box&)>;
    ShadowElement style(new ShadowElement::ShadowStyleParams{
        .elevation = 6, .ambientAlpha = 0.3f, .spotAlpha = 0.3f, .translationY = 0});
    const Step background = [&](Box& box) { box.SetBackground(&red_); };
    const Step shadow = [&](Box& box) { box.GetRelief().SetShadowStyle(&style); };
    const Step follow = [&](Box& box) { box.FollowBackground(); };
    const Step add = [&](Box& box) { root_.AddComponent(&box); };
    const Step frame = [&](Box&) { RunUntilIdle(); };
    const std::vector<Step> orders[] = {
        {background, follow, shadow, add},
        {add, frame, follow, shadow, frame, background},
        {add, frame, background, follow, shadow},
        {follow, shadow, add, frame, background},
        // Without an outline, the box casts the shadow of a rectangle.
        {shadow, background, add},
        {add, background, shadow},
        {add, frame, shadow, background},
    };
    for (const std::vector<Step>& order : orders) {
        SCOPED_TRACE(&order - orders);
        Box box;
        for (const Step& step : order) {
            step(box);
        }
        ExpectShadowOf(PLACE);
    }
}

TEST_F(ReliefTest, ShadowAndClipFollowSize) {
    StateElement state;
    state.AddState(UIComponentStateMask::ANY_STATE, &red_);
    for (Element* background : std::initializer_list<Element*>{&red_, &state}) {
        SCOPED_TRACE(background->GetType());
        Box box(PLACE, background);
        box.FollowBackground();
        box.GetRelief().SetAltitude(6);
        box.GetRelief().SetClipToOutLine(true);
        root_.AddComponent(&box);
        for (const int size : {40, 50, 60, 30}) {
            SCOPED_TRACE(size);
            box.SetWidth(size);
            box.SetHeight(size);
            ExpectShadowOf({20, 20, size, size});
        }
    }
}

TEST_F(ReliefTest, ShadowKeepsSizeWithoutContourCallback) {
    for (const bool setInScene : {false, true}) {
        SCOPED_TRACE(setInScene);
        Box box(PLACE, &red_);
        const auto add = [&] {
            root_.AddComponent(&box);
            RunUntilIdle();
        };
        if (setInScene) {
            add();
        }
        box.GetRelief().SetShadowEffectParams(/*elevation=*/6, /*ambientAlpha=*/1, /*spotAlpha=*/1,
                                              /*offsetY=*/0);
        if (!setInScene) {
            add();
        }
        RunUntilIdle();
        const SkColor shadow = At(22, 62);  // just below the box
        EXPECT_NE(shadow, WHITE);
        // Without the callback, the shadow does not follow the box: it stays 40 wide.
        for (const int width : {41, 60}) {
            box.SetWidth(width);
            ExpectWholePicture();
            EXPECT_EQ(At(22, 62), shadow);
        }
        EXPECT_EQ(At(75, 62), WHITE);  // below the right end of the box, which is 60 wide now
    }
}

TEST_F(ReliefTest, ShadowShowsWhenComponentGetsSize) {
    Box box({20, 20, 0, 40}, &red_);
    root_.AddComponent(&box);
    RunUntilIdle();
    box.GetRelief().SetShadowEffectParams(/*elevation=*/6, /*ambientAlpha=*/1, /*spotAlpha=*/1,
                                          /*offsetY=*/0);
    RunUntilIdle();
    EXPECT_TRUE(Painted().IsEmpty());

    box.SetWidth(PLACE.width);
    ExpectShadowOf(PLACE);
}

/// A raised card that is clipped to its background, with a green child over all of it.
class CardTest : public ReliefTest {
protected:
    CardTest() {
        round_.SetCornerRadius(18);
        Paint(Add(card_, {0, 0, 60, 40}), GREEN);
        card_.FollowBackground();
        card_.GetRelief().SetClipToOutLine(true);
        card_.GetRelief().SetAltitude(6);
        root_.AddComponent(&card_);
    }

    /// Returns whether the clip cuts the corners off the child.
    bool IsCardRound() {
        ExpectWholePicture();
        EXPECT_EQ(At(40, 40), GREEN);
        return At(21, 21) != GREEN;
    }

    ShapeElement round_;
    StateElement roundWhenSelected_;
    Box card_{PLACE, &red_};
};

TEST_F(CardTest, ClipFollowsCornerRadius) {
    EXPECT_FALSE(IsCardRound());
    red_.SetCornerRadius(18);
    EXPECT_TRUE(IsCardRound());
    red_.SetCornerRadius(0);
    EXPECT_FALSE(IsCardRound());
}

TEST_F(CardTest, ClipFollowsNewBackground) {
    ASSERT_FALSE(IsCardRound());
    card_.SetBackground(&round_);
    EXPECT_TRUE(IsCardRound());
}

TEST_F(CardTest, ClipFollowsStateOfBackground) {
    roundWhenSelected_.AddState({STATE_SELECTED, 0}, &round_);
    roundWhenSelected_.AddState(UIComponentStateMask::ANY_STATE, &red_);
    card_.SetBackground(&roundWhenSelected_);
    EXPECT_FALSE(IsCardRound());
    card_.SetSelected(true);
    EXPECT_TRUE(IsCardRound());
}

TEST_F(CardTest, CardWithoutBackgroundIsNotClipped) {
    card_.SetBackground(&round_);
    ASSERT_TRUE(IsCardRound());
    card_.SetBackground(nullptr);
    EXPECT_FALSE(IsCardRound());
    card_.SetWidth(60);
    EXPECT_FALSE(IsCardRound());
    EXPECT_EQ(At(78, 21), GREEN);  // the upper right corner of the wider card
}

TEST_F(ReliefTest, InvalidateOutlineShowsChangedShadowElement) {
    ShadowElement style(new ShadowElement::ShadowStyleParams{
        .elevation = 2, .ambientAlpha = 1, .spotAlpha = 1, .translationY = 0});
    Box box(PLACE, &red_);
    box.FollowBackground();
    box.GetRelief().SetShadowStyle(&style);
    root_.AddComponent(&box);
    RunUntilIdle();
    const RectT<int> low = Painted();

    style.SetShadowEffectParams(/*elevation=*/8, /*ambientAlpha=*/1, /*spotAlpha=*/1,
                                /*translationY=*/0);
    box.GetRelief().InvalidateOutline();
    RunUntilIdle();
    EXPECT_GT(Painted().height, low.height);
}

TEST_F(ReliefTest, ContourCallbackMayChangeBackgroundClipAndDepth) {
    ShapeElement round;
    round.SetCornerRadius(18);
    Box box(PLACE);
    Paint(Add(box, {0, 0, 60, 40}), GREEN);
    // The corners are round while the box has the width of PLACE, and square when it is wider.
    box.GetRelief().SetOnContourRefreshCallBack([&](UIComponent* self) {
        self->SetBackground(self->GetWidth() > PLACE.width ? &red_ : &round);
        self->GetRelief().SetClipToOutLine(true);
        self->GetRelief().SetAltitude(6);
        self->GetRelief().UpdateOutLineFromElement(self->GetBackground());
    });
    root_.AddComponent(&box);
    // Each width comes twice: the callback also runs when the outline stays the same.
    for (const int width : {40, 40, 60, 60}) {
        SCOPED_TRACE(width);
        box.SetWidth(width);
        box.GetRelief().InvalidateOutline();
        ExpectWholePicture();
        EXPECT_EQ(At(21, 21) == GREEN, width == 60);
        EXPECT_NE(At(40, 61), WHITE) << "no shadow";
        // Below the lower left corner, only a square outline casts a shadow.
        EXPECT_EQ(At(20, 61) == WHITE, width == 40) << "the shadow of another outline";
    }
}

TEST_F(ReliefTest, RelativeCornersFollowLayoutDirection) {
    // Two radii for each corner. Only the top corner at the start is round.
    const float atTheStart[ShapeElement::CORNER_RADII_COUNT] = {18, 18, 0, 0, 0, 0, 0, 0};
    red_.SetCornerRadii(atTheStart, ShapeElement::CORNER_RADII_COUNT, /*relative=*/true);
    Box box(PLACE, &red_);
    Paint(Add(box, {0, 0, 40, 40}), GREEN);
    box.FollowBackground();
    box.GetRelief().SetClipToOutLine(true);
    root_.AddComponent(&box);
    ExpectWholePicture();
    EXPECT_EQ((std::array{At(21, 21), At(58, 21)}), (std::array{WHITE, GREEN}));
    root_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    ExpectWholePicture();
    EXPECT_EQ((std::array{At(21, 21), At(58, 21)}), (std::array{GREEN, WHITE}));
}

TEST_F(ReliefTest, DepthAndClipSetOutsideSceneShowInScene) {
    Paint(Add(root_, {30, 30, 40, 40}), GREEN);
    UIOutLine round;
    round.SetRoundRect(0, 0, 40, 40, 18);
    // How to turn a property on or off, and whether the picture shows it. A raised box covers its
    // green sibling and has a shadow.
    const struct {
        std::function<void(UIRelief&, bool on)> set;
        std::function<bool()> shows;
    } cases[] = {
        {[](UIRelief& relief, bool on) { relief.SetTranslationZ(on ? 8 : 0); },
         [] { return At(50, 50) == RED && At(22, 61) != WHITE; }},
        {[](UIRelief& relief, bool on) { relief.SetAltitude(on ? 8 : 0); },
         [] { return At(50, 50) == RED && At(22, 61) != WHITE; }},
        {[&](UIRelief& relief, bool on) {
             relief.SetOutLine(round);
             relief.SetClipToOutLine(on);
         },
         [] { return At(21, 21) == WHITE; }},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        const auto& [set, shows] = each;
        Box box(PLACE, &red_);
        for (const bool on : {true, false, true}) {
            set(box.GetRelief(), on);
            root_.AddComponent(&box, 0);
            ExpectWholePicture();
            EXPECT_EQ(shows(), on);
            set(box.GetRelief(), !on);
            ExpectWholePicture();
            EXPECT_EQ(shows(), !on);
            root_.RemoveComponent(&box);
            RunUntilIdle();
        }
    }
}

TEST_F(ReliefTest, NegativeDepthMovesComponentBehindSiblings) {
    Box behind(PLACE, &red_);
    root_.AddComponent(&behind);
    Box box(PLACE);
    Paint(box, GREEN);
    root_.AddComponent(&box);
    RunUntilIdle();
    for (const int z : {-2, 0, -1}) {
        box.GetRelief().SetTranslationZ(static_cast<float>(z));
        RunUntilIdle();
        EXPECT_EQ(At(40, 40) == RED, z < 0) << z;
    }
}

TEST_F(ReliefTest, DepthSetWithoutParentCountsInNextParent) {
    Box first({0, 0, 100, 100});
    Box second({0, 0, 100, 100});
    root_.AddComponent(&first);
    root_.AddComponent(&second);
    Box box(PLACE, &red_);
    first.AddComponent(&box);
    Paint(Add(second, {30, 30, 40, 40}), GREEN);
    RunUntilIdle();

    first.UnboundComponentFromParent(&box);
    box.GetRelief().SetTranslationZ(1);
    second.BoundComponentToParent(&box, /*index=*/0, /*config=*/nullptr);

    // The box has the index 0, but is drawn above its green sibling.
    ExpectWholePicture();
    EXPECT_EQ(At(50, 50), RED);
    EXPECT_EQ(second.GetVirtualChildrenByZOrder().front(), &box);
}

TEST_F(ReliefTest, ShadowLayerExistsOnlyWithPositiveDepth) {
    Box box(PLACE, &red_);
    root_.AddComponent(&box);
    // The box has a shadow only if the sum of both is positive.
    const struct {
        float altitude;
        float z;
    } steps[] = {{0, 0}, {0, 1}, {0, 4}, {0, 0}, {0, -2}, {5, 0}, {5, -5}, {5, -2}, {0, 0}};
    const std::string log = CaptureLog([&] {
        box.GetRelief().SetShadowColor(Colors::RgbColor::FromArgbInt(RED));
        for (const auto& [altitude, z] : steps) {
            SCOPED_TRACE(testing::Message() << altitude << " " << z);
            box.GetRelief().SetAltitude(altitude);
            box.GetRelief().SetTranslationZ(z);
            ExpectWholePicture();
            EXPECT_EQ(box.GetSlotLayer(SHADOW) != nullptr, altitude + z > 0);
        }
    });
    EXPECT_EQ(log.find("ERROR"), std::string::npos) << log;
}

TEST_F(ReliefTest, ShadowEffectParamsLastUntilNextSize) {
    Box box(PLACE, &red_);
    box.FollowBackground();
    const auto values = [&] {
        RunUntilIdle();
        const auto& shadow = box.GetSlotLayer<UIShadowLayer>(SHADOW)->GetShadowInfo();
        return std::array<int, 3>{shadow.elevation, shadow.ambientAlpha, shadow.spotAlpha};
    };
    box.GetRelief().SetShadowEffectParams(/*elevation=*/4, /*ambientAlpha=*/0.2f,
                                          /*spotAlpha=*/0.5f, /*offsetY=*/2);
    root_.AddComponent(&box);
    EXPECT_EQ(values(), (std::array{4, 51, 127}));  // 0.2 and 0.5 of 255
    box.Invalidate();
    EXPECT_EQ(values(), (std::array{4, 51, 127}));

    box.SetWidth(50);
    EXPECT_EQ(values(), (std::array{4, 10, 49}));  // the default alphas
}

TEST_F(ReliefTest, ComponentsWithSameBackgroundHaveOwnOutlines) {
    Box large(PLACE, &red_);
    Box small({70, 20, 20, 20}, &red_);
    for (Box* box : {&large, &small}) {
        box->FollowBackground();
        box->GetRelief().SetClipToOutLine(true);
        box->GetRelief().SetAltitude(3);
        Paint(Add(*box, {0, 0, 40, 40}), GREEN);
        root_.AddComponent(box);
    }
    const auto corners = [&] {
        ExpectWholePicture();
        // Round corners leave the middle of the right edge green in both boxes.
        EXPECT_EQ((std::array{At(59, 40), At(89, 30)}), (std::array{GREEN, GREEN}));
        return std::array{At(20, 20) == GREEN, At(59, 59) == GREEN, At(70, 20) == GREEN,
                          At(89, 39) == GREEN};
    };
    EXPECT_EQ(corners(), (std::array{true, true, true, true}));
    red_.SetCornerRadius(9);
    EXPECT_EQ(corners(), (std::array{false, false, false, false}));
    EXPECT_LT(RunUntilIdle(), 3);  // no component keeps requesting frames
}

TEST_F(ReliefTest, AnimationLeavesNoTraces) {
    Box box(PLACE, &red_);
    box.FollowBackground();
    box.GetRelief().SetClipToOutLine(true);
    root_.AddComponent(&box);
    for (int i = 0; i <= 10; ++i) {
        SCOPED_TRACE(i);
        box.SetTranslationX(static_cast<float>(2 * i));
        box.GetRelief().SetAltitude(static_cast<float>(10 - i));
        box.GetRelief().SetTranslationZ(static_cast<float>(i % 3 - 1));
        box.SetHeight(40 - 2 * i);
        box.SetScaleX(1 + 0.05f * static_cast<float>(i));
        red_.SetCornerRadius(static_cast<float>(i));
        ExpectWholePicture();
    }
}

}  // namespace
}  // namespace KIVO::QOR
