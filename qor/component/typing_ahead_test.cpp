// Keys that are typed between two frames reach the component that is about to get the focus.
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/image/ui_image.h"
#include "qor/widget/search/ui_search_bar.h"
#include "testing/field_fixture.h"

namespace KIVO::QOR {
namespace {

class TypingAhead : public FieldFixture {
protected:
    TypingAhead() {
        Window().SetTouchMode(false);  // in touch mode, buttons refuse the focus
        Place(root_, page_, WHOLE_WINDOW);
        page_.SetOrientation(UILayoutManager::VERTICAL);
    }

    UITextField& MakeField() {
        UITextField& field = Make<UITextField>(&Make<QORPaint>(Testing::MakeBoxPaint()));
        field.SetWidth(MATCH_PARENT);
        field.SetHeight(25);
        return field;
    }
    UITextField& AddField() {
        UITextField& field = MakeField();
        page_.AddComponent(&field);
        return field;
    }
    UIComponent& AddButton() {
        UIComponent& button = Make<UIComponent>();
        button.SetWidth(50);
        button.SetHeight(25);
        button.SetOnClickCallback(EventRecorder("click"));
        page_.AddComponent(&button);
        return button;
    }

    void Press(int32_t key, char character = 0) {
        KeyEvent event = KeyEvent::obtain(KeyEvent::KEY_DOWN, key);
        event.character = character;
        root_.DispatchKeyEvent(event);
        event.action = KeyEvent::KEY_UP;
        root_.DispatchKeyEvent(event);
    }
    /// Presses a key for each character: '\n' stands for Enter, and '|' for Tab. Each letter has
    /// the key code of A, because a field reads only its character.
    void Type(const std::string& keys) {
        for (const char key : keys) {
            if (key == '\n') {
                Press(KeyCode::ENTER, key);
            } else if (key == '|') {
                Press(KeyCode::TAB);
            } else {
                Press(key == ' ' ? KeyCode::SPACE : KeyCode::A, key);
            }
        }
    }

    inline static const RectT<int> WHOLE_WINDOW{0, 0, 200, 200};
    inline static const Vector2<float> ON_FIRST_BUTTON{10, 10};
    UIDirectionalLayout& page_ = Make<UIDirectionalLayout>();
};

// A component that requests the focus before its first layout gets it with the next frame, which
// Draw plays. Until then its focus is pending.

TEST_F(TypingAhead, LettersReachFieldWithPendingFocus) {
    for (const bool previousHasFocus : {false, true}) {
        UITextField& previous = AddField();
        Draw();
        ASSERT_TRUE(!previousHasFocus || previous.RequestFocus());
        UITextField& field = AddField();
        field.RequestFocus();

        Type("a b");
        EXPECT_EQ(field.GetText(), u"a b");
        EXPECT_EQ(previous.GetText(), u"");

        Draw();
        Type("c");
        EXPECT_EQ(field.GetText(), u"a bc");

        page_.RemoveRemoveAllComponents();
    }
}

// In this editor, each paragraph is a field, and Enter adds the next one.
TEST_F(TypingAhead, LettersAfterEnterReachNewParagraph) {
    std::vector<UITextField*> paragraphs;
    const std::function<void()> add = [&] {
        UITextField& next = AddField();
        paragraphs.push_back(&next);
        next.SetOnEditorActionListener([&](int) {
            add();
            return true;
        });
        next.RequestFocus();
    };
    add();
    Draw();

    Type("abc\nde\nf");

    std::u16string all;
    for (const UITextField* each : paragraphs) {
        all += each->GetText() + u"/";
    }
    EXPECT_EQ(all, u"abc/de/f/");
}

TEST_F(TypingAhead, ButtonIsNotClickedBeforeItsFirstFrame) {
    AddButton().RequestFocus();

    Type("\n \n");
    EXPECT_EQ(TakeEvents(), "");
    Type("x\n ");  // not even after a letter, which a button does not use
    EXPECT_EQ(TakeEvents(), "");
    touch_.Tap(ON_FIRST_BUTTON);
    EXPECT_EQ(TakeEvents(), "");

    Draw();
    Type("\n");
    EXPECT_EQ(TakeEvents(), "click");
    touch_.Tap(ON_FIRST_BUTTON);
    EXPECT_EQ(TakeEvents(), "click");
}

TEST_F(TypingAhead, NewFieldIgnoresEnterBeforeFirstLetter) {
    Draw();
    UITextField& field = AddField();
    field.SetOnEditorActionListener(EventRecorder("done"));
    field.RequestFocus();

    Type("\n\n");
    EXPECT_EQ(TakeEvents(), "");

    Type("a\n");
    EXPECT_EQ(TakeEvents(), "done");
}

TEST_F(TypingAhead, IgnoredKeyStaysIgnoredWhileHeld) {
    root_.SetOnUnconsumedKeyCallback(EventRecorder("shortcut"));
    AddButton().RequestFocus();

    // The button ignores the key, because no frame has shown it yet.
    KeyEvent enter = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::ENTER);
    EXPECT_TRUE(root_.DispatchKeyEvent(enter));

    // The button has been shown now, but the same press still neither clicks it nor reaches the
    // callback for unconsumed keys.
    Draw();
    enter.keyDownDuration = 500;  // makes it a repeat
    EXPECT_TRUE(root_.DispatchKeyEvent(enter));
    enter.action = KeyEvent::KEY_UP;
    EXPECT_TRUE(root_.DispatchKeyEvent(enter));
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(TypingAhead, WindowOpenedDuringFrameLeavesButtonClickable) {
    AddButton();
    UIComponentContainer dialog;
    // This runs at the end of the first frame, while the components are marked as shown. The other
    // window must not change that.
    page_.SetOnLayoutRefreshCallback([&](UIComponent*) {
        WindowSceneManager* const window = dialog.CreateWindowSceneManager(
            SIZE, SIZE, /*density=*/1, /*deviceType=*/0, FOCUS_COLOR, FOCUS_WIDTH);
        window->InitUIData();
        window->SetUIRoot(&dialog);
    });
    Draw();

    touch_.Tap(ON_FIRST_BUTTON);
    EXPECT_EQ(TakeEvents(), "click");
}

TEST_F(TypingAhead, TabStartsFromFieldWithPendingFocus) {
    AddField().RequestFocus();
    Draw();
    UITextField& field = AddField();
    UITextField& next = AddField();
    field.RequestFocus();

    Type("|a");

    EXPECT_EQ(next.GetText(), u"a");
}

// The bar first shows only its search button. Enter on that button opens the text field.
TEST_F(TypingAhead, UnfoldingSearchBarGetsTypedQuery) {
    auto& bar = Make<UISearchBar>();
    bar.SetWidth(200);
    bar.SetHeight(40);
    ShapeElement& picture = Make<ShapeElement>();
    picture.SetShapeSize(20, 20);
    const auto addImage = [&]() -> UIImage& {
        UIImage& image = Make<UIImage>();
        image.SetElement(&picture);
        image.SetWidth(20);
        image.SetHeight(20);
        bar.AddComponent(&image);
        return image;
    };
    UIImage& searchButton = addImage();
    UIImage& searchIcon = addImage();
    UITextField& field = MakeField();
    bar.AddComponent(&field);
    UIImage& closeButton = addImage();
    UIImage& submitButton = addImage();
    bar.SetSearchButton(&searchButton);
    bar.SetSearchIcon(&searchIcon);
    bar.SetSearchText(&field);
    bar.SetCloseButton(&closeButton);
    bar.SetSubmitButton(&submitButton);
    bar.InitSearchBar();
    page_.AddComponent(&bar);
    Draw();
    ASSERT_TRUE(searchButton.RequestFocus());

    Type("\nabc");

    EXPECT_EQ(field.GetText(), u"abc");
}

// The list has more rows than fit into the window, and only a few of them have components at a
// time. With headings, every third row can't take the focus.
TEST_F(TypingAhead, TabLeadsToNextRowForNextLetter) {
    constexpr size_t ROW_COUNT = 50;
    struct Rows : UIBaseItemProvider {
        size_t GetCount() const override { return ROW_COUNT; }
        void* GetItem(size_t) const override { return nullptr; }
        size_t GetItemId(size_t position) const override { return position; }
        UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
            return make(position);
        }
        std::function<UIComponent*(size_t)> make;
    };
    for (const bool withHeadings : {false, true}) {
        std::vector<std::unique_ptr<UITextField>>& fields =
            Make<std::vector<std::unique_ptr<UITextField>>>(ROW_COUNT);
        std::vector<std::unique_ptr<UIComponent>>& headings =
            Make<std::vector<std::unique_ptr<UIComponent>>>(ROW_COUNT);
        Rows& rows = Make<Rows>();
        rows.make = [&](size_t position) -> UIComponent* {
            if (withHeadings && position % 3 == 2) {
                headings[position] = std::make_unique<UIComponent>();
                headings[position]->SetWidth(MATCH_PARENT);
                headings[position]->SetHeight(50);
                headings[position]->SetFocusable(/*mode=*/0);  // never
                return headings[position].get();
            }
            if (fields[position] == nullptr) {
                fields[position] =
                    std::make_unique<UITextField>(&Make<QORPaint>(Testing::MakeBoxPaint()));
                fields[position]->SetWidth(MATCH_PARENT);
                fields[position]->SetHeight(50);
            }
            return fields[position].get();
        };
        auto& list = Make<UIListContainer>();
        list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
        list.SetProvider(&rows);
        list.SetWidth(MATCH_PARENT);
        list.SetHeight(MATCH_PARENT);
        page_.AddComponent(&list);
        RunUntilIdle();
        ASSERT_TRUE(fields[0]->RequestFocus());

        for (char letter = 'a'; letter <= 't'; ++letter) {
            Type(std::string(1, letter) + "|");
        }

        // Each row has got one letter.
        std::string all;
        for (const auto& field : fields) {
            const std::u16string text = field != nullptr ? field->GetText() : u"";
            all.append(text.begin(), text.end());
            EXPECT_LE(text.size(), 1u);
        }
        EXPECT_EQ(all, "abcdefghijklmnopqrst");
        page_.RemoveComponent(&list);
    }
}

}  // namespace
}  // namespace KIVO::QOR
