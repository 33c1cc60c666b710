package kivo.qor.render;

import java.util.function.LongConsumer;
import kivo.qor.utils.Matrix;
import kivo.qor.utils.NativeObject;

/**
 * The base of gradients and pictures that a paint draws with in place of a colour. Set it with `Paint.setShader`. The
 * tile modes say what lies beyond the edge.
 *
 * <p>No shader makes a linear gradient. To fill a shape with one, see {@link Canvas#drawGradient}. For anything else,
 * take a `RadialShader` whose centre is far away. This one leads from the top to the bottom of 300 x 300 pixels:
 *
 * <pre>
 * new RadialShader(new Point(150, -30000), 30300, new float[] {30000f / 30300, 1}, colors, Shader.CLAMP)
 * </pre>
 */
public abstract class Shader extends NativeObject {
    /** A tile mode: the last colour goes on. */
    public static final int CLAMP = 0;
    /** A tile mode: the gradient or picture begins again. */
    public static final int REPEAT = 1;
    /** A tile mode: the mirror image follows. */
    public static final int MIRROR = 2;
    /** A tile mode: nothing is drawn. */
    public static final int EMPTY = 3;

    Shader(long handle, LongConsumer release) {
        super(handle, release);
    }

    /**
     * Transforms the shader by a matrix, in addition to earlier calls. A paint that has it already needs another
     * `setShader`.
     */
    public void transform(Matrix matrix) {
        nativeSetShaderMatrix(handle, matrix.getHandle());
        keepAlive(matrix);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native void nativeSetShaderMatrix(long handle, long matrix);
    /** Despite its name, removes no transformation: the shader stays as it is. */
    static native void nativeResetShaderMatrix(long handle);
}
