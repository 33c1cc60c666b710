package kivo.qor.colors;

import static kivo.qor.colors.ColorConverter.*;
import static kivo.qor.colors.StateColor.*;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;

import java.lang.ref.Reference;
import java.util.List;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.NativeLibraries;
import org.junit.BeforeClass;
import org.junit.Test;

public class ColorsTest {
    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    /** Returns red, green, blue and alpha. */
    private static List<Integer> rgbaOf(Color color) {
        RgbColor rgb = nativeToRgb(color);
        return List.of(rgb.mRed, rgb.mGreen, rgb.mBlue, rgb.mAlpha);
    }

    /** Returns a colour that claims to be of this model but has none of its fields. */
    private static Color colorOf(ColorSpec spec) {
        return new Color(/*alpha=*/7) {
            @Override
            public ColorSpec getSpec() {
                return spec;
            }
        };
    }

    @Test
    public void rgbaIntegerIsConvertedToEachModelAndBack() {
        final int rgba = 0x3399CC80;  // 20 % red, 60 % green and 80 % blue
        CmykColor cmyk = nativeToCmyk(rgba);
        HslColor hsl = nativeToHsl(rgba);
        HsvColor hsv = nativeToHsv(rgba);

        // Hues are in degrees, all other values in percent.
        assertArrayEquals(new float[] {75, 25, 0, 20},
                new float[] {cmyk.mCyan, cmyk.mMagenta, cmyk.mYellow, cmyk.mBlack}, 0.01f);
        assertArrayEquals(new float[] {200, 60, 50},
                new float[] {hsl.mHue, hsl.mSaturation, hsl.mLightness}, 0.01f);
        assertArrayEquals(new float[] {200, 75, 80},
                new float[] {hsv.mHue, hsv.mSaturation, hsv.mValue}, 0.01f);
        assertEquals(0x80, cmyk.mAlpha);
        assertEquals(List.of(0x33, 0x99, 0xCC, 0xFF), rgbaOf(cmyk));  // CMYK loses the alpha
        for (Color color : List.of(hsl, hsv)) {
            assertEquals(List.of(0x33, 0x99, 0xCC, 0x80), rgbaOf(color));
        }
    }

    @Test
    public void onlyKnownModelsAreConverted() {
        RgbColor rgb = new RgbColor(1, 2, 3, 4);
        assertSame(rgb, nativeToRgb(rgb));
        assertNull(nativeToRgb(null));
        assertNull(nativeToRgb(colorOf(ColorSpec.USER_DEFINED)));
        assertEquals(List.of("Error. No spec object"),
                EngineLog.errorsOf(() -> assertNull(nativeToRgb(colorOf(null)))));
    }

    @Test
    public void colourWithoutFieldsGetsTheDefaultOfItsModel() {
        // All channels are 0, which is white in CMYK and black in HSV. The alpha of 7 is ignored.
        assertEquals(List.of(255, 255, 255, 255), rgbaOf(colorOf(ColorSpec.CMYK)));
        assertEquals(List.of(0, 0, 0, 255), rgbaOf(colorOf(ColorSpec.HSV)));
    }

    @Test
    public void negativeStateExcludesInMasksAndIsIgnoredInLookups() {
        // 10 is for state 1 without state 4, and 20 for state 4. There is no colour for state 8.
        StateColor list = new StateColor(new int[][] {{1, -4}, {4}, {8}}, new int[] {10, 20});
        long h = list.getHandle();
        nativeSetDefaultColor(h, 30);  // is not used where the caller gives a fallback

        assertEquals(10, colorAt(h, 1));
        assertEquals(20, colorAt(h, 1, 4));
        assertEquals(10, colorAt(h, 1, -4));
        assertEquals(-1, colorAt(h, -4));
        assertEquals(-1, colorAt(h, 8));
        Reference.reachabilityFence(list);
    }

    @Test
    public void nullMaskFitsAnyStatesButNotNull() {
        StateColor list = new StateColor(new int[][] {{1, -4}, {4}}, new int[] {10, 20});
        long h = list.getHandle();
        assertEquals(-1, colorAt(h, -4));

        nativeAddState(h, /*mask=*/null, 40);

        assertEquals(40, colorAt(h, -4));
        assertEquals(-1, colorAt(h, (int[]) null));
        Reference.reachabilityFence(list);
    }

    @Test
    public void stateColorUsesOnlyStatesWithAColour() {
        // Only the first list has both a mask and a colour. The mask null fits any states.
        List<StateColor> lists = List.of(new StateColor(new int[][] {null}, new int[] {5, 6}),
                new StateColor(null, new int[] {5}), new StateColor(new int[][] {{}}, null));

        assertEquals(List.of(5, -1, -1),
                lists.stream().map(list -> colorAt(list.getHandle(), /*states=*/2)).toList());
        Reference.reachabilityFence(lists);
    }

    @Test
    public void handleZeroChangesNothing() {
        ZeroHandles.of(StateColor.class).assertAllAreSilent();
    }

    /** Returns the colour for these states, or the fallback -1 if there is none. */
    private static int colorAt(long list, int... states) {
        return nativeGetColorOfState(list, states, -1);
    }
}
