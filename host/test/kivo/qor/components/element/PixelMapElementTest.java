package kivo.qor.components.element;

import static kivo.qor.components.element.Elements.*;
import static kivo.qor.components.element.PixelMapElement.*;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertTrue;

import java.io.ByteArrayInputStream;
import java.io.InputStream;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.function.Supplier;
import kivo.media.image.PixelMap;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TestRule;

public class PixelMapElementTest {
    @Rule public final TestRule onUiThread = ON_UI_THREAD;

    /** Width and height of `imageFile`. */
    private static final int SIDE = 64;

    /**
     * Returns a blue BMP file with a red pixel in its last bytes. The file is slightly larger than three of the buffers
     * into which the engine reads a stream.
     */
    private static byte[] imageFile() {
        final int headers = 54;  // bytes
        ByteBuffer file = ByteBuffer.allocate(headers + 3 * SIDE * SIDE).order(ByteOrder.LITTLE_ENDIAN);
        // The signature, the size of the file, four unused bytes, and where the pixels begin.
        file.put((byte) 'B').put((byte) 'M').putInt(file.capacity()).putInt(0).putInt(headers);
        // The size of the second header, the width, the height, one plane, and 24 bits for each pixel.
        file.putInt(40).putInt(SIDE).putInt(SIDE).putShort((short) 1).putShort((short) 24);
        file.position(headers);
        // The pixels have blue, green and red.
        while (file.remaining() > 3) {
            file.put(new byte[] {-1, 0, 0});
        }
        return file.put(new byte[] {0, 0, -1}).array();
    }

    @Test
    public void decodedPixelMapOutlivesTheElement() {
        long h = nativeGetPixelMapElementHandleByResource(
                new ByteArrayInputStream(imageFile()), /*decodeNow=*/true);
        PixelMap pixelMap = nativeCreatePixelMapObject(h);
        Element.ElementCleaner.nativeElementRelease(h);

        int[] pixels = pixelMap.getPixels();
        // A BMP file begins with the lowest row, so the red pixel is at the end of the highest.
        assertEquals(List.of(SIDE * SIDE, BLUE, RED),
                List.of(pixels.length, pixels[0], pixels[SIDE - 1]));
    }

    @Test
    public void undecodedStreamHasSizeButNoPixelMap() {
        long h = new PixelMapElement(new ByteArrayInputStream(imageFile()), /*decodeNow=*/false).getHandle();
        assertEquals(List.of("PixelMap is null, empty jobject is returned"),
                EngineLog.errorsOf(() -> assertNull(nativeCreatePixelMapObject(h))));
        assertEquals(SIDE, nativeGetOptimalWidth(h));
    }

    @Test
    public void failingStreamGivesNoImage() {
        // After the whole image, `read` should return -1. These streams return more bytes than the engine's buffer has,
        // or a number that means nothing, or throw an exception.
        List<Supplier<Integer>> wrongEnds = List.of(() -> 4097, () -> -2, () -> {
            throw new IllegalStateException("expected by the test");
        });
        for (Supplier<Integer> wrongEnd : wrongEnds) {
            InputStream stream = new ByteArrayInputStream(imageFile()) {
                @Override
                public int read(byte[] buffer) {
                    return available() > 0 ? read(buffer, 0, buffer.length) : wrongEnd.get();
                }
            };
            assertEquals(0, centerColorOf(new PixelMapElement(stream, /*decodeNow=*/true)));
        }
        assertEquals(0, centerColorOf(new PixelMapElement(/*stream=*/null, /*decodeNow=*/true)));
    }

    @Test
    public void newPixelMapDoesNotInvalidateTheElement() {
        PixelMapElement element = new PixelMapElement(pixelMap(4, 4, RED));
        long h = element.getHandle();
        assertEquals(RED, centerColorOf(element));
        List<Element> changes = new ArrayList<>();
        element.mOnChangeListener = changes::add;
        element.nativeSetCallback(h, element.mOnChangeListener);
        nativeSetPixelMap(h, pixelMap(2, 2, BLUE));
        nativeSetPixelMap(h, null);  // changes nothing
        nativeSetPixelMap(h, new PixelMap(0, 0));  // changes nothing: it has no pixels
        assertEquals(0, changes.size());

        nativeSetScaledSize(h, 5, 6);  // invalidates the element, which then shows the blue picture
        assertEquals(1, changes.size());
        assertEquals(BLUE, draw(element).at(2, 2));
    }

    /** The settings after `changeSettings`. */
    private static final List<Object> CHANGED = List.of(false, true, 1, 2, 5, 6, -7);

    private static void changeSettings(long h) {
        nativeSetFilterPixelMap(h, false);
        nativeSetAntiAlias(h, true);
        nativeSetTileMode(h, /*horizontal=*/1, /*vertical=*/2);
        nativeSetScaledSize(h, /*width=*/5, /*height=*/6);
        nativeSetAlignment(h, -7);
    }

    private static List<Object> settings(long h) {
        return List.of(nativeGetFilterPixelMap(h), nativeIsAntiAlias(h),
                nativeGetHorizontalTileMode(h), nativeGetVerticalTileMode(h), nativeGetScaledWidth(h),
                nativeGetScaledHeight(h), nativeGetAlignment(h));
    }

    @Test
    public void settingsReadBackThroughSharedProperties() {
        PixelMapElement first = new PixelMapElement((PixelMap) null);
        PixelMapElement sharing = new PixelMapElement((PixelMap) null);
        sharing.setSharedProps(new PixelMapElementSharedProps(first, /*source=*/null));

        changeSettings(first.getHandle());
        assertEquals(CHANGED, settings(sharing.getHandle()));

        nativeSetHorizontalTileMode(first.getHandle(), 0);
        nativeSetVerticalTileMode(first.getHandle(), 3);
        assertEquals(0, nativeGetHorizontalTileMode(sharing.getHandle()));
        assertEquals(3, nativeGetVerticalTileMode(sharing.getHandle()));
    }

    /** Creates default properties: the native does so if it gets neither properties nor an element. */
    private static long newDefaults() {
        return PixelMapElementSharedProps.nativeGetPixelMapElementPropsHandle(
                /*props=*/0, /*element=*/0, /*copy=*/true);
    }

    @Test
    public void propertiesWithoutAnElementAreReturnedAsTheyAre() {
        long defaults = newDefaults();
        assertEquals(defaults, PixelMapElementSharedProps.nativeGetPixelMapElementPropsHandle(
                defaults, /*element=*/0, /*copy=*/true));
        Element.SharedProps.SharedPropsCleaner.nativeRelease(defaults);
    }

    @Test
    public void newPropertiesBringTheDefaultsBack() {
        long defaults = newDefaults();
        PixelMapElement element = new PixelMapElement((PixelMap) null);
        long h = element.getHandle();
        changeSettings(h);
        nativeBindPixelMapElementProps(h, defaults);
        // The defaults: no tiling (-1), no scaled size, and the alignment that fills the element (0x77).
        assertEquals(List.of(true, false, -1, -1, 0, 0, 0x77), settings(h));
        Element.SharedProps.SharedPropsCleaner.nativeRelease(defaults);
    }

    @Test
    public void latticeNeedsTheLengthInItsHeader() {
        FlexElement flex = new FlexElement(pixelMap(4, 4, GREEN));
        FlexElement sharing = new FlexElement(null);
        sharing.setSharedProps(new FlexElement.FlexElementSharedProps(flex, /*source=*/null));
        long h = flex.getHandle();
        ByteBuffer lattice = ByteBuffer.allocate(48).order(ByteOrder.LITTLE_ENDIAN);
        // The header has 32 bytes. It counts two x divisions, two y divisions and no colours, and says where each list
        // begins: at 32, 40 and 48.
        lattice.put(new byte[] {0, 2, 2, 0}).putInt(32).putInt(40).position(28);
        lattice.putInt(48);
        lattice.putInt(1).putInt(3);  // the x divisions
        lattice.putInt(1).putInt(3);  // the y divisions

        assertTrue(FlexElement.nativeSetLattice(h, lattice.array()));
        for (int length : new int[] {0, 31, 44}) {  // empty, shorter than the header, one y division short
            assertFalse(FlexElement.nativeSetLattice(h, Arrays.copyOf(lattice.array(), length)));
        }
        assertArrayEquals(lattice.array(), FlexElement.nativeGetLattice(sharing.getHandle()));
        assertEquals(GREEN, centerColorOf(flex));

        assertTrue(FlexElement.nativeSetLattice(h, null));  // removes the lattice
        assertNull(FlexElement.nativeGetLattice(h));
    }

    @Test
    public void latticeKeepsTheFrameThin() {
        PixelMap frame = pixelMap(3, 3, GREEN);
        int[] pixels = frame.getPixels();
        pixels[4] = RED;  // the middle
        frame.setPixels(pixels);
        FlexElement flex = new FlexElement(frame);
        assertEquals(GREEN, draw(flex).at(1, 1));

        flex.setLattice(new int[] {1, 2}, new int[] {1, 2});
        Pixels drawn = draw(flex);
        assertEquals(List.of(GREEN, RED, RED, GREEN),
                List.of(drawn.at(0, 0), drawn.at(1, 1), drawn.at(SIZE - 2, SIZE - 2), drawn.at(SIZE - 1, SIZE - 1)));
    }

    @Test
    public void handleZeroChangesNothing() {
        String path = "Java_kivo_qor_components_element_";
        ZeroHandles check = ZeroHandles.of(PixelMapElement.class)
                .except("nativeGetPixelMapElementPropsHandle")  // creates properties for 0
                .except("nativeBindPixelMapElementProps")  // logs two errors, see below
                .expectResult(-1, "nativeGetHorizontalTileMode", "nativeGetVerticalTileMode")
                .expectLog("element ptr is null, failed to create PixelMap object",
                        "nativeCreatePixelMapObject");
        // Natives, without the prefix, and the ends of the errors that they log.
        String[][] failures = {
            {"SetPixelMap", "set PixelMap"}, {"SetScaledSize", "set ScaledSize"},
            {"SetFilterPixelMap", "set FilterBitmap"}, {"GetFilterPixelMap", "get FilterBitmap"},
            {"SetAntiAlias", "set AntiAlias"}, {"IsAntiAlias", "get AntiAlias"},
            {"SetAlignment", "set alignment"}, {"GetAlignment", "get alignment"},
            {"SetTileMode", "set TileMode"}, {"SetHorizontalTileMode", "set horizontal TileMode"},
            {"SetVerticalTileMode", "set vertical TileMode"},
            {"GetHorizontalTileMode", "get horizontal TileMode"},
            {"GetVerticalTileMode", "get vertical TileMode"},
        };
        for (String[] failure : failures) {
            check.expectLog("element ptr is null, fail to " + failure[1], "native" + failure[0]);
        }
        check.assertAllAreSilent();
        assertEquals(
                List.of("JNI nativeBindPixelMapElementProps", "JNI bind pixelmap element is null "
                        + path + "PixelMapElement_nativeBindPixelMapElementProps"),
                EngineLog.errorsOf(() -> nativeBindPixelMapElementProps(0, 0)));

        ZeroHandles.of(FlexElement.class).except("nativeGetFlexElementPropsHandle")
                .expectLog(path + "FlexElement_nativeSetLattice element is null", "nativeSetLattice")
                .expectLog(path + "FlexElement_nativeGetLattice element is null", "nativeGetLattice")
                .assertAllLog(
                        path + "FlexElement_nativeBindFlexElementProps bind flex element is null");
    }
}
