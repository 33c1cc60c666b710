package kivo.qor.text;

import static kivo.qor.testkit.TestEngine.collectGarbage;
import static kivo.qor.text.FontManager.*;
import static org.junit.Assert.*;

import java.io.File;
import java.lang.ref.WeakReference;
import java.nio.ByteBuffer;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;
import kivo.qor.render.Paint;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Test;

public class FontTest extends TextFixture {
    /** The width in pixels of an A, the only letter of `boxFontFile`. */
    private static final float BOX_WIDTH = 10;
    /** The same in weight 900. */
    private static final float HEAVY_BOX_WIDTH = 18;

    private static float widthOfA(Font font) {
        return paintOf(font).measureText("A");
    }

    /** Returns the family's name, the weight, and whether the font is bold and italic. */
    private static List<Object> describe(Font font) {
        long h = handleOf(font);
        return List.of(Font.nativeGetFamilyName(h), Font.nativeGetWeight(h), Font.nativeIsBold(h),
                Font.nativeIsItalic(h));
    }

    @Test
    public void fontHasItsNameAndStyle() {
        Font serif = new Font("serif", 700, /*italic=*/false);
        assertEquals(List.of("serif", 700, true, false), describe(serif));
        assertEquals(List.of("serif", 300, false, true), describe(serif.withStyle(300, /*italic=*/true)));
    }

    @Test
    public void predefinedFontsHaveTheirFamilies() {
        assertEquals(List.of("sans-serif", 400, false, false), describe(Font.getDefault()));
        assertEquals(List.of("sans-serif", 700, true, false), describe(Font.getDefaultBold()));
        assertEquals("sans-serif", describe(Font.getSansSerif()).get(0));
        assertEquals("serif", describe(Font.getSerif()).get(0));
        assertEquals("monospace", describe(Font.getMonospace()).get(0));
        assertNotEquals(widthOfA(Font.getDefault()), widthOfA(Font.getDefaultBold()), 0.1);
    }

    @Test
    public void fontZeroStandsForTheDefaultFont() {
        assertEquals(List.of("sans-serif", 900, true, false),
                describe(new Font(nativeCreateFontWithDifferentWeight(/*font=*/0, 900, UPRIGHT))));
    }

    @Test
    public void rawFontHasTheLastVariationsOfItsBuilder() {
        long builder = RawFont.Builder.nativeInitBuilder();
        RawFont.Builder.nativeSetVariations(builder, "'wght' 500");
        RawFont.Builder.nativeSetVariations(builder, "'wght' 900");
        long heavy = RawFont.Builder.nativeBuild(builder, boxFontFile(), 400, UPRIGHT, /*index=*/0);

        assertArrayEquals(new String[] {"ital", "wght"}, RawFont.nativeGetSupportedAxes(heavy));
        assertEquals("'wght' 900", RawFont.nativeGetFontVariations(heavy));
        assertEquals("", RawFont.nativeGetFontPath(heavy));
        assertEquals(HEAVY_BOX_WIDTH, widthOfA(fontOf(family(heavy))), 0);
    }

    @Test
    public void familiesAndFontsCanHaveVariations() {
        long family = family(rawFont(boxFontFile(), 400, UPRIGHT));
        Font font = fontOf(0, family);  // the handle 0 does not count
        assertEquals(BOX_WIDTH, widthOfA(font), 0);

        assertEquals(HEAVY_BOX_WIDTH,
                widthOfA(new Font(nativeCreateFontWithVariation(handleOf(font), "'wght' 900"))), 0);
        assertEquals(HEAVY_BOX_WIDTH,
                widthOfA(fontOf(FontFamily.nativeCreateFamilyWithVariation(family, "'wght' 900"))),
                0);
        assertEquals(0, FontFamily.nativeCreateFamilyWithVariation(family, "'none' 1"));
    }

    @Test
    public void rawFontHasTheGivenWeightAndSlant() {
        long italic = rawFont(boxFontFile(), 300, ITALIC);
        assertEquals(300, RawFont.Builder.nativeGetWeight(italic));
        assertEquals(300, RawFont.nativeGetWeight(italic));
        assertTrue(RawFont.Builder.nativeGetIsItalic(italic) && RawFont.nativeGetItalic(italic));
    }

    @Test
    public void familyFindsItsClosestFont() {
        // The fonts have the indices 0, 1 and 2: the handle 0 does not count.
        long family = family(rawFont(boxFontFile(), 400, UPRIGHT), 0,
                rawFont(boxFontFile(), 700, UPRIGHT), rawFont(boxFontFile(), 300, ITALIC));
        assertEquals(1, FontFamily.nativeGetClosestMatch(family, 800, /*italic=*/false));
        assertEquals(2, FontFamily.nativeGetClosestMatch(family, 300, /*italic=*/true));

        assertTrue(FontFamily.nativeHasGlyph(family, 'A', /*variationSelector=*/0));
        assertFalse(FontFamily.nativeHasGlyph(family, 'B', /*variationSelector=*/0));
    }

    @Test
    public void missingOrEmptyInputBuildsNoFont() {
        assertEquals(0, rawFont(null, 400, UPRIGHT));
        assertEquals(0, rawFont(ByteBuffer.allocate(100), 400, UPRIGHT));  // not a direct buffer
        assertEquals(0, rawFont(ByteBuffer.allocateDirect(0), 400, UPRIGHT));
        assertEquals(0, family());
    }

    @Test
    public void fontWithoutFamiliesIsTheDefaultFont() {
        assertEquals(widthOfA(Font.getDefault()), widthOfA(fontOf((long[]) null)), 0);
    }

    @Test
    public void invalidBytesAreLoggedAndReleased() throws Exception {
        // An array, so that the lambda can use the buffer, and the test can drop it afterwards.
        ByteBuffer[] zeros = {ByteBuffer.allocateDirect(100)};
        var weak = new WeakReference<>(zeros[0]);
        assertEquals(1,
                EngineLog.errorsOf(() -> assertEquals(0, rawFont(zeros[0], 400, UPRIGHT))).size());
        zeros[0] = null;
        assertCollected(weak);
    }

    /** Makes a font of the bytes of a font file, as an application does. */
    private static Font fontOfFile(byte[] bytes) {
        return new Font(new FontFamily(new RawFont(bytes)));
    }

    @Test
    public void variationMakesFontOfOwnFileHeavier() throws Exception {
        Font boxes = fontOfFile(Files.readAllBytes(Path.of("testing/variable_box.ttf")));
        assertEquals(BOX_WIDTH, widthOfA(boxes), 0);
        assertEquals(HEAVY_BOX_WIDTH, widthOfA(boxes.withVariation("'wght' 900")), 0);
    }

    @Test
    public void brokenFontFileGivesTheDefaultFont() {
        assertEquals(widthOfA(Font.getDefault()), widthOfA(fontOfFile(new byte[] {1, 2, 3})), 0);
    }

    @Test
    public void fontBytesLiveWhileTheFontIsUsed() throws Exception {
        ByteBuffer bytes = boxFontFile();
        var weak = new WeakReference<>(bytes);
        // Each object is released when the next one uses it. In the end only the paint is left.
        long raw = rawFont(bytes, 400, UPRIGHT);
        bytes = null;
        long family = family(raw);
        RawFont.RawFontCleaner.nativeRawFontRelease(raw);
        long font = nativeCreateFontByArray(new long[] {family}, /*name=*/"", 400, UPRIGHT);
        FontFamily.FontFamilyCleaner.nativeFontFamilyRelease(family);
        Paint paint = new Paint();
        paint.setFont(new Font(font));

        collectGarbage();  // releases the font
        assertFalse(weak.refersTo(null));
        paint.setFont(null);
        assertCollected(weak);
    }

    @Test
    public void systemFontsAreListedWithTheirProperties() {
        assertTrue(List.of(nativeGetSystemFontFamilyNames()).contains("DejaVu Sans"));
        assertEquals(0, nativeGetSystemFontsType());  // the default font is not variable

        // The weight, the slant, the index in the file and the languages of one of the fonts.
        List<Object> found = null;
        for (long raw : nativeGetSystemRawFonts()) {
            if (new File(RawFont.nativeGetFontPath(raw)).getName().equals("DejaVuSans-BoldOblique.ttf")) {
                found = List.of(RawFont.nativeGetWeight(raw), RawFont.nativeGetItalic(raw),
                        RawFont.nativeGetFontCollectionIndex(raw),
                        RawFont.nativeGetLocaleProfile(raw));
            }
            RawFont.RawFontCleaner.nativeRawFontRelease(raw);
        }
        assertEquals(List.of(700, true, 0, ""), found);
    }

    @Test
    public void fontUpdatesApplyOnceCompleted() {
        float defaultWidth = widthOfA(Font.getDefault());
        nativeUpdateFontFamily("boxes", new long[] {0, family(rawFont(boxFontFile(), 400, UPRIGHT))});
        nativeUpdateFontAlias("boxes", /*alias=*/"crates", /*weight=*/0);
        assertEquals(defaultWidth, widthOfA(new Font("crates", 400, /*italic=*/false)), 0);

        nativeUpdateCompleted();
        assertEquals(BOX_WIDTH, widthOfA(new Font("crates", 400, /*italic=*/false)), 0);
        // This native ignores updates. No font called "boxes" is installed, so it returns the default one.
        assertEquals(defaultWidth, widthOfA(new Font(nativeGetSystemDefaultFont("boxes"))), 0);

        // This update applies at once.
        nativeUpdateVariableFonts("boxes", 900, /*italic=*/false);
        assertEquals(HEAVY_BOX_WIDTH, widthOfA(new Font("boxes", 400, /*italic=*/false)), 0);
    }

    @Test
    public void handleZeroGivesDefaults() {
        ZeroHandles.of(Font.class).assertAllAreSilent();
        ZeroHandles.of(FontFamily.class).assertAllAreSilent();
        ZeroHandles.of(RawFont.class)
                .expectResult("", "nativeGetLocaleProfile", "nativeGetFontVariations", "nativeGetFontPath")
                .assertAllAreSilent();
    }
}
