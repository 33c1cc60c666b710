#include <thread>

#include "gtest/gtest.h"
#include "platform/minikin/Layout.h"
#include "platform/minikin/LineBreaker.h"
#include "platform/minikin/WordCache.h"
#include "platform/minikin/test_fonts.h"

namespace minikin {
namespace {

struct FixedLineWidth : LineWidth {
    float getAt(size_t) const override { return 100; }
    float getMin() const override { return 0; }
};

/// Returns a different word for each number. Each word begins with an alef, which only the second
/// font has.
std::u16string wordOf(int number) {
    std::u16string word = u"\u05D0";
    for (; number > 0; number /= 26) {
        word += static_cast<char16_t>('a' + number % 26);
    }
    return word;
}

// Nothing has used these fonts before, so all threads open them at the same time. A variation
// selector follows each "hyphenation", so the threads also look for the variations that the fonts
// have. There are more words than the cache holds.
TEST(Threads, LayOutTextAtTheSameTime) {
    const auto fonts = std::make_shared<FontCollection>(
        std::vector{makeFamily({makeFont(DEJAVU + "DejaVuSansMono.ttf")}, "en"),
                    makeFamily({makeFont(DEJAVU + "DejaVuSans.ttf")}, "he")});
    const auto layOutTexts = [&](const char* locales) {
        MinikinPaint paint = makePaint(fonts);
        paint.localeListId = registerLocaleList(locales);
        for (int i = 0; i < static_cast<int>(WordCache::MAX_WORDS); i += 10) {
            std::u16string text;
            for (int k = 0; k < 12; ++k) {  // the last two words come again in the next text
                text += wordOf(i + k) + u" hyphenation\uFE0F ";
            }
            const auto length = static_cast<uint32_t>(text.size());
            const Layout layout(piece(text), Range(0, length), Bidi::DEFAULT_LTR, paint,
                                StartHyphenEdit::NO_EDIT, EndHyphenEdit::NO_EDIT);
            // Each unit is 10 wide, except the 12 variation selectors.
            ASSERT_EQ(layout.getAdvance(), 10.0f * (length - 12));

            MeasuredTextBuilder builder;
            builder.addStyleRun(0, static_cast<int>(length), MinikinPaint(paint), /*rtl=*/false);
            const auto measured = builder.build(piece(text), /*hyphenation=*/true, /*layout=*/false,
                                                /*hint=*/nullptr);
            const TabStops noTabStops(/*stops=*/nullptr, /*count=*/0, /*tabWidth=*/0);
            const LineBreakResult lines =
                breakIntoLines(piece(text), BreakStrategy::HighQuality, HyphenationFrequency::Full,
                               /*justified=*/false, *measured, FixedLineWidth(), noTabStops);
            ASSERT_EQ(lines.breakPoints.back(), static_cast<int>(length));
        }
    };
    std::vector<std::thread> threads;
    for (const char* locales : {"en", "en-GB,he", "he", "en"}) {
        threads.emplace_back(layOutTexts, locales);
    }
    for (std::thread& thread : threads) {
        thread.join();
    }
}

}  // namespace
}  // namespace minikin
