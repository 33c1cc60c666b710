package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.utils.NativeObject;

/**
 * A short text on a background, in an upper corner of one component. Set its size, and pass it to
 * `Component.setCornerMark`. Use it on the UI thread.
 */
public class CornerMark extends NativeObject {
    /** Kept alive here: the engine holds only its address. */
    private Element element;

    /** Creates a mark without a text. It has no size until you set one. */
    public CornerMark() {
        super(nativeGetCornerMarkHandle(), CornerMarkCleaner::nativeCornerMarkRelease);
    }

    /** Sets the text, its colour, and the height of its letters in pixels. */
    public void setText(String text, int color, int size) {
        nativeSetText(handle, text);
        nativeSetTextColor(handle, color);
        nativeSetTextSize(handle, size);
    }

    /** {@return the text} */
    public String getText() {
        return nativeGetText(handle);
    }

    /** {@return the height of the letters in pixels} */
    public int getTextSize() {
        return nativeGetTextSize(handle);
    }

    /** Sets width and height in pixels. By default both are 0, and the mark does not show. */
    public void setSize(int width, int height) {
        nativeSetWidth(handle, width);
        nativeSetHeight(handle, height);
    }

    /** {@return the width in pixels} */
    public int getWidth() {
        return nativeGetWidth(handle);
    }

    /** {@return the height in pixels} */
    public int getHeight() {
        return nativeGetHeight(handle);
    }

    /** Sets the background. Null removes it. */
    public void setElement(Element element) {
        nativeSetElement(handle, handleOf(element));
        this.element = element;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetCornerMarkHandle();
    native void nativeSetText(long handle, String text);
    native String nativeGetText(long handle);
    native void nativeSetElement(long handle, long element);
    native void nativeSetWidth(long handle, int width);
    native int nativeGetWidth(long handle);
    native void nativeSetHeight(long handle, int height);
    native int nativeGetHeight(long handle);
    native void nativeSetTextSize(long handle, int size);
    native int nativeGetTextSize(long handle);
    native void nativeSetTextColor(long handle, int argb);

    static final class CornerMarkCleaner {
        /** Can be called from any thread. The mark is destroyed on the UI thread. */
        static native void nativeCornerMarkRelease(long handle);
    }
}
