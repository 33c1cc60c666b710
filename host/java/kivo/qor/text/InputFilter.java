package kivo.qor.text;

import kivo.qor.utils.NativeObject;

/** The base of filters for what the user types. Add one with `Text.addInputFilter`. */
public abstract class InputFilter extends NativeObject {
    /** Takes over a native filter. */
    InputFilter(long handle) {
        super(handle, InputFilterCleaner::nativeFilterRelease);
    }

    static final class InputFilterCleaner {
        static native void nativeFilterRelease(long handle);
    }
}
