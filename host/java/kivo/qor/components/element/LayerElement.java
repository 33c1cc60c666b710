package kivo.qor.components.element;

import java.util.ArrayList;
import java.util.List;

/**
 * Several elements on top of each other; the first is at the bottom. Each can have its own size, alignment and free
 * space.
 *
 * <p>`setBounds` of a LayerElement does not set the size of a thumb or of a button element. Call it on the first
 * element inside.
 */
public class LayerElement extends Element {
    /** For `setPaddingMode`: each element lies within the paddings of those below it. */
    public static final int PADDING_NESTED = 0;
    /** For `setPaddingMode`: on each side, only the largest padding counts. */
    public static final int PADDING_LARGEST = 1;

    /** Creates it without layers. */
    public LayerElement() {
        super(nativeGetLayerElementHandle());
        setSharedProps(new LayerSharedProps());
    }

    /** Creates it with these elements. */
    public LayerElement(Element... elements) {
        this();
        for (Element element : elements) {
            addElement(element);
        }
    }

    /** Uses these properties and their layers. Several elements can share them. */
    public final void setSharedProps(LayerSharedProps props) {
        props.layers.forEach(this::checkPart);
        nativeSetSharedProps(handle, props.getHandle());
        keepAlive();
        mProps = props;
    }

    /** Adds an element on top of the others. Returns its index, or -1 for null. */
    public int addElement(Element element) {
        checkPart(element);
        int index = kept(nativeAddElement(handle, handleOf(element)));
        if (index >= 0) {
            getLayers().add(element);
        }
        return index;
    }

    /**
     * Puts another element in place of the one with this index. Its size, alignment and free space are the default
     * ones. Returns false if there is no element with this index.
     */
    public boolean replaceElement(int index, Element element) {
        checkPart(element);
        boolean isReplaced = kept(nativeReplaceElement(handle, element.getHandle(), index)) >= 0;
        if (isReplaced) {
            getLayers().set(index, element);
        }
        return isReplaced;
    }

    /** {@return the element with this index} */
    public Element getElement(int index) {
        return getLayers().get(index);
    }

    /** {@return the number of elements} */
    public int getElementCount() {
        return getLayers().size();
    }

    /**
     * Sets the size of the element with this index, in pixels. With -1, the default, it takes all the space that there
     * is.
     */
    public void setElementSize(int index, int width, int height) {
        nativeSetElementSize(handle, index, width, height);
        keepAlive();
    }

    /** {@return the width that `setElementSize` sets} */
    public int getElementWidth(int index) {
        return kept(nativeGetElementWidth(handle, index));
    }

    /** {@return the height that `setElementSize` sets} */
    public int getElementHeight(int index) {
        return kept(nativeGetElementHeight(handle, index));
    }

    /**
     * Sets where the element with this index stands: a horizontal and a vertical constant of {@link
     * kivo.qor.components.Alignment}, joined with `|`.
     */
    public void setElementAlignment(int index, int alignment) {
        nativeSetElementAlignment(handle, index, alignment);
        keepAlive();
    }

    /** {@return what `setElementAlignment` sets} */
    public int getElementAlignment(int index) {
        return kept(nativeGetElementAlignment(handle, index));
    }

    /** Sets the free space around the element with this index, in pixels. */
    public void setElementInlay(int index, int left, int top, int right, int bottom) {
        nativeSetElementInlay(handle, index, left, top, right, bottom);
        keepAlive();
    }

    /** {@return the left, top, right and bottom space that `setElementInlay` sets} */
    public int[] getElementInlay(int index) {
        int[] inlay = {nativeGetElementInlayLeft(handle, index), nativeGetElementInlayTop(handle, index),
            nativeGetElementInlayRight(handle, index), nativeGetElementInlayBottom(handle, index)};
        return kept(inlay);
    }

    /** Like `setElementInlay`. Start and end follow the layout direction. */
    public void setElementInlayRelative(int index, int start, int top, int end, int bottom) {
        nativeSetElementInlayRtl(handle, index, start, top, end, bottom);
        keepAlive();
    }

    /**
     * Sets the padding in pixels, by default 0. A component with this background has at least this padding. In place of
     * a negative one, the paddings of the elements count.
     */
    public void setPadding(int left, int top, int right, int bottom) {
        nativeSetPadding(handle, left, top, right, bottom);
        keepAlive();
    }

    /** Like `setPadding`. Start and end follow the layout direction. */
    public void setPaddingRelative(int start, int top, int end, int bottom) {
        nativeSetPaddingRtl(handle, start, top, end, bottom);
        keepAlive();
    }

    /** Sets how the paddings of the elements add up: PADDING_NESTED or PADDING_LARGEST, the default. */
    public void setPaddingMode(int mode) {
        nativeSetPaddingMode(handle, mode);
        keepAlive();
    }

    /** {@return what `setPaddingMode` sets} */
    public int getPaddingMode() {
        return kept(nativeGetPaddingMode(handle));
    }

    private List<Element> getLayers() {
        return ((LayerSharedProps) mProps).layers;
    }

    @Override
    final List<Element> getParts() {
        return getLayers();
    }

    /** An element with the same properties has the same layers. */
    @Override
    final boolean contains(Element element) {
        return element instanceof LayerElement other && other.mProps == mProps || super.contains(element);
    }

    @Override
    Element copyIfStateful() {
        List<Element> layers = getLayers();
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
        keepAlive();
        return copy;
    }

    /** The layers of a LayerElement, with their settings. */
    public static final class LayerSharedProps extends SharedProps {
        /** The elements of the layers, kept alive here: the engine holds only their addresses. */
        private final List<Element> layers = new ArrayList<>();

        /** Creates properties without layers. */
        public LayerSharedProps() {
            super(nativeGetNativePropsHandle());
        }
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetLayerElementHandle();
    static native void nativeAddElements(long handle, long[] elements);
    static native int nativeReplaceElement(long handle, long element, int index);
    static native int nativeAddElement(long handle, long element);
    static native boolean nativeSetElementSize(long handle, int index, int width, int height);
    static native boolean nativeSetElementWidth(long handle, int index, int width);
    static native boolean nativeSetElementHeight(long handle, int index, int height);
    static native int nativeGetElementWidth(long handle, int index);
    static native int nativeGetElementHeight(long handle, int index);
    static native boolean nativeSetElementAlignment(long handle, int index, int gravity);
    static native int nativeGetElementAlignment(long handle, int index);
    static native boolean nativeSetElementInlay(long handle, int index, int left, int top, int right,
            int bottom);
    static native boolean nativeSetElementInlayRtl(long handle, int index, int start, int top, int end,
            int bottom);
    static native int nativeGetElementInlayLeft(long handle, int index);
    static native int nativeGetElementInlayTop(long handle, int index);
    static native int nativeGetElementInlayRight(long handle, int index);
    static native int nativeGetElementInlayBottom(long handle, int index);
    static native int nativeGetElementInlayStart(long handle, int index);
    static native int nativeGetElementInlayEnd(long handle, int index);
    static native void nativeSetPaddingMode(long handle, int mode);
    static native int nativeGetPaddingMode(long handle);
    static native void nativeSetPadding(long handle, int left, int top, int right, int bottom);
    static native void nativeSetPaddingRtl(long handle, int start, int top, int end, int bottom);
    static native int nativeGetPaddingLeft(long handle);
    static native int nativeGetPaddingTop(long handle);
    static native int nativeGetPaddingRight(long handle);
    static native int nativeGetPaddingBottom(long handle);
    static native int nativeGetPaddingStart(long handle);
    static native int nativeGetPaddingEnd(long handle);
    static native void nativeSetSharedProps(long handle, long props);
    static native long nativeGetNativePropsHandle();
    static native void nativeCloneNativeProps(long destination, long source);
    static native void nativeCloneItemNativeProps(long destination, long source, int index);
}
