/*
 * Checks how fonts are matched to styles, varied along axes and chosen for each character of a
 * text. The fallback tests build families from font files, put them into a collection and let an
 * Itemizer split a text into runs; familiesOf() turns these runs into one family index for each
 * UTF-16 unit. The order of the families is part of each such test, because the first one is
 * preferred and an index is the expected result. The expectations also rest on which characters
 * the font files have, so another font file can change them.
 */
#include <algorithm>
#include <utility>

#include "gmock/gmock.h"
#include "platform/minikin/FontCollection.h"
#include "platform/minikin/Itemizer.h"
#include "platform/minikin/test_fonts.h"

namespace minikin {
namespace {

using testing::Each;
using testing::ElementsAre;

constexpr AxisTag WEIGHT_AXIS = 0x77676874;  // "wght"

/// Returns the index of the family that draws each UTF-16 unit of a text.
std::vector<int> familiesOf(const std::u16string& text,
                            const std::vector<std::shared_ptr<FontFamily>>& families,
                            const std::string& locales = "",
                            FamilyVariant variant = FamilyVariant::DEFAULT) {
    MinikinPaint paint(std::make_shared<FontCollection>(families));
    paint.familyVariant = variant;
    paint.localeListId = registerLocaleList(locales);
    std::vector<FontRun> runs;
    // The range starts at 0, so the start of a run, which counts from the start of the range, is
    // also an index into `text` and `found`.
    Itemizer(paint).itemize(piece(text), Range(0, text.size()), &runs);
    std::vector<int> found(text.size());
    for (const FontRun& run : runs) {
        int family = 0;
        // A run names a font but not its family, so the family is found by the address of the
        // font. This relies on each family having Font objects of its own, even where families
        // share a typeface, and on the run's font being the closest match of one of them for the
        // paint's style.
        while (families[family]->getClosestMatch(paint.fontStyle).font != run.font.font) {
            ++family;
        }
        std::fill(found.begin() + run.start, found.end(), family);  // later runs overwrite this
    }
    return found;
}

TEST(FontFamily, ClosestMatchFakesMissingBoldAndItalic) {
    constexpr auto UPRIGHT = FontStyle::Slant::UPRIGHT;
    constexpr auto ITALIC = FontStyle::Slant::ITALIC;
    const Font sans = makeFont(DEJAVU + "DejaVuSans.ttf");
    // All fonts share one typeface and differ only in the weight they declare. So the results
    // depend on the matching alone, not on the files.
    const auto withWeights = [&](std::initializer_list<uint16_t> weights) {
        std::vector<Font> fonts;
        for (const uint16_t weight : weights) {
            fonts.push_back(
                Font::Builder(sans.typeface()).setStyle(FontStyle(weight, UPRIGHT)).build());
        }
        return makeFamily(std::move(fonts));
    };
    const auto regular = withWeights({400});
    const auto regularAndBold = withWeights({400, 700});
    // With only a 400 font, a wish for 600 just reaches both limits, since 600 - 400 = 200. A wish
    // for 599 misses both. If a 700 font is there, it serves 600 without fakery, and for a bold
    // italic only the slant is faked.
    struct Case {
        const FontFamily& family;
        FontStyle wanted;
        uint16_t matchedWeight;
        FontFakery fakery;  // bold, italic
    };
    // Bold is faked for a weight from 600 on, if the font is lighter by 200 or more.
    const Case cases[] = {
        {*regularAndBold, {500, UPRIGHT}, 400, {false, false}},
        {*regularAndBold, {600, UPRIGHT}, 700, {false, false}},
        {*regularAndBold, {700, ITALIC}, 700, {false, true}},
        {*regular, {600, UPRIGHT}, 400, {true, false}},
        {*regular, {599, UPRIGHT}, 400, {false, false}},
    };
    for (const Case& c : cases) {
        const FakedFont match = c.family.getClosestMatch(c.wanted);
        EXPECT_EQ(match.font->style().weight(), c.matchedWeight) << c.wanted.weight();
        EXPECT_EQ(match.fakery, c.fakery) << c.wanted.weight();
    }
}

TEST(Font, StyleIsReadFromFileUnlessSet) {
    const auto typeface =
        std::make_shared<FixedWidthFont>("/usr/share/fonts/truetype/noto/NotoSans-BoldItalic.ttf");
    EXPECT_EQ(Font::Builder(typeface).build().style(), FontStyle(700, FontStyle::Slant::ITALIC));
    // A default style that is set explicitly still counts as set, so the builder must not mistake
    // it for a missing one and read the file.
    EXPECT_EQ(Font::Builder(typeface).setStyle(FontStyle()).build().style(), FontStyle());
}

TEST(Font, InvalidFontFileHasNoCharacters) {
    // This file can be read but contains plain text, which tests bad contents rather than a
    // missing file.
    const auto typeface = std::make_shared<FixedWidthFont>("/etc/passwd");
    const auto family = makeFamily({Font::Builder(typeface).build()});
    EXPECT_EQ(family->getCoverage().length(), 0u);
    EXPECT_FALSE(family->hasGlyph('a', /*variationSelector=*/0));
    EXPECT_FALSE(family->hasGlyph('a', /*variationSelector=*/0xFE0F));
    // Without a readable font there is no axis to vary, and the result is null instead of an
    // unchanged copy.
    EXPECT_EQ(family->createFamilyWithVariation({{WEIGHT_AXIS, 700}}), nullptr);
}

TEST(FontCollection, VariationCopiesOnlyFontsWithThatAxis) {
    constexpr AxisTag UNKNOWN_AXIS = 0x58585858;
    const Font box = makeFont("testing/variable_box.ttf");
    ASSERT_TRUE(box.getSupportedAxes().contains(WEIGHT_AXIS));
    const auto mixed = makeFamily({box, makeFont(DEJAVU + "DejaVuSans.ttf")});
    const auto fixed = makeFamily({makeFont(DEJAVU + "DejaVuSansMono.ttf")});
    const FontCollection collection({mixed, fixed});

    // One font has the first axis and none has the second. The unknown axis must not keep the
    // known one from taking effect.
    const auto varied =
        collection.createCollectionWithVariation({{WEIGHT_AXIS, 700}, {UNKNOWN_AXIS, 1}});

    ASSERT_NE(varied, nullptr);
    const FontFamily& family = *varied->families()[0];
    // Only the box gets a new typeface. Its neighbour in the same family keeps the old one, and a
    // family in which nothing varies is shared as a whole.
    EXPECT_NE(family.getFont(0)->typeface(), mixed->getFont(0)->typeface());
    EXPECT_EQ(family.getFont(1)->typeface(), mixed->getFont(1)->typeface());
    EXPECT_EQ(varied->families()[1], fixed);
    EXPECT_EQ(collection.createCollectionWithVariation({{UNKNOWN_AXIS, 1}}), nullptr);
}

TEST(Fallback, CharactersFallBackToFamiliesThatHaveThem) {
    const auto mono = makeFamily({makeFont(DEJAVU + "DejaVuSansMono.ttf")});
    const auto sans = makeFamily({makeFont(DEJAVU + "DejaVuSans.ttf")});
    // Mono comes first and so takes every character it has, apart from those that stay with the
    // character before them. Index 1 therefore shows that a character fell back or followed its
    // neighbour.
    const std::vector families = {mono, sans};
    // Only Sans has U+10A0 and the mark U+035E. Neither family has U+12345.
    struct Case {
        const char* description;
        std::u16string text;
        std::vector<int> families;  // by unit: 0 is Mono, 1 is Sans
    };
    const Case cases[] = {
        {"punctuation joins the last letter", u"a\u10A0!b", {0, 1, 1, 0}},
        {"hidden characters join the last letter",
         u"\u200Ea\u10A0\u200D\u00ADb",
         {0, 0, 1, 1, 1, 0}},
        {"unknown characters take the first family", u"a\U00012345\xD800", {0, 0, 0, 0}},
        {"a mark takes its letter along", u"ca\u035E", {0, 1, 1}},
        {"a mark stays with its letter", u"\u10A0\u0301", {1, 1}},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(familiesOf(c.text, families), c.families) << c.description;
    }
}

TEST(Fallback, WordUsesNearestStyleThatHasAllLetters) {
    constexpr auto UPRIGHT = FontStyle::Slant::UPRIGHT;
    constexpr auto ITALIC = FontStyle::Slant::ITALIC;
    // Mono has no U+10A0.
    const auto family = makeFamily({makeFont(DEJAVU + "DejaVuSans.ttf"),
                                    makeFont(DEJAVU + "DejaVuSans-Bold.ttf", {700, UPRIGHT}),
                                    makeFont(DEJAVU + "DejaVuSansMono.ttf", {700, ITALIC})});
    MinikinPaint paint(std::make_shared<FontCollection>(std::vector{family}));
    // The third font matches this wish exactly. If it lacks a letter that the family covers, the
    // search is repeated among the complete fonts; there the bold one is nearest and needs only a
    // faked slant.
    paint.fontStyle = {700, ITALIC};
    const FakedFont mono = {family->getFont(2), {}};
    const FakedFont slantedBold = {family->getFont(1), {/*fakeBold=*/false, /*fakeItalic=*/true}};
    const std::pair<std::u16string, FakedFont> cases[] = {
        {u"a", mono},
        {u"a\u10A0", slantedBold},
        {u"a\u200D", mono},      // a joiner needs no glyph
        {u"a\U00012345", mono},  // no style has this letter
    };
    // The plain "a" takes the itemizer's short path, while the other texts go through
    // findFamilies(). Both must end in the same choice of font.
    for (const auto& [text, font] : cases) {
        std::vector<FontRun> runs;
        Itemizer(paint).itemize(piece(text), Range(0, text.size()), &runs);
        // All letters belong to the one family, so a word must not be split even if its closest
        // font lacks a letter.
        ASSERT_EQ(runs.size(), 1u);
        EXPECT_EQ(runs[0].font, font) << text.size();
    }
}

TEST(Fallback, CustomFallbacksComeBeforeOtherFamilies) {
    const auto mono = makeFamily({makeFont(DEJAVU + "DejaVuSansMono.ttf")});
    const Font sans = makeFont(DEJAVU + "DejaVuSans.ttf");
    // The custom family is last, so its position cannot explain why it wins. The family before it
    // only gets a score, whereas a custom fallback that has the character is returned at once.
    const auto custom = std::make_shared<FontFamily>(
        /*localeListId=*/0, FamilyVariant::DEFAULT, std::vector{sans}, /*isCustomFallback=*/true);
    // Mono has no U+10A0, but both of the others have it.
    EXPECT_THAT(familiesOf(u"a\u10A0", {mono, makeFamily({sans}), custom}), ElementsAre(0, 2));
}

TEST(Fallback, MissingLetterUsesFamilyOfItsBaseLetter) {
    // The family with the A is second because index 0 is also the result for letters that nobody
    // has.
    const std::vector families = {
        makeFamily({makeFont("/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf")}),
        makeFamily({makeFont("testing/variable_box.ttf")})};  // has only the letter A
    // The base letter of U+00C5 is A, that of U+00C9 is E. No family has an E, so the first draws
    // that letter.
    EXPECT_THAT(familiesOf(u"\u00C5\u00C9", families), ElementsAre(1, 0));
}

TEST(Fallback, RequestedVariantDecidesBetweenEqualFamilies) {
    const Font sans = makeFont(DEJAVU + "DejaVuSans.ttf");
    const auto inVariant = [&](FamilyVariant variant) {
        return std::make_shared<FontFamily>(/*localeListId=*/0, variant, std::vector{sans},
                                            /*isCustomFallback=*/false);
    };
    // Both Sans families share font and locales, so their scores differ only in the lowest bit,
    // the variant. On a tie the earlier family would stay; the elegant one comes first, so the
    // compact one can win only by its variant.
    const std::vector families = {makeFamily({makeFont(DEJAVU + "DejaVuSansMono.ttf")}),
                                  inVariant(FamilyVariant::ELEGANT),
                                  inVariant(FamilyVariant::COMPACT)};
    // Mono has no U+10A0. Without a request, the compact family is preferred.
    EXPECT_THAT(familiesOf(u"\u10A0", families), ElementsAre(2));
    EXPECT_THAT(familiesOf(u"\u10A0", families, /*locales=*/"", FamilyVariant::ELEGANT),
                ElementsAre(1));
}

TEST(Fallback, LocalesChooseTheFamilyForHanCharacters) {
    const Font han = makeFont("/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc");
    // One Han character can have different shapes in different languages, and these families share
    // a single font. So only the locale score can tell them apart. For "de,ja,zh-TW" no family
    // offers German, and Japanese decides because it precedes Chinese.
    const std::vector families = {makeFamily({makeFont(DEJAVU + "DejaVuSans.ttf")}),
                                  makeFamily({han}, "zh-Hans"), makeFamily({han}, "ja"),
                                  makeFamily({han}, "zh-Hant")};
    // The locales of a text, and the index of the family that draws it.
    const std::pair<const char*, int> cases[] = {
        {"", 1}, {"ja", 2}, {"zh-HK", 3}, {"zh-CN,ja", 1}, {"de,ja,zh-TW", 2}, {"und-Hani", 1},
    };
    for (const auto& [locales, family] : cases) {
        EXPECT_THAT(familiesOf(u"\u76F4", families, locales), ElementsAre(family)) << locales;
    }
}

TEST(Fallback, EmojiUseTheColorFontWhenRequested) {
    const std::vector families = {
        makeFamily({makeFont(DEJAVU + "DejaVuSansMono.ttf")}),
        makeFamily({makeFont(DEJAVU + "DejaVuSans.ttf")}),
        makeFamily({makeFont("/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf")}, "und-Zsye")};
    struct Case {
        const char* description;
        std::u16string text;
        const char* locales;
        int family;  // for all units: 0 is Mono, 1 is Sans, 2 is the colour font
    };
    // Sans has the grin too, so the wanted style must decide. With "en-u-em-emoji" the glyph part
    // of the score is 1 for Sans and 2 for the colour font, and a selector in the text overrides
    // the locale. The skin colour moves the hand before it into its own run, as a mark does with
    // its letter.
    const Case cases[] = {
        {"heart", u"\u2764", "", 0},
        {"heart, as a picture", u"\u2764\uFE0F", "", 2},
        {"grin, which Mono lacks", u"\U0001F600", "", 1},
        {"grin, as a picture", u"\U0001F600\uFE0F", "", 2},
        {"grin, where pictures are usual", u"\U0001F600", "en-u-em-emoji", 2},
        {"grin, as text where pictures are usual", u"\U0001F600\uFE0E", "en-u-em-emoji", 1},
        {"pointing hand with a skin colour", u"\u261D\U0001F3FB", "", 2},
        {"key of a telephone", u"1\uFE0F\u20E3", "", 2},
        {"couple", u"\U0001F469\u200D\u2764\uFE0F\u200D\U0001F469", "", 2},
    };
    for (const Case& c : cases) {
        // Every unit is compared, so joiners and selectors must also stay in the run of their
        // emoji.
        EXPECT_THAT(familiesOf(c.text, families, c.locales), Each(c.family)) << c.description;
    }
}

TEST(LocaleList, EqualListsShareIdAndInvalidListsGetZero) {
    const uint32_t id = registerLocaleList("ja,en-GB");
    EXPECT_NE(id, 0u);
    EXPECT_EQ(registerLocaleList("ja,en-GB"), id);
    // The order of a list is its priority, so the same locales in another order are another list.
    EXPECT_NE(registerLocaleList("en-GB,ja"), id);
    // 0 is also the id that the tests above give to families without locales. A tag is not cut
    // down to its valid part: "en_" does not count as "en".
    for (const char* invalid : {"", ",", "!", "x", "en_"}) {
        EXPECT_EQ(registerLocaleList(invalid), 0u) << invalid;
    }
}

}  // namespace
}  // namespace minikin
