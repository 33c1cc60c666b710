package kivo.qor.components.element;

import java.util.ArrayList;
import java.util.List;

/**
 * Several elements on top of each other; the first is at the bottom. Each can have its own size, alignment and free
 * space.
 */
public class LayerElement extends Element {
    /** Creates it without layers. */
    public LayerElement() {
        super(nativeGetLayerElementHandle());
        setSharedProps(new LayerSharedProps());
    }

    /** Uses these properties and their layers. Several elements can share them. */
    public final void setSharedProps(LayerSharedProps props) {
        nativeSetSharedProps(handle, props.getHandle());
        mProps = props;
    }

    /** Adds an element on top of the others. Returns its index, or -1 for null. */
    public int addElement(Element element) {
        int index = nativeAddElement(handle, handleOf(element));
        if (index >= 0) {
            ((LayerSharedProps) mProps).layers.add(element);
        }
        return index;
    }

    /** Sets the free space around the element with this index, in pixels. */
    public void setElementInlay(int index, int left, int top, int right, int bottom) {
        nativeSetElementInlay(handle, index, left, top, right, bottom);
    }

    @Override
    Element copyIfStateful() {
        List<Element> layers = ((LayerSharedProps) mProps).layers;
        List<Element> layersOfCopy = layers.stream().map(Element::copyIfStateful).toList();
        if (layersOfCopy.equals(layers)) {  // no layer shows states
            return this;
        }
        LayerElement copy = new LayerElement();
        nativeCloneNativeProps(copy.mProps.getHandle(), mProps.getHandle());
        for (int i = 0; i < layersOfCopy.size(); ++i) {
            copy.addElement(layersOfCopy.get(i));
            nativeCloneItemNativeProps(copy.mProps.getHandle(), mProps.getHandle(), i);
        }
        return copy;
    }

    /** Creates the native element. */
    public static native long nativeGetLayerElementHandle();

    // Layers. -------------------------------------------------------------------------------------

    // For an index without a layer, these natives return false or -1.

    /** Adds several elements on top of the others. */
    public static native void nativeAddElements(long handle, long[] elements);
    /** Replaces the layer with this index by a new one with default settings. Returns the index, or -1. */
    public static native int nativeReplaceElement(long handle, long element, int index);
    /** Implements {@link #addElement}. */
    public static native int nativeAddElement(long handle, long element);
    /**
     * Sets the size of a layer in pixels. -1 takes all the space that there is. Returns false for an index that does
     * not exist.
     */
    public static native boolean nativeSetElementSize(
            long handle, int index, int width, int height);
    /** Sets the width of a layer in pixels; -1, the default, takes all the space that there is. */
    public static native boolean nativeSetElementWidth(long handle, int index, int width);
    /** Sets the height of a layer in pixels; -1, the default, takes all the space that there is. */
    public static native boolean nativeSetElementHeight(long handle, int index, int height);
    /** {@return what {@link #nativeSetElementWidth} sets} */
    public static native int nativeGetElementWidth(long handle, int index);
    /** {@return what {@link #nativeSetElementHeight} sets} */
    public static native int nativeGetElementHeight(long handle, int index);
    /**
     * Sets where a layer stands: a horizontal and a vertical constant of {@link kivo.qor.components.Alignment}, joined
     * with `|`.
     */
    public static native boolean nativeSetElementAlignment(long handle, int index, int gravity);
    /** {@return what {@link #nativeSetElementAlignment} sets} */
    public static native int nativeGetElementAlignment(long handle, int index);
    /** Implements {@link #setElementInlay}. */
    public static native boolean nativeSetElementInlay(
            long handle, int index, int left, int top, int right, int bottom);
    /** Sets the free space around a layer in pixels, with start and end in place of left and right. */
    public static native boolean nativeSetElementInlayRtl(
            long handle, int index, int start, int top, int end, int bottom);
    /** {@return the free space on the left of a layer in pixels} */
    public static native int nativeGetElementInlayLeft(long handle, int index);
    /** {@return the free space above a layer in pixels} */
    public static native int nativeGetElementInlayTop(long handle, int index);
    /** {@return the free space on the right of a layer in pixels} */
    public static native int nativeGetElementInlayRight(long handle, int index);
    /** {@return the free space below a layer in pixels} */
    public static native int nativeGetElementInlayBottom(long handle, int index);
    /** {@return the free space at the start of a layer in pixels, or -1 if it has none of its own} */
    public static native int nativeGetElementInlayStart(long handle, int index);
    /** {@return the free space at the end of a layer in pixels, or -1 if it has none of its own} */
    public static native int nativeGetElementInlayEnd(long handle, int index);

    // Padding. ------------------------------------------------------------------------------------

    /**
     * Sets how the paddings of the layers add up. 0: each layer stands within the paddings of those below. 1, the
     * default: the largest padding of each side counts.
     */
    public static native void nativeSetPaddingMode(long handle, int mode);
    /** {@return what {@link #nativeSetPaddingMode} sets} */
    public static native int nativeGetPaddingMode(long handle);
    /**
     * Sets the element's own padding in pixels, by default 0. With a negative value the paddings of the layers count.
     */
    public static native void nativeSetPadding(
            long handle, int left, int top, int right, int bottom);
    /** Sets the element's own padding in pixels, with start and end in place of left and right. */
    public static native void nativeSetPaddingRtl(
            long handle, int start, int top, int end, int bottom);
    /** {@return the left padding in pixels} */
    public static native int nativeGetPaddingLeft(long handle);
    /** {@return the top padding in pixels} */
    public static native int nativeGetPaddingTop(long handle);
    /** {@return the right padding in pixels} */
    public static native int nativeGetPaddingRight(long handle);
    /** {@return the bottom padding in pixels} */
    public static native int nativeGetPaddingBottom(long handle);
    /** {@return the start padding in pixels, or -1 if none is set} */
    public static native int nativeGetPaddingStart(long handle);
    /** {@return the end padding in pixels, or -1 if none is set} */
    public static native int nativeGetPaddingEnd(long handle);

    // Shared properties. --------------------------------------------------------------------------

    /** Implements {@link #setSharedProps}. */
    public static native void nativeSetSharedProps(long handle, long props);
    /** Creates native properties without layers. */
    public static native long nativeGetNativePropsHandle();
    /** Copies the paddings, their mode, and whether the element is mirrored. The destination loses its layers. */
    public static native void nativeCloneNativeProps(long destination, long source);
    /** Copies the settings of one layer, but not its element. */
    public static native void nativeCloneItemNativeProps(long destination, long source, int index);

    /** The layers of a LayerElement, with their settings. */
    public static final class LayerSharedProps extends SharedProps {
        /** The elements of the layers, kept alive here: the engine holds only their addresses. */
        private final List<Element> layers = new ArrayList<>();

        /** Creates properties without layers. */
        public LayerSharedProps() {
            super(nativeGetNativePropsHandle());
        }
    }
}
