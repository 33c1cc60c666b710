// Tests the rows of the style tables that do more than call a setter, and those whose order
// matters.
#include <tuple>

#include "gmock/gmock.h"
#include "platform/font/font.h"
#include "qor/component/part_limit.h"
#include "qor/editing/ui_text_field.h"
#include "qor/layout/tresk/ui_tresk_layout.h"
#include "qor/layout/ui_dependent_layout.h"
#include "qor/layout/ui_directional_layout_config.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/badge/ui_event_badge.h"
#include "qor/widget/button/ui_checkbox.h"
#include "qor/widget/button/ui_switch.h"
#include "qor/widget/clock/ui_clock.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/drawer/ui_slide_drawer.h"
#include "qor/widget/pager/ui_page_slider_indicator.h"
#include "qor/widget/picker/ui_date_picker.h"
#include "qor/widget/picker/ui_time_picker.h"
#include "qor/widget/progress/ui_rating.h"
#include "qor/widget/progress/ui_slider.h"
#include "qor/widget/scroll/ui_tab.h"
#include "qor/widget/scroll/ui_tab_list.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/style_fixture.h"

namespace KIVO::QOR {
namespace {

using Colors::RgbColor;
using testing::ElementsAre;
using testing::HasSubstr;

// Applies small styles to real components, and checks what getters, layout or drawn pixels show
// afterwards. Apply builds a style from pairs of name and value and applies it at once, while
// StyleOf returns one that a test can change or use again. Where the effect is a place or a pixel,
// Draw has to run before the check. Tests about frame requests first bring the window to rest, so
// that a later request can come only from the style. Several styles list their properties in
// another order than the table does, and so fail if rows are moved.
class StyleRowsTest : public StyleFixture {
protected:
    // The reference points into the configuration that the component has now. It must not be used
    // after a row has replaced that configuration, as "weight" can do.
    template <typename Config = UIMarginLayoutConfig>
    static const Config& ConfigOf(const UIComponent& component) {
        // A cast to a reference throws std::bad_cast if the type doesn't fit. A component with the
        // wrong kind of configuration therefore fails the test here.
        return dynamic_cast<const Config&>(*component.GetLayoutConfig());
    }
    // Also works after a change to UIDirectionalLayoutConfig, since that type has the margins of
    // UIMarginLayoutConfig as well.
    static Sides MarginsOf(const UIComponent& component) {
        return ConfigOf(component).GetMargins();
    }

    // Two separate elements, so that a test can tell by address which row has set which place. The
    // fixture owns them, and they stay alive when a style drops them.
    const std::shared_ptr<Element> a_ = Swatch();
    const std::shared_ptr<Element> b_ = Swatch();
};

// Components. -------------------------------------------------------------------------------------

TEST_F(StyleRowsTest, UnknownNamesAndNullValuesChangeNothing) {
    auto& box = Add<UICheckbox>(root_, WHOLE);
    // Uses up the frames that adding the box has requested. Otherwise the last check would see
    // those and say nothing about the style.
    Draw();
    RunUntilIdle();
    const auto style = StyleOf({{"unknown", 1}, {"thumb_element", a_}});  // a checkbox has no thumb
    // "alpha" is a name that the box does know, so this covers a null value and not another
    // unknown name. The alpha must stay 1, whereas a value of the wrong type would make it 0.
    style->SetPropertyValue("alpha", nullptr);
    EXPECT_EQ(CaptureLog([&] { box.ApplyStyle(style); }), "");
    EXPECT_EQ(box.GetAlpha(), 1);
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(StyleRowsTest, ValueOfWrongTypeSetsDefaultValue) {
    auto& box = Add<UICheckbox>(root_, WHOLE);
    // Moves both properties away from the defaults of their types first, so that the fall back to
    // 0 and to null can be seen.
    Apply(box, {{"alpha", 0.5}, {"background_element", a_}});
    EXPECT_EQ(box.GetAlpha(), 0.5);
    EXPECT_EQ(box.GetBackground(), a_.get());
    // The row "alpha" reads a double, and 1 is an int.
    EXPECT_THAT(CaptureLog([&] {
                    Apply(box, {{"alpha", 1}, {"background_element", u"red"}});
                }),
                HasSubstr("UIValue is not double"));
    // This is the default value of double and not that of a component, whose alpha starts at 1. A
    // wrong type thus makes the box transparent instead of leaving it alone.
    EXPECT_EQ(box.GetAlpha(), 0);
    EXPECT_EQ(box.GetBackground(), nullptr);
}

TEST_F(StyleRowsTest, BoundComponentSkipsRowsThatItsHostObjectSets) {
    UIComponent& box = Add(root_, {0, 0, 10, 10});
    // From here on the box counts as one with a host object. The row "width" is then skipped and
    // the width stays 10 instead of 50, while "translation_x" has no such condition and becomes 7.
    box.SetObjectBound();
    Apply(box, {{"width", 50}, {"translation_x", 7}});
    Draw();
    EXPECT_EQ(box.GetWidth(), 10);
    EXPECT_EQ(box.GetTranslationX(), 7);
}

TEST_F(StyleRowsTest, DestroyedElementDisappearsFromIdleWindow) {
    // The element is created inside the call, so the style holds the last reference to it. With
    // `a_`, which the fixture also owns, removing the property would destroy nothing.
    const auto style = StyleOf({{"background_element", Swatch()}});  // red
    Add(root_, WHOLE).ApplyStyle(style);
    Draw();
    RunUntilIdle();
    ASSERT_EQ(received.At(5, 5), SK_ColorRED);
    style->RemoveProperty("background_element");  // destroys the element
    // Nothing else touches the idle window, so the request must come from the destruction itself.
    // Without it no new frame would be drawn, and the red pixel would stay on the screen.
    ASSERT_TRUE(IsFrameRequested());
    Draw();
    RunUntilIdle();
    EXPECT_EQ(received.At(5, 5), SK_ColorWHITE);
}

TEST_F(StyleRowsTest, PositionRowKeepsOtherAxisOfTranslatedComponent) {
    UIComponent& box = Add(root_, {1, 2, 10, 10});
    // Makes the shown place differ from the laid out one: 6 and 7 instead of 1 and 2. If
    // "position_x" kept the other axis by reading the shown place, the top would become 7 and not
    // stay 2.
    Apply(box, {{"translation_x", 5}, {"translation_y", 5}});
    Draw();
    Apply(box, {{"position_x", 30}});
    EXPECT_EQ(box.GetRect(), RectT<int>(30, 2, 10, 10));
    Apply(box, {{"position_y", 40}});
    EXPECT_EQ(box.GetRect(), RectT<int>(30, 40, 10, 10));
}

TEST_F(StyleRowsTest, SideRowOverridesCommonRowOnThatSideOnly) {
    // The common row sets 4 on all sides, and three other rows set 1, 2 and 3. Then the row of
    // `side` sets 9.
    const struct {
        std::string side;
        // "start" means left in one direction and right in the other. The 9 must therefore move
        // from the first place to the third when the direction changes.
        int direction;
        // In the order left, top, right, bottom. The bottom is 4 unless its own row sets it,
        // because no other row gives it a value.
        Sides expected;
    } cases[] = {
        {"left", LAYOUT_DIRECTION_LTR, {9, 2, 3, 4}},
        {"top", LAYOUT_DIRECTION_LTR, {1, 9, 3, 4}},
        {"right", LAYOUT_DIRECTION_RTL, {1, 2, 9, 4}},
        {"bottom", LAYOUT_DIRECTION_RTL, {1, 2, 3, 9}},
        {"start", LAYOUT_DIRECTION_LTR, {9, 2, 3, 4}},
        {"end", LAYOUT_DIRECTION_LTR, {1, 2, 9, 4}},
        {"start", LAYOUT_DIRECTION_RTL, {1, 2, 9, 4}},
        {"end", LAYOUT_DIRECTION_RTL, {9, 2, 3, 4}},
    };
    for (const auto& [side, direction, expected] : cases) {
        SCOPED_TRACE(side + std::to_string(direction));
        UIComponent& box = Add(root_, WHOLE);
        Apply(box, {{"layout_direction", direction}});
        Draw();
        for (const std::string kind : {"margin", "padding"}) {
            // The common property stands last in this style, and still must not overwrite the
            // three sides. The result so far is {1, 2, 3, 4}.
            Apply(box, {{"left_" + kind, 1}, {"top_" + kind, 2}, {"right_" + kind, 3}, {kind, 4}});
            // A second style, which names a single side. The sides set by the first one have to
            // survive, and "start" or "end" must win over an earlier "left" or "right".
            Apply(box, {{side + "_" + kind, 9}});
        }
        Draw();
        EXPECT_EQ(MarginsOf(box), expected);
        EXPECT_EQ(box.GetEffectivePadding(), expected);
    }
}

TEST_F(StyleRowsTest, ConvertedLayoutConfigKeepsOnlySize) {
    UIComponent box;
    // The weight needs a UIDirectionalLayoutConfig, which replaces that of the margin.
    Apply(box, {{"width", 5}, {"height", 6}, {"left_margin", 8}, {"weight", 1.0}});
    const auto& config = ConfigOf<UIDirectionalLayoutConfig>(box);
    EXPECT_EQ(std::tuple(config.width, config.height, config.weight), std::tuple(5, 6, 1.0f));
    // The margin of 8 was set before the weight, and went away with the configuration that held
    // it. Width and height were carried over.
    EXPECT_EQ(MarginsOf(box), Sides());

    // These rows find a configuration that fits, and change it.
    Apply(box, {{"left_margin", 8}, {"layout_alignment", -2}});
    // Has to be an ASSERT. `config` refers to the object seen above, and if that had been
    // replaced, the lines below would read a destroyed one.
    ASSERT_EQ(box.GetLayoutConfig(), &config);
    EXPECT_EQ(config.weight, 1);
    // The int is widened with its sign to 64 bits, which gives 2^64 - 2. A conversion to 32
    // unsigned bits on the way would give 2^32 - 2.
    EXPECT_EQ(config.alignment, UINT64_MAX - 1);  // -2, unsigned
    EXPECT_EQ(MarginsOf(box).left, 8);
}

TEST_F(StyleRowsTest, MarginWeightAndAlignmentApplyWithNextLayout) {
    auto& row = Add<UIDirectionalLayout>(root_, WHOLE);
    UIComponent& first = Add(row, {0, 0, 10, 10});
    UIComponent& second = Add(row, {0, 0, 10, 10});
    // A first layout with the old values. The rows below then have to make the layout run again,
    // and can't rely on one that is still due.
    Draw();
    Apply(row, {{"orientation", 0}});  // horizontal
    Apply(first, {{"margin", 5}});
    Apply(second, {{"weight", 1.0}, {"layout_alignment", static_cast<int>(GRAVITY_BOTTOM)}});
    Draw();
    // The first child takes 5 + 10 + 5 pixels of the width, and the second one the rest.
    EXPECT_EQ(first.GetRect(), RectT<int>(5, 5, 10, 10));
    // The second child starts at 20, where the first one ends with its margins, and gets 100 - 20
    // = 80 as its width. Its height stays 10, so the alignment to the bottom puts its top at 100 -
    // 10 = 90.
    EXPECT_EQ(second.GetRect(), RectT<int>(20, 90, 80, 10));
}

TEST_F(StyleRowsTest, DependentLayoutRulesPlaceChild) {
    constexpr int ANCHOR = 7;
    // The layout is 100 wide and high. The anchor covers 35 to 65 on both axes. Each child is 10
    // wide and high.
    const struct {
        // A rule about the parent takes a bool, and a rule about a sibling takes the id of that
        // sibling.
        Entry rule;
        // Left and top of the child. An axis that the rule doesn't concern stays at 0. "left_of",
        // for example, puts the right edge at 35 and so the left one at 25, while "align_right"
        // puts the right edge at 65 and the left one at 55.
        Vector2<int> corner;
    } cases[] = {
        {{"align_parent_right", true}, {90, 0}},
        {{"align_parent_bottom", true}, {0, 90}},
        {{"center_in_parent", true}, {45, 45}},
        {{"horizontal_center", true}, {45, 0}},
        {{"vertical_center", true}, {0, 45}},
        {{"align_parent_end", true}, {90, 0}},
        {{"left_of", ANCHOR}, {25, 0}},
        {{"right_of", ANCHOR}, {65, 0}},
        {{"above", ANCHOR}, {0, 25}},
        {{"below", ANCHOR}, {0, 65}},
        {{"align_left", ANCHOR}, {35, 0}},
        {{"align_top", ANCHOR}, {0, 35}},
        {{"align_right", ANCHOR}, {55, 0}},
        {{"align_bottom", ANCHOR}, {0, 55}},
        {{"start_of", ANCHOR}, {25, 0}},
        {{"end_of", ANCHOR}, {65, 0}},
        {{"align_start", ANCHOR}, {35, 0}},
        {{"align_end", ANCHOR}, {55, 0}},
    };
    auto& layout = Add<UIDependentLayout>(root_, WHOLE);
    // The id is what the rules of the other children refer to. The anchor is centred by a rule of
    // its own, which puts its left and top at (100 - 30) / 2 = 35.
    Apply(Add(layout, {0, 0, 30, 30}), {{"id", ANCHOR}, {"center_in_parent", true}});
    for (const auto& [rule, corner] : cases) {
        // Children of earlier rounds stay in the layout. They don't disturb the new one, because
        // its rule names the anchor or the parent.
        UIComponent& child = Add(layout, {0, 0, 10, 10});
        Draw();
        Apply(child, {rule});
        Draw();
        EXPECT_EQ(Vector2<int>(child.GetLeft(), child.GetTop()), corner) << rule.name;
    }
}

TEST_F(StyleRowsTest, FalseOrZeroClearsRuleOfDependentLayout) {
    using Config = UIDependentLayoutConfig;
    UIComponent box;
    Apply(box, {{"align_parent_left", true}, {"left_of", 7}});
    // Kept as a reference and read again after the second Apply. That works because rows of the
    // same kind change the existing configuration and don't replace it.
    const Config::Rules& rules = ConfigOf<Config>(box).GetRulesInForce();
    EXPECT_EQ(rules[Config::ALIGN_PARENT_LEFT], -1);  // RULE_TRUE
    EXPECT_EQ(rules[Config::LEFT_OF], 7);
    // Each kind of rule has its own value for "none": false for the parent, and 0 for a sibling. A
    // sibling with the id 0 can therefore not be named by a rule.
    Apply(box, {{"align_parent_left", false}, {"left_of", 0}});
    EXPECT_EQ(rules, Config::Rules());
}

TEST_F(StyleRowsTest, ListenerMayReleaseComponentBetweenTwoRows) {
    // Mixes properties of components, texts and checkboxes, so that there is still work left after
    // each of the three releases.
    const auto style = StyleOf({{"weight", 1.0},
                                {"enabled", false},
                                {"text", u"A"},
                                {"element_top", a_},
                                {"marked", true},
                                {"text_color_on", RgbColor()},
                                {"check_element", b_}});
    HostOwned<UICheckbox> box;
    // Accepts any arguments, since the three callbacks may pass different ones.
    const auto release = [&](auto&&...) { box.reset(); };
    // Each listener releases the box during another row: "weight", "enabled" or "marked".
    const std::function<void()> addListeners[] = {
        [&] { box->SetOnLayoutConfigChangedCallback(release); },
        [&] { box->SetOnComponentStateChangedCallback(release); },
        [&] { box->SetOnCheckedStateChangedCallback(release); },
    };
    for (const auto& addListener : addListeners) {
        box = MakeHostOwned<UICheckbox>();
        addListener();
        const UICheckbox& styled = *box;  // exists until RunTasks, even if `box` releases it
        box->ApplyStyle(style);
        EXPECT_EQ(box, nullptr);
        // "marked" must take effect even if the box was released at "weight" or "enabled".
        // ApplyStyle thus goes on with its rows after the owner has let go, and doesn't stop
        // halfway.
        EXPECT_TRUE(styled.IsChecked());
        // Lets the postponed destruction happen within this round. `styled` must not be used after
        // it.
        RunTasks();
    }
}

// Texts and buttons. ------------------------------------------------------------------------------

// GetAroundElements returns the elements on the left, at the top, on the right and at the bottom.

TEST_F(StyleRowsTest, StyleReplacesAllElementsAroundText) {
    UIText text;
    Apply(text, {{"element_left", a_}, {"element_right", b_}, {"element_top", b_}});
    Apply(text, {{"text", u"A"}});  // has no elements, and so keeps those of the text
    EXPECT_THAT(text.GetAroundElements(), ElementsAre(a_.get(), b_.get(), b_.get(), nullptr));
    // One element in a style is enough to reset all four places. The left, top and right ones from
    // before are gone, although this style doesn't mention them.
    Apply(text, {{"element_bottom", a_}});
    EXPECT_THAT(text.GetAroundElements(), ElementsAre(nullptr, nullptr, nullptr, a_.get()));
    // An element at the start or the end replaces those on the left and on the right.
    Apply(text, {{"element_left", a_}, {"element_end", b_}});
    // The text runs from left to right, so the end is the right side. `a_` is dropped even though
    // the same style names it for the left.
    EXPECT_THAT(text.GetAroundElements(), ElementsAre(nullptr, nullptr, b_.get(), nullptr));
}

TEST_F(StyleRowsTest, ElementReleasedDuringApplyStyleIsNotShown) {
    UIText text;
    auto icon = MakeHostOwned<Element>();
    // The deleter does nothing, so the style refers to the icon without owning it. The icon can
    // then go away while the style still holds its pointer.
    const auto style =
        StyleOf({{"element_top", std::shared_ptr<Element>(icon.get(), [](Element*) {})},
                 {"element_bottom", a_},
                 {"font_variations", u"'wght' 700"}});
    // The icon is released after its row has been applied, and before the elements are shown.
    text.SetFontVariationFunctionCallback([&](const std::u16string&) { icon.reset(); });
    text.ApplyStyle(style);
    // Runs the postponed destruction before the check. The top place must be empty by then and not
    // hold a pointer to the destroyed icon.
    RunTasks();
    EXPECT_THAT(text.GetAroundElements(), ElementsAre(nullptr, nullptr, nullptr, a_.get()));
}

TEST_F(StyleRowsTest, TabIconReplacesOnlyLeftElement) {
    // The icon of a tab belongs to the left and not to the start, so both directions must give the
    // same result. In each, `a_` wins over the "element_left" of the same style, and the other
    // places keep `b_`.
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        UITab tab;
        Apply(tab, {{"layout_direction", direction},
                    {"tab_icon_element", a_},
                    {"element_left", b_},
                    {"element_top", b_},
                    {"element_right", b_}});
        EXPECT_THAT(tab.GetAroundElements(), ElementsAre(a_.get(), b_.get(), b_.get(), nullptr));
    }
}

TEST_F(StyleRowsTest, UpperCaseStaysUntilTextBecomesSingleLine) {
    UIText text;
    // Neither a false "all_uppercase" nor several lines change the conversion of the text.
    Apply(text, {{"text", u"a"}, {"all_uppercase", true}});
    Apply(text, {{"multiple_lines", true}, {"all_uppercase", false}});
    EXPECT_EQ(text.GetDisplayText(), u"A");
    // A text has one conversion at a time. Setting SINGLE_LINE therefore ends the upper case,
    // which the false "all_uppercase" above could not do.
    Apply(text, {{"multiple_lines", false}});
    EXPECT_EQ(text.GetTextConversion(), UIText::ConversionType::SINGLE_LINE);
}

TEST_F(StyleRowsTest, FontRowSetsRegularFontOfFamily) {
    UIText text;
    // The property holds no more than the name of a family. Weight 400 and upright style are what
    // the row adds to it.
    Apply(text, {{"text_font", u"monospace"}});
    EXPECT_EQ(text.GetFont()->GetFamilyName(), "monospace");
    EXPECT_EQ(text.GetFont()->GetWeight(), 400);
    EXPECT_FALSE(text.GetFont()->IsItalic());

    UIEventBadge badge;
    badge.InitEventBadge();
    Apply(badge, {{"count_font", u"serif"}});
    // The number on a badge is shown by its first child, which is a text. The font has to arrive
    // there and not at the badge itself.
    EXPECT_EQ(QorDynamicCast<UIText>(badge.GetChildAt(0))->GetFont()->GetFamilyName(), "serif");
}

// Pairs. ------------------------------------------------------------------------------------------

// Two rows of a pair use the same setter. Each row must keep the value of the other.

TEST_F(StyleRowsTest, PairedLineSpacingRowsKeepValuesOfEachOther) {
    UIText text;
    Apply(text, {{"line_height_num", 2.0}});
    // This style doesn't mention the multiplier, so the row has to read the 2 back from the text.
    // The next Apply checks the same in the other direction.
    Apply(text, {{"additional_line_spacing", 3.0}});
    EXPECT_EQ(text.GetLineSpacingMultiplier(), 2);
    Apply(text, {{"line_height_num", 1.5}});
    EXPECT_EQ(text.GetLineSpacingExtra(), 3);
}

TEST_F(StyleRowsTest, PairedBubbleRowsKeepValuesOfEachOther) {
    UIText text;
    Apply(text, {{"bubble_width", 1},
                 {"bubble_height", 2},
                 {"bubble_left_height", 4},
                 {"bubble_right_width", 5}});
    EXPECT_EQ(text.GetSelectionRightBubbleHeight(), 5);  // square until the height is set
    // Adds the missing half of each pair. The left height of 4 and the right width of 5 were set
    // first and must survive, while 6 replaces the height of 5 that came from the square.
    Apply(text, {{"bubble_left_width", 3}, {"bubble_right_height", 6}});
    EXPECT_THAT(
        (std::array{text.GetBubbleWidth(), text.GetBubbleHeight(),
                    text.GetSelectionLeftBubbleWidth(), text.GetSelectionLeftBubbleHeight(),
                    text.GetSelectionRightBubbleWidth(), text.GetSelectionRightBubbleHeight()}),
        ElementsAre(1, 2, 3, 4, 5, 6));
}

TEST_F(StyleRowsTest, PairedElementRowsKeepValuesOfEachOther) {
    // Takes the widget by forwarding reference, so the calls below can pass temporaries of
    // different classes. The getters are member pointers because their names differ between the
    // classes.
    const auto check = [&](auto&& widget, const char* first, const char* second, auto getFirst,
                           auto getSecond) {
        const auto both = [&] {
            return std::array{std::invoke(getFirst, widget), std::invoke(getSecond, widget)};
        };
        Apply(widget, {{first, a_}, {second, b_}});
        EXPECT_THAT(both(), ElementsAre(a_.get(), b_.get())) << widget.GetClassName();
        // An empty pointer to an element is a value and clears the first place. A property whose
        // value is nullptr itself would be ignored, and `a_` would stay.
        Apply(widget, {{first, std::shared_ptr<Element>()}});
        EXPECT_THAT(both(), ElementsAre(nullptr, b_.get())) << widget.GetClassName();
    };
    const char* top = "top_line_element";
    const char* bottom = "bottom_line_element";
    check(UIPicker(), top, bottom, &UIPicker::GetDisplayedTopElement,
          &UIPicker::GetDisplayedBottomElement);
    check(UIDatePicker(), top, bottom, &UIDatePicker::GetTopLineElement,
          &UIDatePicker::GetBottomLineElement);
    check(UITimePicker(), top, bottom, &UITimePicker::GetTopLineElement,
          &UITimePicker::GetBottomLineElement);
    check(UIPageSliderIndicator(), "normal_element", "selected_element",
          &UIPageSliderIndicator::GetNormalElement, &UIPageSliderIndicator::GetSelectedElement);
}

TEST_F(StyleRowsTest, PairedTabColorRowsKeepValuesOfEachOther) {
    const RgbColor red(255, 0, 0);
    const RgbColor blue(0, 0, 255);
    UITabList tabs;
    Apply(tabs, {{"selected_text_color", red}});
    Apply(tabs, {{"normal_text_color", blue}});
    EXPECT_EQ(tabs.GetSelectedTabTextColor(), red);
    // A default colour is a value like any other and replaces the red. The blue of the other row
    // must not be lost with it.
    Apply(tabs, {{"selected_text_color", RgbColor()}});
    EXPECT_EQ(tabs.GetNormalTabTextColor(), blue);
}

// Widgets. ----------------------------------------------------------------------------------------

// The rows of a style apply in the order of the table, not in that of the style.

TEST_F(StyleRowsTest, SliderLimitsApplyBeforeProgress) {
    // The progress lies beyond the old maximum of 100.
    UISlider slider;
    // The table sets the maximum to 200, then the minimum to 120, and at last the progress. In the
    // order of this style, 150 would be set while the maximum is still 100.
    Apply(slider, {{"progress", 150}, {"min", 120}, {"max", 200}});
    EXPECT_EQ(slider.GetProgress(), 150);
}

TEST_F(StyleRowsTest, PickerWheelModeAppliesBeforeRowCount) {
    // A picker can wrap only if it has more values than rows. "wheel_mode_enabled" comes before
    // "selector_item_num": at that moment, the picker has 4 values, but still 5 rows, and refuses.
    UIPicker picker;
    Apply(picker, {{"selector_item_num", 3},
                   {"wheel_mode_enabled", true},
                   {"value", 13},
                   {"min_value", 10},
                   {"max_value", 13}});
    EXPECT_EQ(picker.GetValue(), 13u);
    // In the end there are 4 values for 3 rows, so wrapping would be possible. The request was
    // refused earlier and is not repeated, which is why the wheel still doesn't wrap. A second
    // Apply of the mode would be needed.
    EXPECT_TRUE(picker.WrappingAllowed());
    EXPECT_FALSE(picker.GetWrapSelectorWheel());
}

TEST_F(StyleRowsTest, TreskMaximumMarginAppliesBeforeMinimum) {
    // The new minimum lies above the old maximum.
    UITreskLayout layout;
    // Gives the layout a known old range of 1 to 2. The next style then has a minimum of 10, which
    // fits only after the maximum has become 20.
    Apply(layout, {{"min_equalize_margin", 1}, {"max_equalize_margin", 2}});
    Apply(layout, {{"min_equalize_margin", 10}, {"max_equalize_margin", 20}});
    EXPECT_EQ(layout.GetMinEqualizeMargin(), 10);
}

TEST_F(StyleRowsTest, FixedRowFindsWheelInNewDateOrder) {
    const struct {
        int order;
        const char* row;
        std::array<bool, 3> fixed;  // for each position of a wheel
    } cases[] = {
        {UIDatePicker::YMD, "year_fixed", {true, false, false}},
        {UIDatePicker::DMY, "year_fixed", {false, false, true}},
        {UIDatePicker::MDY, "month_fixed", {true, false, false}},
        {UIDatePicker::MDY, "day_fixed", {false, true, false}},
        {UIDatePicker::YM, "day_fixed", {false, false, false}},
    };
    for (const auto& [order, row, fixed] : cases) {
        UIDatePicker picker;
        // The style names the fixed wheel before the date order. The row must still find the wheel
        // in the new order, so for DMY the year is at position 2 and not at 0.
        Apply(picker, {{row, true}, {"date_order", order}});
        for (int position = 0; position < 3; ++position) {
            // A fixed wheel is disabled, and this is how the test recognises it. In the order YM
            // there is no day, so "day_fixed" must leave the other wheels enabled.
            EXPECT_EQ(!picker.GetPicker(position)->IsEnabled(), fixed[position]) << order << row;
        }
    }
}

TEST_F(StyleRowsTest, RatingItemsUseOnlyLowByte) {
    UIRating rating;
    // The count becomes 300 - 256 = 44. It is set before the score, although the style names the
    // score first, and 20 is within 44.
    Apply(rating, {{"score", 20.0}, {"rating_items", 300}});
    EXPECT_EQ(rating.GetStarsNum(), 300 % 256);
    EXPECT_EQ(rating.GetRating(), 20);
}

TEST_F(StyleRowsTest, OperableRowMakesRatingAnIndicator) {
    UIRating rating;
    Apply(rating, {{"operable", true}});  // despite its name, forbids changes by the user
    EXPECT_TRUE(rating.IsIndicator());
}

TEST_F(StyleRowsTest, DrawerSidesHaveTheirOwnDisplayMode) {
    using Side = UISlideDrawer::SlideDirection;
    const std::pair<const char*, Side> cases[] = {{"start_display_mode", Side::START},
                                                  {"top_display_mode", Side::TOP},
                                                  {"end_display_mode", Side::END},
                                                  {"bottom_display_mode", Side::BOTTOM}};
    UISlideDrawer drawer;
    // Sets the mode for the whole drawer, so that every side starts with a known value that
    // differs from the one in the rows.
    drawer.SetDisplayMode(UISlideDrawer::DisplayMode::NO_ANIMATION);
    for (const auto& [row, side] : cases) {
        // Checked before this side gets its own mode. It fails if a row of an earlier round has
        // changed more than its own side.
        EXPECT_EQ(drawer.GetDisplayMode(side), UISlideDrawer::DisplayMode::NO_ANIMATION) << row;
        Apply(drawer, {{row, 1}});
        EXPECT_EQ(drawer.GetDisplayMode(side), UISlideDrawer::DisplayMode::WITH_ANIMATION) << row;
    }
}

TEST_F(StyleRowsTest, CountRowsIgnoreNegativeAndLimitLargeValues) {
    const auto check = [](auto&& widget, const char* row, auto get) {
        // A progress bar creates its lines only if they are enabled. The others ignore that.
        Apply(widget, {{row, 3}, {"divider_lines_enabled", true}});
        // The getters return unsigned numbers, in which -1 would be a huge count. The row has to
        // ignore it, so the 3 from before stays.
        Apply(widget, {{row, -1}});
        EXPECT_EQ(std::invoke(get, widget), 3u) << widget.GetClassName();
        // A count this large must end at PART_LIMIT. It is neither ignored like the negative one
        // nor taken as it is.
        Apply(widget, {{row, INT_MAX}});
        EXPECT_EQ(std::invoke(get, widget), PART_LIMIT) << widget.GetClassName();
    };
    check(UIPicker(), "selector_item_num", &UIPicker::GetSelectorWheelItemNum);
    check(UIDatePicker(), "selector_item_num", &UIDatePicker::GetSelectorWheelItemNum);
    check(UITimePicker(), "selector_item_num", &UITimePicker::GetSelectorWheelItemNum);
    check(UIPageSlider(), "page_cache_size", &UIPageSlider::GetOffscreenPageLimit);
    check(UIProgressBar(), "divider_lines_number", &UIProgressBar::GetDividerLinesNumber);
}

TEST_F(StyleRowsTest, RowsWithoutVisibleEffectRequestNoFrame) {
    auto& bar = Add<UIProgressBar>(root_, WHOLE);
    auto& pager = Add<UIPageSlider>(root_, WHOLE);
    auto& view = Add<UIScrollView>(root_, WHOLE);
    auto& drawer = Add<UISlideDrawer>(root_, WHOLE);
    auto& container = Add<UIListContainer>(root_, WHOLE);
    auto& list = Add<UIListComponent>(root_, WHOLE);
    Draw();
    // Every component was just added and has asked for frames. After this, a request can come only
    // from the rows below.
    RunUntilIdle();
    Apply(bar, {{"foreground_alignment", -1}});
    Apply(pager, {{"sliding_enable", false}});
    Apply(drawer, {{"touch_for_close", false}});
    // The three classes have separate tables with the same property name. The style is applied
    // through UIComponent, and must still reach the table of the actual class.
    for (UIComponent* scroller : std::array<UIComponent*, 3>{&view, &container, &list}) {
        Apply(*scroller, {{"rebound_effect", true}});
    }
    EXPECT_FALSE(IsFrameRequested());
    EXPECT_EQ(bar.GetForegroundGravity(), UINT64_MAX);  // -1, unsigned
    EXPECT_FALSE(pager.IsSlidingEnabled() || drawer.IsTouchForClose());
    EXPECT_TRUE(view.GetReboundEffect() && container.GetReboundEffect() && list.GetReboundEffect());
}

TEST_F(StyleRowsTest, MaximumSizeRowsLimitProgressBar) {
    UIProgressBar bar;
    Apply(bar, {{"max_width", 50}, {"max_height", 60}});
    EXPECT_EQ(std::pair(bar.GetMaxWidth(), bar.GetMaxHeight()), std::pair(50, 60));
}

// Lists. ------------------------------------------------------------------------------------------

TEST_F(StyleRowsTest, NewOrientationReloadsListContainerFromStart) {
    auto& squares = Make<Squares>();
    auto& manager = Make<UIDirectionalLayoutManager>();
    auto& list = Add<UIListContainer>(root_, WHOLE);
    list.SetLayoutManager(&manager);
    list.SetProvider(&squares);
    Draw();
    // The first round changes to horizontal and the second one back to vertical, so each of them
    // brings a real change of the orientation.
    for (const int orientation : {0, 1}) {  // horizontal, vertical
        list.ScrollToItem(10);
        Draw();
        RunUntilIdle();
        // Without this the test could pass for nothing: a list that never left its start would
        // also show position 0 after the change.
        ASSERT_NE(list.GetFirstVisiblePosition(), 0u);
        Apply(list, {{"orientation", orientation}});
        Draw();
        EXPECT_EQ(list.GetFirstVisiblePosition(), 0u);
        // The second item is checked because the first lies at (0, 0) in both orientations. One
        // side length to the right or below shows which way the items run.
        EXPECT_EQ(squares.items[1].GetLocationOnScreen(), orientation == 0
                                                              ? Vector2<int>(Squares::SIDE, 0)
                                                              : Vector2<int>(0, Squares::SIDE));
    }
}

TEST_F(StyleRowsTest, ApplyingStyleToListIsLogged) {
    UIListComponent list;
    // The style is empty, so the message can't depend on a property being applied.
    EXPECT_THAT(CaptureLog([&] { Apply(list, {}); }), HasSubstr("UIListComponent:ApplyStyle "));
}

TEST_F(StyleRowsTest, ListRowsAffectOnlyManagerThatIsSetLater) {
    UIListLinearLayoutManager manager;
    UIListComponent list;
    Apply(
        list,
        {{"orientation", 0}, {"reverse_layout", true}, {"load_from_end", true}, {"lane_count", 3}});
    // The manager takes over the values that the list has stored up to now: horizontal, reversed,
    // and loading from the end.
    list.SetListLayoutManager(&manager);
    // Changes the values of the list after the manager has been set. The list then reports
    // orientation 1, while the manager keeps 0 and stays reversed.
    Apply(list, {{"orientation", 1}, {"reverse_layout", false}});
    EXPECT_EQ(manager.GetLayoutOrientation(), 0);  // that of the first Apply
    EXPECT_TRUE(manager.GetReverseLayoutChild() && manager.GetLoadFromEnd());
    EXPECT_EQ(list.GetOrientation(), 1);
    EXPECT_EQ(list.GetLaneCount(), 3);
}

}  // namespace
}  // namespace KIVO::QOR
