package kivo.qor.components.element;

import static kivo.qor.components.element.Elements.*;
import static kivo.qor.components.element.LayerElement.*;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.util.List;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TestRule;

/** Tests LayerElement, and the elements that wrap another one. */
public class LayerElementTest {
    @Rule public final TestRule onUiThread = ON_UI_THREAD;

    @Test
    public void layersArePlacedAndReplaced() {
        LayerElement stack = new LayerElement();
        long h = stack.getHandle();
        nativeAddElements(h, new long[] {0, new ShapeElement(RED).getHandle()});  // skips the 0
        assertEquals(-1, stack.addElement(null));
        assertEquals(1, stack.addElement(new ShapeElement(GREEN)));
        assertEquals(1, nativeReplaceElement(h, new ShapeElement(BLUE).getHandle(), /*index=*/1));
        // Of the 20 x 20 pixels, this leaves x from 10 to 16 and y from 2 to 15 for the blue layer.
        assertTrue(nativeSetElementInlay(h, /*index=*/1, /*left=*/10, /*top=*/2, /*right=*/3, /*bottom=*/4));

        Pixels pixels = draw(stack);
        assertEquals(List.of(RED, BLUE, RED),
                List.of(pixels.at(5, 10), pixels.at(12, 10), pixels.at(12, 18)));
    }

    @Test
    public void replacedElementKeepsItsIndex() {
        LayerElement stack = new LayerElement(new ShapeElement(RED), new ShapeElement(GREEN));
        ShapeElement blue = new ShapeElement(BLUE);
        assertTrue(stack.replaceElement(1, blue));
        assertFalse("no such layer", stack.replaceElement(2, blue));
        assertSame(blue, stack.getElement(1));
        assertEquals(BLUE, centerColorOf(stack));
    }

    @Test
    public void layerSettingsReadBack() {
        LayerElement stack = new LayerElement();
        long h = stack.getHandle();
        int layer = stack.addElement(new ShapeElement());
        int noLayer = layer + 1;
        int alignment = 0x800005;  // at the end
        assertTrue(nativeSetElementSize(h, layer, 7, 8));
        assertFalse(nativeSetElementWidth(h, layer, -2));  // not a width: changes nothing
        assertTrue(nativeSetElementHeight(h, layer, 9));
        assertTrue(nativeSetElementAlignment(h, layer, alignment));
        assertEquals(List.of(7, 9, alignment), List.of(nativeGetElementWidth(h, layer),
                nativeGetElementHeight(h, layer), nativeGetElementAlignment(h, layer)));
        assertEquals(-1, nativeGetElementAlignment(h, noLayer));
        assertEquals(-1, nativeGetElementInlayLeft(h, -1));
    }

    @Test
    public void inlaysAndPaddingsReadBack() {
        LayerElement stack = new LayerElement();
        long h = stack.getHandle();
        int layer = stack.addElement(new ShapeElement());

        // Left, top, right and bottom.
        nativeSetElementInlay(h, layer, 1, 2, 3, 4);
        assertEquals(List.of(1, 2, 3, 4, -1, -1), inlays(h));

        // Start, top, end and bottom. The left and the right one are no longer set.
        nativeSetElementInlayRtl(h, layer, 5, 6, 7, 8);
        assertEquals(List.of(-1, 6, -1, 8, 5, 7), inlays(h));
        nativeSetPaddingRtl(h, 5, 6, 7, 8);
        assertEquals(List.of(-1, 6, -1, 8, 5, 7), paddings(h));
    }

    @Test
    public void clonedPropertiesIncludePaddingsAndSingleLayerSettings() {
        LayerElement source = new LayerElement();
        LayerElement clone = new LayerElement();
        source.addElement(new ShapeElement(RED));
        nativeSetElementInlay(source.getHandle(), /*index=*/0, 4, 3, 2, 1);
        nativeSetPadding(source.getHandle(), 1, 2, 3, 4);
        nativeSetPaddingMode(source.getHandle(), 0);

        nativeCloneNativeProps(clone.mProps.getHandle(), source.mProps.getHandle());
        // The settings of a layer are copied one layer at a time, after its element was added.
        assertEquals(0, clone.addElement(new ShapeElement(BLUE)));
        nativeCloneItemNativeProps(clone.mProps.getHandle(), source.mProps.getHandle(), /*index=*/0);

        assertEquals(List.of(1, 2, 3, 4, -1, -1), paddings(clone.getHandle()));
        assertEquals(List.of(4, 3, 2, 1, -1, -1), inlays(clone.getHandle()));
        assertEquals(0, nativeGetPaddingMode(clone.getHandle()));
    }

    @Test
    public void cropElementsWithSharedPropertiesShareTheRank() {
        int vertically = 2;
        int bottom = 0x50;
        CropElement first = new CropElement();
        var props = new CropElement.CropElementSharedProps(first, null);  // gives `first` new properties
        CropElement.nativeSetCropOrientation(first.getHandle(), vertically);
        CropElement.nativeSetAlignment(first.getHandle(), bottom);
        assertTrue(CropElement.nativeSetInitialRank(first.getHandle(), 5000));

        CropElement sharing = new CropElement();
        sharing.setSharedProps(props);
        sharing.setElement(new ShapeElement(RED));

        assertEquals(vertically, CropElement.nativeGetCropOrientation(sharing.getHandle()));
        assertEquals(bottom, CropElement.nativeGetAlignment(sharing.getHandle()));
        // The rank 5000 of 10000 shows half of the element: the lower half.
        Pixels pixels = draw(sharing);
        assertEquals(List.of(0, RED), List.of(pixels.at(10, 5), pixels.at(10, 15)));
    }

    @Test
    public void pixelAndProportionalInlaysAddUp() {
        // `sharing` gets the inlays that are set for `first`.
        InlaidElement first = new InlaidElement();
        InlaidElement sharing = new InlaidElement();
        sharing.setSharedProps(new InlaidElement.InlaidElementSharedProps(first, null));

        // Left, top, right and bottom. Negative inlays and the proportion 1 count as 0.
        InlaidElement.nativeSetInlay(first.getHandle(), new int[] {1, 2, -3, 4});
        InlaidElement.nativeSetProportionInlay(first.getHandle(),
                new float[] {0.5f, 1, -0.1f, 0.25f});
        InlaidElement.nativeSetInlay(first.getHandle(), new int[3]);  // too few values: changes nothing
        InlaidElement.nativeSetProportionInlay(first.getHandle(), null);  // changes nothing
        ShapeElement shape = new ShapeElement();
        sharing.setElement(shape);
        nativeSetBounds(sharing.getHandle(), new int[] {0, 0, 100, 100});

        assertArrayEquals(new int[] {1 + 50, 2, 100, 100 - 4 - 25}, nativeGetBounds(shape.getHandle()));
    }

    @Test
    public void handleZeroChangesNothing() {
        ZeroHandles layers = ZeroHandles.of(LayerElement.class).expectResult(1, "nativeGetPaddingMode")
                .expectResult(-1, "nativeAddElement", "nativeReplaceElement");
        for (String what : List.of("Width", "Height", "Alignment", "InlayLeft", "InlayTop",
                "InlayRight", "InlayBottom", "InlayStart", "InlayEnd")) {
            layers.expectResult(-1, "nativeGetElement" + what);
        }
        layers.assertAllAreSilent();
        for (Class<?> type : List.of(ElementWrapper.class, CropElement.class, InlaidElement.class,
                ShadowElement.class)) {
            ZeroHandles.of(type).assertAllAreSilent();
        }
    }

    /** Returns the left, top, right, bottom, start and end inlay of the first layer; -1 for one that is not set. */
    private static List<Integer> inlays(long h) {
        return List.of(nativeGetElementInlayLeft(h, 0), nativeGetElementInlayTop(h, 0),
                nativeGetElementInlayRight(h, 0), nativeGetElementInlayBottom(h, 0),
                nativeGetElementInlayStart(h, 0), nativeGetElementInlayEnd(h, 0));
    }

    /** Returns the left, top, right, bottom, start and end padding; -1 for one that is not set. */
    private static List<Integer> paddings(long h) {
        return List.of(nativeGetPaddingLeft(h), nativeGetPaddingTop(h), nativeGetPaddingRight(h),
                nativeGetPaddingBottom(h), nativeGetPaddingStart(h), nativeGetPaddingEnd(h));
    }
}
