/*
 * Tests the rich styles and the text form without laying out a text. Styles that change a paint or
 * font metrics are applied directly to a known input, through ApplyToPaint and ApplyToMetrics, and
 * the result is compared with expected values. Styles that draw are checked by the pixels of a
 * raster or, for images, by the canvas positions that MarkerElement records. Further tests cover
 * what styles share with their users: fonts and elements that are destroyed early, listeners, and
 * link colours that come from a component. The last three check which attributes a TextForm marks,
 * copies and rejects.
 */
#include <memory>
#include <tuple>

#include "gmock/gmock.h"
#include "qor/element/element.h"
#include "qor/event/touch_event.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/image_rich_style.h"
#include "qor/text/rich/interactive_styles.h"
#include "qor/text/rich/paragraph_styles.h"
#include "qor/text/rich/text_form_rich_style.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/box_paint.h"
#include "testing/capture_log.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using namespace RichStyleUtils;
using Metrics = QORPaint::FontMetrics;

/// The metrics of a line that is 40 pixels high.
constexpr Metrics METRICS = {.top = -30, .bottom = 8, .ascent = -26, .descent = 6, .leading = 2};

QORPaint MakePaint() {
    QORPaint paint;
    paint.SetTextSize(60);
    return paint;
}

/// Returns the paint of MakePaint, changed by the style.
QORPaint ApplyToPaint(const UpdatePaintCapability& style) {
    // Starts from a new paint in each call, so the styles in one test do not add up.
    QORPaint paint = MakePaint();
    style.UpdatePaint(paint);
    return paint;
}

/// Returns the metrics, changed by the style.
Metrics ApplyToMetrics(const UpdateLineHeightCapability& style, Metrics metrics = METRICS) {
    // `metrics` is a copy, so a test can compare the result with METRICS.
    style.UpdateLineHeight(metrics);
    return metrics;
}

TEST(RichStyle, StylesHaveTheirTypeNumberMaskAndInterfaces) {
    TextForm formWithLineHeight;
    // Without a line height, the style would still have the interface but lack the bit 0x40000,
    // and the comparison of casts and mask below would fail.
    formWithLineHeight.SetLineHeight(9);
    // Types and masks are written as numbers, because the host uses these. `mask` lacks the bit
    // BASE, which is added below, since all styles have it.
    const struct {
        // Has the type of the base class, so the casts below must find the interfaces at run time.
        std::shared_ptr<RichStyle> style;
        uint32_t type;
        // For example, 0x32 for the image is REPLACEMENT (0x10), REPLACE_DRAW (0x20) and
        // AFFECT_METRICS (0x2).
        uint32_t mask;
    } cases[] = {
        {std::make_shared<BackgroundColorRichStyle>(0), 1, 0x5},
        {std::make_shared<FontRichStyle>(Font()), 2, 0x3},
        {std::make_shared<FontSizeRichStyle>(1.0f), 3, 0x3},
        {std::make_shared<ForegroundColorRichStyle>(0), 4, 0x3},
        {std::make_shared<ImageRichStyle>(nullptr), 5, 0x32},
        {std::make_shared<HorizontalScaleRichStyle>(1), 6, 0x3},
        {std::make_shared<StrikeThroughRichStyle>(), 7, 0x5},
        {std::make_shared<SubscriptRichStyle>(), 8, 0x3},
        {std::make_shared<SuperscriptRichStyle>(), 9, 0x3},
        {std::make_shared<UnderlineRichStyle>(), 10, 0x5},
        {std::make_shared<UrlRichStyle>(u""), 11, 0xF},
        {std::make_shared<ClickRichStyle>(), 14, 0xF},
        {std::make_shared<AlignmentRichStyle>(0), 51, 0x90000},
        {std::make_shared<IndentRichStyle>(std::vector<uint32_t>()), 52, 0x30000},
        {std::make_shared<LineHeightRichStyle>(/*scale=*/false, 0), 53, 0x50000},
        {std::make_shared<LineBackgroundRichStyle>(0), 54, 0x210000},
        {std::make_shared<TabStopsRichStyle>(0), 56, 0x110000},
        {std::make_shared<BulletRichStyle>(std::vector<uint32_t>(), 0), 57, 0x30040},
        {std::make_shared<TextFormRichStyle>(formWithLineHeight), 97, 0x40007},
        {std::make_shared<TouchRichStyle>(), 98, 0x800},
    };
    for (const auto& [sharedStyle, type, mask] : cases) {
        // All cases run through the same lines, so a failure has to name the type to show which
        // style it is about.
        SCOPED_TRACE(type);
        RichStyle* style = sharedStyle.get();
        EXPECT_EQ(static_cast<uint32_t>(style->GetRichStyleTypeID()), type);
        // Compares the whole mask, so a surplus bit fails as well as a missing one.
        EXPECT_EQ(style->GetCapability(), 0x40000000 | mask);

        // A style has an interface exactly if its mask has the bit of that interface.
        const std::pair<const void*, uint32_t> casts[] = {
            {CastToUpdatePaint(style), 0x1},           {CastToOnClick(style), 0x8},
            {CastToReplaceMent(style), 0x10},          {CastToReplaceDraw(style), 0x20},
            {CastToCustomDraw(style), 0x40},           {CastToOnTouch(style), 0x800},
            {CastToIndents(style), 0x20000},           {CastToUpdateLineHeight(style), 0x40000},
            {CastToAlignment(style), 0x80000},         {CastToTabStop(style), 0x100000},
            {CastToCustomDrawLineBG(style), 0x200000},
        };
        // AFFECT_METRICS, DECORATION, PARAGRAPH and BASE have no interface of their own, so their
        // bits are not in the list.
        for (const auto& [cast, bit] : casts) {
            // Both directions matter. Layouts look for the bit, so an interface without it would
            // not be found, and a bit without its interface would make the cast return null.
            EXPECT_EQ(cast != nullptr, (mask & bit) != 0) << bit;
        }
    }
}

TEST(RichStyle, TextFormWithoutLineHeightLacksItsCapability) {
    // The bit 0x40000, UPDATE_LINE_HEIGHT, is missing.
    EXPECT_EQ(TextFormRichStyle(TextForm()).GetCapability(), 0x40000007u);
}

TEST(RichStyle, CharacterStylesChangePaint) {
    EXPECT_EQ(ApplyToPaint(BackgroundColorRichStyle(7)).GetBackgroundColor(), 7u);
    EXPECT_EQ(ApplyToPaint(ForegroundColorRichStyle(SK_ColorRED)).GetColor(), SK_ColorRED);
    EXPECT_EQ(ApplyToPaint(HorizontalScaleRichStyle(1.5f)).GetScaleX(), 1.5f);
    EXPECT_TRUE(ApplyToPaint(StrikeThroughRichStyle()).IsStrikeThrough());
}

TEST(RichStyle, FontSizeHasUnitOrIsFactor) {
    // A vp and an fp are 3 pixels. A size without a unit is a factor for the 60 pixels of
    // MakePaint, and 0 is ignored.
    EXPECT_EQ(ApplyToPaint(FontSizeRichStyle(10, FontSizeRichStyle::VP)).GetTextSize(), 30);
    EXPECT_EQ(ApplyToPaint(FontSizeRichStyle(10, FontSizeRichStyle::FP)).GetTextSize(), 30);
    EXPECT_EQ(ApplyToPaint(FontSizeRichStyle(10, FontSizeRichStyle::PX)).GetTextSize(), 10);
    // 60 * 0.125 is 7.5, so the size is rounded here. A text form drops the fraction instead.
    EXPECT_EQ(ApplyToPaint(FontSizeRichStyle(0.125f)).GetTextSize(), 8);
    EXPECT_EQ(ApplyToPaint(FontSizeRichStyle(0.0f)).GetTextSize(), 60);
}

TEST(RichStyle, UnderlineWithoutColourKeepsThatOfPaint) {
    // The first style has the colour 5 and the second has none. If the second wrote a default
    // colour, the 5 would be lost.
    QORPaint underlined = ApplyToPaint(UnderlineRichStyle(5));
    // Called directly, because ApplyToPaint would start again from a new paint.
    UnderlineRichStyle().UpdatePaint(underlined);
    EXPECT_TRUE(underlined.IsUnderline());
    EXPECT_EQ(underlined.GetDecorationColor(), 5u);
}

TEST(RichStyle, FontStylesKeepTheirOwnCopyOfFont) {
    // On the heap, so that it can be destroyed before the styles are used.
    auto font = std::make_unique<Font>(Testing::MakeBoxPaint().GetFont());
    FontRichStyle style(*font);
    TextForm form;
    form.SetFont(font.get());
    // From here on, a style or form that had kept only the address of the font would read freed
    // memory.
    font.reset();
    // In the box font, an A of size 60 is 30 pixels wide.
    EXPECT_EQ(ApplyToPaint(style).MeasureText(u"AA", /*rtl=*/false), 60);
    // This style is created after the font is gone, so the form itself must hold the copy.
    EXPECT_EQ(ApplyToPaint(TextFormRichStyle(form)).MeasureText(u"AA", /*rtl=*/false), 60);
}

TEST(RichStyle, SubAndSuperscriptShrinkAndKeepOuterEdge) {
    const Metrics full = MakePaint().GetFontMetrics();
    const QORPaint raised = ApplyToPaint(SuperscriptRichStyle());
    const QORPaint lowered = ApplyToPaint(SubscriptRichStyle());
    EXPECT_EQ(raised.GetTextSize(), 40);  // two thirds of 60
    EXPECT_EQ(lowered.GetTextSize(), 40);
    // Shifts are positive downwards and ascents are negative. If the ascent were -48 at size 60
    // and -32 at size 40, the shift would have to be -16 for the tops to meet. The tolerance
    // leaves room for rounding.
    EXPECT_NEAR(raised.GetBaselineShift() + raised.GetFontMetrics().ascent, full.ascent, 1);
    EXPECT_NEAR(lowered.GetBaselineShift() + lowered.GetFontMetrics().descent, full.descent, 1);
}

TEST(RichStyle, TextFormStyleSetsAllAttributes) {
    TextForm form;
    form.SetTextSize(25);
    // Multiplies the form's own 25 and not the paint's 60, which would give 90.
    form.SetRelativeSize(1.5f);
    form.SetTextColor(SK_ColorBLUE);
    const QORPaint plain = ApplyToPaint(TextFormRichStyle(form));
    EXPECT_EQ(plain.GetTextSize(), 37);  // 25 * 1.5, without the fraction
    EXPECT_EQ(plain.GetColor(), SK_ColorBLUE);
    EXPECT_EQ(plain.GetDecorationColor(), SK_ColorBLUE);
    // The form was given no background colour. The result is opaque white, not transparent.
    EXPECT_EQ(plain.GetBackgroundColor(), SK_ColorWHITE);
}

TEST(RichStyle, SubAndSuperscriptIgnoreSizeOfTextForm) {
    TextForm form;
    form.SetTextSize(25);
    form.SetRelativeSize(1.5f);
    const Metrics full = MakePaint().GetFontMetrics();
    // The ascent is negative, so the minus sign makes this positive. The cast drops the fraction:
    // an ascent of -45 would give 22.
    const int halfAscent = static_cast<int>(-full.ascent / 2);

    form.SetSubscript(true);
    // `full` was measured at size 60. If the form's 25 or 1.5 were applied first, the descent
    // would be a different one.
    EXPECT_EQ(ApplyToPaint(TextFormRichStyle(form)).GetBaselineShift(),
              static_cast<int>(full.descent));

    form.SetSuperscript(true);  // wins over the subscript, which is still set
    EXPECT_EQ(ApplyToPaint(TextFormRichStyle(form)).GetBaselineShift(), -halfAscent);
    // The same number serves as shift and as text size, so neither 25 nor 37 appears.
    EXPECT_EQ(ApplyToPaint(TextFormRichStyle(form)).GetTextSize(), halfAscent);
}

TEST(RichStyle, ScalingLineHeightChangesAllMetrics) {
    // The line is 40 pixels high, so a height of 80 doubles its metrics.
    const Metrics stretched = ApplyToMetrics(LineHeightRichStyle(/*scale=*/true, 80));
    // The leading is scaled too, so the new height is 16 + 60 + 4 = 80. The inner parentheses keep
    // the macro from splitting its argument at the commas in the braces.
    EXPECT_THAT((std::vector{stretched.top, stretched.bottom, stretched.ascent, stretched.descent,
                             stretched.leading}),
                testing::ElementsAre(-60, 16, -52, 12, 4));
}

TEST(RichStyle, LineHeightWithoutScaleChangesOnlyLeading) {
    const Metrics changed = ApplyToMetrics(LineHeightRichStyle(/*scale=*/false, 80));
    EXPECT_EQ(changed.leading, 42);  // 80 - 30 - 8
    // The letters keep their space, and the leading fills the rest: 8 + 30 + 42 = 80.
    EXPECT_EQ(changed.top, METRICS.top);
}

TEST(RichStyle, LineHeightIgnoresZeroAndLinesWithoutHeight) {
    EXPECT_EQ(ApplyToMetrics(LineHeightRichStyle(/*scale=*/false, 0)).leading, METRICS.leading);
    // Metrics{} has a height of 0, so UpdateLineHeight returns early. Otherwise the leading would
    // become 80.
    EXPECT_EQ(ApplyToMetrics(LineHeightRichStyle(/*scale=*/false, 80), Metrics{}).leading, 0);
}

TEST(RichStyle, LineHeightOfTextFormChangesLeading) {
    TextForm form;
    EXPECT_EQ(ApplyToMetrics(TextFormRichStyle(form)).leading, METRICS.leading);
    form.SetLineHeight(50);
    EXPECT_EQ(ApplyToMetrics(TextFormRichStyle(form)).leading, 12);  // 50 - 30 - 8
}

TEST(RichStyle, LineBackgroundDrawsInOwnColour) {
    Testing::Raster raster(60, 60);
    CanvasHolder canvas(&raster.GetCanvas());
    QORPaint paint;
    paint.SetColor(SK_ColorGREEN);
    LineBackgroundRichStyle(SK_ColorRED).CustomDrawLineBG(canvas, paint, Rect(0, 0, 60, 5));
    // The point lies within the band, which is 5 pixels high. Green would mean that the colour of
    // the paint was used.
    EXPECT_EQ(raster.At(30, 2), SK_ColorRED);
}

TEST(RichStyle, BulletDrawsFilledDotInFirstLine) {
    Testing::Raster raster(60, 60);
    CanvasHolder canvas(&raster.GetCanvas());
    // Dots are filled although the paint strokes. Their centres are one radius to the right of the
    // points, at y = 50 + (METRICS.top + METRICS.bottom - 18) / 2 = 30.
    constexpr int RADIUS = 4;
    QORPaint paint;
    paint.SetColor(SK_ColorGREEN);
    paint.SetStyle(SkPaint::kStroke_Style);
    paint.SetLineHeightOffset(18);
    // The order of the arguments matters, as both are plain numbers: with three, the second is the
    // colour, and with two, it is the radius.
    BulletRichStyle({}, SK_ColorBLUE, RADIUS)
        .CustomDraw(canvas, paint, /*firstLine=*/true, METRICS, {10, 50});
    BulletRichStyle({}, RADIUS).CustomDraw(canvas, paint, /*firstLine=*/true, METRICS, {30, 50});
    BulletRichStyle({}, RADIUS).CustomDraw(canvas, paint, /*firstLine=*/false, METRICS, {50, 50});

    // Looks at the centre of the dot, which a thin stroke around it would leave empty.
    EXPECT_EQ(raster.At(10 + RADIUS, 30), SK_ColorBLUE);
    EXPECT_EQ(raster.At(30 + RADIUS, 30), SK_ColorGREEN);        // the paint's colour
    EXPECT_EQ(raster.At(50 + RADIUS, 30), SK_ColorTRANSPARENT);  // not the first line
    // CustomDraw fills with a copy, so the caller's paint still strokes.
    EXPECT_EQ(paint.GetSkPaint().getStyle(), SkPaint::kStroke_Style);
}

/// Records where it is drawn.
class MarkerElement : public Element {
public:
    struct Plugin : IElementRenderPlugin {
        void DrawElement(CanvasHolder& holder, const IElement*, int, int) override {
            // ReplaceDraw moves the canvas before it calls the plugin, so the translation of the
            // matrix is the place of the image's origin. No pixels are needed for this.
            SkMatrix matrix;
            holder.GetMatrix(matrix);
            positions.push_back({matrix.getTranslateX(), matrix.getTranslateY()});
        }
        std::vector<QORPoint> positions;
    };

    // Returns the same plugin each time, so the positions of several draws gather in one list,
    // which can outlive the element.
    std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() override { return plugin; }
    std::shared_ptr<Plugin> plugin = std::make_shared<Plugin>();
};

TEST(RichStyle, ImagePositionFollowsAlignment) {
    MarkerElement element;
    // The odd bottom shows that the centre is found with whole-number division: (-30 + 8) / 2 - 41
    // / 2 is -11 - 20 = -31, which leads to y = 69 and not 68.5.
    element.SetBounds({0, 1, 50, 40});
    CanvasHolder recording;
    // The line reaches from y = 70 to 108, with its baseline at 100. The bottom of the image is 41
    // below its origin. Alignment 4 does not exist, and counts as ALIGN_TOP.
    for (uint8_t alignment = 0; alignment < 5; ++alignment) {
        // The rounds share one canvas. Their shifts do not add up, because ReplaceDraw restores
        // the canvas after drawing.
        ImageRichStyle(&element, alignment).ReplaceDraw(recording, METRICS, {7, 100});
    }
    EXPECT_EQ(element.plugin->positions,
              (std::vector<QORPoint>{
                  {7, 70},  // top
                  {7, 69},  // centre: (70 + 108) / 2 - 41 / 2, in whole pixels
                  {7, 59},  // baseline: 100 - 41
                  {7, 67},  // bottom: 108 - 41
                  {7, 70},
              }));
}

TEST(RichStyle, ImageHasSizeOfItsElement) {
    MarkerElement element;
    element.SetBounds({0, 1, 50, 40});
    EXPECT_EQ(ImageRichStyle(&element).GetWidth(), 50u);
    // The y of 1 moves the bottom to 41 but does not count towards the height.
    EXPECT_EQ(ImageRichStyle(&element).GetHeight(), 40u);
}

TEST(RichStyle, ImageWithoutBoundsIsEmpty) {
    // SetBounds is not called, so the element still has the default bounds, which HasBounds takes
    // for none.
    MarkerElement element;
    const ImageRichStyle style(&element);
    CanvasHolder recording;
    // Neither number exceeds the largest int, so the unsigned sum cannot wrap around, and 0 means
    // that both are 0.
    EXPECT_EQ(style.GetWidth() + style.GetHeight(), 0u);
    style.ReplaceDraw(recording, METRICS, {});
    EXPECT_TRUE(element.plugin->positions.empty());
}

TEST(RichStyle, ImageOfDestroyedElementIsEmpty) {
    auto element = std::make_unique<MarkerElement>();
    // Keeps the plugin alive after its element, so that its list can be read at the end.
    const auto plugin = element->plugin;
    const ImageRichStyle style(element.get());
    CanvasHolder recording;
    // Real bounds make sure that the empty size below comes from the destruction and not from
    // missing bounds. They can be set after the style is created, because it asks the element in
    // each call.
    element->SetBounds({0, 0, 9, 9});
    // The style does not own the element. Its pointer becomes null here, and HasBounds tests for
    // that before it reads the bounds.
    element.reset();
    EXPECT_EQ(style.GetWidth() + style.GetHeight(), 0u);
    style.ReplaceDraw(recording, METRICS, {});
    EXPECT_TRUE(plugin->positions.empty());
}

TEST(RichStyle, LinkOutsideComponentKeepsColourOfPaint) {
    // The link colour is still 0 and not the style's own, so UpdatePaint falls back to the paint's
    // colour. MakePaint sets just the size, so a new QORPaint has the same colour.
    EXPECT_EQ(ApplyToPaint(ClickRichStyle()).GetColor(), QORPaint().GetColor());
}

TEST(RichStyle, OwnLinkColourReplacesThatOfComponent) {
    UrlRichStyle url(u"http://a.org");
    url.SetDefaultLinkColor(SK_ColorBLUE);  // as a component does
    EXPECT_EQ(ApplyToPaint(url).GetColor(), SK_ColorBLUE);

    // Marks the colour as the style's own. Without that mark, the green of the next line would
    // replace the red.
    url.SetLinkColor(SK_ColorRED);
    url.SetDefaultLinkColor(SK_ColorGREEN);
    const QORPaint paint = ApplyToPaint(url);
    EXPECT_EQ(paint.GetColor(), SK_ColorRED);
    EXPECT_EQ(paint.GetDecorationColor(), SK_ColorRED);
    EXPECT_TRUE(paint.IsUnderline());
}

TEST(RichStyle, ClickListenerMayRemoveItself) {
    ClickRichStyle click;
    click.OnClick(/*component=*/nullptr);  // does nothing without a listener
    int clicks = 0;
    // 99 characters exceed the space that common string classes have inside the object, so the
    // text is on the heap, where a memory checker can notice a read after its release.
    click.SetOnClickCallback([&, word = std::string(99, 'x')](const UIComponent*) {
        // Replaces the stored function while it runs. If OnClick ran that function in place, this
        // would destroy `word` before it is read below.
        click.SetOnClickCallback(nullptr);
        // The listener's captures exist until it returns.
        EXPECT_EQ(word.back(), 'x');
        ++clicks;
    });

    click.OnClick(/*component=*/nullptr);
    // Finds no listener any more, so the count stays at 1.
    click.OnClick(/*component=*/nullptr);
    EXPECT_EQ(clicks, 1);
}

TEST(RichStyle, TouchListenerDecidesWhetherTouchIsConsumed) {
    TouchRichStyle touch;
    const TouchEvent event{};
    EXPECT_FALSE(touch.OnTouch(/*component=*/nullptr, event)) << "without a listener";
    // The listener consumes only this very event.
    touch.SetOnTouchCallback([&](const UIComponent*, const TouchEvent& e) { return &e == &event; });
    // The listener compares addresses, so this would also fail if OnTouch passed on a copy of the
    // event.
    EXPECT_TRUE(touch.OnTouch(/*component=*/nullptr, event));
    // The temporary exists at the same time as `event`, so its address differs. The listener's
    // false must come back unchanged.
    EXPECT_FALSE(touch.OnTouch(/*component=*/nullptr, TouchEvent{}));
}

// Attributes of a text form, as the host passes them.
constexpr float FLOATS[] = {/*scaleX=*/2.9f, /*lineHeight=*/44, /*relativeSize=*/1.5f};
constexpr uint8_t BOOLS[] = {/*strikethrough=*/1, /*underline=*/0, /*superscript=*/0,
                             /*subscript=*/1};

TEST(TextForm, ConstructorReadsOnlyMarkedAttributes) {
    // The marks have eleven bits set, as many as there are attributes: three ints, three floats,
    // four bools and the font.
    const int32_t ints[] = {/*marks=*/0x7FF, /*textSize=*/12, /*textColor=*/3,
                            /*backgroundColor=*/4};
    const TextForm full(/*font=*/nullptr, FLOATS, ints, BOOLS);
    EXPECT_EQ(full.GetDirtyFlag(), 0x7FFu & ~TextForm::FONT) << "no font was given";
    // Of the scale, only the whole part is stored.
    EXPECT_EQ(std::tuple(full.GetTextSize(), full.GetTextColor(), full.GetBackgroundColor(),
                         full.GetScaleX(), full.GetLineHeight(), full.GetRelativeSize()),
              std::tuple(12, 3u, 4u, 2.0f, 44.0f, 1.5f));
    // Underline and superscript are marked although they are false, which is not the same as being
    // unset.
    EXPECT_EQ(std::tuple(full.GetStrikethrough(), full.GetUnderline(), full.GetSuperscript(),
                         full.GetSubscript()),
              std::tuple(true, false, false, true));
}

TEST(TextForm, AssignmentCopiesOnlyMarkedAttributes) {
    // Marks the colour alone, so the other entries of the arrays must be ignored, such as the size
    // of 12.
    const int32_t colorOnly[] = {/*marks=*/TextForm::TEXT_COLOR, /*textSize=*/12, /*textColor=*/3,
                                 /*backgroundColor=*/4};
    TextForm merged;
    merged.SetTextSize(30);
    // Merges instead of replacing: the size of 30 stays, and the marks of both forms are joined. A
    // plain copy of the members would lose the size and its mark.
    merged = TextForm(/*font=*/nullptr, FLOATS, colorOnly, BOOLS);
    // The scale is still 1 and not the 2 that FLOATS would give if it were marked.
    EXPECT_EQ(std::tuple(merged.GetDirtyFlag(), merged.GetTextSize(), merged.GetTextColor(),
                         merged.GetScaleX()),
              std::tuple(uint32_t{TextForm::TEXT_SIZE | TextForm::TEXT_COLOR}, 30, 3u, 1.0f));
}

TEST(TextForm, InvalidTextSizeIsLoggedAndIgnored) {
    TextForm form;
    form.SetTextSize(30);
    // The call runs inside CaptureLog, so the test sees both the message and, below, the size that
    // remains.
    EXPECT_THAT(CaptureLog([&] { form.SetTextSize(0); }),
                testing::HasSubstr("Invalid text size [0]."));
    EXPECT_EQ(form.GetTextSize(), 30);
}

}  // namespace
}  // namespace KIVO::QOR
