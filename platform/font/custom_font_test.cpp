#include <algorithm>
#include <stdexcept>
#include <utility>

#include "gmock/gmock.h"
#include "include/core/SkGraphics.h"
#include "platform/font/font_variation_utils.h"
#include "platform/font/minikin_font_utils.h"
#include "platform/minikin/Layout.h"

namespace KIVO::QOR {
namespace {

using Axes = std::vector<minikin::FontVariation>;

/// A variable font with the single letter A: a box, 0.4 em wide, with an advance of half an em. At
/// weight 900, both are 0.4 em wider.
constexpr const char* VARIABLE_BOX = "testing/variable_box.ttf";
constexpr const char* DEJAVU = "/usr/share/fonts/truetype/dejavu/DejaVuSans-BoldOblique.ttf";
constexpr const char* COLLECTION = "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc";

/// Takes the steps with which the host creates a font from bytes.
std::shared_ptr<CustomFontInfo> MakeInfo(const sk_sp<SkData>& data, int weight, int italic,
                                         int index, const Axes& axes) {
    const auto buffer = std::make_shared<FontDataBuffer>(data->data(), data->size());
    buffer->BuildCustomSkTypeface(data, axes, index);
    auto info = std::make_shared<CustomFontInfo>(buffer, weight, italic, index, axes);
    info->AnalyzeStyle();
    return info;
}

/// Returns null if the data has no such face.
std::unique_ptr<minikin::Font> MakeFont(const sk_sp<SkData>& data, int index = 0,
                                        const Axes& axes = {}) {
    const auto info = MakeInfo(data, /*weight=*/400, /*italic=*/0, index, axes);
    return std::unique_ptr<minikin::Font>(
        reinterpret_cast<minikin::Font*>(MinikinFontUtils::BuildCustomMinikinFont(info)));
}

sk_sp<SkData> Read(const char* path) {
    sk_sp<SkData> data = SkData::MakeFromFileName(path);
    if (data == nullptr) {
        throw std::runtime_error(std::string(path) + " is missing: run tools/setup");
    }
    return data;
}

minikin::MinikinPaint MakePaint(float size) {
    minikin::MinikinPaint paint(nullptr);
    paint.size = size;
    return paint;
}

TEST(CustomFont, InvalidFontGivesNoHandleAndOneLogLine) {
    const sk_sp<SkData> font = Read(VARIABLE_BOX);
    const struct {
        sk_sp<SkData> data;
        int index;
    } cases[] = {
        {SkData::MakeEmpty(), 0},
        {SkData::MakeWithCString("Not a font, only some text that is long enough"), 0},
        {SkData::MakeSubset(font.get(), 0, 100), 0},  // cut short
        {Read("README.md"), 0},
        {Read(COLLECTION), 1000},  // no such face
        {font, -1},
    };
    for (const auto& c : cases) {
        testing::internal::CaptureStdout();
        EXPECT_EQ(MakeFont(c.data, c.index), nullptr);
        const std::string log = testing::internal::GetCapturedStdout();
        EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 1) << log;
    }
}

TEST(CustomFont, IndexSelectsFaceOfCollection) {
    const auto korean = MakeFont(Read(COLLECTION), /*index=*/1);
    const auto* face = dynamic_cast<const QORMinikinFont*>(korean->typeface().get());
    EXPECT_EQ(face->GetFontIndex(), 1);

    SkFont skFont;
    QORMinikinFont::PopulateSkFont(skFont, face, {});
    SkString name;
    skFont.getTypeface()->getFamilyName(&name);
    EXPECT_STREQ(name.c_str(), "Noto Sans CJK KR");
}

TEST(CustomFont, AxisSettingsChangeDrawnGlyphs) {
    const auto wide =
        MakeFont(Read(VARIABLE_BOX), /*index=*/0, {{HB_TAG('w', 'g', 'h', 't'), 900}});
    EXPECT_THAT(FontVariationUtils::ToFontVariationTag(wide->getSupportedAxes()),
                testing::ElementsAre("ital", "wght"));

    SkFont skFont(nullptr, /*size=*/100);
    QORMinikinFont::PopulateSkFont(skFont, wide->typeface().get(), {});
    const SkGlyphID box = skFont.unicharToGlyph('A');
    SkRect bounds;
    skFont.getBounds(&box, 1, &bounds, nullptr);
    EXPECT_NEAR(bounds.width(), 80, 1);  // 0.8 em
}

TEST(CustomFont, UnknownStyleIsReadFromFont) {
    const Axes heavyItalic{{HB_TAG('w', 'g', 'h', 't'), 800}, {HB_TAG('i', 't', 'a', 'l'), 1}};
    constexpr int UNKNOWN = -1;  // a weight of 0 is unknown too
    const struct {
        const char* name;
        const char* path;
        int weight;
        int italic;
        Axes axes;
        int expectedWeight;
        bool expectedItalic;
    } cases[] = {
        {"known style", DEJAVU, 300, 0, {}, 300, false},
        {"bold oblique font", DEJAVU, 0, UNKNOWN, {}, 700, true},
        {"only the weight is unknown", DEJAVU, 0, 0, {}, 700, false},
        {"variable font", VARIABLE_BOX, UNKNOWN, UNKNOWN, {}, 400, false},
        {"variable font with axes", VARIABLE_BOX, UNKNOWN, UNKNOWN, heavyItalic, 800, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto info = MakeInfo(Read(c.path), c.weight, c.italic, /*index=*/0, c.axes);
        EXPECT_EQ(info->GetStyle().GetWeight(), c.expectedWeight);
        EXPECT_EQ(info->GetStyle().IsItalic(), c.expectedItalic);
    }
}

TEST(CustomFont, DataIsReleasedAfterLastFontThatUsesIt) {
    const sk_sp<SkData> file = Read(VARIABLE_BOX);
    bool released = false;
    auto font = MakeFont(SkData::MakeWithProc(
        file->data(), file->size(),
        [](const void*, void* flag) { *static_cast<bool*>(flag) = true; }, &released));
    auto family = std::make_shared<minikin::FontFamily>(
        /*localeListId=*/0, minikin::FamilyVariant::DEFAULT, std::vector<minikin::Font>{*font},
        /*isCustomFallback=*/false);
    font.reset();
    EXPECT_FALSE(released);

    minikin::MinikinPaint paint = MakePaint(100);
    paint.font = std::make_shared<minikin::FontCollection>(std::vector{std::move(family)});
    EXPECT_EQ(minikin::Layout({u"A", 1}, {0, 1}, minikin::Bidi::LTR, paint, /*startHyphen=*/{},
                              /*endHyphen=*/{})
                  .getAdvance(),
              50);  // half an em

    // The cached layout of the word does not keep the data.
    paint.font.reset();
    SkGraphics::PurgeFontCache();
    EXPECT_TRUE(released);
}

/// Compares how text layout and Skia measure some glyphs of the font.
void ExpectSameMeasurements(const minikin::MinikinFont& font, float size,
                            minikin::FontFakery fakery) {
    constexpr float SCALE_X = 1.5f;
    SkFont skFont(nullptr, size, SCALE_X, /*skewX=*/0);
    skFont.setSubpixel(true);
    QORMinikinFont::PopulateSkFont(skFont, &font, fakery);
    minikin::MinikinPaint paint = MakePaint(size);
    paint.scaleX = SCALE_X;
    // Latin letters, a Chinese character and an emoji. Glyph 0 stands for those that a font lacks.
    for (const char32_t c : std::u32string(U"Afm\u4F60\U0001F600")) {
        SCOPED_TRACE(static_cast<int>(c));
        const SkGlyphID glyph = skFont.unicharToGlyph(static_cast<SkUnichar>(c));
        SkScalar width = 0;
        SkRect bounds;
        skFont.getWidthsBounds(&glyph, 1, &width, &bounds, nullptr);
        // Skia returns the width of an emoji's picture, which is 0.2% larger.
        EXPECT_NEAR(font.GetHorizontalAdvance(glyph, paint, fakery), width, 0.003f * width);
        minikin::MinikinRect rect;
        font.GetBounds(&rect, glyph, paint, fakery);
        EXPECT_EQ(rect.mTop, bounds.top());
        EXPECT_EQ(rect.mRight, bounds.right());
    }
}

TEST(QORMinikinFont, MeasurementsEqualThoseOfSkia) {
    const char* const files[] = {VARIABLE_BOX, DEJAVU, COLLECTION,
                                 "/usr/share/fonts/truetype/noto/NotoSans-Regular.ttf",
                                 "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf"};
    for (const char* file : files) {
        const auto font = MakeFont(Read(file));
        for (const float size : {9.0f, 24.0f, 100.0f}) {
            SCOPED_TRACE(std::string(file) + " at size " + std::to_string(size));
            ExpectSameMeasurements(*font->typeface(), size, minikin::FontFakery());
            ExpectSameMeasurements(*font->typeface(), size,
                                   minikin::FontFakery(/*fakeBold=*/true, /*fakeItalic=*/true));
        }
    }
}

TEST(FontVariationUtils, ReadsValidSettingsAndSkipsOthers) {
    const struct {
        const char* settings;
        const char* expected;
    } cases[] = {
        {"'wght' 650, 'ital' 1", "'wght' 650, 'ital' 1"},
        {"\"wght\" 650.5,slnt -12", "'wght' 650.5, 'slnt' -12"},
        {"", ""},
        // Only the last of these settings is valid.
        {"'wght', 'toolong' 3, 'wdth' x, 'opsz' 12 px, 'wght\" 4, 'ital' nan,, 'ital' 1",
         "'ital' 1"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(FontVariationUtils::ToFontVariationSettings(
                      FontVariationUtils::GetFontVariationAxis(c.settings)),
                  c.expected);
    }
}

}  // namespace
}  // namespace KIVO::QOR
