package kivo.qor.components.element;

import java.util.ArrayList;
import java.util.List;

/** A stack of elements, the first at the bottom, each with its own size, gravity and inlays. */
public class LayerElement extends Element {
    public LayerElement() {
        super(nativeGetLayerElementHandle());
        setSharedProps(new LayerSharedProps());
    }

    /** Replaces the element's layers and properties by `props`, which several elements can share. */
    public final void setSharedProps(LayerSharedProps props) {
        nativeSetSharedProps(handle, props.getHandle());
        mProps = props;
    }

    /** Returns the index of the layer, or -1. */
    public int addElement(Element element) {
        int index = nativeAddElement(handle, handleOf(element));
        if (index >= 0) {
            ((LayerSharedProps) mProps).mLayers.add(element);
        }
        return index;
    }

    @Override
    Element copyIfStateful() {
        List<Element> layers = ((LayerSharedProps) mProps).mLayers;
        List<Element> own = layers.stream().map(Element::copyIfStateful).toList();
        if (own.equals(layers)) {
            return this;
        }
        LayerElement copy = new LayerElement();
        nativeCloneNativeProps(copy.mProps.getHandle(), mProps.getHandle());
        for (int i = 0; i < own.size(); ++i) {
            copy.addElement(own.get(i));
            nativeCloneItemNativeProps(copy.mProps.getHandle(), mProps.getHandle(), i);
        }
        return copy;
    }

    public static native long nativeGetLayerElementHandle();

    // Layers. A bad index returns false or -1. -------------------------------------------

    public static native void nativeAddElements(long handle, long[] elements);
    public static native int nativeReplaceElement(long handle, long element, int index);
    /** Implements {@link #addElement}. */
    public static native int nativeAddElement(long handle, long element);
    public static native boolean nativeSetElementSize(
            long handle, int index, int width, int height);
    public static native boolean nativeSetElementWidth(long handle, int index, int width);
    public static native boolean nativeSetElementHeight(long handle, int index, int height);
    /** {@return what {@link #nativeSetElementWidth} sets} */
    public static native int nativeGetElementWidth(long handle, int index);
    /** {@return what {@link #nativeSetElementHeight} sets} */
    public static native int nativeGetElementHeight(long handle, int index);
    public static native boolean nativeSetElementAlignment(long handle, int index, int gravity);
    /** {@return what {@link #nativeSetElementAlignment} sets} */
    public static native int nativeGetElementAlignment(long handle, int index);
    public static native boolean nativeSetElementInlay(
            long handle, int index, int left, int top, int right, int bottom);
    public static native boolean nativeSetElementInlayRtl(
            long handle, int index, int start, int top, int end, int bottom);
    public static native int nativeGetElementInlayLeft(long handle, int index);
    public static native int nativeGetElementInlayTop(long handle, int index);
    public static native int nativeGetElementInlayRight(long handle, int index);
    public static native int nativeGetElementInlayBottom(long handle, int index);
    public static native int nativeGetElementInlayStart(long handle, int index);
    public static native int nativeGetElementInlayEnd(long handle, int index);

    // Padding. ------------------------------------------------------------------------------------

    /** 0: each layer stands within the paddings of those below; 1: the largest one counts. */
    public static native void nativeSetPaddingMode(long handle, int mode);
    /** {@return what {@link #nativeSetPaddingMode} sets} */
    public static native int nativeGetPaddingMode(long handle);
    public static native void nativeSetPadding(
            long handle, int left, int top, int right, int bottom);
    public static native void nativeSetPaddingRtl(
            long handle, int start, int top, int end, int bottom);
    public static native int nativeGetPaddingLeft(long handle);
    public static native int nativeGetPaddingTop(long handle);
    public static native int nativeGetPaddingRight(long handle);
    public static native int nativeGetPaddingBottom(long handle);
    public static native int nativeGetPaddingStart(long handle);
    public static native int nativeGetPaddingEnd(long handle);

    // Shared properties. --------------------------------------------------------------------------

    /** Implements {@link #setSharedProps}. */
    public static native void nativeSetSharedProps(long handle, long props);
    public static native long nativeGetNativePropsHandle();
    /** The paddings and the mirror flag; the destination is left without layers. */
    public static native void nativeCloneNativeProps(long destination, long source);
    /** All of one layer but its element. */
    public static native void nativeCloneItemNativeProps(long destination, long source, int index);

    /** The layers belong to them. */
    public static final class LayerSharedProps extends SharedProps {
        /** Kept alive here: the engine holds only their addresses. */
        private final List<Element> mLayers = new ArrayList<>();

        public LayerSharedProps() {
            super(nativeGetNativePropsHandle());
        }
    }
}
