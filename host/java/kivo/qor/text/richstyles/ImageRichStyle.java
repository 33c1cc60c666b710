package kivo.qor.text.richstyles;

import kivo.qor.components.element.Element;

/**
 * Shows an element, such as a picture, in place of the characters. Call `setBounds` of the element for its size;
 * without bounds it shows nothing.
 */
public final class ImageRichStyle extends RichStyle {
    /** The element stands at the top of the line. */
    public static final int ALIGN_TOP = 0;
    /** The element stands in the middle of the line. */
    public static final int ALIGN_CENTER = 1;
    /** The element stands on the baseline. */
    public static final int ALIGN_BASELINE = 2;
    /** The element stands at the bottom of the line; the default. */
    public static final int ALIGN_BOTTOM = 3;

    /** What the creators return without an element. */
    private static final long FAILED = -1;

    /** Kept alive here: the engine holds only its address. */
    private final Element element;

    /** Shows the element at the bottom of the line. */
    public ImageRichStyle(Element element) {
        this(nativeCreateImageRichStyle(handleOf(element)), element);
    }

    /** Shows the element where one of the ALIGN constants says. */
    public ImageRichStyle(Element element, int alignment) {
        this(nativeCreateAlignmentImageRichStyle(handleOf(element), alignment), element);
    }

    private ImageRichStyle(long handle, Element element) {
        super(handle == FAILED ? 0 : handle);
        this.element = element;
    }

    /** {@return the element} */
    public Element getElement() {
        return element;
    }

    /** {@return where the element stands: one of the ALIGN constants} */
    public int getAlignment() {
        return kept(nativeGetImageAlign(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateImageRichStyle(long element);
    static native long nativeCreateAlignmentImageRichStyle(long element, int alignment);
    static native int nativeGetImageAlign(long handle);
}
