#include <array>
#include <memory>
#include <string>

#include "qor/device/barrierfree_records.h"
#include "qor/element/ui_state_color.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/ui_stack_layout.h"
#include "qor/text/ui_text_layer.h"
#include "qor/widget/button/ui_checkbox.h"
#include "qor/widget/button/ui_radio_button.h"
#include "qor/widget/button/ui_radio_container.h"
#include "qor/widget/button/ui_switch.h"
#include "qor/widget/button/ui_toggle_button.h"
#include "testing/box_paint.h"
#include "testing/capture_log.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {

namespace {

using IntRect = RectT<int>;
using testing::HasSubstr;

const Colors::RgbColor RED = Colors::RgbColor::FromArgbInt(SK_ColorRED);
const Colors::RgbColor GREEN = Colors::RgbColor::FromArgbInt(SK_ColorGREEN);

class ButtonTest : public InputFixture {
protected:
    /// Adds a button with a text size of 20. Each A of its text is 10 wide, and is drawn as a
    /// rectangle over the first 8 of that. The button notes "on" and "off" when its state changes.
    template <typename Button>
    Button& AddButton(const IntRect& frame) {
        Button& button = Add<Button>(root_, frame);
        button.GetTextLayer()->GetPaintRef() = Testing::MakeBoxPaint();
        // The new paint has lost the alignment, which the button still knows.
        button.GetTextLayer()->SetTextAlignment(button.GetTextAlignment());
        button.UpdatePaint();
        button.SetTextSize(20);
        button.SetOnCheckedStateChangedCallback(
            [](UIAbsButton*, bool checked) { Note(checked ? "on" : "off"); });
        Draw();
        return button;
    }

    IntRect BoxOf(const UIAbsButton& button) {
        Draw();
        return button.GetBoxLayer()->GetRect();
    }
    /// The thumb of a switch is its box.
    IntRect ThumbOf(const UISwitch& button) { return BoxOf(button); }

    /// Returns the lowest x at which row `y` of the window has this colour, or -1.
    int FirstX(SkColor color, int y) {
        Draw();
        for (int x = 0; x < root_.GetWidth(); ++x) {
            if (received.At(x, y) == color) {
                return x;
            }
        }
        return -1;
    }

    /// Adds a checkbox with a text. Positions in it count from the padding, within which the
    /// content is 190 wide and 50 high.
    UICheckbox& AddPaddedCheckbox() {
        auto& checkbox = AddButton<UICheckbox>({0, 0, 200, 60});
        checkbox.SetText(u"A");
        checkbox.SetPadding(4, 6, 6, 4);
        return checkbox;
    }

    /// Gives the button a text, a padding of 3 above and 4 below, and an element for the box that
    /// is 72 high.
    void AddHighBox(UIAbsButton& button) {
        auto& element = Make<ShapeElement>();
        element.SetBounds({0, 0, 10, 72});
        button.SetText(u"A");
        button.SetButtonElement(&element);
        button.SetPadding(0, 3, 0, 4);
    }

    std::array<UIAbsButton*, 4> AddButtonOfEachKind() {
        const IntRect frame{0, 0, 100, 40};
        return {&AddButton<UICheckbox>(frame), &AddButton<UIRadioButton>(frame),
                &AddButton<UIToggleButton>(frame), &AddButton<UISwitch>(frame)};
    }

    /// Adds a switch whose track reaches from x = 50 to 190, with a thumb of 40 x 40 pixels.
    UISwitch& AddPaddedSwitch() {
        auto& button = AddButton<UISwitch>({0, 0, 200, 100});
        button.SetPadding(50, 50, 10, 10);
        button.SetThumbSize(40, 40);
        Draw();
        return button;
    }

    /// Puts the finger down at `point`, and moves it horizontally to `end`, pixel by pixel.
    void DragTo(TouchPlayer::Point point, float end) {
        touch_.Down(point);
        while (point.x != end) {
            point.x += end > point.x ? 1 : -1;
            touch_.Move(point);
        }
    }
};

TEST_F(ButtonTest, TapCallsListenersBeforeTextColorChanges) {
    auto& checkbox = AddButton<UICheckbox>({0, 0, 100, 40});
    checkbox.SetTextColorOn(RED);
    checkbox.SetOnClickCallback(
        [&](UIComponent*) { Note(checkbox.IsChecked() ? "late click" : "click"); });
    checkbox.SetGroupCallback([&](uint64_t id) {
        EXPECT_EQ(id, checkbox.GetUniqueId());
        Note(checkbox.GetTextColor() == RED ? "late group" : "group");
    });

    touch_.Tap({50, 20});
    checkbox.SetChecked(true);  // changes nothing: the tap has checked the box
    EXPECT_EQ(TakeEvents(), "click, on, group");
    EXPECT_EQ(checkbox.GetTextColor(), RED);
    Draw();
    EXPECT_EQ(received.At(50, 20), SK_ColorBLACK);  // without a text the box is in the middle
}

TEST_F(ButtonTest, BoxIsAtStartOfText) {
    UICheckbox& checkbox = AddPaddedCheckbox();
    checkbox.SetTextSize(40);  // so the box is 20 wide, with a gap of 10 on each side
    EXPECT_EQ(BoxOf(checkbox), IntRect(10, 15, 20, 20));
    EXPECT_EQ(checkbox.GetTextContentRect(), IntRect(40, 0, 150, 50));

    checkbox.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ(BoxOf(checkbox), IntRect(160, 15, 20, 20));
    EXPECT_EQ(checkbox.GetTextContentRect(), IntRect(0, 0, 150, 50));
}

TEST_F(ButtonTest, BoxHasSizeOfItsElement) {
    UICheckbox& checkbox = AddPaddedCheckbox();
    checkbox.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();  // with the default box
    auto& element = Make<ShapeElement>();
    element.SetBounds({0, 0, 30, 44});
    checkbox.SetButtonElement(&element);
    // The gap on each side is half as wide as the element: 190 - 15 - 30.
    EXPECT_EQ(BoxOf(checkbox), IntRect(145, 3, 30, 44));
    EXPECT_EQ(checkbox.GetCompoundElementStartHeight(), 44);
}

TEST_F(ButtonTest, BoxDisappearsWithItsElement) {
    UICheckbox& checkbox = AddPaddedCheckbox();
    auto element = std::make_unique<ShapeElement>();
    element->SetBounds({0, 0, 30, 44});
    checkbox.SetButtonElement(element.get());
    Draw();
    element.reset();
    checkbox.RequestLayout();
    EXPECT_EQ(BoxOf(checkbox).width, 0);
    EXPECT_EQ(checkbox.GetTextContentRect().width, 190);
}

TEST_F(ButtonTest, AutomaticTextSizeLeavesRoomForBox) {
    auto& checkbox = AddButton<UICheckbox>({0, 0, 200, 60});
    checkbox.SetText(u"AAAAAAAA");
    checkbox.SetAutoFontSize(true, /*userSizeFirst=*/false);
    Draw();
    const int size = checkbox.GetTextSize();
    EXPECT_LE(checkbox.GetTextWidth(), checkbox.GetTextContentRect().width);
    // Another layout finds the same size.
    checkbox.RequestLayout();
    Draw();
    EXPECT_EQ(checkbox.GetTextSize(), size);
}

TEST_F(ButtonTest, AutomaticTextSizeIgnoresPreviousSize) {
    std::vector<int> sizes;
    for (const int previousSize : {5, 60, 180, 300}) {
        auto& checkbox = AddButton<UICheckbox>({0, 0, 200, 60});
        checkbox.SetText(u"AAAA");
        checkbox.SetTextSize(previousSize);
        checkbox.SetAutoFontSize(true, /*userSizeFirst=*/false);
        Draw();
        sizes.push_back(checkbox.GetTextSize());
    }
    EXPECT_THAT(sizes, testing::Each(sizes[0]));
}

TEST_F(ButtonTest, LineOfTextStartsBesideBox) {
    auto& checkbox = AddButton<UICheckbox>({0, 0, 200, 60});
    checkbox.SetTextSize(20);
    checkbox.SetText(u"A");
    checkbox.SetTextAlignment(UIText::ALIGN_LEFT | UIText::ALIGN_VERTICAL_CENTER);
    checkbox.SetPadding(4, 0, 6, 0);
    // From left to right, the box takes 20 pixels between the padding and the text.
    for (const auto& [direction, x] :
         {std::pair(LAYOUT_DIRECTION_LTR, 24), {LAYOUT_DIRECTION_RTL, 4}}) {
        checkbox.SetLayoutDirection(direction);
        Draw();
        Rect line;
        checkbox.GetBoundingRect(/*line=*/0, line);
        EXPECT_EQ(line.x, x);
        EXPECT_EQ(FirstX(SK_ColorBLACK, 30), x);
    }
}

TEST_F(ButtonTest, ButtonWithContentHeightIncludesBox) {
    ShapeElement& icon = Make<ShapeElement>();
    icon.SetBounds({0, 0, 10, 15});
    const IntRect frame{0, 0, MATCH_CONTENT, MATCH_CONTENT};
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        root_.SetLayoutDirection(direction);
        for (UIAbsButton* button : std::initializer_list<UIAbsButton*>{
                 &AddButton<UICheckbox>(frame), &AddButton<UIRadioButton>(frame)}) {
            // The box is 72 high, the paddings add 7, and the icons above and below 15 each.
            AddHighBox(*button);
            EXPECT_EQ(BoxOf(*button).y, 0);
            EXPECT_EQ(button->GetHeight(), 72 + 7);
            button->SetAroundElements(/*left=*/nullptr, &icon, /*right=*/nullptr, &icon);
            EXPECT_EQ(BoxOf(*button).y, 15);
            EXPECT_EQ(button->GetHeight(), 15 + 72 + 15 + 7);
            // With a line cut off, the alignment moves the text up or down, but not the box.
            button->SetMultipleLine(true, /*updateConversion=*/true);
            button->SetText(u"A\nA");
            button->SetMaxLines(1);
            for (const unsigned alignment :
                 {UIText::ALIGN_VERTICAL_CENTER, UIText::ALIGN_TOP, UIText::ALIGN_BOTTOM}) {
                button->SetTextAlignment(alignment);
                EXPECT_EQ(BoxOf(*button).y, 15);
                EXPECT_EQ(button->GetHeight(), 15 + 72 + 15 + 7);
            }
        }
    }
}

TEST_F(ButtonTest, IndicatorOfToggleButtonIgnoresBoundsOfItsElement) {
    auto& toggle = AddButton<UIToggleButton>({0, 0, MATCH_CONTENT, MATCH_CONTENT});
    AddHighBox(toggle);
    Draw();
    EXPECT_LT(toggle.GetHeight(), 40);
}

TEST_F(ButtonTest, CheckboxCopiesColorsFromStateColor) {
    auto& checkbox = AddButton<UICheckbox>({0, 0, 100, 40});
    checkbox.SetTextColorOff(GREEN);
    UIStateColor colors;
    colors.AddState({.required = STATE_CHECKED}, static_cast<int>(SK_ColorRED));

    checkbox.SetTextColor(&colors);
    checkbox.SetTextColor(nullptr);             // is ignored
    EXPECT_EQ(checkbox.GetTextColor(), GREEN);  // `colors` has none for an unchecked box
    checkbox.Toggle();
    EXPECT_EQ(checkbox.GetTextColor(), RED);
}

TEST_F(ButtonTest, CheckboxSavesAndRestoresItsState) {
    auto& checkbox = AddButton<UICheckbox>({0, 0, 100, 40});
    SaveStateMap state;
    checkbox.Toggle();
    checkbox.OnRestoreState(state);  // changes nothing: no state was saved
    checkbox.OnSaveState(state);
    checkbox.Toggle();
    checkbox.OnSaveState(state);  // keeps the entry that was saved first
    checkbox.OnRestoreState(state);
    EXPECT_EQ(TakeEvents(), "on, off, on");
    EXPECT_TRUE(state.contains("UICheckbox_isChecked"));

    checkbox.OnRestoreState({{"UICheckbox_isChecked", SaveStateValue(0)}});  // no boolean
    EXPECT_TRUE(checkbox.IsChecked());
}

TEST_F(ButtonTest, ChangeOfStateReplacesTextColor) {
    const Colors::RgbColor blue = Colors::RgbColor::FromArgbInt(SK_ColorBLUE);
    for (UIAbsButton* button : AddButtonOfEachKind()) {
        SCOPED_TRACE(button->GetClassName());
        button->SetTextColorOn(RED);
        button->SetTextColorOff(GREEN);
        for (const bool checked : {true, false, true}) {
            button->SetTextColor(blue);
            EXPECT_EQ(button->GetTextColor(), blue);
            button->SetChecked(checked);
            EXPECT_EQ(button->GetTextColor(), checked ? RED : GREEN);
        }
        EXPECT_EQ(button->GetTextColorOn(), RED);
        EXPECT_EQ(button->GetTextColorOff(), GREEN);
    }
}

TEST_F(ButtonTest, OnlyCheckboxKeepsStateColorWhenStateChanges) {
    UIStateColor colors;
    colors.AddState(UIComponentStateMask::ANY_STATE, static_cast<int>(SK_ColorRED));
    for (UIAbsButton* button : AddButtonOfEachKind()) {
        SCOPED_TRACE(button->GetClassName());
        button->SetTextColorOff(GREEN);
        button->SetChecked(true);
        button->SetTextColor(&colors);
        button->SetChecked(false);
        const bool isCheckbox = button->GetClassName() == "UICheckbox";
        EXPECT_EQ(button->GetTextColor(), isCheckbox ? RED : GREEN);
    }
}

TEST_F(ButtonTest, DisabledCheckboxKeepsDisabledColorWhenChecked) {
    auto& checkbox = AddButton<UICheckbox>({0, 0, 100, 40});
    checkbox.SetEnabled(false);
    const Colors::RgbColor disabledColor = checkbox.GetTextColor();
    EXPECT_NE(disabledColor, Colors::RgbPalette::Black());

    checkbox.SetTextColorOn(Colors::RgbPalette::Black());
    checkbox.SetChecked(true);
    EXPECT_EQ(checkbox.GetTextColor(), disabledColor);

    checkbox.SetEnabled(true);
    EXPECT_EQ(checkbox.GetTextColor(), Colors::RgbPalette::Black());
}

TEST_F(ButtonTest, ToggleButtonShowsStateSetByListener) {
    auto& toggle = AddButton<UIToggleButton>({0, 0, 200, 100});
    EXPECT_EQ(BoxOf(toggle), IntRect(80, 90, 40, 10));  // the indicator at the bottom
    toggle.SetTextOn(u"yes");
    toggle.SetTextColorOn(RED);
    EXPECT_EQ(toggle.GetText(), u"OFF");
    touch_.Tap({50, 50});
    EXPECT_EQ(toggle.GetText(), u"yes");

    // The listener checks the button again when it is unchecked.
    toggle.SetOnCheckedStateChangedCallback(
        [](UIAbsButton* self, bool) { self->SetChecked(true); });
    toggle.Toggle();
    EXPECT_EQ(toggle.GetText(), u"yes");
    EXPECT_EQ(toggle.GetTextColor(), RED);
}

TEST_F(ButtonTest, ListenerMayReplaceItselfOrDestroyButton) {
    auto& button = AddHostOwned<UISwitch>({0, 0, 100, 40});
    Draw();
    auto token = std::make_shared<int>();  // lives as long as the first listener
    const std::weak_ptr<int> firstListener = token;
    button->SetOnCheckedStateChangedCallback(
        [&, token = std::move(token)](UIAbsButton* self, bool) {
            self->SetOnCheckedStateChangedCallback([&](UIAbsButton*, bool) { button.reset(); });
            EXPECT_FALSE(firstListener.expired());
        });
    button->SetGroupCallback(EventRecorder("group"));
    touch_.Tap({50, 20});  // calls the first listener, which replaces itself
    DragTo({95, 20}, 10);
    touch_.Up();  // calls the second listener, which destroys the button
    EXPECT_EQ(button, nullptr);
    EXPECT_EQ(TakeEvents(), "group, group");
}

TEST_F(ButtonTest, SwitchAndThumbHaveDefaultSizes) {
    const auto getThumbSize = [](const UISwitch& it) {
        std::pair<int, int> size;
        it.GetThumbSize(size.first, size.second);
        return size;
    };
    EXPECT_EQ(getThumbSize(UISwitch()), std::pair(0, 0)) << "not measured yet";
    auto& button = AddButton<UISwitch>({0, 0, MATCH_CONTENT, MATCH_CONTENT});
    EXPECT_EQ(button.GetRect(), IntRect(0, 0, 120, 60));  // 60 each for thumb and text
    EXPECT_EQ(getThumbSize(button), std::pair(60, 60));
}

TEST_F(ButtonTest, SwitchIsAsLargeAsThumbPaddingAndWiderText) {
    auto& button = AddButton<UISwitch>({0, 0, MATCH_CONTENT, MATCH_CONTENT});
    button.SetTextOn(u"AAA");
    button.SetThumbPadding(5, 2);
    button.SetThumbSize(40, 20);
    // The thumb is centred, and then moved down by its vertical padding of 2.
    EXPECT_EQ(ThumbOf(button), IntRect(5, 4, 40, 20));
    EXPECT_EQ(button.GetRect(), IntRect(0, 0, 80, 24));  // 5 + 40 + 30 for the text + 5, 2 + 20 + 2
    button.SetChecked(true);
    Draw();
    button.SetTextOff(u"AAAA");                          // is not shown, but makes the switch wider
    EXPECT_EQ(ThumbOf(button), IntRect(45, 4, 40, 20));  // at the right end: 90 - 5 - 40
    EXPECT_EQ(button.GetRect(), IntRect(0, 0, 90, 24));
}

TEST_F(ButtonTest, NegativeThumbSettingsOnlyLogWarning) {
    auto& button = AddButton<UISwitch>({0, 0, MATCH_CONTENT, MATCH_CONTENT});
    button.SetThumbPadding(5, 2);
    button.SetThumbSize(40, 20);
    EXPECT_THAT(CaptureLog([&] { button.SetThumbSize(-1, 10); }),
                HasSubstr("SetThumbSize negative"));
    EXPECT_THAT(CaptureLog([&] { button.SetThumbPadding(1, -1); }), HasSubstr("Padding negative"));
    EXPECT_EQ(ThumbOf(button), IntRect(5, 4, 40, 20));
}

TEST_F(ButtonTest, ThumbHasSizeOfItsElementDespiteThumbSize) {
    auto& button = AddButton<UISwitch>({0, 0, MATCH_CONTENT, MATCH_CONTENT});
    button.SetThumbPadding(5, 2);
    ShapeElement& thumb = Make<ShapeElement>();
    thumb.SetBounds({0, 0, 16, 12});
    button.SetThumbElement(&thumb);
    button.SetThumbSize(50, 50);
    EXPECT_EQ(ThumbOf(button), IntRect(5, 4, 16, 12));
}

TEST_F(ButtonTest, ThumbWithoutSizeIsAsLargeAsSwitchIsHigh) {
    auto& button = AddButton<UISwitch>({0, 0, 100, 30});
    button.SetHeight(50);
    EXPECT_EQ(ThumbOf(button), IntRect(0, 0, 50, 50));
    EXPECT_EQ(button.GetBoxSize(), 50);
}

TEST_F(ButtonTest, SwitchCentersTextBesideThumb) {
    auto& button = AddButton<UISwitch>({0, 0, 140, 40});
    button.SetTextOn(u"AA");
    button.SetTextOff(u"AAAA");
    button.SetTextColorOn(RED);
    button.SetTextColorOff(RED);
    EXPECT_FALSE(button.SetTextAlignment(UIText::ALIGN_RIGHT));  // has no effect
    // The thumb is 40 wide, so the text has 100. It is 20 wide while the switch is on, or else 40.
    const struct {
        int direction;
        bool checked;
        int thumbX;
        int textX;
    } cases[] = {{LAYOUT_DIRECTION_LTR, false, 0, 70},
                 {LAYOUT_DIRECTION_LTR, true, 100, 40},
                 {LAYOUT_DIRECTION_RTL, true, 0, 80},
                 {LAYOUT_DIRECTION_RTL, false, 100, 30}};
    for (const auto& expected : cases) {
        button.SetLayoutDirection(expected.direction);
        button.SetChecked(expected.checked);
        EXPECT_EQ(ThumbOf(button).x, expected.thumbX);
        EXPECT_EQ(FirstX(SK_ColorRED, 20), expected.textX);
        // The default track is blue while the switch is on.
        EXPECT_EQ(received.At(70, 2) == SK_ColorBLUE, expected.checked);
    }

    // The switch does not go on requesting frames.
    Draw();
    Tick();
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(ButtonTest, DragBesideThumbDoesNotMoveIt) {
    UISwitch& button = AddPaddedSwitch();
    DragTo({2, 20}, 180);  // starts where the thumb would be without the padding
    EXPECT_EQ(ThumbOf(button).x, 0);
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(ButtonTest, DraggedThumbReturnsIfFingerStaysOnItsSide) {
    UISwitch& button = AddPaddedSwitch();
    DragTo({55, 70}, 95);  // still in the left half of the switch
    // The middle of the thumb follows the finger: 95 - 50 for the padding - 40 / 2.
    EXPECT_EQ(ThumbOf(button).x, 25);
    touch_.Up();
    EXPECT_EQ(ThumbOf(button).x, 0);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(ButtonTest, DraggedThumbStopsAtEndOfTrack) {
    UISwitch& button = AddPaddedSwitch();
    DragTo({55, 70}, 199);
    EXPECT_EQ(ThumbOf(button).x, 100);  // the track is 140 wide, and the thumb 40
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "on");
}

TEST_F(ButtonTest, RightToLeftSwitchIsOnWithThumbAtLeft) {
    UISwitch& button = AddPaddedSwitch();
    button.SetChecked(true);
    button.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ(ThumbOf(button).x, 0);
    TakeEvents();
    DragTo({55, 70}, 120);
    touch_.Up();
    EXPECT_EQ(ThumbOf(button).x, 100);
    EXPECT_EQ(TakeEvents(), "off");
}

TEST_F(ButtonTest, CancelledDragAlsoSettlesThumb) {
    UISwitch& button = AddPaddedSwitch();
    button.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ(ThumbOf(button).x, 100);
    DragTo({155, 70}, 60);
    touch_.Cancel();
    EXPECT_EQ(ThumbOf(button).x, 0);
    EXPECT_EQ(TakeEvents(), "on");
}

TEST_F(ButtonTest, DraggedThumbReturnsWhenSwitchIsDisabledOrHidden) {
    auto& button = AddButton<UISwitch>({0, 0, 200, 40});
    auto& page = Add<UIStackLayout>(root_, {0, 50, 200, 40});
    const struct {
        const char* name;
        std::function<void(UISwitch&)> stop, goOn;
    } cases[] = {
        {"disabled", [](auto& it) { it.SetEnabled(false); }, [](auto& it) { it.SetEnabled(true); }},
        {"hidden", [](auto& it) { it.SetVisibility(UIComponent::HIDDEN); },
         [](auto& it) { it.SetVisibility(UIComponent::VISIBLE); }},
        {"on a hidden page", [&](auto&) { page.SetVisibility(UIComponent::HIDDEN); },
         [&](auto&) { page.SetVisibility(UIComponent::VISIBLE); }},
        {"removed", [&](auto& it) { page.RemoveComponent(&it); },
         [&](auto& it) { page.AddComponent(&it); }},
    };
    // The switch moves to the page, which some cases hide.
    root_.RemoveComponent(&button);
    page.AddComponent(&button);
    for (const auto& [name, stop, goOn] : cases) {
        for (const bool cancelled : {false, true}) {
            SCOPED_TRACE(testing::Message() << name << (cancelled ? ", cancelled" : ""));
            Draw();
            DragTo({20, 70}, 190);
            stop(button);
            cancelled ? touch_.Cancel() : touch_.Up();
            goOn(button);
            EXPECT_EQ(ThumbOf(button).x, 0);
            EXPECT_EQ(TakeEvents(), "");
        }
    }
}

TEST_F(ButtonTest, TapTogglesSwitch) {
    auto& button = AddButton<UISwitch>({0, 0, 200, 40});
    button.SetChecked(true);
    touch_.Tap({100, 20});  // also cancels the drag that began with the touch
    EXPECT_EQ(TakeEvents(), "on, off");
}

TEST_F(ButtonTest, CancelledDragDoesNotFocusSwitch) {
    auto& button = AddButton<UISwitch>({0, 0, 100, 40});
    button.SetFocusableInTouchMode(true);
    button.HandleScrollCancel(/*info=*/{});
    EXPECT_FALSE(button.IsFocused());
}

TEST_F(ButtonTest, SwitchReportsStateAndTextToAccessibility) {
    auto& button = AddButton<UISwitch>({0, 0, 100, 40});
    button.SetTextOn(u"on");
    button.SetChecked(true);
    button.SetText(u"Light");
    BarrierfreeNodeInfo info;
    button.InitBarrierfreeNodeInfoImpl(info);
    BarrierfreeEvent event;
    button.InitBarrierfreeEventImpl(event);
    button.FillDispatchBarrierfreeEventImpl(event);
    EXPECT_TRUE(info.checkable && info.checked && event.checked);
    EXPECT_EQ(info.text, L"Light on");
    EXPECT_THAT(event.text, testing::ElementsAre(L"Light", L"on"));
}

class RadioContainerTest : public InputFixture {
protected:
    RadioContainerTest() {
        group_->SetOnCheckedChangedCallback(
            [](UIRadioContainer*, long index) { Note(std::to_string(index)); });
    }

    /// Adds a radio button, which is 20 high, at this index or at the end.
    UIRadioButton& AddRadio(int index = -1, bool checked = false) {
        auto& button = Make<UIRadioButton>();
        button.SetWidth(100);
        button.SetHeight(20);
        button.SetChecked(checked);
        group_->AddComponent(&button, index);
        return button;
    }

    /// Returns an x for each checked child, and a - for each other.
    std::string Marks() const {
        std::string marks;
        group_->ForEachChild([&](UIComponent& child) { marks += child.IsChecked() ? 'x' : '-'; });
        return marks;
    }

    HostOwned<UIRadioContainer>& group_ = AddHostOwned<UIRadioContainer>({0, 0, 200, 200});
};

TEST_F(RadioContainerTest, TapChecksOnlyOneRadioButton) {
    AddRadio();
    AddRadio();
    auto& checkbox = Make<UICheckbox>();
    group_->AddComponent(&checkbox);
    Draw();
    // Taps the first radio button, and the second one twice.
    for (const float y : {10.f, 30.f, 30.f}) {
        touch_.Tap({50, y});
    }
    checkbox.Toggle();                   // does not belong to the radio buttons
    group_->SetCheckedButtonByIndex(2);  // does nothing: a checkbox
    group_->SetCheckedButtonByIndex(9);  // does nothing: no such child
    EXPECT_EQ(Marks(), "-xx");
    EXPECT_EQ(TakeEvents(), "0, 1");
}

TEST_F(RadioContainerTest, ButtonCanBeCheckedById) {
    UIRadioButton& first = AddRadio();
    AddRadio(/*index=*/-1, /*checked=*/true);
    TakeEvents();
    const auto id = static_cast<long>(first.GetUniqueId());
    group_->SetCheckedButtonById(id);
    EXPECT_EQ(Marks(), "x-");
    first.SetChecked(false);
    EXPECT_EQ(group_->GetCheckedButtonID(), id);  // still the button that was checked last
    group_->SetCheckedButtonById(-5);             // no such id: clears the selection
    group_->Clear();
    EXPECT_EQ(group_->GetCheckedButtonID(), -1);
    EXPECT_EQ(TakeEvents(), "0, -1");
}

TEST_F(RadioContainerTest, ButtonCanBeChosenAgainAfterUnchecking) {
    UIRadioButton& button = AddRadio();
    Draw();
    const std::function<void()> choices[] = {
        [&] {
            touch_.Tap({50, 10});
        },
        [&] { group_->SetCheckedButtonByIndex(0); },
    };
    for (const auto& choose : choices) {
        button.SetChecked(false);
        TakeEvents();
        choose();
        EXPECT_EQ(Marks(), "x");
        EXPECT_EQ(TakeEvents(), "0");
        choose();
        EXPECT_EQ(TakeEvents(), "");
    }
}

TEST_F(RadioContainerTest, AddedButtonIsCheckedAtRememberedIndex) {
    // There are no buttons yet. The container remembers the first index for a button that is added
    // there.
    group_->SetCheckedButtonByIndex(1);
    group_->SetCheckedButtonByIndex(0);
    AddRadio(0);
    AddRadio();  // at the end, which does not count as index 1
    EXPECT_EQ(Marks(), "--");
    AddRadio(1);
    EXPECT_EQ(Marks(), "-x-");
    AddRadio(/*index=*/-1, /*checked=*/true);
    EXPECT_EQ(Marks(), "---x");
    EXPECT_EQ(TakeEvents(), "1, 3");
}

TEST_F(RadioContainerTest, CheckedButtonMovesWhenOtherIsInsertedBeforeIt) {
    AddRadio();
    AddRadio(/*index=*/-1, /*checked=*/true);
    UIRadioButton& front = AddRadio(0);
    EXPECT_EQ(group_->GetCheckedIndex(), 2);
    front.Toggle();
    EXPECT_EQ(Marks(), "x--");
    EXPECT_EQ(TakeEvents(), "1, 0");
}

TEST_F(RadioContainerTest, RemovedButtonReturnsWithoutSelection) {
    AddRadio();
    UIRadioButton& button = AddRadio(/*index=*/-1, /*checked=*/true);
    group_->RemoveComponent(&button);
    EXPECT_EQ(group_->GetCheckedIndex(), -1);
    button.SetChecked(false);
    group_->AddComponent(&button);
    EXPECT_EQ(group_->GetCheckedIndex(), -1);
    EXPECT_EQ(TakeEvents(), "1") << "from the first addition";
}

TEST_F(RadioContainerTest, ButtonOutsideContainerDoesNotUncheckThoseInside) {
    UIRadioButton& inside = AddRadio();
    UIRadioButton& outside = AddRadio();
    group_->RemoveComponent(&outside);
    inside.Toggle();
    outside.Toggle();
    EXPECT_EQ(Marks(), "x");
    EXPECT_EQ(TakeEvents(), "0");
}

TEST_F(RadioContainerTest, ButtonsOutliveContainer) {
    UIRadioButton& button = AddRadio();
    group_.reset();
    RunTasks();
    button.SetChecked(true);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(RadioContainerTest, ListenerOfUncheckedButtonMayCheckThirdButton) {
    UIRadioButton& first = AddRadio(/*index=*/-1, /*checked=*/true);
    UIRadioButton& second = AddRadio();
    UIRadioButton& third = AddRadio();
    first.SetOnCheckedStateChangedCallback([&](UIAbsButton*, bool) { third.SetChecked(true); });
    second.Toggle();  // unchecks `first`
    EXPECT_EQ(Marks(), "--x");
    EXPECT_EQ(TakeEvents(), "0, 2");
}

TEST_F(RadioContainerTest, ListenerMayUncheckItsButtonAtOnce) {
    UIRadioButton& first = AddRadio();
    AddRadio(/*index=*/-1, /*checked=*/true);
    TakeEvents();
    first.SetOnCheckedStateChangedCallback(
        [](UIAbsButton* self, bool) { self->SetChecked(false); });
    first.Toggle();
    EXPECT_EQ(Marks(), "-x") << "the checked button stays";
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(RadioContainerTest, ListenerMayCheckOtherButtonDuringClear) {
    UIRadioButton& first = AddRadio();
    UIRadioButton& second = AddRadio(/*index=*/-1, /*checked=*/true);
    TakeEvents();
    second.SetOnCheckedStateChangedCallback([&](UIAbsButton*, bool) { first.SetChecked(true); });
    group_->Clear();  // unchecks `second`
    EXPECT_EQ(Marks(), "x-");
    EXPECT_EQ(TakeEvents(), "0");
}

}  // namespace

}  // namespace KIVO::QOR
