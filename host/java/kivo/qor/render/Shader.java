package kivo.qor.render;

import java.util.function.LongConsumer;
import kivo.qor.utils.NativeObject;

/**
 * The base of gradients and pictures that a paint draws with in place of a colour. Set it with `Paint.setShader`. Tile
 * modes say what lies beyond the edge: 0 the last colour, 1 the same again, 2 its mirror image, 3 nothing.
 *
 * <p>No shader makes a linear gradient. In a draw task, draw a `ShapeElement` of two colours with `Canvas.drawElement`
 * instead. Into a `PixelMap`, draw with a `RadialShader` whose centre is far away. This one leads from the top to the
 * bottom of 300 x 300 pixels:
 *
 * <pre>
 * new RadialShader(new Point(150, -30000), 30300, new float[] {30000f / 30300, 1}, colors, 0)
 * </pre>
 */
public abstract class Shader extends NativeObject {
    Shader(long handle, LongConsumer release) {
        super(handle, release);
    }

    /**
     * Transforms the shader by a matrix, in addition to earlier calls. A paint that has it already needs another
     * `setShader`.
     */
    public static native void nativeSetShaderMatrix(long handle, long matrix);
    /** Despite its name, removes no transformation: the shader stays as it is. */
    public static native void nativeResetShaderMatrix(long handle);
}
