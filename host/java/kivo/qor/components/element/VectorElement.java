package kivo.qor.components.element;

import kivo.qor.render.Paint;
import kivo.qor.render.Path;
import kivo.qor.render.Shader;

/**
 * A drawing of paths that is sharp at any size, such as an icon. Complete it before you show it: what you add later
 * does not appear until the drawing gets another size.
 */
public class VectorElement extends Element {
    /**
     * Creates an empty drawing. The paths use the coordinates of the viewport; `width` and `height` are the element's
     * own size in pixels.
     */
    public VectorElement(int viewportWidth, int viewportHeight, int width, int height) {
        super(nativeGetVectorElementHandle());
        nativeSetElementSize(handle, viewportWidth, viewportHeight, width, height);
        keepAlive();
    }

    /**
     * Adds a path on top of the others. `data` is written as in SVG, for example `M2 12 L22 12`. Colours are ARGB; 0
     * leaves out the fill or the stroke. The stroke has round ends and corners; its width is in units of the viewport.
     */
    public PathNode addPath(String data, int fillColor, int strokeColor, float strokeWidth) {
        return getRoot().addPath(data, fillColor, strokeColor, strokeWidth);
    }

    /** Adds a group on top of the paths. */
    public VGroup addGroup() {
        return getRoot().addGroup();
    }

    /** Returns the group that holds all others. The natives take 0 for it. */
    private VGroup getRoot() {
        return new VGroup(this, mProps, /*handle=*/0);
    }

    /** Sets whether edges are smooth. On by default. */
    public void setAntiAlias(boolean enabled) {
        nativeSetAntiAlias(handle, enabled);
        keepAlive();
    }

    /** {@return whether edges are smooth} */
    public boolean isAntiAlias() {
        return kept(nativeGetAntiAlias(handle));
    }

    /** Replaces all properties of this drawing, and so its paths. Several drawings can share the properties. */
    public void setSharedProps(VectorSharedProps props) {
        nativeBindVectorSharedProps(handle, props.getHandle());
        keepAlive();
        mProps = props;
    }

    /** A path or a group of the drawing. */
    private static class Node {
        final VectorElement element;
        /** The properties that hold the native node, kept alive here; null for the element's own. */
        final SharedProps props;
        final long handle;

        Node(VectorElement element, SharedProps props, long handle) {
            this.element = element;
            this.props = props;
            this.handle = handle;
        }
    }

    /** One path of the drawing. An AnimatorVector can change its shape. */
    public static final class PathNode extends Node {
        private PathNode(VGroup parent, String data, int fillColor, int fillType, int strokeColor,
                float strokeWidth, int strokeCap, int strokeJoin) {
            super(parent.element, parent.props,
                    VFullPath.nativeGetFullPathHandle(parent.element.handle, parent.handle));
            nativeSetPathDataString(handle, data, data.length());
            nativeUpdateFullPathProperties(handle, strokeColor, fillColor, strokeWidth, /*strokeAlpha=*/1,
                    /*fillAlpha=*/1, /*trimStart=*/0, /*trimEnd=*/1, /*trimOffset=*/0, /*miterLimit=*/4, strokeCap,
                    strokeJoin, fillType);
            element.keepAlive(props);
        }

        /** {@return the drawing} */
        public VectorElement element() {
            return element;
        }

        /** {@return the address of the path in the engine, for AnimatorVector} */
        public long handle() {
            return handle;
        }

        /** Fills the path with a radial or sweep gradient. Its transformation is ignored. Null removes the gradient. */
        public void setFillGradient(Shader gradient) {
            nativeUpdateFullPathFillGradient(handle, handleOf(gradient));
            element.keepAlive(props, gradient);
        }

        /** Draws the stroke with a radial or sweep gradient, as `setFillGradient` does for the fill. */
        public void setStrokeGradient(Shader gradient) {
            nativeUpdateFullPathStrokeGradient(handle, handleOf(gradient));
            element.keepAlive(props, gradient);
        }
    }

    /** Paths that are moved, turned, scaled or clipped together. */
    public static final class VGroup extends Node {
        private VGroup(VectorElement element, SharedProps props, long handle) {
            super(element, props, handle);
        }

        /** Adds a path to the group, like the method of the drawing. */
        public PathNode addPath(String data, int fillColor, int strokeColor, float strokeWidth) {
            return addPath(data, fillColor, Path.WINDING, strokeColor, strokeWidth, Paint.CAP_ROUND, Paint.JOIN_ROUND);
        }

        /**
         * Adds a path to the group. The fill type is a constant of {@link Path}, such as EVEN_ODD. The ends and corners
         * of the stroke are a CAP and a JOIN constant of {@link Paint}.
         */
        public PathNode addPath(String data, int fillColor, int fillType, int strokeColor, float strokeWidth,
                int strokeCap, int strokeJoin) {
            return new PathNode(this, data, fillColor, fillType, strokeColor, strokeWidth, strokeCap, strokeJoin);
        }

        /** Adds a group to this one. */
        public VGroup addGroup() {
            return element.kept(new VGroup(element, props, nativeGetGroupHandle(element.handle, handle)), props);
        }

        /** Draws what is added to the group later only inside this path, which is written as in SVG. */
        public void addClipPath(String data) {
            nativeSetPathDataString(VClipPath.nativeGetClipPathHandle(element.handle, handle), data, data.length());
            element.keepAlive(props);
        }

        /**
         * Scales the group and turns it clockwise around the point `pivotX`, `pivotY`, and then moves it by `dx` and
         * `dy`. All but the angle in degrees and the factors are in units of the viewport.
         */
        public void setTransform(
                float degrees, float pivotX, float pivotY, float scaleX, float scaleY, float dx, float dy) {
            nativeUpdateGroupListProperties(handle, new float[] {degrees, pivotX, pivotY, scaleX, scaleY, dx, dy});
            element.keepAlive(props);
        }

        static native long nativeGetGroupHandle(long handle, long parent);
    }

    static final class VFullPath {
        static native long nativeGetFullPathHandle(long handle, long parent);
    }

    static final class VClipPath {
        static native long nativeGetClipPathHandle(long handle, long parent);
    }

    /** The paths of a VectorElement. */
    public static final class VectorSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public VectorSharedProps(VectorElement element, VectorSharedProps source) {
            super(nativeGetNativeVectorSharedPropsHandle(
                    handleOf(source), element.handle, /*copy=*/true));
            element.mProps = this;
        }

        static native long nativeGetNativeVectorSharedPropsHandle(long props, long element, boolean copy);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetVectorElementHandle();
    static native void nativeSetElementSize(long handle, int viewportWidth, int viewportHeight, int width,
            int height);
    static native void nativeSetAntiAlias(long handle, boolean antiAlias);
    static native boolean nativeGetAntiAlias(long handle);
    static native void nativeBindVectorSharedProps(long handle, long props);
    static native void nativeSetPathDataString(long node, String text, int length);
    static native void nativeUpdateFullPathProperties(long node, int strokeColor, int fillColor,
            float strokeWidth, float strokeAlpha, float fillAlpha, float trimStart, float trimEnd,
            float trimOffset, float miterLimit, int cap, int join, int fillType);
    static native void nativeUpdateFullPathFillGradient(long node, long shader);
    static native void nativeUpdateFullPathStrokeGradient(long node, long shader);
    static native void nativeUpdateGroupListProperties(long node, float[] properties);
}
