package kivo.qor.components;

import java.util.function.ToLongFunction;
import kivo.qor.utils.NativeObject;

/**
 * A text that can be clicked. It stands in the middle of the button. A new button has no background: set one
 * with `setBackground`.
 */
public class Button extends Text {
    /** Creates a button without a text. */
    public Button() {
        this(self -> nativeGetButtonHandle());
    }

    /** For a subclass: `create` calls the native that creates the engine's object, and returns its handle. */
    Button(ToLongFunction<NativeObject> create) {
        super(create);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetButtonHandle();
}
