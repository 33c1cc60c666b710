/*
 * Compares how controls look and which of their components are enabled when a change comes before
 * or after disabling. Each test collects named changes, partly from templates that related
 * controls share, and passes them to Check. Check runs every sequence of steps through
 * GetLookAfter, which uses a new control each time, so no sequence inherits state from another.
 * Changes that need an element take it from Signal, whose colour tells which state has reached it.
 */
#include <functional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "qor/editing/ui_text_field.h"
#include "qor/element/state_element.h"
#include "qor/element/ui_state_color.h"
#include "qor/widget/button/ui_checkbox.h"
#include "qor/widget/button/ui_radio_button.h"
#include "qor/widget/button/ui_switch.h"
#include "qor/widget/button/ui_toggle_button.h"
#include "qor/widget/picker/ui_date_picker.h"
#include "qor/widget/picker/ui_time_picker.h"
#include "qor/widget/progress/ui_rating.h"
#include "qor/widget/progress/ui_slider.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {

namespace {

const Colors::RgbColor RED = Colors::RgbColor::FromArgbInt(SK_ColorRED);
const Colors::RgbColor BLACK = Colors::RgbPalette::Black();

/// A change has the same effect before and after a control is disabled. Once the control is enabled
/// again, it looks as if it had never been disabled.
class DisabledControlsTest : public InputFixture {
protected:
    /// Each change has a name and a function that makes it.
    template <typename Control>
    using Changes = std::vector<std::pair<const char*, std::function<void(Control&)>>>;

    /// Expects that each change looks the same whether it is made before or after the control is
    /// disabled. A change to a disabled control must also show once that is enabled again.
    template <typename Control>
    void Check(const Changes<Control>& changes) {
        const std::function<void(Control&)> disable = [](Control& it) { it.SetEnabled(false); };
        const std::function<void(Control&)> enable = [](Control& it) { it.SetEnabled(true); };
        for (const auto& [name, change] : changes) {
            // A temporary control supplies the class name, so that a failure names both the
            // control and the change.
            const std::string description = Control().GetClassName() + ", " + name;
            // EXPECT_EQ would print all pixels.
            EXPECT_TRUE(GetLookAfter<Control>({disable, change}) ==
                        GetLookAfter<Control>({change, disable}))
                << description;
            // The second sequence never disables the control, so a change that got lost, or a
            // disabled colour that stayed behind, makes the two differ.
            EXPECT_TRUE(GetLookAfter<Control>({disable, change, enable}) ==
                        GetLookAfter<Control>({change}))
                << description << ", enabled again";
        }
    }

    /// Makes an element that shows the state of its component: gray if disabled, green if checked,
    /// and otherwise red.
    Element* Signal() {
        StateElement& signal = Make<StateElement>();
        // The order counts because the masks overlap: a button that is both disabled and checked
        // fits all three, and has to be gray. The first entry names std::pair so that the type of
        // the list can be deduced; the braced entries convert to it.
        for (const auto& [mask, color] :
             {std::pair(UIComponentStateMask{.required = STATE_DISABLED}, SK_ColorGRAY),
              {{.required = STATE_CHECKED}, SK_ColorGREEN},
              {UIComponentStateMask::ANY_STATE, SK_ColorRED}}) {
            ShapeElement& shape = Make<ShapeElement>();
            shape.SetColor(Colors::RgbColor::FromArgbInt(color));
            signal.AddState(mask, &shape);
        }
        // UIAbsButton sizes its box by these bounds: the box gets 20 by 20, and GetBoxSize keeps a
        // width of 40 free. Without bounds, the box would be a square of half the text size.
        signal.SetBounds({0, 0, 20, 20});
        return &signal;
    }

    template <typename Control>
    Changes<Control> TextChanges() {
        // The lambdas call Signal when the step runs, so each run gets an element of its own. The
        // hint change first empties the text that GetLookAfter has set, since a hint stands in for
        // missing text.
        return {
            {"text", [](Control& it) { it.SetText(u"New"); }},
            {"hint", [](Control& it) { it.SetText(u""), it.SetHint(u"Hint"); }},
            {"red", [](Control& it) { it.SetTextColor(RED); }},
            {"colours", SetTextColors<Control>},
            {"size", [](Control& it) { it.SetTextSize(60), it.SetWidth(150); }},
            {"background", [this](Control& it) { it.SetBackground(Signal()); }},
            {"icon",
             [this](Control& it) {
                 it.SetAroundElements(Signal(), /*top=*/nullptr, /*right=*/nullptr,
                                      /*bottom=*/nullptr);
             }},
        };
    }

    template <typename Button>
    void CheckButton() {
        Changes<Button> changes = TextChanges<Button>();
        // Colour and state are set in both orders because SetChecked calls Update: in UIAbsButton,
        // checking after SetTextColor(RED) brings back the black of textColorOn_, whereas red set
        // after checking stays. SetTextColorOn(RED) differs again, as it stores red for the
        // disabled state too.
        changes.insert(
            changes.end(),
            {{"checked", [](Button& it) { it.SetChecked(true); }},
             {"unchecked", [](Button& it) { it.SetChecked(true), it.SetChecked(false); }},
             {"red, checked", [](Button& it) { it.SetTextColor(RED), it.SetChecked(true); }},
             {"checked, red", [](Button& it) { it.SetChecked(true), it.SetTextColor(RED); }},
             {"colours, checked", [](Button& it) { SetTextColors(it), it.SetChecked(true); }},
             {"red on", [](Button& it) { it.SetTextColorOn(RED), it.SetChecked(true); }},
             {"red off", [](Button& it) { it.SetTextColorOff(RED), it.SetChecked(true); }},
             {"element", [this](Button& it) { it.SetButtonElement(Signal()); }}});
        Check(changes);
    }

    template <typename Slider>
    Changes<Slider> SliderChanges() {
        // The colour and the element of the bar come with a progress of 40, to give the bar a
        // length in which they can show.
        return {
            {"progress", [](Slider& it) { it.SetProgress(40); }},
            {"colour", [](Slider& it) { it.SetProgress(40), it.SetProgressColor(RED); }},
            {"bar", [this](Slider& it) { it.SetProgress(40), it.SetProgressElement(Signal()); }},
            {"back", [this](Slider& it) { it.SetBackElement(Signal()); }},
            {"thumb", [this](Slider& it) { it.SetThumbElement(Signal()); }},
            {"size", [](Slider& it) { it.SetWidth(150); }},
        };
    }

    template <typename Picker>
    Changes<Picker> PickerChanges() {
        return {
            {"colours", [](Picker& it) { it.SetNormalTextColor(BLACK); }},
            {"selected colour", [](Picker& it) { it.SetSelectedTextColor(RED); }},
            {"background", [this](Picker& it) { it.SetSelectedTextBackground(Signal()); }},
            {"more rows", [](Picker& it) { it.SetSelectorWheelItemNum(7); }},
            {"size", [](Picker& it) { it.SetSelectedTextSize(60), it.SetWidth(150); }},
        };
    }

private:
    /// Adds a new control and runs the steps on it, with a frame after each. Returns which of its
    /// components are enabled, and the pixels of the window.
    template <typename Control>
    std::pair<std::string, std::vector<uint32_t>> GetLookAfter(
        std::initializer_list<std::function<void(Control&)>> steps) {
        auto& control = Add<Control>(root_, {0, 0, 200, 200});
        // This must be decided at compile time: with a plain if, SetText would have to exist in
        // every Control, even in those that are not a UIText.
        if constexpr (std::is_base_of_v<UIText, Control>) {
            control.SetText(u"Text");
        }
        // The steps thus meet a control that has been drawn already. With a frame after each step
        // as well, disable, change and enable take effect one by one instead of merging into a
        // single frame.
        Draw();
        for (const auto& step : steps) {
            step(control);
            Draw();
        }
        // The compared sequences end in different steps, so their last frames could cover
        // different parts of the window.
        Paint(root_, SK_ColorWHITE);  // redraws the whole window
        Draw();
        std::string enabled;
        AppendEnabled(control, enabled);
        // No Draw follows, so received.last still holds the frame that shows the control.
        root_.RemoveComponent(&control);
        return {enabled, received.last.pixels};
    }

    /// Appends a sign for the component, and then for all components in it: + for an enabled one,
    /// or else -.
    static void AppendEnabled(UIComponent& component, std::string& text) {
        text += component.IsEnabled() ? '+' : '-';
        // Parents come before their children: an enabled container with one enabled and one
        // disabled child gives "++-". The text also differs if a change leaves another number of
        // components.
        if (auto* container = QorDynamicCast<UIComponentContainer>(&component)) {
            container->ForEachChild([&](UIComponent& child) { AppendEnabled(child, text); });
        }
    }

    template <typename Control>
    static void SetTextColors(Control& control) {
        // Text that is not checked turns from red to yellow when disabled, and must be red once
        // enabled again. Disabled comes first, as in Signal, for a button that is also checked.
        UIStateColor colors;
        colors.AddState({.required = STATE_DISABLED}, static_cast<int>(SK_ColorYELLOW));
        colors.AddState({.required = STATE_CHECKED}, static_cast<int>(SK_ColorGREEN));
        colors.AddState(UIComponentStateMask::ANY_STATE, static_cast<int>(SK_ColorRED));
        control.SetTextColor(&colors);
    }
};

TEST_F(DisabledControlsTest, DisabledTextsTakeChanges) {
    Check(TextChanges<UIText>());
    Check(TextChanges<UITextField>());
}

TEST_F(DisabledControlsTest, DisabledButtonsTakeChanges) {
    CheckButton<UICheckbox>();
    CheckButton<UIRadioButton>();
    CheckButton<UIToggleButton>();
    CheckButton<UISwitch>();
}

TEST_F(DisabledControlsTest, DisabledSlidersTakeChanges) {
    Changes<UISlider> changes = SliderChanges<UISlider>();
    changes.emplace_back("step buttons", [this](UISlider& it) {
        // No step taps these buttons, so they need no callback.
        it.SetIncreaseButton(Signal(), /*callback=*/nullptr);
        it.SetDecreaseButton(Signal(), /*callback=*/nullptr);
    });
    Check(changes);
}

TEST_F(DisabledControlsTest, DisabledRatingsTakeChanges) {
    Changes<UIRating> changes = SliderChanges<UIRating>();
    changes.emplace_back("stars", [this](UIRating& it) {
        it.SetFilledElement(Signal());
        it.SetUnfilledElement(Signal());
        it.SetRating(2);
    });
    Check(changes);
}

TEST_F(DisabledControlsTest, DisabledPickersTakeChanges) {
    Changes<UIPicker> changes = PickerChanges<UIPicker>();
    changes.emplace_back("value", [](UIPicker& it) { it.SetValue(5); });
    Check(changes);
}

TEST_F(DisabledControlsTest, DisabledDatePickersTakeChanges) {
    Changes<UIDatePicker> changes = PickerChanges<UIDatePicker>();
    changes.insert(changes.end(), {{"date", [](UIDatePicker& it) { it.UpdateDate(2011, 3, 4); }},
                                   {"fixed day, moved", [](UIDatePicker& it) {
                                        // The day's position is looked up and fixed before the
                                        // order of the columns changes, so the order of these
                                        // calls matters.
                                        it.SetPickerFixed(true, it.GetDayPosition());
                                        it.SetDateOrder(UIDatePicker::DMY);
                                    }}});
    Check(changes);
}

TEST_F(DisabledControlsTest, DisabledTimePickersTakeChanges) {
    Changes<UITimePicker> changes = PickerChanges<UITimePicker>();
    // Each of these changes leaves the 24-hour mode first; hour 13 then has to appear as 1 in the
    // afternoon.
    changes.insert(changes.end(),
                   {{"12 hours", [](UITimePicker& it) { it.Set24Hour(false); }},
                    {"afternoon", [](UITimePicker& it) { it.Set24Hour(false), it.SetHour(13); }},
                    {"mornings only", [](UITimePicker& it) {
                         it.Set24Hour(false);
                         // With 9 as the last hour, no time after noon is left to choose.
                         it.SetRange({.endHour = 9});
                     }}});
    Check(changes);
}

}  // namespace

}  // namespace KIVO::QOR
