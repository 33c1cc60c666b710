// What is typed between two frames reaches whoever is to have the focus by then.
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
        Window().SetTouchMode(false);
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

    bool Press(int32_t key, char character = 0) {
        KeyEvent event = KeyEvent::obtain(KeyEvent::KEY_DOWN, key);
        event.character = character;
        const bool used = root_.DispatchKeyEvent(event);
        event.action = KeyEvent::KEY_UP;
        root_.DispatchKeyEvent(event);
        return used;
    }
    /// A line break is Enter, a bar Tab.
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
    UIDirectionalLayout& page_ = Make<UIDirectionalLayout>();
};

TEST_F(TypingAhead, LettersGoToTheFieldThatIsToHaveTheFocus) {
    for (const bool somebodyHadIt : {false, true}) {
        UITextField& before = AddField();
        Draw();
        ASSERT_TRUE(!somebodyHadIt || before.RequestFocus());
        UITextField& field = AddField();
        field.RequestFocus();
        Type("a b");
        EXPECT_EQ(field.GetText(), u"a b");
        EXPECT_EQ(before.GetText(), u"");
        Draw();
        Type("c");
        EXPECT_EQ(field.GetText(), u"a bc");
        page_.RemoveRemoveAllComponents();
    }
}

TEST_F(TypingAhead, EnterMakesTheNextParagraph) {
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

TEST_F(TypingAhead, NoKeyActsOnWhatNobodyHasSeen) {
    AddButton().RequestFocus();
    Type("\n \n");
    EXPECT_EQ(TakeEvents(), "");
    Type("x\n ");  // the letter is for nobody
    EXPECT_EQ(TakeEvents(), "");
    touch_.Tap({10, 10});
    EXPECT_EQ(TakeEvents(), "");
    Draw();
    Type("\n");
    EXPECT_EQ(TakeEvents(), "click");
    touch_.Tap({10, 10});
    EXPECT_EQ(TakeEvents(), "click");

    // Nor does Enter on a field before the first letter.
    UITextField& field = AddField();
    field.SetOnEditorActionListener(EventRecorder("done"));
    field.RequestFocus();
    Type("\n\n");
    EXPECT_EQ(TakeEvents(), "");
    Type("a\n");
    EXPECT_EQ(TakeEvents(), "done");
}

TEST_F(TypingAhead, AHeldKeyThatBeganUnseenActsOnNothingElse) {
    root_.SetOnUnconsumedKeyCallback(EventRecorder("shortcut"));
    AddButton().RequestFocus();
    KeyEvent enter = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::ENTER);
    EXPECT_TRUE(root_.DispatchKeyEvent(enter));
    Draw();
    enter.keyDownDuration = 500;
    EXPECT_TRUE(root_.DispatchKeyEvent(enter));
    enter.action = KeyEvent::KEY_UP;
    EXPECT_TRUE(root_.DispatchKeyEvent(enter));
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(TypingAhead, AWindowThatOpensDuringAFrameHidesNothingOfThisOne) {
    AddButton();
    UIComponentContainer dialog;
    page_.SetOnLayoutRefreshCallback([&](UIComponent*) {
        dialog.CreateWindowSceneManager(SIZE, SIZE, 1, 0, 0, 0)->InitUIData();
        dialog.GetWindowSceneManager()->SetUIRoot(&dialog);
    });
    Draw();
    touch_.Tap({10, 10});
    EXPECT_EQ(TakeEvents(), "click");
}

TEST_F(TypingAhead, TabGoesOnFromWhoIsToHaveTheFocus) {
    AddField().RequestFocus();
    Draw();
    UITextField& field = AddField();
    UITextField& next = AddField();
    field.RequestFocus();
    Type("|a");
    EXPECT_EQ(next.GetText(), u"a");
}

TEST_F(TypingAhead, ASearchBarThatUnfoldsGetsTheQuery) {
    auto& bar = Make<UISearchBar>();
    bar.SetWidth(200);
    bar.SetHeight(40);
    UITextField& field = MakeField();
    std::vector<UIImage*> images;
    ShapeElement& picture = Make<ShapeElement>();
    picture.SetShapeSize(20, 20);
    for (int i = 0; i < 4; ++i) {
        images.push_back(&Make<UIImage>());
        images.back()->SetElement(&picture);
        images.back()->SetWidth(20);
        images.back()->SetHeight(20);
    }
    for (UIComponent* part :
         std::initializer_list<UIComponent*>{images[0], images[1], &field, images[2], images[3]}) {
        bar.AddComponent(part);
    }
    bar.SetSearchButton(images[0]);
    bar.SetSearchIcon(images[1]);
    bar.SetSearchText(&field);
    bar.SetCloseButton(images[2]);
    bar.SetSubmitButton(images[3]);
    bar.InitSearchBar();
    page_.AddComponent(&bar);
    Draw();
    ASSERT_TRUE(images[0]->RequestFocus());
    Type("\nabc");
    EXPECT_EQ(field.GetText(), u"abc");
}

/// Rows of a list container, of which few are there at a time.
TEST_F(TypingAhead, TabAndALetterFillTheNextRow) {
    struct Rows : UIBaseItemProvider {
        size_t GetCount() const override { return 50; }
        void* GetItem(size_t) const override { return nullptr; }
        size_t GetItemId(size_t position) const override { return position; }
        UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
            return make(position);
        }
        std::function<UIComponent*(size_t)> make;
    };
    for (const bool withHeadings : {false, true}) {
        std::vector<std::unique_ptr<UITextField>>& fields =
            Make<std::vector<std::unique_ptr<UITextField>>>(50);
        std::vector<std::unique_ptr<UIComponent>>& headings =
            Make<std::vector<std::unique_ptr<UIComponent>>>(50);
        Rows& rows = Make<Rows>();
        rows.make = [&](size_t position) -> UIComponent* {
            if (withHeadings && position % 3 == 2) {
                headings[position] = std::make_unique<UIComponent>();
                headings[position]->SetWidth(MATCH_PARENT);
                headings[position]->SetHeight(50);
                headings[position]->SetFocusable(0);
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
        std::string all;
        for (int i = 0; i < 20; ++i) {
            Type(std::string(1, static_cast<char>('a' + i)) + "|");
        }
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
