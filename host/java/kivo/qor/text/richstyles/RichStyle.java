package kivo.qor.text.richstyles;

import kivo.qor.utils.NativeObject;

/** The base of the styles for parts of a {@link kivo.qor.text.RichText}. Colours are ARGB. */
public abstract class RichStyle extends NativeObject {
    /** The bit of {@link #nativeGetCapability} for a style that always covers whole paragraphs. */
    private static final int PARAGRAPH = 0x10000;

    /** Takes over a native style. */
    protected RichStyle(long handle) {
        super(handle, RichStyleCleaner::nativeRichStyleRelease);
    }

    /** {@return whether the style always covers whole paragraphs, such as an alignment} */
    public boolean isForParagraphs() {
        return (nativeGetCapability(handle) & PARAGRAPH) != 0;
    }

    /** {@return the number of the style's class} */
    public static native int nativeGetRichStyleTypeId(long handle);
    /** {@return a mask that says what the style can do} */
    public static native int nativeGetCapability(long handle);

    static final class RichStyleCleaner {
        static native void nativeRichStyleRelease(long handle);
    }
}
