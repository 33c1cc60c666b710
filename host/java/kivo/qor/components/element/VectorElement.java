package kivo.qor.components.element;

/** A drawing of paths that is sharp at any size, such as an icon. */
public class VectorElement extends Element {
    /** Stands for round caps and for round joins in `nativeUpdateFullPathProperties`. */
    private static final int ROUND = 1;

    /** One path of the drawing, for an AnimatorVector. */
    public record PathNode(VectorElement element, long handle) {}

    /**
     * Creates an empty drawing. The paths use the coordinates of the viewport; `width` and `height` are the element's
     * own size in pixels.
     */
    public VectorElement(int viewportWidth, int viewportHeight, int width, int height) {
        super(nativeGetVectorElementHandle());
        nativeSetElementSize(handle, viewportWidth, viewportHeight, width, height);
    }

    /**
     * Adds a path on top of the others. `data` is written as in SVG, for example `M2 12 L22 12`. Colours are ARGB; 0
     * leaves out the fill or the stroke. The stroke has round ends and corners; its width is in units of the viewport.
     */
    public PathNode addPath(String data, int fillColor, int strokeColor, float strokeWidth) {
        long path = VFullPath.nativeGetFullPathHandle(handle, /*parent=*/0);
        nativeSetPathDataString(path, data, data.length());
        nativeUpdateFullPathProperties(
                path, strokeColor, fillColor, strokeWidth, /*strokeAlpha=*/1, /*fillAlpha=*/1, /*trimStart=*/0,
                /*trimEnd=*/1, /*trimOffset=*/0, /*miterLimit=*/4, /*cap=*/ROUND, /*join=*/ROUND, /*fillType=*/0);
        return new PathNode(this, path);
    }

    /** Replaces all properties of this drawing, and so its paths. Several drawings can share the properties. */
    public void setSharedProps(VectorSharedProps props) {
        nativeBindVectorSharedProps(handle, props.getHandle());
        mProps = props;
    }

    /** Creates the native element. */
    public static native long nativeGetVectorElementHandle();
    /** Sets the size of the viewport, and the element's own size in pixels. */
    public static native void nativeSetElementSize(
            long handle, int viewportWidth, int viewportHeight, int width, int height);
    /** Sets whether edges are smooth. On by default. */
    public static native void nativeSetAntiAlias(long handle, boolean antiAlias);
    /** {@return what {@link #nativeSetAntiAlias} sets} */
    public static native boolean nativeGetAntiAlias(long handle);
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindVectorSharedProps(long handle, long props);

    // Nodes. --------------------------------------------------------------------------------------

    // A node is a path, a clip path or a group of them. It is destroyed with the properties that hold it.

    /**
     * Sets the outline of a path: the first `length` characters of `text`, written as in SVG. If they have a mistake,
     * nothing changes.
     */
    public static native void nativeSetPathDataString(long node, String text, int length);
    /**
     * Sets how a path looks. Alphas run from 0 to 1. `trimStart` and `trimEnd`, also from 0 to 1, say
     * which part of the outline is shown, and `trimOffset` moves that part along the outline. Caps
     * are 0 flat, 1 round and 2 square. Joins are 0 sharp, 1 round and 2 cut off. Fill types are
     * those of {@link kivo.qor.render.Path}. An unknown cap, join or fill type counts as 0.
     */
    public static native void nativeUpdateFullPathProperties(
            long node, int strokeColor, int fillColor, float strokeWidth, float strokeAlpha,
            float fillAlpha, float trimStart, float trimEnd, float trimOffset, float miterLimit,
            int cap, int join, int fillType);
    /**
     * Fills the path with a gradient, which is copied without its matrix. Any other shader, and 0, removes the
     * gradient.
     */
    public static native void nativeUpdateFullPathFillGradient(long node, long shader);
    /**
     * Draws the path's stroke with a gradient, which is copied without its matrix. Any other shader, and 0, removes the
     * gradient.
     */
    public static native void nativeUpdateFullPathStrokeGradient(long node, long shader);
    /**
     * Sets how a group is drawn, with exactly seven values: rotation in degrees, pivot x and y, scale x and y,
     * translation x and y.
     */
    public static native void nativeUpdateGroupListProperties(long node, float[] properties);

    /** Creates groups of paths. */
    public static final class VGroup {
        /** Adds a group to the group `parent`, or to the drawing for 0. Returns its handle. */
        public static native long nativeGetGroupHandle(long handle, long parent);
    }

    /** Creates paths that are drawn. */
    public static final class VFullPath {
        /** Adds a path to the group `parent`, or to the drawing for 0. Returns its handle. */
        public static native long nativeGetFullPathHandle(long handle, long parent);
    }

    /** Creates paths that cut off what is drawn after them. */
    public static final class VClipPath {
        /** Adds a clip path to the group `parent`, or to the drawing for 0. Returns its handle. */
        public static native long nativeGetClipPathHandle(long handle, long parent);
    }

    /** The paths of a VectorElement. */
    public static final class VectorSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public VectorSharedProps(VectorElement element, VectorSharedProps source) {
            super(nativeGetNativeVectorSharedPropsHandle(
                    handleOf(source), element.handle, /*copy=*/true));
            element.mProps = this;
        }

        /**
         * Makes the element use the properties `props`, or a copy of them if `copy` is set. If
         * `props` is 0, the element gets default properties. Returns the handle of those that it
         * uses now.
         */
        public static native long nativeGetNativeVectorSharedPropsHandle(
                long props, long element, boolean copy);
    }
}
