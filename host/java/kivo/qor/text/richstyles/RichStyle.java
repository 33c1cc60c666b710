package kivo.qor.text.richstyles;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/** The base of the styles for parts of a {@link kivo.qor.text.RichText}. Colours are ARGB. */
public abstract class RichStyle extends NativeObject {
    /** The bit of {@link #nativeGetCapability} for a style that always covers whole paragraphs. */
    private static final int PARAGRAPH = 0x10000;

    /** Takes over a native style. */
    RichStyle(long handle) {
        super(handle, RichStyleCleaner::nativeRichStyleRelease);
        CallbackHelper.add(handle, this);  // for listeners, and for RangedRichStyle
    }

    /** {@return whether the style always covers whole paragraphs, such as an alignment} */
    public boolean isForParagraphs() {
        return (kept(nativeGetCapability(handle)) & PARAGRAPH) != 0;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native int nativeGetRichStyleTypeId(long handle);
    static native int nativeGetCapability(long handle);

    static final class RichStyleCleaner {
        static native void nativeRichStyleRelease(long handle);
    }
}
