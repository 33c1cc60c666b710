package kivo.qor.text.richstyles;

import kivo.qor.utils.NativeObject;

/** What rich texts apply to a range. It ends on the UI thread. Colours are ARGB. */
public abstract class RichStyle extends NativeObject {
    private static final int PARAGRAPH = 0x10000;

    /** Takes over a native style. */
    protected RichStyle(long handle) {
        super(handle, RichStyleCleaner::nativeRichStyleRelease);
    }

    /** Whether it covers no less than a paragraph. */
    public boolean isForParagraphs() {
        return (nativeGetCapability(handle) & PARAGRAPH) != 0;
    }

    public static native int nativeGetRichStyleTypeId(long handle);
    /** A mask of what it can do. */
    public static native int nativeGetCapability(long handle);

    static final class RichStyleCleaner {
        static native void nativeRichStyleRelease(long handle);
    }
}
