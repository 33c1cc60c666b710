#include "qor/component/ui_layout_manager.h"

#include "gmock/gmock.h"
#include "qor/component/ui_margin_layout_config.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "testing/capture_log.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using namespace MeasureSpec;

class LayoutManagerTest : public RootFixture {
protected:
    LayoutManagerTest() : RootFixture(/*width=*/400, SIZE, /*density=*/1) {}

    /// Has the base class of layout managers, which leaves the children at their positions.
    UIComponentContainer& box_ =
        Add<UIComponentContainer>(root_, {0, 0, MATCH_CONTENT, MATCH_CONTENT});
};

TEST(ChildMeasureSpec, DependsOnParentModeAndConfiguredSize) {
    struct Case {
        uint32_t parent;
        int padding;
        int child;
        uint32_t expected;
    };
    // Without a size of its own, a child gets the parent's size without the padding. The size -3
    // and the mode MODE_MASK are invalid.
    const Case cases[] = {
        {Make(300, EXACTLY), 20, MATCH_PARENT, Make(280, EXACTLY)},
        {Make(300, EXACTLY), 20, MATCH_CONTENT, Make(280, AT_MOST)},
        {Make(300, EXACTLY), 20, 500, Make(500, EXACTLY)},
        {Make(300, EXACTLY), 20, -3, 0},
        {Make(300, AT_MOST), -20, MATCH_PARENT, Make(320, AT_MOST)},
        {Make(100, AT_MOST), 150, MATCH_CONTENT, Make(0, AT_MOST)},
        {Make(50, UNSPECIFIED), 10, MATCH_CONTENT, Make(40, UNSPECIFIED)},
        {Make(50, UNSPECIFIED), 10, 0, Make(0, EXACTLY)},
        {Make(50, MODE_MASK), 0, 20, 0},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(UILayoutManager::GetChildMeasureSpec(c.parent, c.padding, c.child), c.expected)
            << &c - cases;
    }
}

TEST_F(LayoutManagerTest, ContainerEnclosesAllButHiddenChildren) {
    Add(box_, {10, 10, 50, 20});
    Add(box_, {100, 0, 30, 40}).SetVisibility(UIComponent::INVISIBLE);
    Add(box_, {200, 0, 30, 90}).SetVisibility(UIComponent::HIDDEN);
    Draw();
    EXPECT_EQ(box_.GetRect(), RectT<int>(0, 0, 130, 40));  // as far as the invisible child

    box_.SetPadding(/*left=*/1, /*top=*/2, /*right=*/3, /*bottom=*/4);
    box_.SetMinHeight(60);
    Draw();
    EXPECT_EQ(box_.GetRect(), RectT<int>(0, 0, 134, 60));
}

TEST_F(LayoutManagerTest, MatchParentReachesFromPositionToEdge) {
    const UIComponent& child = Add(root_, {30, 10, MATCH_PARENT, MATCH_PARENT});
    Draw();
    EXPECT_EQ(child.GetRect(), RectT<int>(30, 10, 370, 90));  // in a root of 400 by 100
}

TEST_F(LayoutManagerTest, LayoutIgnoresRangeOfChildrenThatBeginsAtZero) {
    // Returns an x for each child that was placed, and a dot for each that was not.
    const auto layOut = [&](size_t first, size_t last) {
        box_.RemoveRemoveAllComponents();
        for (int i = 0; i < 3; ++i) {
            Add(box_, {0, 0, 10, 10});
        }
        box_.Measure(UNSPECIFIED, UNSPECIFIED);
        box_.Layout(WHOLE, first, last);
        std::string placed;
        box_.ForEachChild(
            [&](UIComponent& child) { placed += child.IsAttachedToWindow() ? 'x' : '.'; });
        return placed;
    };
    EXPECT_EQ(layOut(1, 2), ".x.");
    EXPECT_EQ(layOut(1, 9), ".xx");
    EXPECT_EQ(layOut(0, 1), "xxx");
}

TEST_F(LayoutManagerTest, ArrangeCallbackCanReplaceLayout) {
    const UIComponent& child = Add(box_, {0, 0, 50, 20});
    box_.SetPadding(5, 5, 5, 5);
    RectT<int> content;
    bool replacesLayout = true;
    box_.SetOnArrangeCallback([&](int x, int y, int width, int height) {
        content = {x, y, width, height};
        return replacesLayout;
    });
    Draw();
    EXPECT_EQ(content, RectT<int>(0, 0, 50, 20));  // without the paddings
    EXPECT_FALSE(child.IsAttachedToWindow());      // not placed

    replacesLayout = false;
    box_.RequestLayout();
    Draw();
    EXPECT_TRUE(child.IsAttachedToWindow());
}

TEST_F(LayoutManagerTest, InvalidOrientationIsLoggedAndIgnored) {
    UILayoutManager& manager = *box_.GetLayoutManager();
    EXPECT_THAT(CaptureLog([&] { manager.SetOrientation(2); }),
                HasSubstr("SetOrientation input param"));
    EXPECT_TRUE(manager.IsVertical());
}

TEST_F(LayoutManagerTest, UsedLengthDoesNotCountInDataContainer) {
    UIMarginLayoutConfig config(MATCH_PARENT, MATCH_PARENT);
    config.SetMargins(/*left=*/1, /*top=*/2, /*right=*/3, /*bottom=*/4);
    UIComponent child;
    child.SetLayoutConfig(&config);
    // Of 100 by 100 pixels, 10 by 20 are used, and the margins take 4 by 6.
    const auto measure = [&](UILayoutManager& manager) {
        manager.MeasureChildWithMargins(&child, EXACTLY | 100, /*widthUsed=*/10, EXACTLY | 100,
                                        /*heightUsed=*/20);
        return Vector2(child.GetMeasuredWidth(), child.GetMeasuredHeight());
    };
    EXPECT_EQ(measure(*box_.GetLayoutManager()), Vector2(86, 74));

    UIBaseDataComponent data;
    UILayoutManager& manager = *data.GetLayoutManager();
    // A data container is vertical at first, so the used height does not count.
    EXPECT_EQ(measure(manager), Vector2(86, 94));
    manager.SetOrientation(UILayoutManager::HORIZONTAL);
    EXPECT_EQ(measure(manager), Vector2(96, 74));
}

TEST_F(LayoutManagerTest, NewManagerVerifiesConfigurationsOfChildren) {
    // The call shows in the width of the child.
    struct Narrow : UILayoutManager {
        void VerifyLayoutConfig(UIComponent& child, UILayoutConfig&) const override {
            child.SetWidth(1);
        }
    };
    const UIComponent& child = Add(box_, {0, 0, 50, 20});
    Narrow manager;
    box_.SetLayoutManager(&manager);
    EXPECT_EQ(child.GetWidth(), 1);
}

TEST_F(LayoutManagerTest, ContainerTakesManagerFromPreviousOne) {
    UILayoutManager manager;
    box_.SetLayoutManager(&manager);
    UIComponentContainer second;
    second.SetLayoutManager(&manager);
    EXPECT_EQ(box_.GetLayoutManager(), nullptr);
    EXPECT_EQ(manager.GetComponentContainer(), &second);
}

TEST_F(LayoutManagerTest, ContainerMayBeDestroyedBeforeManager) {
    UILayoutManager manager;
    std::make_unique<UIComponentContainer>()->SetLayoutManager(&manager);
    EXPECT_EQ(manager.GetComponentContainer(), nullptr);
}

TEST_F(LayoutManagerTest, ManagerMayBeDestroyedBeforeContainer) {
    auto manager = std::make_unique<UILayoutManager>();
    box_.SetLayoutManager(manager.get());
    manager.reset();
    EXPECT_EQ(box_.GetLayoutManager(), nullptr);
    // Now nothing measures the content of the box.
    EXPECT_THAT(CaptureLog([&] { Draw(); }), HasSubstr("Measurement is wrong"));
}

TEST_F(LayoutManagerTest, FocusStepFollowsLayoutDirection) {
    using Delta = UILayoutManager::FocusDelta;
    constexpr Delta FORWARD{.step = 1, .windowShift = 1};
    constexpr Delta BACK{.step = -1, .windowShift = -1};
    UILayoutManager& manager = *box_.GetLayoutManager();
    // Nothing is above item 0.
    EXPECT_EQ(manager.CalcNextFocusDelta(0, UIComponent::FOCUS_UP), Delta());
    EXPECT_EQ(manager.CalcNextFocusDelta(5, UIComponent::FOCUS_DOWN), FORWARD);
    EXPECT_EQ(manager.CalcNextFocusDelta(5, UIComponent::FOCUS_LEFT), BACK);
    box_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    EXPECT_EQ(manager.CalcNextFocusDelta(5, UIComponent::FOCUS_LEFT), FORWARD);
    EXPECT_EQ(manager.CalcNextFocusDelta(5, UIComponent::FOCUS_RIGHT), BACK);
}

TEST(ProbableIndex, CountsPartOfLineAsWholeLine) {
    // Of 10 lines in 500 pixels, 110 pixels pass 2.2, which count as 3 lines of 2 items.
    EXPECT_EQ(UILayoutManager::CalcProbablyIndexInternal(110, 500, 10, 2), 6);
    EXPECT_EQ(UILayoutManager::CalcProbablyIndexInternal(-110, 500, 10, 2), -6);
    EXPECT_EQ(UILayoutManager::CalcProbablyIndexInternal(110, 0, 10, 2), 0);
}

TEST_F(LayoutManagerTest, AutoLayoutScalesWidthsToGridOfResizedWindow) {
    UIColumnSystem::lastColumnCount_ = 0;  // as in a new process, whatever other tests have done
    const UIComponent& child = Add(box_, {0, 0, 2 * 70, 10});
    root_.SetAutoLayout(true);
    root_.SetColumnType(0);
    Draw();  // in this window, type 0 has 4 columns of 70, with 3 gutters of 24
    EXPECT_EQ(child.GetWidth(), 2 * 70);
    EXPECT_EQ(root_.GetLayoutManager()->GetLayoutMaxWidth(400), 352);  // 4 * 70 + 3 * 24
    EXPECT_EQ(root_.GetLayoutManager()->GetLayoutMaxWidth(300), 300);

    // The new grid has 8 columns of 48, of which content may take 6. The first frame sets the new
    // widths, and the second lays the components out.
    Window().Resize(600, SIZE);
    Draw();
    Draw();
    EXPECT_EQ(root_.GetWidth(), 6 * 48 + 5 * 24);
    EXPECT_EQ(child.GetWidth(), 4 * 48);  // 2 of 4 columns become 4 of 8
    Draw();
    EXPECT_FALSE(root_.NeedLayout() || IsFrameRequested());
}

}  // namespace
}  // namespace KIVO::QOR
