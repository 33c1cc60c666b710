package kivo.qor.text;

import static org.junit.Assert.*;

import java.nio.file.Path;
import java.util.List;
import kivo.qor.testkit.TestEngine;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.text.richstyles.UnderlineRichStyle;
import org.junit.Test;

public class TextUtilitiesTest extends TextFixture {
    private static final long MID_JUNE_2021 = 1_623_758_400_000L;

    @Test
    public void bidiAnalyzerFindsDirectionWithStrategy() {
        // With this strategy, only the locale counts, which is Arabic.
        assertTrue(BidiAnalyzer.nativeIsRtl(BidiAnalyzer.LOCALE, "a", "ar"));
        // With an unknown one, even a Hebrew letter counts as left to right.
        int unknownStrategy = 6;
        assertFalse(BidiAnalyzer.nativeIsRtl(unknownStrategy, "\u05D0", null));
    }

    @Test
    public void bidiAnalyzerFindsRuns() {
        // Each array begins with 0, 0 and the direction of the text. Then come the start, length and direction of each
        // run. The direction 1 is right to left.
        assertArrayEquals(ints(0, 0, 0), BidiAnalyzer.nativeGetBidiRuns(BidiAnalyzer.LTR, "", ""));
        assertArrayEquals(ints(0, 0, 1, 0, 2, 1, 2, 3, 0),
                BidiAnalyzer.nativeGetBidiRuns(BidiAnalyzer.FIRST_STRONG_LTR, "\u05D0\u05D1abc", ""));
    }

    @Test
    public void charInputFilterReturnsTheAllowedCharacters() {
        long digits = handleOf(new CharInputFilter("[0-9]"));
        // The range ends before the 3.
        assertEquals("12", CharInputFilter.nativeFilter(digits, "a1b23", ints(0, 4)));
    }

    @Test
    public void charInputFilterReturnsNullForInvalidRangeOrEmptyText() {
        long digits = handleOf(new CharInputFilter("[0-9]"));
        for (int[] invalidRange : new int[][] {{3, 2}, {0}, null}) {
            assertNull(CharInputFilter.nativeFilter(digits, "a1b2", invalidRange));
        }
        assertNull(CharInputFilter.nativeFilter(digits, "", ints(0, 0)));
    }

    @Test
    public void charInputFilterWithInvalidPatternAllowsNothing() {
        assertEquals("",
                CharInputFilter.nativeFilter(handleOf(new CharInputFilter("(")), "(", ints(0, 1)));
    }

    @Test
    public void upperCaseFilterUsesTheRulesOfItsLocale() {
        // In Turkish, the capital of i has a dot. The range is only the i.
        assertEquals("\u0130",
                UpperCaseFilter.nativeFilter(handleOf(new UpperCaseFilter("tr")), "ai", ints(1, 2)));
    }

    @Test
    public void upperCaseFilterTakesNullLocaleAndEmptyText() {
        assertEquals("",
                UpperCaseFilter.nativeFilter(handleOf(new UpperCaseFilter(null)), "", ints(0, 0)));
    }

    @Test
    public void lengthFilterReturnsAsMuchAsFits() {
        long five = handleOf(new LengthFilter(5));
        // "bcdef" is to replace the "w" of "wxyz". Beside the other three letters, there is room for two.
        assertEquals("bc", LengthFilter.nativeFilter(five, "abcdef", ints(1, 6), "wxyz", ints(0, 1)));
    }

    @Test
    public void lengthFilterReturnsNullForInvalidRange() {
        long five = handleOf(new LengthFilter(5));
        int[] rangeWithoutEnd = {0};
        assertNull(LengthFilter.nativeFilter(five, "abc", ints(0, 3), "", rangeWithoutEnd));
    }

    @Test
    public void filtersChangeRichTextInPlace() {
        // The first filter leaves "abcd", the second "ABCD", and the third "AB".
        long text = handleOf(new RichText("a1bcd"));
        assertTrue(CharInputFilter.nativeRichTextFilter(handleOf(new CharInputFilter("[a-z]")), text,
                ints(0, 5), /*destination=*/0));
        assertTrue(UpperCaseFilter.nativeRichTextFilter(handleOf(new UpperCaseFilter("en")), text,
                ints(0, 4), /*destination=*/0));

        // The text is to replace the "x" of "xy", so there is room for two letters.
        assertTrue(LengthFilter.nativeRichTextFilter(handleOf(new LengthFilter(3)), text, ints(0, 4),
                handleOf(new RichText("xy")), ints(0, 1)));
        assertEquals("AB", RichText.nativeGetText(text));
    }

    @Test
    public void lengthFilterReturnsFalseWithoutRichText() {
        assertFalse(LengthFilter.nativeRichTextFilter(handleOf(new LengthFilter(3)),
                /*richText=*/0, ints(0, 0), /*destination=*/0, ints(0, 0)));
    }

    @Test
    public void releasedFilterLastsUntilTheUiTaskEnds() throws Exception {
        long digits = CharInputFilter.nativeCustomFormatFilter("[0-9]");
        TestEngine.onUiThread(() -> {
            Thread cleaner = new Thread(() -> InputFilter.InputFilterCleaner.nativeFilterRelease(digits));
            cleaner.start();
            cleaner.join();
            assertEquals("1", CharInputFilter.nativeFilter(digits, "a1", ints(0, 2)));
        });
    }

    @Test
    public void datesFollowPatternAndLocale() {
        assertEquals("Juni 2021", DateFormat.nativeFormatMilliSeconds(MID_JUNE_2021, "MMMM y", "de"));
        assertEquals("3 May", DateFormat.nativeFormatDateTime("05/03", "d MMMM", "MM/dd", "en"));
    }

    @Test
    public void dateCanBeWrittenBeforeAnythingHasLoadedTheEngine() throws Exception {
        Process program = new ProcessBuilder(
                Path.of(System.getProperty("java.home"), "bin", "java").toString(),
                "-Dqor.libraries=" + System.getProperty("qor.libraries"),
                "-cp", System.getProperty("java.class.path"), TextUtilitiesTest.class.getName())
                .redirectError(ProcessBuilder.Redirect.INHERIT).start();
        assertEquals(List.of("Juni 2021"), program.inputReader().lines().toList());
    }

    /** The program that the test above runs. */
    public static void main(String[] arguments) {
        System.out.println(DateFormat.format(MID_JUNE_2021, "MMMM y", "de"));
    }

    @Test
    public void dateInRichTextKeepsItsStyle() {
        RichText text = new RichText("MMM y");
        var style = new UnderlineRichStyle();
        text.setRichStyle(style, 4, 5);  // the year
        DateFormat.format(MID_JUNE_2021, text, "en");
        assertEquals("Jun 2021", text.getText());
        assertEquals(8, RichText.nativeGetRangedRichStyle(handleOf(text), style.getHandle()).end());
    }

    @Test
    public void richTextTakesADateInAnotherPattern() {
        RichText text = new RichText("MMMM");
        DateFormat.nativeRichFormatDateTime("05/03", handleOf(text), "MM/dd", "fr");
        assertEquals("mai", text.getText());
    }

    @Test
    public void linksHaveCategoryRangeAndAddress() {
        String webAddress = "http://example.org/\uD840\uDC00\uD83D\uDE00";
        int allCategories = 0xF;
        int ignoredBit = 0x100;  // only the low byte of the mask counts
        // The category, start, end and address of each link. 2 is an e-mail address, and 1 a web address.
        assertArrayEquals(
                new String[] {"2", "3", "18", "mailto:ann@example.org", "1", "22", "45", webAddress},
                LinkRecognizer.nativeRecognizeLinks(
                        "to ann@example.org or " + webAddress, allCategories | ignoredBit));

        assertNull(LinkRecognizer.nativeRecognizeLinks(webAddress, /*categories=*/0));
        assertNull(LinkRecognizer.nativeRecognizeLinks("no link", allCategories));
    }

    @Test
    public void handleZeroGivesDefaults() {
        for (var type : List.of(InputFilter.class, CharInputFilter.class, LengthFilter.class,
                UpperCaseFilter.class)) {
            ZeroHandles.of(type).assertAllAreSilent();
        }
        String takesTimeInPlaceOfHandle = "nativeFormatMilliSeconds";
        ZeroHandles.of(DateFormat.class).except(takesTimeInPlaceOfHandle).assertAllAreSilent();
    }
}
