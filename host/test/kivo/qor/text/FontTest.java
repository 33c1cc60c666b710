package kivo.qor.text;

import static kivo.qor.testkit.TestEngine.collectGarbage;
import static kivo.qor.text.FontManager.*;
import static org.junit.Assert.*;

import java.io.File;
import java.lang.ref.WeakReference;
import java.nio.ByteBuffer;
import java.util.List;
import kivo.qor.render.Paint;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Test;

public class FontTest extends TextFixture {
    private static float widthOfA(Font font) {
        return Paint.nativeMeasureText(keep(paintOf(font)), "A");
    }

    private static List<Object> describe(Font font) {
        long h = keep(font);
        return List.of(Font.nativeGetFamilyName(h), Font.nativeGetWeight(h), Font.nativeIsBold(h),
                Font.nativeIsItalic(h));
    }

    @Test
    public void fontsHaveTheirNameAndStyle() {
        Font serif = new Font("serif", 700, false);
        assertEquals(List.of("serif", 700, true, false), describe(serif));
        assertEquals(List.of("serif", 300, false, true), describe(serif.withStyle(300, true)));
        assertEquals(List.of("sans-serif", 400, false, false), describe(Font.getDefault()));
        assertEquals(List.of("sans-serif", 700, true, false), describe(Font.getDefaultBold()));
        assertEquals("sans-serif", describe(Font.getSansSerif()).get(0));
        assertEquals("serif", describe(Font.getSerif()).get(0));
        assertEquals("monospace", describe(Font.getMonospace()).get(0));
        assertEquals(List.of("sans-serif", 900, true, false),
                describe(new Font(nativeCreateFontWithDifferentWeight(0, 900, 0))));
        assertNotEquals(widthOfA(Font.getDefault()), widthOfA(Font.getDefaultBold()), 0.1);
    }

    @Test
    public void rawFontsFamiliesAndFontsCanHaveVariations() {
        long builder = RawFont.Builder.nativeInitBuilder();
        RawFont.Builder.nativeSetVariations(builder, "'wght' 500");
        RawFont.Builder.nativeSetVariations(builder, "'wght' 900");
        long heavy = RawFont.Builder.nativeBuild(builder, boxFontFile(), 400, 0, 0);
        assertArrayEquals(new String[] {"ital", "wght"}, RawFont.nativeGetSupportedAxes(heavy));
        assertEquals("'wght' 900", RawFont.nativeGetFontVariations(heavy));
        assertEquals("", RawFont.nativeGetFontPath(heavy));
        // An A is 18 pixels wide in weight 900, and otherwise 10.
        assertEquals(18, widthOfA(fontOf(family(heavy))), 0);

        long family = family(rawFont(boxFontFile(), 400, 0));
        Font font = fontOf(0, family);  // the handle 0 does not count
        assertEquals(10, widthOfA(font), 0);
        assertEquals(18,
                widthOfA(new Font(nativeCreateFontWithVariation(keep(font), "'wght' 900"))), 0);
        assertEquals(18,
                widthOfA(fontOf(FontFamily.nativeCreateFamilyWithVariation(family, "'wght' 900"))),
                0);
        assertEquals(0, FontFamily.nativeCreateFamilyWithVariation(family, "'none' 1"));
    }

    @Test
    public void familyFindsItsClosestFont() {
        long italic = rawFont(boxFontFile(), 300, 1);
        assertEquals(300, RawFont.Builder.nativeGetWeight(italic));
        assertEquals(300, RawFont.nativeGetWeight(italic));
        assertTrue(RawFont.Builder.nativeGetIsItalic(italic) && RawFont.nativeGetItalic(italic));
        // The handle 0 does not count.
        long family = family(rawFont(boxFontFile(), 400, 0), 0, rawFont(boxFontFile(), 700, 0), italic);
        assertEquals(1, FontFamily.nativeGetClosestMatch(family, 800, false));
        assertEquals(2, FontFamily.nativeGetClosestMatch(family, 300, true));
        assertTrue(FontFamily.nativeHasGlyph(family, 'A', 0));
        assertFalse(FontFamily.nativeHasGlyph(family, 'B', 0));
    }

    @Test
    public void invalidBytesBuildNoFont() throws Exception {
        assertEquals(0, rawFont(null, 400, 0));
        assertEquals(0, rawFont(ByteBuffer.allocate(100), 400, 0));
        assertEquals(0, rawFont(ByteBuffer.allocateDirect(0), 400, 0));
        assertEquals(0, family());
        assertEquals(widthOfA(Font.getDefault()), widthOfA(fontOf((long[]) null)), 0);

        ByteBuffer[] zeros = {ByteBuffer.allocateDirect(100)};
        var weak = new WeakReference<>(zeros[0]);
        assertEquals(1, EngineLog.errorsOf(() -> assertEquals(0, rawFont(zeros[0], 400, 0))).size());
        zeros[0] = null;
        assertCollected(weak);
    }

    @Test
    public void fontBytesLiveWhileTheFontIsUsed() throws Exception {
        ByteBuffer bytes = boxFontFile();
        var weak = new WeakReference<>(bytes);
        long raw = rawFont(bytes, 400, 0);
        bytes = null;
        long family = family(raw);
        RawFont.RawFontCleaner.nativeRawFontRelease(raw);
        long font = nativeCreateFontByArray(new long[] {family}, "", 400, 0);
        FontFamily.FontFamilyCleaner.nativeFontFamilyRelease(family);
        long paint = keep(new Paint());
        Paint.nativeSetFont(paint, font);
        Font.FontCleaner.nativeFontRelease(font);
        collectGarbage();
        assertFalse(weak.refersTo(null));
        Paint.nativeSetFont(paint, 0);
        assertCollected(weak);
    }

    @Test
    public void systemFontsAreListedWithTheirProperties() {
        assertTrue(List.of(nativeGetSystemFontFamilyNames()).contains("DejaVu Sans"));
        assertEquals(0, nativeGetSystemFontsType());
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
        float before = widthOfA(Font.getDefault());
        nativeUpdateFontFamily("boxes", new long[] {0, family(rawFont(boxFontFile(), 400, 0))});
        nativeUpdateFontAlias("boxes", "crates", 0);
        assertEquals(before, widthOfA(new Font("crates", 400, false)), 0);
        nativeUpdateCompleted();
        assertEquals(10, widthOfA(new Font("crates", 400, false)), 0);
        assertEquals(before, widthOfA(new Font(nativeGetSystemDefaultFont("boxes"))), 0);
        nativeUpdateVariableFonts("boxes", 900, false);
        assertEquals(18, widthOfA(new Font("boxes", 400, false)), 0);
    }

    @Test
    public void handleZeroGivesDefaults() {
        ZeroHandles.of(Font.class).assertTheRestIsSilent();
        ZeroHandles.of(FontFamily.class).assertTheRestIsSilent();
        ZeroHandles.of(RawFont.class)
                .expectResult("", "nativeGetLocaleProfile", "nativeGetFontVariations", "nativeGetFontPath")
                .assertTheRestIsSilent();
    }
}
