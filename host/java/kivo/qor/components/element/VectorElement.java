package kivo.qor.components.element;

/** A tree of groups and paths, described in a viewport and drawn at any size. */
public class VectorElement extends Element {
    /** One path of an element, for an animator. */
    public record PathNode(VectorElement element, long handle) {}

    public VectorElement(int viewportWidth, int viewportHeight, int width, int height) {
        super(nativeGetVectorElementHandle());
        nativeSetElementSize(handle, viewportWidth, viewportHeight, width, height);
    }

    /** Over the earlier ones, with round caps and joins. Colour 0 leaves its part out. */
    public PathNode addPath(String data, int fillColor, int strokeColor, float strokeWidth) {
        long path = VFullPath.nativeGetFullPathHandle(handle, 0);
        nativeSetPathDataString(path, data, data.length());
        nativeUpdateFullPathProperties(
                path, strokeColor, fillColor, strokeWidth, 1, 1, 0, 1, 0, 4, 1, 1, 0);
        return new PathNode(this, path);
    }

    /** Replaces the element's properties by `props`, which several elements can share. */
    public void setSharedProps(VectorSharedProps props) {
        nativeBindVectorSharedProps(handle, props.getHandle());
        mProps = props;
    }

    public static native long nativeGetVectorElementHandle();
    public static native void nativeSetElementSize(
            long handle, int viewportWidth, int viewportHeight, int width, int height);
    public static native void nativeSetAntiAlias(long handle, boolean antiAlias);
    /** {@return what {@link #nativeSetAntiAlias} sets} */
    public static native boolean nativeGetAntiAlias(long handle);
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindVectorSharedProps(long handle, long props);

    // Nodes. They end with the properties that hold their tree. -----------------------------------

    /** The first `length` characters, in the style of SVG. Faulty ones change nothing. */
    public static native void nativeSetPathDataString(long node, String text, int length);
    /** Caps and joins run from 0 to 2, fill types from 0 to 3; any other counts as 0. */
    public static native void nativeUpdateFullPathProperties(
            long node, int strokeColor, int fillColor, float strokeWidth, float strokeAlpha,
            float fillAlpha, float trimStart, float trimEnd, float trimOffset, float miterLimit,
            int cap, int join, int fillType);
    /** A gradient is copied, without its matrix. Any other shader, and 0, removes it. */
    public static native void nativeUpdateFullPathFillGradient(long node, long shader);
    public static native void nativeUpdateFullPathStrokeGradient(long node, long shader);
    /** Exactly rotation, pivot x and y, scale x and y, translation x and y. */
    public static native void nativeUpdateGroupListProperties(long node, float[] properties);

    // Each appends a new node to the group `parent`, or for 0 to the root.

    public static final class VGroup {
        public static native long nativeGetGroupHandle(long handle, long parent);
    }

    public static final class VFullPath {
        public static native long nativeGetFullPathHandle(long handle, long parent);
    }

    public static final class VClipPath {
        public static native long nativeGetClipPathHandle(long handle, long parent);
    }

    public static final class VectorSharedProps extends SharedProps {
        /** A copy of `source`, or for null the defaults. The element uses them from now on. */
        public VectorSharedProps(VectorElement element, VectorSharedProps source) {
            super(nativeGetNativeVectorSharedPropsHandle(handleOf(source), element.handle, true));
            element.mProps = this;
        }

        public static native long nativeGetNativeVectorSharedPropsHandle(
                long props, long element, boolean copy);
    }
}
