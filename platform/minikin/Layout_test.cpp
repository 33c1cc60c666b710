#include "platform/minikin/Layout.h"

#include <limits>
#include <utility>

#include "gmock/gmock.h"
#include "platform/minikin/MeasuredText.h"
#include "platform/minikin/test_fonts.h"

namespace minikin {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::ElementsAreArray;

// The expected advances follow from makePaint(): its size is 20, and each of its glyphs is 10 wide.
// Letter spacing is a part of the size, so 0.1 makes a letter 2 wider.

constexpr auto NO_START = StartHyphenEdit::NO_EDIT;
constexpr auto NO_END = EndHyphenEdit::NO_EDIT;

Layout layOut(const std::u16string& text, const MinikinPaint& paint = makePaint(),
              Bidi bidi = Bidi::LTR) {
    return Layout(piece(text), Range(0, text.size()), bidi, paint, NO_START, NO_END);
}

/// Returns the advance of each unit of a range, as Layout::measureText() writes them.
std::vector<float> measure(const std::u16string& text, const Range& range,
                           const MinikinPaint& paint = makePaint(), Bidi bidi = Bidi::LTR,
                           EndHyphenEdit endEdit = NO_END) {
    std::vector<float> advances(range.getLength(), -1);  // all of them have to be overwritten
    Layout::measureText(piece(text), range, bidi, paint, NO_START, endEdit, advances.data());
    return advances;
}

std::vector<uint32_t> glyphsOf(const Layout& layout) {
    std::vector<uint32_t> glyphs;
    for (size_t i = 0; i < layout.nGlyphs(); ++i) {
        glyphs.push_back(layout.getGlyphId(i));
    }
    return glyphs;
}

uint32_t glyphOf(char16_t c) {
    return layOut(std::u16string(1, c), makePaint(), Bidi::FORCE_LTR).getGlyphId(0);
}

TEST(Layout, SpacingWidensLettersAndSpaces) {
    struct Case {
        float letterSpacing;
        float wordSpacing;
        std::vector<float> advances;
    };
    const Case cases[] = {
        {0, 0, {10, 10, 10, 10, 10}},
        {0.1f, 0, {12, 12, 12, 12, 12}},
        {0, 7, {10, 10, 17, 10, 10}},
    };
    const std::u16string text = u"ab cd";
    for (const Case& c : cases) {
        MinikinPaint paint = makePaint();
        paint.letterSpacing = c.letterSpacing;
        paint.wordSpacing = c.wordSpacing;
        const Layout layout = layOut(text, paint);
        EXPECT_THAT(layout.getAdvances(), ElementsAreArray(c.advances));
        EXPECT_EQ(measure(text, Range(0, 5), paint), c.advances);
        EXPECT_EQ(Layout::measureText(piece(text), Range(0, 5), Bidi::LTR, paint, NO_START, NO_END,
                                      /*advances=*/nullptr),
                  layout.getAdvance());
        // An em is 20 wide. Half of the letter spacing is on either side of each of the 5 letters.
        EXPECT_FLOAT_EQ(layout.getAdvance(), 50 + c.wordSpacing + 5 * 20 * c.letterSpacing);
        EXPECT_FLOAT_EQ(layout.getX(0), c.letterSpacing * 20 / 2);
    }
}

TEST(Layout, LetterSpacingSkipsArabicAndInvisibleCharacters) {
    MinikinPaint paint = makePaint();
    paint.letterSpacing = 0.1f;
    // Two Arabic letters, a space and a Latin letter.
    EXPECT_THAT(layOut(u"\u0628\u0628 a", paint).getAdvances(), ElementsAre(10, 10, 12, 12));
    // An ellipsis and two invisible characters.
    EXPECT_THAT(layOut(u"\u2026\uFEFF\uFEFF", paint).getAdvances(), ElementsAre(12, 0, 0));
}

TEST(Layout, MeasuredTextIgnoresWordSpacing) {
    MinikinPaint paint = makePaint();
    paint.wordSpacing = 7;
    MeasuredTextBuilder builder;
    builder.addStyleRun(0, 5, std::move(paint), /*rtl=*/false);
    EXPECT_THAT(
        builder.build(piece(u"ab cd"), /*hyphenation=*/false, /*layout=*/false, /*hint=*/nullptr)
            ->widths,
        Each(10));
}

TEST(Layout, MarksStandAboveLettersAndFollowTheSkew) {
    const std::u16string text = u"X\u0302\u0301";  // with a circumflex, and an acute above that
    const Layout upright = layOut(text);
    ASSERT_EQ(upright.nGlyphs(), 3u);
    EXPECT_LT(upright.getY(2), 0);
    MinikinPaint paint = makePaint();
    paint.skewX = -0.5f;  // moves a mark to the right by half of its height
    EXPECT_FLOAT_EQ(layOut(text, paint).getX(2), upright.getX(2) - upright.getY(2) / 2);
}

TEST(Layout, FirstLocaleOfTheScriptChoosesGlyphShapes) {
    const auto glyphIn = [](const char* locales) {
        MinikinPaint paint = makePaint();
        paint.localeListId = registerLocaleList(locales);
        return layOut(u"\u0431", paint).getGlyphId(0);  // a letter with its own form in Serbian
    };
    EXPECT_NE(glyphIn("sr"), glyphIn("ru"));
    EXPECT_EQ(glyphIn("en,sr,ru"), glyphIn("sr"));
}

TEST(Layout, LigaturesAndMarksHaveTheirAdvanceOnTheFirstLetter) {
    EXPECT_THAT(layOut(u"fi").getAdvances(), ElementsAre(10, 0));
    EXPECT_THAT(layOut(u"x\u0301y").getAdvances(), ElementsAre(10, 0, 10));
}

TEST(Layout, LetterSpacingDissolvesLigaturesUnlessFeatureAsksForThem) {
    MinikinPaint spaced = makePaint();
    spaced.letterSpacing = 0.1f;
    EXPECT_THAT(layOut(u"fi", spaced).getAdvances(), ElementsAre(12, 12));
    spaced.fontFeatureSettings = "kern, liga=1";
    EXPECT_THAT(layOut(u"fi", spaced).getAdvances(), ElementsAre(12, 0));
    spaced.fontFeatureSettings = "liga[0:2]=1";  // ignored, as it is for a part of the text
    EXPECT_THAT(layOut(u"fi", spaced).getAdvances(), ElementsAre(12, 12));
}

TEST(Layout, TabsBecomeSpacesAndOtherControlsVanish) {
    const Layout layout = layOut(u"a\n\tb\r");
    EXPECT_THAT(layout.getAdvances(), ElementsAre(10, 0, 10, 10, 0));
    EXPECT_THAT(glyphsOf(layout), ElementsAre(glyphOf('a'), glyphOf(' '), glyphOf('b')));
}

TEST(Layout, HyphensAreAddedAtTheEndsOfTheRange) {
    struct Case {
        StartHyphenEdit start;
        EndHyphenEdit end;
        std::vector<float> advances;
        std::vector<char16_t> glyphs;
    };
    // The range is "bc".
    const Case cases[] = {
        {NO_START, EndHyphenEdit::INSERT_HYPHEN, {10, 20}, {'b', 'c', 0x2010}},
        {NO_START, EndHyphenEdit::REPLACE_WITH_HYPHEN, {10, 10}, {'b', 0x2010}},
        {NO_START, EndHyphenEdit::INSERT_ARMENIAN_HYPHEN, {10, 20}, {'b', 'c', 0x058A}},
        {StartHyphenEdit::INSERT_HYPHEN, NO_END, {20, 10}, {0x2010, 'b', 'c'}},
    };
    for (const Case& c : cases) {
        const Layout layout(piece(u"abcd"), Range(1, 3), Bidi::LTR, makePaint(), c.start, c.end);
        EXPECT_THAT(layout.getAdvances(), ElementsAreArray(c.advances));
        std::vector<uint32_t> glyphs;
        for (const char16_t character : c.glyphs) {
            glyphs.push_back(glyphOf(character));
        }
        EXPECT_EQ(glyphsOf(layout), glyphs);
    }
}

TEST(Layout, MissingHyphenIsReplacedByAPlainHyphen) {
    // This font lacks the Hebrew hyphen.
    const MinikinPaint mono = makePaint(std::make_shared<FontCollection>(
        std::vector{makeFamily({makeFont(DEJAVU + "DejaVuSansMono.ttf")})}));
    const Layout layout(piece(u"a"), Range(0, 1), Bidi::LTR, mono, NO_START,
                        EndHyphenEdit::INSERT_MAQAF);
    EXPECT_EQ(glyphsOf(layout), glyphsOf(layOut(u"a\u2010", mono)));
}

TEST(Layout, RightToLeftLettersStandInVisualOrder) {
    const std::u16string text = u"\u05D0\u05D1";  // two Hebrew letters
    EXPECT_EQ(layOut(text, makePaint(), Bidi::LTR).getGlyphId(0), glyphOf(0x05D1));
    EXPECT_EQ(layOut(text, makePaint(), Bidi::FORCE_LTR).getGlyphId(0), glyphOf(0x05D0));
}

TEST(Layout, WordsStandInVisualOrderButAdvancesInTextOrder) {
    const std::u16string text = u"\u05D0\u05D1 c\u05D2";  // all letters but `c` are Hebrew
    MinikinPaint paint = makePaint();
    paint.wordSpacing = 5;  // widens the third unit, the space

    const Layout layout = layOut(text, paint, Bidi::RTL);

    EXPECT_THAT(glyphsOf(layout), ElementsAre(glyphOf(0x05D2), glyphOf('c'), glyphOf(' '),
                                              glyphOf(0x05D1), glyphOf(0x05D0)));
    EXPECT_THAT(layout.getAdvances(), ElementsAre(10, 10, 15, 10, 10));
}

TEST(Layout, LettersJoinAcrossTheEndsOfTheRange) {
    const std::u16string text = u"\u0628\u0628\u0628";  // one letter in its three joined forms
    const Layout whole = layOut(text, makePaint(), Bidi::RTL);
    for (uint32_t i = 0; i < 3; ++i) {
        const Layout part(piece(text), Range(i, i + 1), Bidi::RTL, makePaint(), NO_START, NO_END);
        ASSERT_EQ(part.nGlyphs(), 1u);
        EXPECT_EQ(part.getGlyphId(0), whole.getGlyphId(2 - i));  // the first letter is rightmost
    }
}

TEST(Layout, LayoutKeepsItsFontsAlive) {
    std::unique_ptr<Layout> layout;
    {
        const auto fonts = std::make_shared<FontCollection>(
            std::vector{makeFamily({makeFont(DEJAVU + "DejaVuSans.ttf")})});
        layout = std::make_unique<Layout>(layOut(u"ab", makePaint(fonts)));
    }
    EXPECT_EQ(layout->getFont(1)->GetFontIndex(), 0);  // calls the font, which must still exist
    // Each glyph of a test font covers {1, -8, 9, 2}; the second one stands 10 further right.
    EXPECT_EQ(layout->getBounds(), (MinikinRect{1, -8, 19, 2}));
}

TEST(Layout, TextWithoutFontsHasNoGlyphsAndNoWidth) {
    const auto noFamilies =
        std::make_shared<FontCollection>(std::vector<std::shared_ptr<FontFamily>>());
    const auto emptyFamily = std::make_shared<FontCollection>(std::vector{makeFamily({})});
    for (const auto& collection : {std::shared_ptr<FontCollection>(), noFamilies, emptyFamily}) {
        const MinikinPaint paint(collection);
        const Layout layout = layOut(u"ab", paint);
        EXPECT_EQ(layout.nGlyphs(), 0u);
        EXPECT_EQ(layout.getAdvance(), 0);
        EXPECT_THAT(measure(u"ab", Range(0, 2), paint), ElementsAre(0, 0));
        if (collection) {
            EXPECT_EQ(collection->baseFontFaked(FontStyle()).font, nullptr);
        }
    }
}

/// Has four units: two letters, each with an unpaired surrogate after it.
const std::u16string UNPAIRED_SURROGATES = u"a\xD800z\xDC00";

TEST(Layout, AcceptsUnpairedSurrogates) {
    EXPECT_THAT(layOut(UNPAIRED_SURROGATES).getAdvances(), Each(10));
}

TEST(Layout, AcceptsRangesOutsideTheText) {
    EXPECT_THAT(measure(UNPAIRED_SURROGATES, Range(2, 7)), ElementsAre(10, 10, 0, 0, 0));
    EXPECT_THAT(measure(UNPAIRED_SURROGATES, Range(6, 8)), ElementsAre(0, 0));
    EXPECT_THAT(measure(UNPAIRED_SURROGATES, Range(3, 1)), ElementsAre());
    const Layout beyond(piece(UNPAIRED_SURROGATES), Range(1, 0xFFFFFFFF), Bidi::DEFAULT_RTL,
                        makePaint(), NO_START, EndHyphenEdit::REPLACE_WITH_HYPHEN);
    EXPECT_EQ(beyond.getAdvances().size(), 3u);
}

TEST(Layout, AcceptsInvalidSizes) {
    MinikinPaint paint = makePaint();
    paint.size = std::numeric_limits<float>::quiet_NaN();
    paint.scaleX = std::numeric_limits<float>::infinity();
    EXPECT_THAT(layOut(UNPAIRED_SURROGATES, paint).getAdvances(), Each(10));
}

TEST(Layout, WideClustersDoNotOverflow) {
    // The 32-bit units of HarfBuzz are enough for one glyph of this width, but not for two.
    const auto huge = std::make_shared<FontCollection>(std::vector{
        makeFamily({Font::Builder(std::make_shared<FixedWidthFont>(DEJAVU + "DejaVuSans.ttf", 6e6f))
                        .build()})});
    EXPECT_THAT(
        measure(u"a", Range(0, 1), makePaint(huge), Bidi::LTR, EndHyphenEdit::INSERT_HYPHEN),
        ElementsAre(12e6f));
}

// The word cache must not mix up words that differ only in their paint, range or hyphen.
TEST(Layout, CachedWordsAreReusedOnlyForEqualInput) {
    const std::u16string text = u"fi";  // a ligature, with its advance on the first letter
    const MinikinPaint plain = makePaint();
    EXPECT_THAT(layOut(text, plain).getAdvances(), ElementsAre(10, 0));

    MinikinPaint withoutLigatures = plain;
    withoutLigatures.fontFeatureSettings = "liga=0";
    EXPECT_THAT(layOut(text, withoutLigatures).getAdvances(), ElementsAre(10, 10));

    MinikinPaint wide = plain;
    wide.font = std::make_shared<FontCollection>(std::vector{makeFamily(
        {Font::Builder(std::make_shared<FixedWidthFont>(DEJAVU + "DejaVuSans.ttf", 30)).build()})});
    EXPECT_THAT(layOut(text, wide).getAdvances(), ElementsAre(30, 0));

    EXPECT_THAT(measure(text, Range(0, 1), plain), ElementsAre(10));
    EXPECT_THAT(measure(text, Range(0, 2), plain, Bidi::LTR, EndHyphenEdit::INSERT_HYPHEN),
                ElementsAre(20, 0));
    EXPECT_THAT(layOut(text, plain).getAdvances(), ElementsAre(10, 0));
}

}  // namespace
}  // namespace minikin
