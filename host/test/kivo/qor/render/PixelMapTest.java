package kivo.qor.render;

import static kivo.qor.testkit.EngineLog.assertLogs;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertThrows;

import java.awt.image.BufferedImage;
import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.util.List;
import javax.imageio.ImageIO;
import kivo.media.image.PixelMap;
import kivo.media.image.PixelMapNatives;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Pixels;
import kivo.qor.utils.NativeLibraries;
import org.junit.BeforeClass;
import org.junit.Test;

/** Tests pixel maps, and the holders and textures that share their pixels. */
public class PixelMapTest {
    private static final int NONE = 0;
    private static final int RED = 0xFFFF0000;
    private static final int BLUE = 0xFF0000FF;
    /** The blend mode that draws on top. */
    private static final int COVER = 3;
    /** A colour type of textures. */
    private static final int BGRA = 5;
    /** An alpha type of textures. */
    private static final int PREMULTIPLIED = 2;
    /**
     * The width and height of a pixel map that is so large that its memory goes back to the system when it is freed.
     * Reading it afterwards would end the process, so the test would fail.
     */
    private static final int LARGE = 1000;

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    /**
     * A pixel map class of the host. The engine reads its handle from this field. Unlike a PixelMap, it leaves the
     * release to the test.
     */
    private static final class HostPixelMap {
        long nativeImagePixelMap;
    }

    /** Returns a pixel map that consists of one row. */
    private static PixelMap pixelMap(int... row) {
        PixelMap map = new PixelMap(row.length, 1);
        map.setPixels(row);
        return map;
    }

    /** Returns the upper left pixel of what the holder draws. */
    private static int colorOf(long holder) {
        Pixels pixels = new Pixels(1, 1);
        Pixels.HolderStandIn image = new Pixels.HolderStandIn();
        image.mNativePlatformBitmapPtr = holder;
        Paint paint = new Paint();
        Canvas.nativeDrawPixelMapHolder(pixels.canvas(), image, 0, 0, paint.getHandle());
        return pixels.at(0, 0);
    }

    private static void fill(long texture, int color) {
        Canvas canvas = new Canvas(Canvas.nativeGetTextureCanvasHandle(texture));
        Canvas.nativeDrawColor(canvas.getHandle(), color, COVER);
    }

    @Test
    public void decodeReturnsPremultipliedPixels() throws IOException {
        BufferedImage image = new BufferedImage(2, 1, BufferedImage.TYPE_INT_ARGB);
        image.setRGB(0, 0, RED);
        image.setRGB(1, 0, 0x80FFFF00);
        ByteArrayOutputStream png = new ByteArrayOutputStream();
        ImageIO.write(image, "png", png);
        PixelMap map = PixelMap.decode(png.toByteArray());
        assertArrayEquals(new int[] {RED, 0x80808000}, map.getPixels());
    }

    @Test
    public void invalidDataOrSizeGivesNoPixelMap() {
        assertNull(PixelMap.decode(null));
        assertNull(PixelMap.decode(new byte[] {(byte) 0x89, 'P', 'N', 'G'}));
        assertEquals(0, PixelMapNatives.create(0, 5));
        assertEquals(0, PixelMapNatives.create(5, -5));
        assertEquals(0, PixelMapNatives.create(Integer.MAX_VALUE, Integer.MAX_VALUE));
    }

    @Test
    public void shortArraysAreNeitherReadNorWritten() {
        PixelMap map = pixelMap(RED, RED);
        int[] shortArray = {BLUE};
        assertFalse(PixelMapNatives.readPixels(map.getHandle(), shortArray));
        assertThrows(IllegalArgumentException.class, () -> map.setPixels(shortArray));
        assertThrows(IllegalArgumentException.class, () -> map.setPixels(null));
        assertEquals(BLUE, shortArray[0]);
        assertArrayEquals(new int[] {RED, RED}, map.getPixels());
    }

    @Test
    public void holderShowsItsLatestPixelMap() {
        long holder = PixelMapHolder.nativeGetPlatformBitmapHandle(pixelMap(RED));
        PixelMapHolder.nativeUploadTexture(holder);  // has no effect on the desktop
        assertEquals(RED, colorOf(holder));
        PixelMapHolder.nativeResetPixelMap(holder, pixelMap(BLUE));
        assertEquals(BLUE, colorOf(holder));
        assertEquals(List.of("Canvas jni: pixelMapObject is null"),
                EngineLog.errorsOf(() -> PixelMapHolder.nativeResetPixelMap(holder, null)));
        assertEquals(NONE, colorOf(holder));
    }

    @Test
    public void emptyPixelMapGivesAnEmptyHolderAndTexture() {
        PixelMap emptyMap = new PixelMap(0, 0);
        assertEquals(NONE, colorOf(PixelMapHolder.nativeGetPlatformBitmapHandle(emptyMap)));
        // The texture has no pixels. Drawing into it must not end the process.
        fill(Texture.nativeGetTextureHandleWithPixelMap(emptyMap), RED);
    }

    @Test
    public void pixelMapKeepsPixelsWithoutHolderAndTexture() {
        PixelMap map = new PixelMap(LARGE, LARGE);
        PixelMapHolder.PixelMapHolderCleaner.nativePixelMapHolderRelease(
                PixelMapHolder.nativeGetPlatformBitmapHandle(map));
        Texture.TextureCleaner.nativeTextureRelease(
                Texture.nativeGetTextureHandleWithPixelMap(map));
        assertEquals(NONE, map.getPixels()[LARGE * LARGE - 1]);
    }

    @Test
    public void holderAndTextureKeepPixelsOfAReleasedPixelMap() {
        HostPixelMap hostMap = new HostPixelMap();
        hostMap.nativeImagePixelMap = PixelMapNatives.create(LARGE, LARGE);
        long holder = PixelMapHolder.nativeGetPlatformBitmapHandle(hostMap);
        long texture = Texture.nativeGetTextureHandleWithPixelMap(hostMap);
        PixelMapNatives.release(hostMap.nativeImagePixelMap);

        // What is drawn into the texture appears in the holder, because they share the pixels.
        fill(texture, RED);
        assertEquals(RED, colorOf(holder));
    }

    @Test
    public void releasedPixelMapIsEmptyButItsHolderKeepsThePixels() {
        PixelMap map = pixelMap(RED);
        long holder = PixelMapHolder.nativeGetPlatformBitmapHandle(map);
        map.release();
        map.release();  // does nothing

        assertEquals(RED, colorOf(holder));
        assertEquals(0, map.getWidth());
        assertEquals(0, map.getPixels().length);
        assertEquals(NONE, colorOf(PixelMapHolder.nativeGetPlatformBitmapHandle(map)));
    }

    @Test
    public void textureIsCopiedIntoAWiderPixelMap() {
        long texture = Texture.nativeGetTextureHandle(2, 1, BGRA, PREMULTIPLIED);
        fill(texture, BLUE);
        PixelMap map = pixelMap(RED, RED, RED);
        Texture.nativeResetPixelMap(texture, map);
        assertArrayEquals(new int[] {BLUE, BLUE, RED}, map.getPixels());
    }

    @Test
    public void unknownTypesGiveATextureWithoutPixels() {
        PixelMap map = pixelMap(RED);
        // The colour types are 1 to 6. The type 0 means "unknown".
        int[][] colorAndAlphaTypes = {{7, PREMULTIPLIED}, {-1, PREMULTIPLIED}, {0, 0}};
        for (int[] types : colorAndAlphaTypes) {
            long texture = Texture.nativeGetTextureHandle(1, 1, types[0], types[1]);
            fill(texture, BLUE);
            Texture.nativeResetPixelMap(texture, map);
            Texture.TextureCleaner.nativeTextureRelease(texture);
        }
        // Nothing was copied into the pixel map.
        assertArrayEquals(new int[] {RED}, map.getPixels());
    }

    @Test
    public void nullAndHandleZeroAreLoggedOrIgnored() {
        long texture = Texture.nativeGetTextureHandle(1, 1, BGRA, PREMULTIPLIED);
        String noPixelMap = "Texture jni: pixelMap is null";
        assertLogs(() -> Texture.nativeResetPixelMap(texture, null), noPixelMap);
        assertLogs(() -> Texture.TextureCleaner.nativeTextureRelease(
                Texture.nativeGetTextureHandleWithPixelMap(null)), noPixelMap);
        assertLogs(() -> Texture.TextureCleaner.nativeTextureRelease(0), "JNI: texture is nullptr");
        assertLogs(() -> PixelMapNatives.release(0), "PixelMap jni: pixelMap is nullptr");
        assertLogs(() -> {  // logs nothing
            Texture.nativeResetPixelMap(0, null);
            PixelMapHolder.nativeUploadTexture(0);
            PixelMapHolder.nativeResetPixelMap(0, null);
            PixelMapHolder.PixelMapHolderCleaner.nativePixelMapHolderRelease(0);
        });
    }
}
