package kivo.qor.components;

import java.util.function.ToLongFunction;
import kivo.qor.utils.NativeObject;

/** A text that is centred, and clickable from the start. */
public class Button extends Text {
    public Button() {
        this(self -> nativeGetButtonHandle());
    }

    /** For a subclass, with its creation native. */
    protected Button(ToLongFunction<NativeObject> create) {
        super(create);
    }

    public static native long nativeGetButtonHandle();
}
