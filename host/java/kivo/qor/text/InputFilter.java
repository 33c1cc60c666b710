package kivo.qor.text;

import kivo.qor.utils.NativeObject;

/**
 * Restricts or changes a text. Ranges are a start and an end; of a text, only its filtered range is
 * left. What is refused gives null or false. A filter ends on the UI thread.
 */
public abstract class InputFilter extends NativeObject {
    /** Takes over a native filter. */
    protected InputFilter(long handle) {
        super(handle, InputFilterCleaner::nativeFilterRelease);
    }

    static final class InputFilterCleaner {
        static native void nativeFilterRelease(long handle);
    }
}
