/*
 * Renders widgets through different sequences of styles and sizes and compares the pixels of the
 * last frame. A test describes its style as a function from a look number, 0 or 1, to property
 * entries, and passes it to Check, if needed with a step for what the style leaves out. Check
 * turns looks and sizes into steps. GetPixelsAfter runs a sequence of them on a new widget in the
 * shared window and removes the widget again, so the two sides of a comparison can be evaluated in
 * either order.
 */
#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

#include "gtest/gtest.h"
#include "qor/editing/ui_text_field.h"
#include "qor/widget/badge/ui_event_badge.h"
#include "qor/widget/button/ui_checkbox.h"
#include "qor/widget/button/ui_radio_button.h"
#include "qor/widget/button/ui_switch.h"
#include "qor/widget/button/ui_toggle_button.h"
#include "qor/widget/clock/ui_tick_timer.h"
#include "qor/widget/pager/ui_page_slider_indicator.h"
#include "qor/widget/picker/ui_date_picker.h"
#include "qor/widget/picker/ui_time_picker.h"
#include "qor/widget/progress/ui_rating.h"
#include "qor/widget/progress/ui_round_progress_bar.h"
#include "qor/widget/progress/ui_slider.h"
#include "qor/widget/scroll/ui_tab.h"
#include "qor/widget/scroll/ui_tab_list.h"
#include "testing/style_fixture.h"

namespace KIVO::QOR {
namespace {

using Colors::RgbColor;

/// After a change of its style or size, a widget has to look like a new widget that has had this
/// style and size from the start.
class RestyledWidgets : public StyleFixture {
protected:
    // Side of the window and of a newly added widget. The sizes in Check stay below it, so a
    // resized widget is not cut off at the window's edge.
    static constexpr int SIDE = 200;

    RestyledWidgets() : StyleFixture(SIDE, SIDE, /*density=*/1) {}

    // A test has to name the widget type when it calls Check, because the type cannot be deduced
    // from a lambda.
    template <typename Widget>
    using Step = std::function<void(Widget&)>;

    /// Compares widgets that have had another style or size before with new widgets.
    ///
    /// `properties` returns the style of look 0 or 1. Both styles need the same properties, so that
    /// each replaces the other entirely. `prepare` sets up each widget.
    template <typename Widget>
    void Check(
        const std::function<std::vector<Entry>(int look)>& properties,
        const Step<Widget>& prepare = [](Widget&) {}) {
        // The returned step runs after this lambda has ended, so it holds copies of `number` and
        // `properties`. It calls `properties` when it runs, so each run gets newly made elements.
        const auto look = [&](int number) {
            return [=, this](Widget& widget) {
                const auto style = std::make_shared<UIStyle>(u"look");
                for (const Entry& entry : properties(number)) {
                    style->SetPropertyValue(entry.name, entry.value);
                }
                widget.ApplyStyle(style);
                // The local pointer ends with this step, but the frames after it still draw the
                // style's elements.
                styles_.push_back(style);
            };
        };
        const auto size = [](int width, int height) {
            return [=](Widget& widget) {
                widget.SetWidth(width);
                widget.SetHeight(height);
            };
        };
        const std::string name = Widget().GetClassName();

        // 1. The two looks differ, or the comparisons below would prove nothing.
        EXPECT_FALSE(GetPixelsAfter<Widget>({prepare, look(0)}) ==
                     GetPixelsAfter<Widget>({prepare, look(1)}))
            << name << ": both looks show the same";
        // 2. Change the style, then the size, then both.
        for (const int number : {0, 1}) {
            // For number 0, a widget that got look 0 at once is compared with one that was drawn
            // with look 1 before. Comparing with == inside EXPECT_TRUE keeps pixel values out of
            // the failure message.
            EXPECT_TRUE(GetPixelsAfter<Widget>({prepare, look(number)}) ==
                        GetPixelsAfter<Widget>({prepare, look(1 - number), look(number)}))
                << name << " restyled to look " << number;
        }
        // Coming from 120 x 120, the first size shrinks both sides, the second enlarges both, and
        // the third shrinks the width but enlarges the height.
        for (const auto& [width, height] : {std::pair(90, 60), {190, 180}, {60, 190}}) {
            // No look is applied here, so the widgets show their defaults and what `prepare` sets.
            // Both start at 200 x 200, but the second is also drawn at 120 x 120 before `prepare`
            // runs.
            EXPECT_TRUE(GetPixelsAfter<Widget>({prepare, size(width, height)}) ==
                        GetPixelsAfter<Widget>({size(120, 120), prepare, size(width, height)}))
                << name << " resized to " << width << " x " << height;
        }
        // The second widget is fitted to the content of look 1 and drawn so, before look 0
        // arrives. It passes only if the new content is measured again.
        EXPECT_TRUE(
            GetPixelsAfter<Widget>({prepare, size(MATCH_CONTENT, MATCH_CONTENT), look(0)}) ==
            GetPixelsAfter<Widget>({prepare, look(1), size(MATCH_CONTENT, MATCH_CONTENT), look(0)}))
            << name << " restyled and resized to its content";
    }

    // Callers pass 1 - look to get the other colour, so that two parts of a widget swap their
    // colours between the looks.
    static RgbColor ColorOf(int look) {
        return RgbColor::FromArgbInt(look == 0 ? SK_ColorRED : SK_ColorBLUE);
    }

    /// Returns an element with a size of its own.
    static std::shared_ptr<Element> Box(int width, int height, int look) {
        auto box = std::make_shared<ShapeElement>();
        box->SetColor(ColorOf(look));
        box->SetBounds({0, 0, width, height});
        return box;
    }

    /// Returns an element without a size of its own, which fills the place where it is drawn.
    static std::shared_ptr<Element> Fill(int look) {
        auto fill = std::make_shared<ShapeElement>();
        fill->SetColor(ColorOf(look));
        return fill;
    }

private:
    /// Adds a new widget and runs the steps on it, with a frame after each. Returns the pixels of
    /// the window at the end.
    template <typename Widget>
    std::vector<uint32_t> GetPixelsAfter(std::initializer_list<Step<Widget>> steps) {
        // The reference stays valid until the widget is removed below, so the steps may change the
        // widget in place.
        auto& widget = Add<Widget>(root_, {0, 0, SIDE, SIDE});
        for (const Step<Widget>& step : steps) {
            // The frame after each step makes the widget show its intermediate state. Without it,
            // a later step could replace properties that were never drawn, and leftovers would go
            // unnoticed.
            step(widget);
            Draw();
        }
        RunUntilIdle();
        Paint(root_, SK_ColorWHITE);  // redraws the whole window
        Draw();
        // The next call adds its widget at the same place, so this one has to go first. The pixels
        // come from the frame drawn just before.
        root_.RemoveComponent(&widget);
        return received.last.pixels;
    }

    std::vector<std::shared_ptr<UIStyle>> styles_;  // keeps the elements that the widgets show
};

TEST_F(RestyledWidgets, RestyledBarsLookLikeNewBars) {
    // Look 0 has a blue progress element on a red background, and look 1 the reverse. The progress
    // is 40 or 60, below the vice progress of 80 in both looks.
    const auto bar = [](int look) -> std::vector<Entry> {
        return {{"progress", 40 + look * 20},
                {"vice_progress", 80},
                {"progress_width", 24 + look * 4},
                {"background_instruct_element", Fill(look)},
                {"progress_element", Fill(1 - look)},
                {"vice_progress_element", Fill(look)},
                {"progress_hint_text", look == 0 ? u"One" : u"Two"},
                {"progress_hint_text_size", 20 + look * 10}};
    };
    const auto slider = [&](int look) {
        std::vector<Entry> entries = bar(look);
        entries.emplace_back("thumb_element", Box(30 + look * 10, 30, look));
        return entries;
    };
    Check<UIProgressBar>(bar);
    Check<UISlider>(slider);
    // The orientation is not among the style's entries, so the preparing step sets it, before any
    // look is applied.
    Check<UISlider>(slider, [](UISlider& it) { it.SetOrientation(UISlider::VERTICAL); });
    // The number of divider lines is 4 in both looks, but only look 0 enables them. So one
    // restyling has to remove the lines and the other has to bring them back.
    Check<UIProgressBar>([](int look) -> std::vector<Entry> {
        return {{"progress", 40},
                {"progress_width", 12 + look * 20},
                {"progress_color", ColorOf(look)},
                {"divider_lines_enabled", look == 0},
                {"divider_lines_number", 4}};
    });
    // The whole range covers 180 degrees in look 0 and 270 in look 1. With 4 dashes to a full
    // turn, look 0 repeats its dash every 90 degrees, while the arcs of look 1 are solid.
    Check<UIRoundProgressBar>([](int look) -> std::vector<Entry> {
        return {{"progress", 40},
                {"progress_width", 12 + look * 20},
                {"progress_color", ColorOf(look)},
                {"max_angle", 180.0 + look * 90},
                {"divider_lines_enabled", look == 0},
                {"divider_lines_number", 4}};
    });
    // The looks differ only in the number of items, 4 or 5. The score stays 2, so the additional
    // item is an unfilled one.
    Check<UIRating>(
        [](int look) -> std::vector<Entry> {
            return {{"rating_items", 4 + look}, {"score", 2.0}};
        },
        [this](UIRating& it) {
            // The first star is red and becomes the filled element, and the second is blue and
            // becomes the unfilled one.
            for (const int i : {0, 1}) {
                auto& star = Make<ShapeElement>();
                star.SetColor(ColorOf(i));
                star.SetBounds({0, 0, 20, 20});
                i == 0 ? it.SetFilledElement(&star) : it.SetUnfilledElement(&star);
            }
        });
}

TEST_F(RestyledWidgets, RestyledButtonsLookLikeNewButtons) {
    // If a marked button takes text_color_on, the text is red in both looks: look 0 is marked and
    // its "on" colour is red, look 1 is unmarked and its "off" colour is red. A colour left over
    // from the other look would show as blue.
    const auto button = [](int look) -> std::vector<Entry> {
        return {{"text_size", 20 + look * 15},
                {"text_color_on", ColorOf(look)},
                {"text_color_off", ColorOf(1 - look)},
                {"marked", look == 0},
                {"padding", 4 + look * 6}};
    };
    // Returns the properties above together with these, whose values are texts or elements.
    const auto buttonWith = [&](std::vector<std::string> names) {
        // Copies `names`, a parameter that is gone when Check calls the returned function.
        return [=](int look) {
            std::vector<Entry> entries = button(look);
            for (const std::string& name : names) {
                // The prefix decides the type of the value, so the name of an element property
                // passed here must not begin with "text".
                if (name.starts_with("text")) {
                    entries.emplace_back(name, look == 0 ? u"One" : u"Another");
                } else {
                    // Look 0 has an element with its own size and look 1 one without, so a size
                    // kept from look 0 would show after the change.
                    entries.emplace_back(name, look == 0 ? Box(30, 20, 0) : Fill(1));
                }
            }
            return entries;
        };
    };
    Check<UICheckbox>(buttonWith({"text", "check_element"}));
    Check<UIRadioButton>(buttonWith({"text", "check_element"}));
    Check<UIToggleButton>(buttonWith({"text_state_on", "text_state_off"}));
    Check<UISwitch>(
        buttonWith({"text_state_on", "text_state_off", "track_element", "thumb_element"}));
    // Without a track and a thumb element, the switch has to draw itself from its defaults.
    Check<UISwitch>(buttonWith({"text_state_on", "text_state_off"}));
}

TEST_F(RestyledWidgets, RestyledPickersLookLikeNewPickers) {
    // The number of items is odd in both looks, 3 or 5, which leaves one in the middle with as
    // many above as below.
    const auto wheel = [](int look) -> std::vector<Entry> {
        return {{"normal_text_size", 12 + look * 6},
                {"selected_text_size", 20 + look * 6},
                {"normal_text_color", ColorOf(look)},
                {"selected_text_color", ColorOf(1 - look)},
                {"selected_text_background", look == 0 ? Box(30, 20, 0) : Fill(1)},
                {"selected_normal_text_margin_ratio", 1.0 + look},
                {"shader_color", ColorOf(look)},
                {"top_line_element", Box(100, 2 + look * 2, look)},
                {"bottom_line_element", Box(100, 2 + look * 2, look)},
                {"selector_item_num", 3 + look * 2}};
    };
    Check<UIPicker>(wheel);
    // The day is fixed in both looks, but the month only in look 0, so changing to look 1 has to
    // release it.
    Check<UIDatePicker>([&](int look) {
        std::vector<Entry> entries = wheel(look);
        entries.emplace_back("date_order", look);
        entries.emplace_back("day_fixed", true);
        entries.emplace_back("month_fixed", look == 0);
        entries.emplace_back("operated_text_color", ColorOf(look));
        return entries;
    });
    // The hour is above 12, so the 24-hour mode of look 0 and the other mode of look 1 have
    // different ways to write it.
    Check<UITimePicker>([&](int look) {
        std::vector<Entry> entries = wheel(look);
        entries.emplace_back("mode_24_hour", look == 0);
        entries.emplace_back("hour", 14);
        return entries;
    });
}

TEST_F(RestyledWidgets, RestyledTextsTabsAndBadgesLookNew) {
    const auto text = [](int look) -> std::vector<Entry> {
        return {{"text", look == 0 ? u"One" : u"Another text"},
                {"text_size", 20 + look * 15},
                {"padding", 4 + look * 6},
                {"multiple_lines", look == 0}};
    };
    Check<UIText>(text);
    Check<UITextField>(text);
    Check<UITabList>(
        [](int look) -> std::vector<Entry> {
            return {{"normal_text_color", ColorOf(look)},
                    {"selected_text_color", ColorOf(1 - look)},
                    {"text_size", 14 + look * 6},
                    {"tab_length", 50 + look * 20},
                    {"tab_margin", 4 + look * 4},
                    {"fixed_mode", look == 0},
                    {"selected_tab_indicator_color", ColorOf(look)},
                    {"selected_tab_indicator_height", 4 + look * 4},
                    {"tab_indicator_type", 1 + look}};
        },
        [this](UITabList& it) {
            // Each tab goes to the index GetTabCount(), which is the end, so the order is A, Long,
            // C.
            for (const char16_t* name : {u"A", u"Long", u"C"}) {
                auto& tab = Make<UITab>();
                tab.SetText(name);
                it.AddTab(&tab, it.GetTabCount());
            }
            // Selects the middle tab, "Long", once all tabs exist. It has an unselected neighbour
            // on both sides, so both text colours are in use.
            it.SelectTab(it.GetTabAt(1));
        });
    Check<UIEventBadge>(
        [](int look) -> std::vector<Entry> {
            // The maximum is 999 in look 0 and 99 in look 1. So the count 7 stays within its
            // maximum, while 123 exceeds it.
            return {{"count", look == 0 ? 7 : 123},
                    {"max_count", 999 - look * 900},
                    {"mode", static_cast<int>(UIEventBadge::ModeState::COUNT)},
                    {"count_size", 14 + look * 10},
                    {"count_color", ColorOf(look)},
                    {"lr_padding", 6 + look * 10}};
        },
        [](UIEventBadge& it) {
            it.InitEventBadge();
            it.SetCountFormat(u"7");  // the text for the count, which the host would format
        });
}

}  // namespace
}  // namespace KIVO::QOR
