// Keys that are typed between two frames reach the component that is about to get the focus.
#include "gtest/gtest.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/image/ui_image.h"
#include "qor/widget/search/ui_search_bar.h"
#include "testing/field_fixture.h"

namespace KIVO::QOR {
namespace {

/// The rows of a list. Each has a text field. With `withHeadings`, every third row is a heading
/// instead, which can't take the focus.
class FormRows : public UIBaseItemProvider {
public:
    explicit FormRows(bool withHeadings)
        : withHeadings_(withHeadings), fields_(COUNT), headings_(COUNT) {}

    size_t GetCount() const override { return COUNT; }
    void* GetItem(size_t /*position*/) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return position; }
    UIComponent* GetComponent(size_t position, UIComponent* /*convertComponent*/,
                              UIComponentContainer* /*parent*/) override {
        if (withHeadings_ && position % 3 == 2) {
            headings_[position] = std::make_unique<UIComponent>();
            SetRowSize(*headings_[position]);
            headings_[position]->SetFocusable(/*mode=*/0);  // never
            return headings_[position].get();
        }
        if (fields_[position] == nullptr) {  // a field keeps its text while the row is out of view
            fields_[position] = std::make_unique<Field>();
            SetRowSize(fields_[position]->field);
        }
        return &fields_[position]->field;
    }

    /// Returns the field of a row, or null if the row is a heading or has had no component yet.
    UITextField* GetField(size_t position) const {
        return fields_[position] != nullptr ? &fields_[position]->field : nullptr;
    }

private:
    static constexpr size_t COUNT = 50;

    struct Field {
        QORPaint paint = Testing::MakeBoxPaint();
        UITextField field{&paint};
    };

    static void SetRowSize(UIComponent& row) {
        row.SetWidth(MATCH_PARENT);
        row.SetHeight(50);
    }

    bool withHeadings_;
    std::vector<std::unique_ptr<Field>> fields_;
    std::vector<std::unique_ptr<UIComponent>> headings_;
};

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
    /// Adds a search bar with this text field, and returns its search button. At first the bar
    /// shows only that button. Enter on it opens the field.
    UIImage& AddSearchBar(UITextField& field) {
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
        return searchButton;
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
        if (previousHasFocus) {
            ASSERT_TRUE(previous.RequestFocus());
        }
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
    page_.SetOnLayoutRefreshCallback([&](UIComponent*) { OpenWindow(dialog); });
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

TEST_F(TypingAhead, UnfoldingSearchBarGetsTypedQuery) {
    UITextField& field = MakeField();
    UIImage& searchButton = AddSearchBar(field);
    Draw();
    ASSERT_TRUE(searchButton.RequestFocus());

    Type("\nabc");

    EXPECT_EQ(field.GetText(), u"abc");
}

// The list has more rows than fit into the window, and only a few of them have components at a
// time.
TEST_F(TypingAhead, TabLeadsToNextRowForNextLetter) {
    for (const bool withHeadings : {false, true}) {
        SCOPED_TRACE(withHeadings ? "with headings" : "only fields");
        FormRows& rows = Make<FormRows>(withHeadings);
        auto& list = Make<UIListContainer>();
        list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
        list.SetProvider(&rows);
        list.SetWidth(MATCH_PARENT);
        list.SetHeight(MATCH_PARENT);
        page_.AddComponent(&list);
        RunUntilIdle();
        ASSERT_TRUE(rows.GetField(0)->RequestFocus());

        for (char letter = 'a'; letter <= 't'; ++letter) {
            Type(std::string(1, letter) + "|");
        }

        // Each field has got one letter.
        std::string all;
        for (size_t position = 0; position < rows.GetCount(); ++position) {
            const UITextField* field = rows.GetField(position);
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
