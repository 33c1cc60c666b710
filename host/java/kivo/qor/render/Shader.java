package kivo.qor.render;

import java.util.function.LongConsumer;
import kivo.qor.utils.NativeObject;

/**
 * What a paint draws with in place of one colour. Tile modes tell what lies beyond: 0 the last
 * colour, 1 the same again, 2 its mirror image, 3 nothing.
 */
public abstract class Shader extends NativeObject {
    Shader(long handle, LongConsumer release) {
        super(handle, release);
    }

    /** Moves what is drawn, in addition to earlier calls. Reaches a paint when it is set again. */
    public static native void nativeSetShaderMatrix(long handle, long matrix);
    public static native void nativeResetShaderMatrix(long handle);
}
