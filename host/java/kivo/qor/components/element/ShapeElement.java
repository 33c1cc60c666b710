package kivo.qor.components.element;

import java.lang.ref.Reference;
import kivo.qor.render.Arc;
import kivo.qor.render.Path;

/**
 * A rectangle, an oval or another shape, with a colour, a gradient or a border: `new ShapeElement(0xFF6C4CE0)`. Colours
 * are ARGB.
 */
public class ShapeElement extends Element {
    /** A rectangle, which can have round corners. */
    public static final int RECTANGLE = 0;
    /** An oval that touches all four sides. */
    public static final int OVAL = 1;
    /** A horizontal line in the middle. It needs a stroke. */
    public static final int LINE = 2;
    /**
     * A part of an oval's outline. It needs a stroke. `setArc(new Arc(270, 90, false))` chooses the quarter that begins
     * at the top.
     */
    public static final int ARC = 3;
    /** The path that `setPath` sets. */
    public static final int PATH = 4;
    /** A ring. `setRingRadius` sets the size of its hole. */
    public static final int RING = 5;

    /** The colours change along a line. */
    public static final int LINEAR_GRADIENT = 0;
    /** The colours change from the centre outwards. */
    public static final int RADIAL_GRADIENT = 1;
    /** The colours change around the centre. */
    public static final int SWEEP_GRADIENT = 2;

    /** The gradient runs downwards. */
    public static final int TOP_TO_BOTTOM = 0;
    /** The gradient runs to the right. */
    public static final int LEFT_TO_RIGHT = 6;
    /** The gradient runs from corner to corner. */
    public static final int TOP_LEFT_TO_BOTTOM_RIGHT = 7;

    /** A rectangle without a colour and without a border. */
    public ShapeElement() {
        super(nativeGetShapeElementHandle());
    }

    /** A rectangle with this colour, or with a gradient if there are several. Colours are ARGB. */
    public ShapeElement(int... colors) {
        this();
        nativeSetColors(handle, colors);
    }

    /**
     * Returns a rectangle with round corners of this radius, in pixels. It has one colour, or a gradient of several
     * from top to bottom.
     */
    public static ShapeElement rounded(float radius, int... colors) {
        ShapeElement shape = new ShapeElement(colors);
        shape.setCornerRadius(radius);
        return shape;
    }

    /** Sets the shape, by default RECTANGLE. */
    public void setShape(int shape) {
        nativeSetShape(handle, shape);
    }

    /** Sets the radius of a rectangle's corners in pixels. By default it is 0. */
    public void setCornerRadius(float radius) {
        nativeSetCornerRadius(handle, radius);
    }

    /** Sets the part of the oval that an ARC shows. */
    public void setArc(Arc arc) {
        nativeSetArc(handle, arc.startAngle, arc.sweepAngle, arc.useCenter);
    }

    /** Sets the path of the shape PATH, which is copied. */
    public void setPath(Path path) {
        nativeSetPath(handle, path.getHandle());
        Reference.reachabilityFence(path);
    }

    /** Sets the radius of the hole in a RING in pixels. By default it is a third of the shorter side. */
    public void setRingRadius(int radius) {
        nativeSetRingRadius(handle, radius);
    }

    /** Sets the colour, or the colours of a gradient. Without any colour the shape is transparent. */
    public void setColors(int... colors) {
        nativeSetColors(handle, colors);
    }

    /** Sets the kind of the gradient, by default LINEAR_GRADIENT. */
    public void setShaderType(int type) {
        nativeSetShaderType(handle, type);
    }

    /**
     * Sets the direction of a linear gradient, by default TOP_TO_BOTTOM. 0 to 7 turn it clockwise in steps of 45
     * degrees. 8 to 13 follow the layout direction: 9 is from start to end, 12 from end to start.
     */
    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
    }

    /** Draws a border with this width in pixels and this colour. It lies inside the shape's rectangle. 0 removes it. */
    public void setStroke(int width, int color) {
        nativeSetStroke(handle, width, color);
    }

    /** Uses these properties, which several elements can share. */
    public void setSharedProps(ShapeElementSharedProps props) {
        nativeBindShapeElementProps(handle, props.getHandle());
        mProps = props;
    }

    /** Creates the native element. */
    public static native long nativeGetShapeElementHandle();
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindShapeElementProps(long handle, long props);

    // Geometry. -----------------------------------------------------------------------------------

    /** Implements {@link #setShape}. */
    public static native void nativeSetShape(long handle, int shape);
    /** {@return what {@link #setShape} sets} */
    public static native int nativeGetShape(long handle);
    /** Sets the element's own size in pixels; -1, the default, for none. */
    public static native void nativeSetShapeSize(long handle, int width, int height);
    /** Implements {@link #setCornerRadius}. */
    public static native void nativeSetCornerRadius(long handle, float radius);
    /** {@return what {@link #setCornerRadius} sets} */
    public static native float nativeGetCornerRadius(long handle);
    /** Sets the left, top, right and bottom padding in pixels. */
    public static native void nativeSetPadding(long handle, int[] padding);
    /** Sets the start, top, end and bottom padding in pixels. */
    public static native void nativeSetPaddingRtl(long handle, int[] padding);
    /**
     * Sets the radii of the corners in pixels: x and y of each corner, clockwise from the upper
     * left one. With `relative`, the left corners change places with the right ones in a
     * right-to-left layout. If one of the radii is not 0, {@link #setCornerRadius} has no effect.
     */
    public static native void nativeSetCornerRadii(long handle, float[] radii, boolean relative);
    /** {@return the eight radii as they were set} */
    public static native float[] nativeGetCornerRadii(long handle);
    /** {@return the eight radii from the upper left corner on, in the present layout direction} */
    public static native float[] nativeGetCornerRadiiResolved(long handle);
    /** Implements {@link #setArc}. */
    public static native void nativeSetArc(
            long handle, float startAngle, float sweepAngle, boolean useCenter);
    /** {@return what {@link #setArc} sets} */
    public native Arc nativeGetArc(long handle);
    /** Implements {@link #setPath}. 0 is refused. */
    public static native void nativeSetPath(long handle, long path);
    /** Sets whether an ARC is also filled. Off by default. */
    public static native void nativeSetSectorEnabled(long handle, boolean enabled);
    /** {@return what {@link #nativeSetSectorEnabled} sets} */
    public static native boolean nativeIsSectorEnabled(long handle);
    /** Implements {@link #setRingRadius}. With 0, the default, `nativeSetRingRadiusProportion` sets the radius. */
    public static native void nativeSetRingRadius(long handle, int radius);
    /** {@return what {@link #setRingRadius} sets} */
    public static native int nativeGetRingRadius(long handle);
    /** Sets the radius of the hole in a RING: the shorter side divided by this number, by default 3. */
    public static native void nativeSetRingRadiusProportion(long handle, float proportion);
    /** {@return what {@link #nativeSetRingRadiusProportion} sets} */
    public static native float nativeGetRingRadiusProportion(long handle);
    /**
     * Sets the thickness of a RING in pixels. With 0, the default,
     * `nativeSetRingThicknessProportion` sets it.
     */
    public static native void nativeSetRingThickness(long handle, int thickness);
    /** {@return what {@link #nativeSetRingThickness} sets} */
    public static native int nativeGetRingThickness(long handle);
    /** Sets the thickness of a RING: the width divided by this number, by default 9. */
    public static native void nativeSetRingThicknessProportion(long handle, float proportion);
    /** {@return what {@link #nativeSetRingThicknessProportion} sets} */
    public static native float nativeGetRingThicknessProportion(long handle);

    // The fill. -----------------------------------------------------------------------------------

    /** Sets one colour. */
    public static native void nativeSetColor(long handle, int color);
    /** Implements {@link #setColors}. */
    public static native void nativeSetColors(long handle, int[] colors);
    /** {@return what {@link #setColors} sets} */
    public static native int[] nativeGetColors(long handle);
    /** Implements {@link #setShaderType}. */
    public static native void nativeSetShaderType(long handle, int type);
    /** {@return what {@link #setShaderType} sets} */
    public static native int nativeGetShaderType(long handle);
    /** Implements {@link #setOrientation}. */
    public static native void nativeSetOrientation(long handle, int orientation);
    /** {@return what {@link #setOrientation} sets} */
    public static native int nativeGetOrientation(long handle);
    /**
     * Sets the radius of a radial gradient: for type 0 in pixels, for type 1 as a part of the shorter side. By default
     * it is 0.5 of the shorter side.
     */
    public static native void nativeSetShaderRadius(long handle, float radius, int type);
    /** {@return the radius of a radial gradient} */
    public static native float nativeGetShaderRadius(long handle);
    /** {@return the unit of the radius: 0 pixels, 1 a part of the shorter side} */
    public static native int nativeGetShaderRadiusType(long handle);
    /**
     * Sets where each colour of a gradient stands, from 0 to 1. They count only if there is one for each colour;
     * otherwise the colours are spread evenly.
     */
    public static native void nativeSetShaderStops(long handle, float[] stops);
    /** {@return what {@link #nativeSetShaderStops} sets} */
    public static native float[] nativeGetShaderStops(long handle);
    /**
     * Sets the centre of a radial or sweep gradient as a part of the width and of the height, by default 0.5 and 0.5.
     */
    public static native void nativeSetShaderCenter(long handle, float x, float y);
    /** {@return what {@link #nativeSetShaderCenter} sets} */
    public static native float[] nativeGetShaderCenter(long handle);

    // The stroke. ---------------------------------------------------------------------------------

    /** Implements {@link #setStroke}. */
    public static native void nativeSetStroke(long handle, int width, int color);
    /** Draws a border with a gradient. `width` is in pixels. */
    public static native void nativeSetStrokeGradient(long handle, int width, int[] colors);
    /** Draws a dashed border. `width`, the length of the dashes and that of the gaps are in pixels. */
    public static native void nativeSetStrokeDashPathEffect(
            long handle, int width, int color, float dash, float gap);
    /** Draws a dashed border with a gradient. `width`, the length of the dashes and that of the gaps are in pixels. */
    public static native void nativeSetStrokeDashPathEffectGradient(
            long handle, int width, int[] colors, float dash, float gap);
    /**
     * Sets the dashes of the border: the first `count` lengths, of dashes and gaps in turn, in pixels. `phase` is where
     * the pattern begins. The count has to be even, and 20 at most.
     */
    public static native void nativeSetDashPathEffectValues(
            long handle, float[] intervals, int count, float phase);
    /** {@return the lengths of dashes and gaps in turn, in pixels} */
    public static native float[] nativeGetDashPathEffectIntervals(long handle);
    /** {@return where in the pattern the dashes begin, in pixels} */
    public static native float nativeGetDashPathEffectPhase(long handle);
    /** {@return the colours of the border} */
    public static native int[] nativeGetStrokeColors(long handle);
    /**
     * Sets the ends of the border's dashes: 0 flat, 1 round, 2 square. This has an effect only with
     * `nativeSetStrokeCapEnabled`.
     */
    public static native void nativeSetStrokeCap(long handle, int cap);
    /** {@return what {@link #nativeSetStrokeCap} sets} */
    public static native int nativeGetStrokeCap(long handle);
    /** Sets whether `nativeSetStrokeCap` has an effect. Off by default. */
    public static native void nativeSetStrokeCapEnabled(long handle, boolean enabled);
    /** {@return what {@link #nativeSetStrokeCapEnabled} sets} */
    public static native boolean nativeIsStrokeCapEnabled(long handle);
    /** {@return the width of the border in pixels} */
    public static native int nativeGetStrokeWidth(long handle);
    /** Sets the kind of the border's gradient, by default LINEAR_GRADIENT. */
    public static native void nativeSetStrokeShaderType(long handle, int type);
    /** {@return what {@link #nativeSetStrokeShaderType} sets} */
    public static native int nativeGetStrokeShaderType(long handle);
    /** Sets the direction of the border's linear gradient; see {@link #setOrientation}. */
    public static native void nativeSetStrokeOrientation(long handle, int orientation);
    /** {@return what {@link #nativeSetStrokeOrientation} sets} */
    public static native int nativeGetStrokeOrientation(long handle);
    /** Sets the radius of the border's radial gradient; see {@link #nativeSetShaderRadius}. */
    public static native void nativeSetStrokeShaderRadius(long handle, float radius, int type);
    /** {@return what {@link #nativeSetStrokeShaderRadius} sets} */
    public static native float nativeGetStrokeShaderRadius(long handle);
    /** {@return the unit of the radius: 0 pixels, 1 a part of the shorter side} */
    public static native int nativeGetStrokeShaderRadiusType(long handle);
    /** Sets where each colour of the border's gradient stands; see {@link #nativeSetShaderStops}. */
    public static native void nativeSetStrokeStops(long handle, float[] stops);
    /** {@return what {@link #nativeSetStrokeStops} sets} */
    public static native float[] nativeGetStrokeStops(long handle);
    /** Sets the centre of the border's gradient; see {@link #nativeSetShaderCenter}. */
    public static native void nativeSetStrokeShaderCenter(long handle, float x, float y);
    /** {@return what {@link #nativeSetStrokeShaderCenter} sets} */
    public static native float[] nativeGetStrokeShaderCenter(long handle);

    /** The properties of a ShapeElement, except for its path. */
    public static final class ShapeElementSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public ShapeElementSharedProps(ShapeElement element, ShapeElementSharedProps source) {
            super(nativeGetShapeElementPropsHandle(
                    handleOf(source), element.handle, /*copy=*/true));
            element.mProps = this;
        }

        /**
         * Makes the element use the properties `props`, or a copy of them if `copy` is set. If
         * `props` is 0, the element gets default properties. Returns the handle of those that it
         * uses now.
         */
        public static native long nativeGetShapeElementPropsHandle(
                long props, long element, boolean copy);
    }
}
