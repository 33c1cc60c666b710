// Random tests: labels and text fields show many scripts, and their properties change again and
// again.
#include <functional>
#include <random>

#include "gtest/gtest.h"
#include "qor/text/paragraph/const_layout.h"
#include "testing/text_fixture.h"

namespace KIVO::QOR {
namespace {

class RandomTexts : public TextFixture {
protected:
    using Change = std::function<void(UIText&)>;

    int RandomBelow(int count) { return static_cast<int>(random_() % count); }

    /// Returns a text of at most `maxPieces` random pieces.
    std::u16string MakeRandomText(int maxPieces) {
        constexpr const char16_t* PIECES[] = {
            u"a",
            u"word",
            u"AV",
            u" ",
            u" ",
            u"  ",
            u"\n",
            u"\r\n",
            u"\t",
            u"(12,5",
            u"e\u0301",
            u"\u4E00\u4E8C",
            u"\u05D0\u05D1",                                // Hebrew
            u"\u0633\u0644\u0627\u0645",                    // Arabic
            u"\u0939\u093F\u0928\u094D\u0926\u0940",        // Hindi
            u"\u0E1B\u0E39\u0E48",                          // Thai
            u"\U0001F468\u200D\U0001F469\u200D\U0001F467",  // a family
        };
        std::u16string text;
        for (int i = RandomBelow(maxPieces + 1); i > 0; --i) {
            text += PIECES[RandomBelow(std::size(PIECES))];
        }
        return text;
    }

    static constexpr int PROPERTY_COUNT = 10;

    /// Returns a random change of the property with this number, from 0 to PROPERTY_COUNT - 1. Of
    /// several changes of a property, only the last has an effect in the end.
    Change PickChange(int property) {
        const int n = RandomBelow(12);
        switch (property) {
            case 0:
                return [n](UIText& t) { t.SetMultipleLine(n % 2 == 0, /*updateConversion=*/true); };
            case 1:
                return [text = MakeRandomText(10)](UIText& t) { t.SetText(text); };
            case 2:
                return [n](UIText& t) { t.SetTextSize(10 + 2 * n); };
            case 3:
                return [n](UIText& t) { t.SetMaxLines(n % 2 == 0 ? INT_MAX : n); };
            case 4:
                return [n](UIText& t) { t.SetEllipsize(n % 4); };  // all modes but MARQUEE
            case 5:
                return [n](UIText& t) {
                    constexpr uint32_t ALIGNMENTS[] = {
                        UIText::ALIGN_DEFAULT,
                        UIText::ALIGN_LEFT | UIText::ALIGN_TOP,
                        UIText::ALIGN_HORIZONTAL_CENTER | UIText::ALIGN_VERTICAL_CENTER,
                        UIText::ALIGN_RIGHT | UIText::ALIGN_BOTTOM,
                        UIText::ALIGN_LAYOUT_RELATIVE | UIText::ALIGN_RIGHT | UIText::ALIGN_TOP,
                        UIText::ALIGN_TEXT_RELATIVE | UIText::ALIGN_RIGHT,
                    };
                    t.SetTextAlignment(ALIGNMENTS[n % std::size(ALIGNMENTS)]);
                };
            case 6:
                return [n](UIText& t) { t.SetPadding(n, n % 3, n % 5, n % 2); };
            case 7:
                return [n](UIText& t) { t.SetWidth(n < 4 ? MATCH_CONTENT : 50 + 10 * n); };
            case 8:
                return [n](UIText& t) { t.SetHeight(n < 6 ? MATCH_CONTENT : 10 * n); };
            default:
                return [this, n](UIText&) { root_.SetLayoutDirection(n % 2); };
        }
    }

    UIText& AddEmptyText(bool editable) {
        UIText& text = Add<UIText>(root_, {20, 10, MATCH_CONTENT, MATCH_CONTENT});
        Paint(text, SK_ColorYELLOW);
        text.SetEditable(editable);
        text.SetScrollable(editable);
        return text;
    }

    /// Changes random properties again and again, with some frames in between. Returns the last
    /// change of each property.
    std::vector<Change> ChangeAtRandom(UIText& text) {
        std::vector<Change> lastChanges(PROPERTY_COUNT);
        for (int step = 0; step < 30; ++step) {
            // Each property changes once, and then random ones change again.
            const int property = step < PROPERTY_COUNT ? step : RandomBelow(PROPERTY_COUNT);
            lastChanges[property] = PickChange(property);
            lastChanges[property](text);
            if (RandomBelow(2) == 0) {
                Draw();
            }
        }
        return lastChanges;
    }

    /// Moves the cursor or inserts a text there.
    void EditAtRandom(UIText& field) {
        if (RandomBelow(3) == 0) {
            // A step of the cursor never ends inside a cluster, as a random offset could.
            const uint32_t offset = field.GetLayout()->GetOffsetByMoveDirection(
                RandomBelow(field.Length() + 1), CursorMoveDirection::BEFORE);
            field.SetSelectText(offset, offset);
        } else {
            field.Insert(MakeRandomText(2), UIText::AT_CURSOR);
        }
    }

    /// Returns whether the cursor is behind a space that may hang over the end of a wrapped line.
    static bool MayCursorHangOver(const UIText& field) {
        const uint32_t offset = field.GetCursorPosition();
        return field.IsMultipleLine() && offset > 0 && field.GetDisplayText()[offset - 1] == u' ';
    }

    static void ExpectCursorInView(UIText& field) {
        constexpr int ROUNDING = 1;  // the top of a line is rounded to whole pixels
        const RectT<int> view = field.GetTextLayer()->GetRect();
        const RectT<int> cursor = field.GetCursorRectByOffset(field.GetCursorPosition());
        EXPECT_GE(cursor.Right(), view.x);
        EXPECT_LE(cursor.x, view.Right());
        if (cursor.height <= view.height) {  // SetMaxLines can make the view too low
            EXPECT_GE(cursor.y, view.y - ROUNDING);
            EXPECT_LE(cursor.Bottom(), view.Bottom() + ROUNDING);
        }
    }

    /// Scrolls the text to its start, and returns the pixels of the window.
    std::vector<uint32_t> DrawFromStart(UIText& text) {
        Draw();
        text.ScrollTo(0, 0);
        Draw();
        return received.last.pixels;
    }

    std::mt19937 random_;
};

TEST_F(RandomTexts, ChangedTextLooksLikeNewText) {
    for (int seed = 0; seed < 40; ++seed) {
        SCOPED_TRACE(seed);
        random_.seed(seed);
        const bool editable = seed % 3 == 0;
        UIText& changed = AddEmptyText(editable);
        const std::vector<Change> lastChanges = ChangeAtRandom(changed);
        const std::vector<uint32_t> pixels = DrawFromStart(changed);
        root_.RemoveComponent(&changed);

        // A new text gets only the last change of each property.
        UIText& fresh = AddEmptyText(editable);
        for (const Change& change : lastChanges) {
            change(fresh);
        }
        EXPECT_TRUE(DrawFromStart(fresh) == pixels);
        root_.RemoveComponent(&fresh);
    }
}

TEST_F(RandomTexts, CursorStaysInViewAfterEachEdit) {
    for (int seed = 0; seed < 60; ++seed) {
        SCOPED_TRACE(seed);
        random_.seed(seed);
        UIText& field = AddEmptyText(/*editable=*/true);
        for (int property = 0; property < PROPERTY_COUNT; ++property) {
            PickChange(property)(field);
        }
        Draw();
        ASSERT_TRUE(field.RequestFocus());
        for (int step = 0; step < 8; ++step) {
            EditAtRandom(field);
            Draw();
            if (!MayCursorHangOver(field)) {
                ExpectCursorInView(field);
            }
        }
        root_.RemoveComponent(&field);
    }
}

}  // namespace
}  // namespace KIVO::QOR
