package kivo.qor.text;

import static kivo.qor.text.RichText.*;
import static org.junit.Assert.*;

import java.lang.ref.WeakReference;
import java.util.ArrayList;
import java.util.List;
import java.util.function.LongConsumer;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.TestEngine;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.text.richstyles.*;
import org.junit.Test;

public class RichTextTest extends TextFixture {
    /** The type of a ForegroundColorRichStyle. */
    private static final int FOREGROUND = 4;
    /** A capability that an UnderlineRichStyle has, but no ForegroundColorRichStyle. */
    private static final int DECORATION = 0x4;

    private final RichStyle redStyle = new ForegroundColorRichStyle(RED);
    private final RichStyle underlineStyle = new UnderlineRichStyle();
    private final long red = handleOf(redStyle);
    private final long underline = handleOf(underlineStyle);
    // With flag 1, text that is inserted at the start of the range gets the style too; with flag 2,
    // text at its end.
    private final RangedRichStyle redRange = new RangedRichStyle(3, 6, /*flags=*/3, redStyle);
    private final RangedRichStyle underlinedRange =
            new RangedRichStyle(1, 4, /*flags=*/1, underlineStyle);

    /** Returns a text of ten characters with the styles in `redRange` and `underlinedRange`. */
    private long styledText() {
        long h = handleOf(new RichText("0123456789"));
        nativeSetRichStyle(h, red, 0, 1, /*flags=*/0);
        nativeSetRichStyle(h, underline, 1, 4, /*flags=*/1);
        // This moves the first style, which stays the first. Only the low byte of the flags counts.
        nativeSetRichStyle(h, red, 3, 6, /*flags=*/0x103);
        return h;
    }

    /** An edit of "abcd", and the text after it. */
    private record Edit(String result, LongConsumer apply) {}

    /** Returns all styles of a text. */
    private static List<RangedRichStyle> stylesOf(long h) {
        return nativeGetRangedRichStylesByCapability(h, 0, nativeGetTextLength(h), ANY_STYLE);
    }

    @Test
    public void editsChangeTheGivenRange() {
        long other = handleOf(new RichText("xyz"));
        // The range from 1 to 3 is "bc" in the text, and "yz" in the other. A range outside the text, or without an
        // end, changes nothing.
        for (Edit edit : List.of(new Edit("abcdxyz", h -> nativeAppendText(h, "xyz")),
                new Edit("abcdxyz", h -> nativeAppendRichText(h, other)),
                new Edit("abcdabcd", h -> nativeAppendRichText(h, h)),
                new Edit("axyzbcd", h -> nativeInsertText(h, 1, "xyz")),
                new Edit("axyzbcd", h -> nativeInsertRichText(h, 1, other)),
                new Edit("azbcd", h -> nativeInsertTextSection(h, 1, "xyz", 2, 3)),
                new Edit("azbcd", h -> nativeInsertRichTextSection(h, 1, other, 2, 3)),
                new Edit("axyzd", h -> nativeReplaceText(h, 1, 3, "xyz")),
                new Edit("axyzd", h -> nativeReplaceRichText(h, 1, 3, other)),
                new Edit("axyd", h -> nativeReplaceTextSection(h, 1, 3, "xyz", ints(0, 2))),
                new Edit("axyd", h -> nativeReplaceRichTextSection(h, 1, 3, other, ints(0, 2))),
                new Edit("abcd", h -> nativeReplaceTextSection(h, 1, 3, "xyz", ints(0))),
                new Edit("abcd", h -> nativeReplaceRichTextSection(h, 1, 3, other, null)),
                new Edit("ad", h -> nativeDelete(h, 1, 3)),
                new Edit("abcd", h -> nativeDelete(h, -1, 3)),
                new Edit("bc", h -> nativeSubSequence(h, 1, 3)),
                new Edit("", h -> nativeDeleteAll(h)))) {
            long h = handleOf(new RichText("abcd"));
            edit.apply().accept(h);
            assertEquals(edit.result(), nativeGetText(h));
        }
    }

    @Test
    public void newTextHasNoStyles() {
        long h = handleOf(new RichText("0123456789"));
        assertEquals(List.of(), stylesOf(h));
        assertArrayEquals(ints(), nativeFindAllTransitionPointsByTypeId(h, 0, 10, FOREGROUND));
    }

    @Test
    public void stylesAreListedWithTheirRanges() {
        long h = styledText();
        assertEquals(List.of(redRange, underlinedRange), stylesOf(h));
        assertEquals(List.of(redRange), nativeGetRangedRichStylesByTypeId(h, 0, 10, FOREGROUND));
        assertEquals(underlinedRange, nativeGetRangedRichStyle(h, underline));
    }

    @Test
    public void transitionPointsAreWhereStylesBeginAndEnd() {
        long h = styledText();
        // The last point is always the end of the range that is searched.
        assertEquals(3, nativeFindNextTransitionPointByTypeId(h, 0, 10, FOREGROUND));
        assertEquals(1, nativeFindNextTransitionPointByCapability(h, 0, 10, DECORATION));
        assertArrayEquals(ints(3, 6, 10),
                nativeFindAllTransitionPointsByTypeId(h, 0, 10, FOREGROUND));
        assertArrayEquals(ints(1, 4, 9),
                nativeFindAllTransitionPointsByCapability(h, 0, 9, DECORATION));
    }

    /** Removes styles from a copy of `styledText`, and checks which are left. */
    private void assertLeft(LongConsumer remove, RangedRichStyle... left) {
        long copy = nativeCreateRichTextWithRichText(styledText());
        remove.accept(copy);
        assertEquals(List.of(left), stylesOf(copy));
        RichTextCleaner.nativeRichTextRelease(copy);
    }

    @Test
    public void removalLeavesTheOtherStyles() {
        assertLeft(text -> nativeRemoveRichStyle(text, red), underlinedRange);
        assertLeft(text -> nativeRemoveRichStyleByTypeId(text, FOREGROUND), underlinedRange);
        assertLeft(text -> nativeRemoveRichStyleByCapability(text, DECORATION), redRange);
        assertLeft(text -> nativeDeleteRichStyles(text));
    }

    @Test
    public void removedStyleHasNoRange() {
        long h = styledText();
        nativeRemoveRichStyle(h, red);
        assertEquals(1,
                EngineLog.errorsOf(() -> assertNull(nativeGetRangedRichStyle(h, red))).size());
    }

    @Test
    public void longListOfStylesLeavesNoLocalReferences() {
        RichText text = new RichText("a".repeat(1000));
        for (int i = 0; i < 1000; i++) {
            text.setRichStyle(new SubscriptRichStyle(), i, i + 1);
        }
        // Local references that pile up make -Xcheck:jni print a warning, which fails the test.
        assertEquals(1000, stylesOf(handleOf(text)).size());
    }

    @Test
    public void paragraphStyleSetAtACursorCoversItsParagraph() {
        RichText text = new RichText("ab\n\ncd");
        long h = handleOf(text);
        RichStyle style = new AlignmentRichStyle(/*alignment=*/16);  // right
        // For each place of the cursor, the range of its paragraph.
        int[][] paragraphs = {{0, 3}, {0, 3}, {0, 3}, {3, 4}, {4, 6}, {4, 6}, {4, 6}};
        for (int cursor = 0; cursor < paragraphs.length; cursor++) {
            text.setRichStyle(style, cursor, cursor);
            RangedRichStyle expected =
                    new RangedRichStyle(paragraphs[cursor][0], paragraphs[cursor][1], /*flags=*/0, style);
            assertEquals(List.of(expected), stylesOf(h));
        }
    }

    @Test
    public void copiedTextKeepsItsStylesAlive() throws Exception {
        RichText source = new RichText("abcd");
        RichStyle first = new SubscriptRichStyle();
        RichStyle last = new SuperscriptRichStyle();
        source.setRichStyle(first, 0, 1);
        source.setRichStyle(last, 3, 4);
        // The piece is "cd", and has only the last style.
        RichText piece = new RichText("");
        piece.replace(0, 0, source, 2, 4);
        RichText copy = new RichText(piece);

        var dropped = new WeakReference<>(first);
        var kept = new WeakReference<>(last);
        first = last = null;
        source = piece = null;
        assertCollected(dropped);
        assertEquals(List.of(new RangedRichStyle(1, 2, /*flags=*/0, kept.get())),
                stylesOf(handleOf(copy)));
    }

    @Test
    public void replacedTextReleasesItsStyles() throws Exception {
        RichText text = new RichText("");
        // Each piece replaces the whole text.
        List<WeakReference<RichStyle>> styles = new ArrayList<>();
        for (int i = 0; i < 10; i++) {
            RichText piece = new RichText("abc");
            RichStyle style = new SubscriptRichStyle();
            piece.setRichStyle(style, 1, 2);
            styles.add(new WeakReference<>(style));
            text.replace(0, text.getText().length(), piece, 0, 3);
        }

        // The text drops unused styles only now and then, so the latest ones may be left.
        assertCollected(styles.get(5));
        assertEquals(List.of(new RangedRichStyle(1, 2, /*flags=*/0, styles.get(9).get())),
                stylesOf(handleOf(text)));
    }

    @Test
    public void removedStyleIsReleased() throws Exception {
        RichText text = new RichText("abc");
        RichStyle style = new SubscriptRichStyle();
        text.setRichStyle(style, 1, 2);
        text.removeRichStyle(style);
        assertEquals(List.of(), stylesOf(handleOf(text)));

        var removed = new WeakReference<>(style);
        style = null;
        assertCollected(removed);
    }

    @Test
    public void releasedTextLastsUntilTheUiTaskEnds() throws Exception {
        long text = nativeCreateRichTextWithPlainText("abcd");
        long layout = TextLayout.nativeCreateTextLayoutWithRichText(text, /*paint=*/0, /*widthLimit=*/0);
        // The layout finds the line of the fourth character as long as the text exists.
        TestEngine.onUiThread(() -> {
            Thread cleaner = new Thread(() -> RichTextCleaner.nativeRichTextRelease(text));
            cleaner.start();
            cleaner.join();
            assertEquals(0, TextLayout.nativeGetLineIndexByCharIndex(layout, 3));
        });
        TestEngine.onUiThread(() -> assertEquals(-1,
                TextLayout.nativeGetLineIndexByCharIndex(layout, 3)));
    }

    /** Makes the check expect that each of these natives logs its name and `message`. */
    private static void expectLog(ZeroHandles check, String message, String... natives) {
        for (String name : natives) {
            check.expectLog("RichText Java_kivo_qor_text_RichText_" + name + " " + message, name);
        }
    }

    @Test
    public void handleZeroIsLoggedWithTheNameOfTheNative() {
        ZeroHandles check = ZeroHandles.of(RichText.class).expectResult(-1, "nativeGetTextLength",
                "nativeFindNextTransitionPointByTypeId", "nativeFindNextTransitionPointByCapability");
        expectLog(check, "Create error for the parameter is null!", "nativeCreateRichTextWithRichText");
        expectLog(check, "Parameter error value: [0] [0] [0] [0] [0]", "nativeSetRichStyle");
        expectLog(check, "Error value: [0]", "nativeDeleteAll", "nativeDeleteRichStyles");
        expectLog(check, "Error value: [0] [0]", "nativeRemoveRichStyle", "nativeRemoveRichStyleByTypeId",
                "nativeRemoveRichStyleByCapability", "nativeInsertText");
        expectLog(check, "Error value: [0] [0] [0]", "nativeReplaceText", "nativeReplaceTextSection",
                "nativeDelete", "nativeInsertRichText", "nativeSubSequence");
        expectLog(check, "Error value: [0] [0] [0] [0]", "nativeFindNextTransitionPointByTypeId",
                "nativeFindNextTransitionPointByCapability", "nativeFindAllTransitionPointsByTypeId",
                "nativeFindAllTransitionPointsByCapability");
        expectLog(check, "Error value:[0] [0] [0] [0]", "nativeReplaceRichText", "nativeReplaceRichTextSection");
        expectLog(check, "Error value: [0][0][0][0]", "nativeInsertTextSection");
        expectLog(check, "Error value:[0][0][0][0][0]", "nativeInsertRichTextSection");
        check.assertAllAreSilent();
    }
}
