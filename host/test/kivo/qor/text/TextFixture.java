package kivo.qor.text;

import static org.junit.Assert.assertEquals;

import java.io.IOException;
import java.io.UncheckedIOException;
import java.lang.ref.Reference;
import java.nio.ByteBuffer;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import kivo.qor.render.Paint;
import kivo.qor.testkit.TestEngine;
import kivo.qor.utils.NativeObject;
import org.junit.BeforeClass;

/** The base of the tests for texts. It has a font whose only letter is a box, so that all widths are known. */
public abstract class TextFixture {
    protected static final int RED = 0xFFFF0000;
    protected static final int BLUE = 0xFF0000FF;
    // The slants of fonts.
    static final int UPRIGHT = 0;
    static final int ITALIC = 1;

    private static final List<NativeObject> KEPT = new ArrayList<>();

    @BeforeClass
    public static void startEngine() throws Exception {
        TestEngine.onUiThread(() -> {});  // the first use of TestEngine starts the engine
    }

    /** Returns the handle, which stays valid until the tests end: the object is never collected. */
    protected static long handleOf(NativeObject object) {
        KEPT.add(object);
        return object.getHandle();
    }

    /** Sets a style that has no Java object. */
    protected static void setStyle(RichText text, long style, int start, int end) {
        RichText.nativeSetRichStyle(text.getHandle(), style, start, end, /*flags=*/0);
    }

    protected static int[] ints(int... values) {
        return values;
    }

    /** Collects garbage until the object is gone. Fails if it is still there after 200 rounds. */
    protected static void assertCollected(Reference<?> reference) throws Exception {
        for (int round = 0; round < 200 && !reference.refersTo(null); round++) {
            TestEngine.collectGarbage();
        }
        assertEquals(null, reference.get());
    }

    /** Returns the file of a font whose only letter, A, is a box. Its width is 0.5 em; 0.9 em in weight 900. */
    static ByteBuffer boxFontFile() {
        try {
            byte[] bytes = Files.readAllBytes(Path.of("testing/variable_box.ttf"));
            // The buffer stays at its end, but the engine reads it from the beginning.
            return ByteBuffer.allocateDirect(bytes.length).put(bytes);
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
    }

    /** Makes a raw font of a font file. `italic` is UPRIGHT or ITALIC. */
    static long rawFont(ByteBuffer bytes, int weight, int italic) {
        return RawFont.Builder.nativeBuild(
                RawFont.Builder.nativeInitBuilder(), bytes, weight, italic, /*index=*/0);
    }

    /** Makes a family of raw fonts. */
    static long family(long... rawFonts) {
        long builder = FontFamily.Builder.nativeInitBuilder();
        for (long rawFont : rawFonts) {
            FontFamily.Builder.nativeAddRawFont(builder, rawFont);
        }
        return FontFamily.Builder.nativeBuild(
                builder, /*locales=*/null, /*variant=*/0, /*isCustomFallback=*/false);
    }

    /** Makes a regular font of families. */
    static Font fontOf(long... families) {
        return new Font(
                FontManager.nativeCreateFontByArray(families, /*name=*/"", Font.REGULAR, UPRIGHT));
    }

    /** Returns a red paint with a text size of 20, whose texts can have several lines. */
    static Paint paintOf(Font font) {
        Paint paint = new Paint();
        paint.setFont(font);
        paint.setTextSize(20);
        paint.setColor(RED);
        paint.setMultipleLine(true);
        return paint;
    }

    /** Returns a paint with the font of boxes. An A is 10 pixels wide. */
    static Paint boxPaint() {
        long raw = handleOf(new RawFont(rawFont(boxFontFile(), Font.REGULAR, UPRIGHT)));
        return paintOf(fontOf(handleOf(new FontFamily(family(raw)))));
    }
}
