package kivo.qor.text.richstyles;

import kivo.qor.components.element.Element;

/** An element, as large as its bounds, in place of its characters. */
public final class ImageRichStyle extends RichStyle {
    public static final int ALIGN_TOP = 0;
    public static final int ALIGN_CENTER = 1;
    public static final int ALIGN_BASELINE = 2;
    public static final int ALIGN_BOTTOM = 3;

    /** What the creators return without an element. */
    private static final long FAILED = -1;

    /** Kept alive here: the engine holds only its address. */
    private final Element mElement;

    public ImageRichStyle(Element element) {
        this(nativeCreateImageRichStyle(handleOf(element)), element);
    }

    public ImageRichStyle(Element element, int alignment) {
        this(nativeCreateAlignmentImageRichStyle(handleOf(element), alignment), element);
    }

    private ImageRichStyle(long handle, Element element) {
        super(handle == FAILED ? 0 : handle);
        mElement = element;
    }

    public static native long nativeCreateImageRichStyle(long element);
    public static native long nativeCreateAlignmentImageRichStyle(long element, int alignment);
    public static native int nativeGetImageAlign(long handle);
}
