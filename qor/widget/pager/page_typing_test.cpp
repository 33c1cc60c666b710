#include <algorithm>
#include <array>
#include <functional>
#include <iterator>
#include <map>
#include <string>
#include <utility>

#include "gtest/gtest.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/focus_keeper.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/pager/ui_page_flipper.h"
#include "qor/widget/pager/ui_page_slider.h"
#include "testing/field_fixture.h"
#include "testing/fixed_pages.h"

namespace KIVO::QOR {

namespace {

/// Four pages with a text field at the top. ShowSlider puts them into a slider.
class PageTypingTest : public FieldFixture, public FixedPages<4> {
protected:
    PageTypingTest() {
        for (size_t i = 0; i < pages_.size(); ++i) {
            fields_[i] = &Add<UITextField>(pages_[i], {0, 0, 200, 30});
        }
    }
    ~PageTypingTest() override { slider_.SetProvider(nullptr); }

    /// Gives the slider its holder, with containers for three pages, and then the provider.
    void ShowSlider() {
        slider_.AddComponent(&holder_);
        for (int i = 0; i < 3; ++i) {
            holder_.AddComponent(&Make<UIStackLayout>());
        }
        slider_.SetProvider(this);
    }
    /// Shows the pages in a flipper, in place of the slider.
    UIPageFlipper& ShowFlipper() {
        root_.RemoveComponent(&slider_);
        auto& flipper = Add<UIPageFlipper>(root_, {0, 0, 200, 100});
        for (UIComponentContainer& page : pages_) {
            flipper.AddComponent(&page, MATCH_PARENT, MATCH_PARENT);
        }
        return flipper;
    }

    /// Draws until all animations have ended. RunUntilIdle would never return, because the cursor
    /// keeps blinking.
    void DrawManyFrames() {
        for (int frame = 0; frame < 90; ++frame) {
            Draw();
        }
    }
    /// Drags a finger from one x coordinate to another.
    void Drag(float from, float to) {
        touch_.Down({from, 90});
        for (float x = from; x != to; x += to > from ? 5 : -5) {
            touch_.Move({x, 90});
            Draw();
        }
        touch_.Up();
    }
    /// Gives the slider its pages again. The first one is the current page, and its field has the
    /// focus.
    void RestartSlider(bool isLaidOut) {
        slider_.SetProvider(nullptr);
        DrawManyFrames();
        slider_.SetProvider(this);
        if (isLaidOut) {
            DrawManyFrames();
        }
        ASSERT_TRUE(fields_[0]->RequestFocus());
    }
    /// Expects that keys type nothing after the slider has turned, and that Tab then leads to the
    /// field of the new page.
    void ExpectNothingIsTyped() {
        const size_t page = slider_.GetCurrentItem();
        EXPECT_NE(page, 0u);

        Press(KeyCode::A, 'a');
        DrawManyFrames();
        Press(KeyCode::A, 'b');
        EXPECT_EQ(TakeTypedTexts(), "||||");
        EXPECT_EQ(slider_.GetCurrentItem(), page);

        Press(KeyCode::TAB);
        EXPECT_EQ(root_.FindFocus(), fields_[page]);
    }
    /// Returns the texts of all fields, each followed by "|", and clears them.
    std::string TakeTypedTexts() {
        std::string typed;
        for (UITextField* field : fields_) {
            const std::u16string text = field->GetText();
            std::ranges::copy(text, std::back_inserter(typed));
            typed += '|';
            field->SetText(u"");
        }
        return typed;
    }

    std::array<UITextField*, 4> fields_;
    UIDirectionalLayout& holder_ = Make<UIDirectionalLayout>();
    UIPageSlider& slider_ = Add<UIPageSlider>(root_, {0, 0, 200, 100});
};

TEST_F(PageTypingTest, KeysTypeNothingAfterSetCurrentItem) {
    ShowSlider();
    for (const bool isLaidOut : {true, false}) {
        for (const auto& [page, smooth] : {std::pair{1, false}, {1, true}, {3, false}}) {
            SCOPED_TRACE(testing::Message() << isLaidOut << page << smooth);
            RestartSlider(isLaidOut);
            slider_.SetCurrentItem(page, smooth);
            ExpectNothingIsTyped();
        }
    }
}

TEST_F(PageTypingTest, KeysTypeNothingAfterDragToNextPage) {
    ShowSlider();
    RestartSlider(/*isLaidOut=*/true);
    DrawManyFrames();
    Drag(190, 20);
    ExpectNothingIsTyped();
}

TEST_F(PageTypingTest, TurnBackCancelsRequestedFocus) {
    ShowSlider();
    for (const int frames : {0, 1, 2, 3}) {  // between the turn and the turn back
        slider_.SetProvider(nullptr);
        DrawManyFrames();
        slider_.SetProvider(this);
        slider_.SetCurrentItem(1, /*smooth=*/true);
        fields_[1]->RequestFocus();
        for (int frame = 0; frame < frames; ++frame) {
            Draw();
        }

        slider_.SetCurrentItem(0, /*smooth=*/true);
        Press(KeyCode::A, 'a');
        DrawManyFrames();
        Press(KeyCode::A, 'b');
        EXPECT_EQ(TakeTypedTexts(), "||||") << frames;
        EXPECT_EQ(slider_.GetCurrentItem(), 0u);
    }
}

TEST_F(PageTypingTest, ArrowAtTextEndDoesNotTurnPage) {
    for (const int arrow : {KeyCode::DPAD_RIGHT, KeyCode::DPAD_LEFT, KeyCode::DPAD_DOWN}) {
        const bool rtl = arrow == KeyCode::DPAD_LEFT;
        const bool vertical = arrow == KeyCode::DPAD_DOWN;
        slider_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        slider_.SetOrientation(vertical ? UIPageSlider::VERTICAL : UIPageSlider::HORIZONTAL);
        fields_[0]->SetMultipleLine(vertical, /*updateConversion=*/true);
        ShowSlider();
        DrawManyFrames();
        touch_.Tap({20, 10});
        Press(KeyCode::A, 'a');
        for (int i = 0; i < 3; ++i) {
            Press(arrow);
        }

        Press(KeyCode::A, 'b');
        DrawManyFrames();
        EXPECT_EQ(slider_.GetCurrentItem(), 0u);
        // The left arrow has moved the cursor to the left of the "a".
        EXPECT_EQ(TakeTypedTexts(), rtl ? "ba||||" : "ab||||");

        Press(arrow);  // the text is empty now, so the arrow turns the page
        DrawManyFrames();
        EXPECT_EQ(slider_.GetCurrentItem(), 1u);

        slider_.SetProvider(nullptr);
        slider_.RemoveRemoveAllComponents();
        holder_.RemoveRemoveAllComponents();
    }
}

TEST_F(PageTypingTest, TypingContinuesWhenPageReturns) {
    ShowSlider();
    DrawManyFrames();
    touch_.Tap({20, 10});  // focuses the field of the first page
    Press(KeyCode::A, 'a');
    Drag(120, 80);  // too short to turn the page
    Press(KeyCode::A, 'b');
    DrawManyFrames();
    Press(KeyCode::A, 'c');
    EXPECT_EQ(TakeTypedTexts(), "abc||||");
}

TEST_F(PageTypingTest, KeyThatTurnsSliderIsStillTyped) {
    ShowSlider();
    DrawManyFrames();
    touch_.Tap({20, 10});  // focuses the field of the first page
    fields_[0]->SetOnKeyCallback([&](UIComponent*, const KeyEvent& key) {
        if (key.IsKeyDown()) {
            slider_.SetCurrentItem(1, /*smooth=*/true);
        }
        return false;
    });
    Press(KeyCode::A, 'd');
    DrawManyFrames();
    EXPECT_EQ(TakeTypedTexts(), "d||||");
}

TEST_F(PageTypingTest, ReloadLosesNoTypedLetter) {
    ShowSlider();
    DrawManyFrames();
    touch_.Tap({20, 10});
    for (const char letter : {'a', 'b', 'c'}) {
        Press(KeyCode::A, letter);
        slider_.ReloadData();
    }
    EXPECT_EQ(TakeTypedTexts(), "abc||||");
}

TEST_F(PageTypingTest, KeysTypeNothingIntoLeavingFlipperPage) {
    ViewPropertyAnimator& out = Make<ViewPropertyAnimator>();
    out.Alpha(0);
    UIPageFlipper& flipper = ShowFlipper();
    for (ViewPropertyAnimator* animator : {&out, static_cast<ViewPropertyAnimator*>(nullptr)}) {
        flipper.SetOutgoingAnimation(animator);
        for (const size_t page : {2, 1}) {  // the first turn comes before the first layout
            ASSERT_TRUE(fields_[flipper.GetCurrentIndex()]->RequestFocus());
            flipper.SetCurrentIndex(page);
            Draw();

            Press(KeyCode::A, 'a');
            EXPECT_EQ(TakeTypedTexts(), "||||");
            Press(KeyCode::TAB);
            EXPECT_EQ(root_.FindFocus(), fields_[page]);
            DrawManyFrames();
        }
    }
}

TEST_F(PageTypingTest, FocusListenerMayTurnFlipperBack) {
    ViewPropertyAnimator& out = Make<ViewPropertyAnimator>();
    out.Alpha(0);
    UIPageFlipper& flipper = ShowFlipper();
    flipper.SetCurrentIndex(1);
    DrawManyFrames();
    for (ViewPropertyAnimator* animator : {&out, static_cast<ViewPropertyAnimator*>(nullptr)}) {
        flipper.SetOutgoingAnimation(animator);
        ASSERT_TRUE(fields_[1]->RequestFocus());
        // An application may do this for a field that must not be left empty.
        fields_[1]->SetOnFocusChangedCallback([&](UIComponent*, bool focused) {
            if (!focused) {
                flipper.SetCurrentIndex(1);
            }
        });
        flipper.SetCurrentIndex(2);
        fields_[1]->SetOnFocusChangedCallback(nullptr);
        DrawManyFrames();
        for (size_t page = 0; page < pages_.size(); ++page) {
            EXPECT_EQ(pages_[page].IsShown(), page == 1) << page;
        }
    }
}

class PageReloadTest : public PageTypingTest {
protected:
    /// A part of a page: a text or a button.
    struct Part : UIComponent {
        bool isCurrentViewEditable() override { return isText; }
        bool isText = false;
    };
    /// Creates new parts whenever a page is created. Each page has two, and the second may be a
    /// text.
    struct NewPages : UIPageSliderProvider {
        size_t GetCount() const override { return count; }
        uint64_t InstantiateItem(UIComponentContainer& container, size_t position) override {
            std::array<Part, 2>& page = parts[position];
            for (Part& part : page) {
                Place(container, part, {0, 30 * static_cast<int>(&part - page.data()), 20, 20});
                part.SetFocusable(UIComponent::FOCUSABLE);
            }
            page.back().isText = isText;
            return position;
        }
        void DestroyItem(UIComponentContainer&, size_t, uint64_t object) override {
            parts.erase(object);
        }
        bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }

        std::map<size_t, std::array<Part, 2>> parts;
        bool isText = false;
        size_t count = 2;
    };

    PageReloadTest() {
        Window().SetTouchMode(false);
        ShowSlider();
    }
};

TEST_F(PageReloadTest, ReloadKeepsFocusOnButtonButNotOnText) {
    NewPages pages;
    for (const bool wasText : {false, true}) {
        for (const bool isText : {false, true}) {
            SCOPED_TRACE(testing::Message() << wasText << isText);
            pages.isText = wasText;
            slider_.SetProvider(&pages);
            DrawManyFrames();
            ASSERT_TRUE(pages.parts[0].back().RequestFocus());

            pages.isText = isText;
            slider_.ReloadData();
            slider_.ReloadData();  // a second reload must not lose what the first has kept
            DrawManyFrames();
            const bool keepsFocus = !wasText && !isText;  // else keys could reach the wrong text
            EXPECT_EQ(pages.parts[0].back().IsFocused(), keepsFocus);
            EXPECT_EQ(slider_.HasFocus(), keepsFocus);
            slider_.SetProvider(nullptr);
        }
    }
}

TEST_F(PageReloadTest, TabStartsAtTopOfPageAfterProviderWasEmpty) {
    NewPages pages;
    for (const bool isText : {false, true}) {
        SCOPED_TRACE(isText);
        pages.isText = isText;
        slider_.SetProvider(&pages);
        DrawManyFrames();
        ASSERT_TRUE(pages.parts[0].back().RequestFocus());

        for (const size_t count : {0, 2}) {
            pages.count = count;
            slider_.ReloadData();
        }
        DrawManyFrames();
        Press(KeyCode::TAB);
        EXPECT_TRUE(pages.parts[0].front().IsFocused());
        slider_.SetProvider(nullptr);
    }
}

TEST_F(PageTypingTest, TabStaysOnVisiblePageAfterInsertion) {
    // Provides the pages from `first` on. At the beginning, these are all but the first one.
    struct LastPages : UIPageSliderProvider {
        explicit LastPages(std::array<UIComponentContainer, 4>& pages) : pages(pages) {}
        size_t GetCount() const override { return pages.size() - first; }
        uint64_t InstantiateItem(UIComponentContainer& container, size_t position) override {
            container.AddComponent(&pages[first + position], MATCH_PARENT, MATCH_PARENT);
            return first + position;
        }
        void DestroyItem(UIComponentContainer& container, size_t, uint64_t object) override {
            container.RemoveComponent(&pages[object]);
        }
        bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }

        std::array<UIComponentContainer, 4>& pages;
        size_t first = 1;
    };
    ShowSlider();
    LastPages pages(pages_);
    slider_.SetProvider(&pages);
    slider_.SetCurrentItem(1, /*smooth=*/false);
    DrawManyFrames();
    touch_.Tap({20, 10});
    ASSERT_TRUE(fields_[2]->IsFocused());

    // The second of three pages becomes the third of four.
    pages.first = 0;
    slider_.ReloadData();
    slider_.SetCurrentItem(2, /*smooth=*/false);
    DrawManyFrames();

    // The field has lost the focus, because another page was the current one in between.
    Press(KeyCode::TAB);
    EXPECT_EQ(root_.FindFocus(), fields_[2]);
    EXPECT_EQ(slider_.GetCurrentItem(), 2u);
    slider_.SetProvider(nullptr);
}

TEST_F(PageTypingTest, KeysSkipSliderUnderDialog) {
    UIComponent& dialog = Add<UIComponent>(root_, {50, 50, 20, 20});
    dialog.SetFocusable(UIComponent::FOCUSABLE);
    ShowSlider();
    for (const int key : {KeyCode::TAB, KeyCode::DPAD_DOWN, KeyCode::DPAD_RIGHT}) {
        slider_.SetCurrentItem(0, /*smooth=*/false);
        DrawManyFrames();
        touch_.Tap({20, 10});
        ASSERT_TRUE(fields_[0]->IsFocused());

        slider_.SetCurrentItem(1, /*smooth=*/false);
        DrawManyFrames();

        // The dialog blocks the slider after the slider has turned away from the focused field.
        slider_.SetDescendantFocusability(UIComponentContainer::FOCUS_BLOCK_DESCENDANTS);
        Press(key);
        EXPECT_EQ(root_.FindFocus(), &dialog) << key;
        slider_.SetDescendantFocusability(UIComponentContainer::FOCUS_AFTER_DESCENDANTS);
        root_.ClearFocus();
    }
}

TEST_F(PageTypingTest, PartPathFindsFieldOfCurrentPage) {
    ShowSlider();
    DrawManyFrames();
    // The counterpart of a field in the second page is the field of the current, first page.
    EXPECT_EQ(PartPath(slider_, *fields_[1]).FindIn(slider_), fields_[0]);

    fields_[0]->SetFocusable(0);
    EXPECT_EQ(PartPath(slider_, *fields_[1]).FindIn(slider_), nullptr);
}

}  // namespace

}  // namespace KIVO::QOR
