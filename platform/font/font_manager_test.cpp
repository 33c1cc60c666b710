#include "platform/font/font_manager.h"

#include <algorithm>
#include <fstream>
#include <set>
#include <thread>
#include <utility>

#include "gmock/gmock.h"
#include "platform/minikin/FontCollection.h"
#include "platform/minikin/Layout.h"
#include "platform/minikin/LocaleList.h"
#include "testing/box_font.h"

namespace KIVO::QOR {
namespace {

using OwnedFont = std::unique_ptr<Font>;

// The box font is that of Testing::MakeBoxFamily, whose only letter is an A. These are the advances
// of this letter in LayOut, in pixels, with the weights 400 and 900.
constexpr float BOX_ADVANCE = 5;
constexpr float HEAVY_BOX_ADVANCE = 9;

/// Lays out the text 10 pixels high.
minikin::Layout LayOut(const Font& font, const std::u16string& text, const char* locale = "en") {
    minikin::MinikinPaint paint(font.GetFontCollection());
    paint.size = 10;
    paint.fontStyle = font.GetStyle();
    paint.localeListId = minikin::registerLocaleList(locale);
    const auto length = static_cast<uint32_t>(text.size());
    return minikin::Layout(minikin::U16StringPiece(text.data(), length), minikin::Range(0, length),
                           minikin::Bidi::LTR, paint, minikin::StartHyphenEdit::NO_EDIT,
                           minikin::EndHyphenEdit::NO_EDIT);
}

/// Returns the name of the file whose font draws the glyph.
std::string FileOf(const minikin::Layout& layout, size_t glyph) {
    const auto* font = dynamic_cast<const QORMinikinFont*>(layout.getFont(glyph));
    const std::string path = font ? font->GetInfo()->GetPath() : "";
    return path.substr(path.rfind('/') + 1);
}

/// Returns the names of the font files that this process has opened so far.
std::set<std::string> OpenedFontFiles() {
    std::set<std::string> files;
    std::ifstream maps("/proc/self/maps");
    for (std::string line; std::getline(maps, line);) {
        if (line.ends_with(".ttf") || line.ends_with(".ttc") || line.ends_with(".otf")) {
            files.insert(line.substr(line.rfind('/') + 1));
        }
    }
    return files;
}

TEST(FontManager, OpensOnlyFontFilesThatTextNeeds) {
    std::set<std::string> opened = OpenedFontFiles();  // other tests may have opened some
    FontManager::SystemFontInitialize();
    const Font& font = *FontManager::DEFAULT;
    ASSERT_GT(font.GetFontCollection()->families().size(), 1u);
    EXPECT_EQ(OpenedFontFiles(), opened);

    opened.insert(FileOf(LayOut(font, u"Text"), /*glyph=*/0));
    EXPECT_EQ(OpenedFontFiles(), opened);
}

TEST(FontManager, UnknownNameGivesDefaultFontInRequestedStyle) {
    const OwnedFont font(FontManager::CreateFont("No Such Family", /*weight=*/700, /*italic=*/1));
    EXPECT_EQ(font->GetFamilyName(), FontManager::DEFAULT.load()->GetFamilyName());
    EXPECT_EQ(font->GetFontCollection(), FontManager::DEFAULT.load()->GetFontCollection());
    EXPECT_EQ(font->GetWeight(), 700);
    EXPECT_TRUE(font->IsBold());
    EXPECT_TRUE(font->IsItalic());
    EXPECT_FALSE(font->Equal(nullptr));  // null stands for the default font

    const OwnedFont regular(
        FontManager::CreateFontByStyle(font.get(), /*weight=*/400, /*italic=*/0));
    EXPECT_TRUE(regular->Equal(nullptr));
}

TEST(FontManager, NameInAnyCaseAndStyleSelectFontFile) {
    const struct {
        const char* name;
        int weight;
        int italic;
        const char* file;
    } cases[] = {
        {"DejaVu Sans", 400, 0, "DejaVuSans.ttf"},
        {"dejavu sans", 700, 0, "DejaVuSans-Bold.ttf"},
        {"DejaVu Serif", 400, 0, "DejaVuSerif.ttf"},
        {"Noto Sans", 700, 1, "NotoSans-BoldItalic.ttf"},
        {"Noto Sans CJK JP", 700, 0, "NotoSansCJK-Bold.ttc"},
    };
    for (const auto& c : cases) {
        const OwnedFont font(FontManager::CreateFont(c.name, c.weight, c.italic));
        EXPECT_EQ(FileOf(LayOut(*font, u"a"), 0), c.file);
    }
}

TEST(FontManager, EveryStyleHasGlyphsForAllScripts) {
    // One letter of each script, from Latin to Korean.
    const std::u16string text = u"a\u03B1\u0431\u05D0\u0645\u0905\u0E01\u10D0\u4F60\u3042\uAC00";
    for (const char* name : {"sans-serif", "serif", "monospace", "DejaVu Sans"}) {
        for (const auto& [weight, italic] : {std::pair(400, 0), {400, 1}, {700, 0}, {700, 1}}) {
            const OwnedFont font(FontManager::CreateFont(name, weight, italic));
            const minikin::Layout layout = LayOut(*font, text);
            ASSERT_EQ(layout.nGlyphs(), text.size());
            for (size_t i = 0; i < layout.nGlyphs(); ++i) {
                EXPECT_NE(layout.getGlyphId(i), 0u)
                    << name << " " << weight << " " << italic << " in " << FileOf(layout, i);
            }
        }
    }
}

TEST(FontManager, WordIsDrawnWithFontOfItsScript) {
    const struct {
        const char* name;
        int weight;
        std::u16string word;
        const char* file;
    } cases[] = {
        // Other fonts have some of these letters, and come earlier in fontconfig's order.
        {"sans-serif", 400, u"\u0BB5\u0BA3\u0BAA\u0BAE", "NotoSansTamil-Regular.ttf"},
        {"sans-serif", 400, u"\u06C1\u0645\u06D2", "NotoSansArabic-Regular.ttf"},
        {"sans-serif", 400, u"\u0928\u092E\u0964", "NotoSansDevanagari-Regular.ttf"},
        {"sans-serif", 400, u"\u1041\u1042", "NotoSansMyanmar-Regular.ttf"},
        // Lisu, Mongolian and Yi fonts have this punctuation too, in other forms.
        {"sans-serif", 400, u"\u300A\u3010\u4F60\u3002", "NotoSansCJK-Regular.ttc"},
        {"sans-serif", 700, u"\u05E9\u05DC\u05D5\u05DD", "NotoSansHebrew-Bold.ttf"},
        // The bold font of this family lacks some of its characters, but has these.
        {"DejaVu Sans", 700, u"\u0633\u0644\u0645", "DejaVuSans-Bold.ttf"},
    };
    for (const auto& c : cases) {
        const OwnedFont font(FontManager::CreateFont(c.name, c.weight, /*italic=*/0));
        const minikin::Layout layout = LayOut(*font, c.word);
        ASSERT_GE(layout.nGlyphs(), c.word.size());
        for (size_t i = 0; i < layout.nGlyphs(); ++i) {
            EXPECT_EQ(FileOf(layout, i), c.file);
        }
    }
}

TEST(FontManager, ColorEmojiFollowUnicodePresentation) {
    const struct {
        std::u16string text;
        bool isColored;
    } cases[] = {
        {u"\U0001F600", true},            // an emoji by default, though DejaVu Sans has a glyph
        {u"\u2764\uFE0F", true},          // U+FE0F asks for an emoji
        {u"\u2764", false},               // text by default
        {u"\U0001F1E9\U0001F1EA", true},  // a flag
        {u"7", false},
        {u"\u2614", true},
        {u"\u2614\uFE0E", false},  // U+FE0E asks for text
        {u"a\u2640", false},
        {u"a\u2640\uFE0F", true},  // though the font of the letter has a glyph
    };
    for (const char* name : {"sans-serif", "DejaVu Sans"}) {
        const OwnedFont font(FontManager::CreateFont(name, /*weight=*/400, /*italic=*/0));
        for (const auto& c : cases) {
            const minikin::Layout layout = LayOut(*font, c.text);
            const size_t emojiGlyph = c.text.starts_with(u'a') ? 1 : 0;
            ASSERT_GT(layout.nGlyphs(), emojiGlyph);
            EXPECT_NE(layout.getGlyphId(emojiGlyph), 0u);
            EXPECT_EQ(FileOf(layout, emojiGlyph) == "NotoColorEmoji.ttf", c.isColored)
                << name << ", case " << &c - cases;
            if (c.isColored) {
                // An emoji of several characters is one glyph too.
                EXPECT_EQ(layout.nGlyphs(), emojiGlyph + 1);
            }
        }
    }
}

TEST(FontManager, ChineseCharactersUseFontForLocale) {
    const struct {
        const char* locale;
        const char* profile;
    } cases[] = {{"zh-CN", "zh-Hans"}, {"zh-TW", "zh-Hant"}, {"ja", "ja"}, {"ko-KR", "ko"}};
    for (const auto& c : cases) {
        const minikin::Layout layout = LayOut(*FontManager::DEFAULT, u"\u9AA8", c.locale);
        const auto* font = dynamic_cast<const QORMinikinFont*>(layout.getFont(0));
        ASSERT_NE(font, nullptr);
        EXPECT_EQ(font->GetInfo()->GetLocaleProfile(), c.profile);
    }
}

TEST(FontManager, GivenFamiliesComeBeforeSystemFamilies) {
    FontManager::Families families{Testing::MakeBoxFamily()};
    FontManager::CloneSystemFontFamilies("monospace", families);
    const OwnedFont font(
        FontManager::CreateFontFromFamilies(families, /*weight=*/400, /*italic=*/0));

    // The box font draws the A, the monospace font the B, and another font the Chinese character.
    const minikin::Layout layout = LayOut(*font, u"AB\u4F60");
    ASSERT_EQ(layout.nGlyphs(), 3u);
    EXPECT_EQ(layout.getAdvances()[0], BOX_ADVANCE);
    EXPECT_EQ(FileOf(layout, 1), FileOf(LayOut(*FontManager::MONOSPACE, u"B"), 0));
    EXPECT_NE(layout.getGlyphId(2), 0u);
}

TEST(FontManager, EmptyFamilyListGivesDefaultFont) {
    const OwnedFont font(FontManager::CreateFontFromFamilies({}, /*weight=*/400, /*italic=*/0));
    EXPECT_TRUE(font->Equal(nullptr));  // null stands for the default font
}

TEST(FontManager, VariationsChangeVariableFontsOnly) {
    const OwnedFont box(FontManager::CreateFontFromFamilies({Testing::MakeBoxFamily()},
                                                            /*weight=*/400, /*italic=*/0));
    const struct {
        const char* settings;
        float advance;
    } cases[] = {
        {"'wght' 400", BOX_ADVANCE},
        {"'wght' 650", (BOX_ADVANCE + HEAVY_BOX_ADVANCE) / 2},  // between the weights 400 and 900
        {"'wght' 5000", HEAVY_BOX_ADVANCE},                     // the heaviest weight is 900
        {"'wdth' 50", BOX_ADVANCE},                             // the box font has no such axis
    };
    for (const auto& c : cases) {
        const OwnedFont varied(FontManager::CreateFontWithVariations(box.get(), c.settings));
        EXPECT_NEAR(LayOut(*varied, u"A").getAdvance(), c.advance, 0.01) << c.settings;
    }

    // The default font is not variable, and stays the same.
    const OwnedFont fixed(FontManager::CreateFontWithVariations(/*font=*/nullptr, "'wght' 650"));
    EXPECT_TRUE(fixed->Equal(nullptr));
}

/// Tests updates by the host, which replace the default family by the box font.
class FontUpdates : public testing::Test {
protected:
    void TearDown() override { UndoUpdate(); }

    static void UndoUpdate() {
        FontManager::UpdateFontFamily("sans-serif", {});
        FontManager::UpdateCompleted();
    }

    /// The default font before the update.
    const Font* const installed_ = FontManager::DEFAULT;
};

TEST_F(FontUpdates, TakeEffectWhenCompleted) {
    FontManager::UpdateFontFamily("Sans-Serif", {Testing::MakeBoxFamily()});
    FontManager::UpdateFontAlias("sans-serif", /*alias=*/"Test Light", /*weight=*/300);
    EXPECT_EQ(FontManager::DEFAULT, installed_);
    EXPECT_EQ(FontManager::GetSystemFontsType(), FontManager::FIXED_FONTS);

    FontManager::UpdateCompleted();
    EXPECT_EQ(LayOut(*FontManager::DEFAULT, u"A").getAdvance(), BOX_ADVANCE);
    EXPECT_EQ(FontManager::GetSystemFontsType(), FontManager::VARIABLE_FONTS);
}

TEST_F(FontUpdates, KeepExistingAndInstalledFonts) {
    const float advance = LayOut(*installed_, u"A").getAdvance();
    FontManager::UpdateFontFamily("sans-serif", {Testing::MakeBoxFamily()});
    FontManager::UpdateCompleted();
    EXPECT_EQ(LayOut(*installed_, u"A").getAdvance(), advance);

    const OwnedFont systemFont(FontManager::GetSystemDefaultFont("sans-serif"));
    EXPECT_TRUE(systemFont->Equal(installed_));
}

TEST_F(FontUpdates, AliasReplacesRegularWeight) {
    FontManager::UpdateFontFamily("sans-serif", {Testing::MakeBoxFamily()});
    FontManager::UpdateFontAlias("sans-serif", /*alias=*/"Test Light", /*weight=*/300);
    FontManager::UpdateCompleted();
    const OwnedFont light(FontManager::CreateFont("Test Light", /*weight=*/400, /*italic=*/0));
    EXPECT_EQ(light->GetWeight(), 300);
    EXPECT_EQ(LayOut(*light, u"A").getAdvance(), BOX_ADVANCE);
}

TEST_F(FontUpdates, ChangeVariableFontsAtOnce) {
    FontManager::UpdateFontFamily("sans-serif", {Testing::MakeBoxFamily()});
    FontManager::UpdateCompleted();
    EXPECT_TRUE(
        FontManager::tryUpdateVariableFonts("sans-serif", /*weight=*/900, /*italic=*/false));
    EXPECT_EQ(LayOut(*FontManager::DEFAULT, u"A").getAdvance(), HEAVY_BOX_ADVANCE);

    // This family has no variable fonts.
    EXPECT_FALSE(FontManager::tryUpdateVariableFonts("serif", /*weight=*/900, /*italic=*/false));
}

TEST_F(FontUpdates, AreUndoneByEmptyList) {
    FontManager::UpdateFontFamily("sans-serif", {Testing::MakeBoxFamily()});
    FontManager::UpdateCompleted();
    FontManager::tryUpdateVariableFonts("sans-serif", /*weight=*/900, /*italic=*/false);
    UndoUpdate();
    EXPECT_TRUE(FontManager::DEFAULT.load()->Equal(installed_));
}

TEST(FontManager, ThreadsCanLayOutFirstTextDuringUpdate) {
    std::vector<float> advances(4);
    std::vector<std::thread> threads;
    for (float& advance : advances) {
        threads.emplace_back([&advance] {
            const OwnedFont font(FontManager::CreateFont("serif", /*weight=*/400, /*italic=*/0));
            advance = LayOut(*font, u"a\u05D0\u4F60\U0001F600").getAdvance();
            // Also opens the default font for drawing.
            SkFont skFont;
            QORMinikinFont::PopulateSkFont(
                skFont, LayOut(Font::ResolveDefault(nullptr), u"a").getFont(0), {});
        });
    }
    FontManager::UpdateCompleted();
    for (std::thread& thread : threads) {
        thread.join();
    }
    EXPECT_GT(advances[0], 0);
    EXPECT_THAT(advances, testing::Each(advances[0]));
}

TEST(FontManager, ListsFamilyNamesInAlphabeticalOrder) {
    const std::vector<std::string> names = FontManager::GetSystemFontFamilyNames();
    EXPECT_TRUE(std::is_sorted(names.begin(), names.end()));
    EXPECT_THAT(names, testing::IsSupersetOf({"DejaVu Sans", "Noto Sans CJK JP"}));
}

TEST(FontManager, RawSystemFontsAreNewAndHaveFontInfo) {
    std::vector<int64_t> first;
    std::vector<int64_t> second;
    FontManager::GetSystemRawFonts(first);
    FontManager::GetSystemRawFonts(second);
    ASSERT_EQ(first.size(), second.size());
    bool foundKorean = false;
    for (size_t i = 0; i < first.size(); ++i) {
        EXPECT_NE(first[i], second[i]);
        delete reinterpret_cast<minikin::Font*>(second[i]);
        const std::shared_ptr<const CustomFontInfo> info =
            FontManager::GetFontInfoWithPtr(first[i]);
        ASSERT_NE(info, nullptr);
        // The second face of this file is the Korean one.
        if (info->GetPath().ends_with("NotoSansCJK-Bold.ttc") && info->GetCollectionIndex() == 1) {
            foundKorean = true;
            EXPECT_EQ(info->GetStyle().GetWeight(), 700);
            EXPECT_EQ(info->GetLocaleProfile(), "ko");
        }
        delete reinterpret_cast<minikin::Font*>(first[i]);
    }
    EXPECT_TRUE(foundKorean);
    EXPECT_EQ(FontManager::GetFontInfoWithPtr(0), nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
