package kivo.qor.components.element;

import static kivo.qor.components.element.Elements.*;
import static kivo.qor.components.element.LayerElement.*;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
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
        nativeAddElements(h, new long[] {0, new ShapeElement(RED).getHandle()});
        assertEquals(-1, stack.addElement(null));
        assertEquals(1, stack.addElement(new ShapeElement(GREEN)));
        assertEquals(1, nativeReplaceElement(h, new ShapeElement(BLUE).getHandle(), 1));
        assertTrue(nativeSetElementInlay(h, 1, 10, 2, 3, 4));  // leaves x from 10 to 16 and y from 2 to 15
        Pixels pixels = draw(stack);
        assertEquals(List.of(RED, BLUE, RED),
                List.of(pixels.at(5, 10), pixels.at(12, 10), pixels.at(12, 18)));
    }

    @Test
    public void layerSettingsReadBack() {
        LayerElement stack = new LayerElement();
        long h = stack.getHandle();
        stack.addElement(new ShapeElement());
        assertTrue(nativeSetElementSize(h, 0, 7, 8));
        assertFalse(nativeSetElementWidth(h, 0, -2));
        assertTrue(nativeSetElementHeight(h, 0, 9));
        assertTrue(nativeSetElementAlignment(h, 0, 0x800005));
        assertEquals(List.of(7, 9, 0x800005, -1, -1), List.of(nativeGetElementWidth(h, 0),
                nativeGetElementHeight(h, 0), nativeGetElementAlignment(h, 0),
                nativeGetElementAlignment(h, 1), nativeGetElementInlayLeft(h, -1)));
        nativeSetElementInlay(h, 0, 1, 2, 3, 4);
        assertEquals(List.of(1, 2, 3, 4, -1, -1), inlays(h));
        nativeSetElementInlayRtl(h, 0, 5, 6, 7, 8);
        assertEquals(List.of(-1, 6, -1, 8, 5, 7), inlays(h));
        nativeSetPaddingRtl(h, 5, 6, 7, 8);
        assertEquals(List.of(-1, 6, -1, 8, 5, 7), paddings(h));
    }

    @Test
    public void clonedPropertiesIncludePaddingsAndSingleLayerSettings() {
        LayerElement source = new LayerElement();
        LayerElement clone = new LayerElement();
        source.addElement(new ShapeElement(RED));
        nativeSetElementInlay(source.getHandle(), 0, 4, 3, 2, 1);
        nativeSetPadding(source.getHandle(), 1, 2, 3, 4);
        nativeSetPaddingMode(source.getHandle(), 0);
        nativeCloneNativeProps(clone.mProps.getHandle(), source.mProps.getHandle());
        assertEquals(0, clone.addElement(new ShapeElement(BLUE)));
        nativeCloneItemNativeProps(clone.mProps.getHandle(), source.mProps.getHandle(), 0);
        assertEquals(List.of(1, 2, 3, 4, -1, -1), paddings(clone.getHandle()));
        assertEquals(List.of(4, 3, 2, 1, -1, -1), inlays(clone.getHandle()));
        assertEquals(0, nativeGetPaddingMode(clone.getHandle()));
    }

    @Test
    public void cropElementsWithSharedPropertiesShareTheRank() {
        CropElement first = new CropElement();
        var props = new CropElement.CropElementSharedProps(first, null);
        CropElement.nativeSetCropOrientation(first.getHandle(), 2);
        CropElement.nativeSetAlignment(first.getHandle(), 0x50);
        assertTrue(CropElement.nativeSetInitialRank(first.getHandle(), 5000));
        CropElement crop = new CropElement();
        crop.setSharedProps(props);
        crop.setElement(new ShapeElement(RED));
        assertEquals(2, CropElement.nativeGetCropOrientation(crop.getHandle()));
        assertEquals(0x50, CropElement.nativeGetAlignment(crop.getHandle()));
        Pixels pixels = draw(crop);
        // The rank 5000 shows half of the height, and the alignment 0x50 the lower one.
        assertEquals(List.of(0, RED), List.of(pixels.at(10, 5), pixels.at(10, 15)));
    }

    @Test
    public void pixelAndProportionalInlaysAddUp() {
        InlaidElement first = new InlaidElement();
        var props = new InlaidElement.InlaidElementSharedProps(first, null);
        InlaidElement inlaid = new InlaidElement();
        inlaid.setSharedProps(props);
        InlaidElement.nativeSetInlay(first.getHandle(), new int[] {1, 2, -3, 4});
        InlaidElement.nativeSetProportionInlay(first.getHandle(),
                new float[] {0.5f, 1, -0.1f, 0.25f});
        InlaidElement.nativeSetInlay(first.getHandle(), new int[3]);
        InlaidElement.nativeSetProportionInlay(first.getHandle(), null);
        ShapeElement shape = new ShapeElement();
        inlaid.setElement(shape);
        nativeSetBounds(inlaid.getHandle(), new int[] {0, 0, 100, 100});
        // Negative inlays and the proportion 1 count as 0.
        assertArrayEquals(new int[] {51, 2, 100, 71}, nativeGetBounds(shape.getHandle()));
    }

    @Test
    public void handleZeroChangesNothing() {
        ZeroHandles layers = ZeroHandles.of(LayerElement.class).expectResult(1, "nativeGetPaddingMode")
                .expectResult(-1, "nativeAddElement", "nativeReplaceElement");
        for (String what : List.of("Width", "Height", "Alignment", "InlayLeft", "InlayTop",
                "InlayRight", "InlayBottom", "InlayStart", "InlayEnd")) {
            layers.expectResult(-1, "nativeGetElement" + what);
        }
        layers.assertTheRestIsSilent();
        for (Class<?> type : List.of(
                ElementWrapper.class, CropElement.class, InlaidElement.class,
                        ShadowElement.class)) {
            ZeroHandles.of(type).assertTheRestIsSilent();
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
