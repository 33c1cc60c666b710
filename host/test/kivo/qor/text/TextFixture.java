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

/** What the tests of text share. */
public abstract class TextFixture {
    protected static final int RED = 0xFFFF0000;
    protected static final int BLUE = 0xFF0000FF;

    private static final List<NativeObject> KEPT = new ArrayList<>();

    @BeforeClass
    public static void startEngine() throws Exception {
        TestEngine.onUiThread(() -> {});
    }

    /** A handle that stays valid. */
    protected static long keep(NativeObject object) {
        KEPT.add(object);
        return object.getHandle();
    }

    protected static int[] ints(int... values) {
        return values;
    }

    /** Collects the garbage, and lets the UI thread release it. */
    protected static void collect() throws Exception {
        System.gc();
        TestEngine.onUiThread(() -> {});
    }

    protected static void assertCollected(Reference<?> reference) throws Exception {
        for (int round = 0; round < 200 && !reference.refersTo(null); round++) {
            collect();
        }
        assertEquals(null, reference.get());
    }

    /** A font whose only letter, A, is a box with an advance of 0.5 em; 0.9 em in weight 900. */
    static ByteBuffer boxBytes() {
        try {
            byte[] bytes = Files.readAllBytes(Path.of("testing/variable_box.ttf"));
            return ByteBuffer.allocateDirect(bytes.length).put(bytes); // its position is at the end
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
    }

    static long rawFont(ByteBuffer bytes, int weight, int italic) {
        return RawFont.Builder.nativeBuild(
                RawFont.Builder.nativeInitBuilder(), bytes, weight, italic, 0);
    }

    static long family(long... rawFonts) {
        long builder = FontFamily.Builder.nativeInitBuilder();
        for (long rawFont : rawFonts) {
            FontFamily.Builder.nativeAddRawFont(builder, rawFont);
        }
        return FontFamily.Builder.nativeBuild(builder, null, 0, false);
    }

    static Font fontOf(long... families) {
        return new Font(FontManager.nativeCreateFontByArray(families, "", Font.REGULAR, 0));
    }

    /** Red, of size 20, for many lines. */
    static Paint paintOf(Font font) {
        Paint paint = new Paint();
        paint.setFont(font);
        paint.setTextSize(20);
        paint.setColor(RED);
        paint.setMultipleLine(true);
        return paint;
    }

    /** An A is 10 wide. */
    static Paint boxPaint() {
        long raw = keep(new RawFont(rawFont(boxBytes(), Font.REGULAR, 0)));
        return paintOf(fontOf(keep(new FontFamily(family(raw)))));
    }
}
