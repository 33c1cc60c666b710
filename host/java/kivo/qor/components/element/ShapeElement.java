package kivo.qor.components.element;

import kivo.qor.render.Arc;
import kivo.qor.render.Path;
import kivo.qor.utils.Point;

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
    /** The gradient runs from corner to corner. */
    public static final int TOP_RIGHT_TO_BOTTOM_LEFT = 1;
    /** The gradient runs to the left. */
    public static final int RIGHT_TO_LEFT = 2;
    /** The gradient runs from corner to corner. */
    public static final int BOTTOM_RIGHT_TO_TOP_LEFT = 3;
    /** The gradient runs upwards. */
    public static final int BOTTOM_TO_TOP = 4;
    /** The gradient runs from corner to corner. */
    public static final int BOTTOM_LEFT_TO_TOP_RIGHT = 5;
    /** The gradient runs to the right. */
    public static final int LEFT_TO_RIGHT = 6;
    /** The gradient runs from corner to corner. */
    public static final int TOP_LEFT_TO_BOTTOM_RIGHT = 7;

    // Directions that follow the layout direction. From left to right, the start is on the left.

    /** The gradient runs from corner to corner. */
    public static final int TOP_START_TO_BOTTOM_END = 8;
    /** The gradient runs to the end. */
    public static final int START_TO_END = 9;
    /** The gradient runs from corner to corner. */
    public static final int BOTTOM_START_TO_TOP_END = 10;
    /** The gradient runs from corner to corner. */
    public static final int BOTTOM_END_TO_TOP_START = 11;
    /** The gradient runs to the start. */
    public static final int END_TO_START = 12;
    /** The gradient runs from corner to corner. */
    public static final int TOP_END_TO_BOTTOM_START = 13;

    /** For `setShaderRadius`: the radius is in pixels. */
    public static final int RADIUS_PIXELS = 0;
    /** For `setShaderRadius`: the radius is a part of the shorter side. */
    public static final int RADIUS_PROPORTION = 1;

    /** A rectangle without a colour and without a border. */
    public ShapeElement() {
        super(nativeGetShapeElementHandle());
    }

    /** A rectangle with this colour, or with a gradient if there are several. Colours are ARGB. */
    public ShapeElement(int... colors) {
        this();
        nativeSetColors(handle, colors);
        keepAlive();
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

    // The shape. ----------------------------------------------------------------------------------

    /** Sets the shape, by default RECTANGLE. */
    public void setShape(int shape) {
        nativeSetShape(handle, shape);
        keepAlive();
    }

    /** {@return what `setShape` sets} */
    public int getShape() {
        return kept(nativeGetShape(handle));
    }

    /** Sets the element's own size in pixels, which an `Image` or an icon of a text takes. By default it has none. */
    public void setOptimalSize(int width, int height) {
        nativeSetShapeSize(handle, width, height);
        keepAlive();
    }

    /** Sets the padding in pixels. A component that gets this background afterwards has at least this padding. */
    public void setPadding(int left, int top, int right, int bottom) {
        nativeSetPadding(handle, new int[] {left, top, right, bottom});
        keepAlive();
    }

    /** Sets the radius of a rectangle's corners in pixels. By default it is 0. */
    public void setCornerRadius(float radius) {
        nativeSetCornerRadius(handle, radius);
        keepAlive();
    }

    /** {@return what `setCornerRadius` sets} */
    public float getCornerRadius() {
        return kept(nativeGetCornerRadius(handle));
    }

    /**
     * Sets a radius for each corner of a rectangle. There are eight, in pixels: x and y of each corner, clockwise from
     * the upper left one. If one of them is not 0, `setCornerRadius` has no effect.
     */
    public void setCornerRadii(float... radii) {
        nativeSetCornerRadii(handle, radii, /*relative=*/false);
        keepAlive();
    }

    /** Like `setCornerRadii`. In a right-to-left layout, the left corners change places with the right ones. */
    public void setCornerRadiiRelative(float... radii) {
        nativeSetCornerRadii(handle, radii, /*relative=*/true);
        keepAlive();
    }

    /** {@return the eight radii that `setCornerRadii` sets} */
    public float[] getCornerRadii() {
        return kept(nativeGetCornerRadii(handle));
    }

    /** Sets the part of the oval that an ARC shows. */
    public void setArc(Arc arc) {
        nativeSetArc(handle, arc.startAngle, arc.sweepAngle, arc.useCenter);
        keepAlive();
    }

    /** {@return what `setArc` sets} */
    public Arc getArc() {
        return nativeGetArc(handle);
    }

    /** Sets whether an ARC is also filled. Off by default. */
    public void setSectorEnabled(boolean enabled) {
        nativeSetSectorEnabled(handle, enabled);
        keepAlive();
    }

    /** {@return whether an ARC is also filled} */
    public boolean isSectorEnabled() {
        return kept(nativeIsSectorEnabled(handle));
    }

    /** Sets the path of the shape PATH, which is copied. */
    public void setPath(Path path) {
        nativeSetPath(handle, path.getHandle());
        keepAlive(path);
    }

    /** Sets the radius of the hole in a RING in pixels. By default it is a third of the shorter side. */
    public void setRingRadius(int radius) {
        nativeSetRingRadius(handle, radius);
        keepAlive();
    }

    /** {@return what `setRingRadius` sets; 0 by default} */
    public int getRingRadius() {
        return kept(nativeGetRingRadius(handle));
    }

    /** Sets the radius of the hole in a RING as the shorter side divided by this number, unless it is set in pixels. */
    public void setRingRadiusProportion(float proportion) {
        nativeSetRingRadiusProportion(handle, proportion);
        keepAlive();
    }

    /** {@return what `setRingRadiusProportion` sets} */
    public float getRingRadiusProportion() {
        return kept(nativeGetRingRadiusProportion(handle));
    }

    /** Sets the thickness of a RING in pixels. By default it is a ninth of the width. */
    public void setRingThickness(int thickness) {
        nativeSetRingThickness(handle, thickness);
        keepAlive();
    }

    /** {@return what `setRingThickness` sets; 0 by default} */
    public int getRingThickness() {
        return kept(nativeGetRingThickness(handle));
    }

    /** Sets the thickness of a RING as the width divided by this number, unless it is set in pixels. */
    public void setRingThicknessProportion(float proportion) {
        nativeSetRingThicknessProportion(handle, proportion);
        keepAlive();
    }

    /** {@return what `setRingThicknessProportion` sets} */
    public float getRingThicknessProportion() {
        return kept(nativeGetRingThicknessProportion(handle));
    }

    // The fill. -----------------------------------------------------------------------------------

    /** Sets the colour, or the colours of a gradient. Without any colour the shape is transparent. */
    public void setColors(int... colors) {
        nativeSetColors(handle, colors);
        keepAlive();
    }

    /** {@return what `setColors` sets} */
    public int[] getColors() {
        return kept(nativeGetColors(handle));
    }

    /** Sets the kind of the gradient, by default LINEAR_GRADIENT. */
    public void setShaderType(int type) {
        nativeSetShaderType(handle, type);
        keepAlive();
    }

    /** {@return what `setShaderType` sets} */
    public int getShaderType() {
        return kept(nativeGetShaderType(handle));
    }

    /** Sets the direction of a linear gradient, for example LEFT_TO_RIGHT. By default it is TOP_TO_BOTTOM. */
    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
        keepAlive();
    }

    /** {@return what `setOrientation` sets} */
    public int getOrientation() {
        return kept(nativeGetOrientation(handle));
    }

    /**
     * Sets where each colour of a gradient stands, from 0 to 1. There has to be one number for each colour; otherwise
     * the colours are spread evenly.
     */
    public void setShaderStops(float... stops) {
        nativeSetShaderStops(handle, stops);
        keepAlive();
    }

    /** {@return what `setShaderStops` sets} */
    public float[] getShaderStops() {
        return kept(nativeGetShaderStops(handle));
    }

    /**
     * Sets the centre of a radial or sweep gradient as a part of the width and of the height, by default 0.5 and 0.5.
     */
    public void setShaderCenter(float x, float y) {
        nativeSetShaderCenter(handle, x, y);
        keepAlive();
    }

    /** {@return what `setShaderCenter` sets} */
    public Point getShaderCenter() {
        return pointOf(kept(nativeGetShaderCenter(handle)));
    }

    /**
     * Sets the radius of a radial gradient. `unit` is RADIUS_PIXELS or RADIUS_PROPORTION. By default it is 0.5 of the
     * shorter side.
     */
    public void setShaderRadius(float radius, int unit) {
        nativeSetShaderRadius(handle, radius, unit);
        keepAlive();
    }

    /** {@return the radius of a radial gradient} */
    public float getShaderRadius() {
        return kept(nativeGetShaderRadius(handle));
    }

    /** {@return the unit of `getShaderRadius`} */
    public int getShaderRadiusUnit() {
        return kept(nativeGetShaderRadiusType(handle));
    }

    // The border. ---------------------------------------------------------------------------------

    /** Draws a border with this width in pixels and this colour. It lies inside the shape's rectangle. 0 removes it. */
    public void setStroke(int width, int color) {
        nativeSetStroke(handle, width, color);
        keepAlive();
    }

    /** Draws a border with a gradient. `width` is in pixels. */
    public void setStroke(int width, int[] colors) {
        nativeSetStrokeGradient(handle, width, colors);
        keepAlive();
    }

    /** {@return the width of the border in pixels} */
    public int getStrokeWidth() {
        return kept(nativeGetStrokeWidth(handle));
    }

    /** {@return the colours of the border} */
    public int[] getStrokeColors() {
        return kept(nativeGetStrokeColors(handle));
    }

    /**
     * Draws the border with dashes: the lengths of dashes and gaps in turn, in pixels. Their number has to be even, and
     * 20 at most. Without any, the border has no gaps.
     */
    public void setStrokeDashes(float... lengths) {
        setStrokeDashes(lengths, /*phase=*/0);
    }

    /** Draws the border with dashes. `phase` is where in the pattern they begin, in pixels. */
    public void setStrokeDashes(float[] lengths, float phase) {
        nativeSetDashPathEffectValues(handle, lengths, lengths.length, phase);
        keepAlive();
    }

    /** {@return the lengths of dashes and gaps in turn, in pixels} */
    public float[] getStrokeDashes() {
        return kept(nativeGetDashPathEffectIntervals(handle));
    }

    /** {@return where in the pattern the dashes begin, in pixels} */
    public float getStrokeDashPhase() {
        return kept(nativeGetDashPathEffectPhase(handle));
    }

    /** Sets the ends of lines, arcs and dashes: one of the CAP constants of {@link kivo.qor.render.Paint}. */
    public void setStrokeCap(int cap) {
        nativeSetStrokeCapEnabled(handle, true);
        nativeSetStrokeCap(handle, cap);
        keepAlive();
    }

    /** {@return what `setStrokeCap` sets} */
    public int getStrokeCap() {
        return kept(nativeGetStrokeCap(handle));
    }

    /** Sets the kind of the border's gradient, by default LINEAR_GRADIENT. */
    public void setStrokeShaderType(int type) {
        nativeSetStrokeShaderType(handle, type);
        keepAlive();
    }

    /** {@return what `setStrokeShaderType` sets} */
    public int getStrokeShaderType() {
        return kept(nativeGetStrokeShaderType(handle));
    }

    /** Sets the direction of the border's linear gradient, as `setOrientation` does for the fill. */
    public void setStrokeOrientation(int orientation) {
        nativeSetStrokeOrientation(handle, orientation);
        keepAlive();
    }

    /** {@return what `setStrokeOrientation` sets} */
    public int getStrokeOrientation() {
        return kept(nativeGetStrokeOrientation(handle));
    }

    /** Sets where each colour of the border's gradient stands, as `setShaderStops` does for the fill. */
    public void setStrokeShaderStops(float... stops) {
        nativeSetStrokeStops(handle, stops);
        keepAlive();
    }

    /** {@return what `setStrokeShaderStops` sets} */
    public float[] getStrokeShaderStops() {
        return kept(nativeGetStrokeStops(handle));
    }

    /** Sets the centre of the border's gradient, as `setShaderCenter` does for the fill. */
    public void setStrokeShaderCenter(float x, float y) {
        nativeSetStrokeShaderCenter(handle, x, y);
        keepAlive();
    }

    /** {@return what `setStrokeShaderCenter` sets} */
    public Point getStrokeShaderCenter() {
        return pointOf(kept(nativeGetStrokeShaderCenter(handle)));
    }

    /** Sets the radius of the border's radial gradient, as `setShaderRadius` does for the fill. */
    public void setStrokeShaderRadius(float radius, int unit) {
        nativeSetStrokeShaderRadius(handle, radius, unit);
        keepAlive();
    }

    /** {@return the radius of the border's radial gradient} */
    public float getStrokeShaderRadius() {
        return kept(nativeGetStrokeShaderRadius(handle));
    }

    /** {@return the unit of `getStrokeShaderRadius`} */
    public int getStrokeShaderRadiusUnit() {
        return kept(nativeGetStrokeShaderRadiusType(handle));
    }

    private static Point pointOf(float[] position) {
        return new Point(position[0], position[1]);
    }

    /** Uses these properties, which several elements can share. */
    public void setSharedProps(ShapeElementSharedProps props) {
        nativeBindShapeElementProps(handle, props.getHandle());
        keepAlive();
        mProps = props;
    }

    /** The properties of a ShapeElement, except for its path. */
    public static final class ShapeElementSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public ShapeElementSharedProps(ShapeElement element, ShapeElementSharedProps source) {
            super(nativeGetShapeElementPropsHandle(
                    handleOf(source), element.handle, /*copy=*/true));
            element.mProps = this;
        }

        static native long nativeGetShapeElementPropsHandle(long props, long element, boolean copy);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetShapeElementHandle();
    static native void nativeBindShapeElementProps(long handle, long props);
    static native void nativeSetShape(long handle, int shape);
    static native int nativeGetShape(long handle);
    static native void nativeSetShapeSize(long handle, int width, int height);
    static native void nativeSetCornerRadius(long handle, float radius);
    static native float nativeGetCornerRadius(long handle);
    static native void nativeSetPadding(long handle, int[] padding);
    static native void nativeSetPaddingRtl(long handle, int[] padding);
    static native void nativeSetCornerRadii(long handle, float[] radii, boolean relative);
    static native float[] nativeGetCornerRadii(long handle);
    static native float[] nativeGetCornerRadiiResolved(long handle);
    static native void nativeSetArc(long handle, float startAngle, float sweepAngle, boolean useCenter);
    native Arc nativeGetArc(long handle);
    static native void nativeSetPath(long handle, long path);
    static native void nativeSetSectorEnabled(long handle, boolean enabled);
    static native boolean nativeIsSectorEnabled(long handle);
    static native void nativeSetRingRadius(long handle, int radius);
    static native int nativeGetRingRadius(long handle);
    static native void nativeSetRingRadiusProportion(long handle, float proportion);
    static native float nativeGetRingRadiusProportion(long handle);
    static native void nativeSetRingThickness(long handle, int thickness);
    static native int nativeGetRingThickness(long handle);
    static native void nativeSetRingThicknessProportion(long handle, float proportion);
    static native float nativeGetRingThicknessProportion(long handle);
    static native void nativeSetColor(long handle, int color);
    static native void nativeSetColors(long handle, int[] colors);
    static native int[] nativeGetColors(long handle);
    static native void nativeSetShaderType(long handle, int type);
    static native int nativeGetShaderType(long handle);
    static native void nativeSetOrientation(long handle, int orientation);
    static native int nativeGetOrientation(long handle);
    static native void nativeSetShaderRadius(long handle, float radius, int type);
    static native float nativeGetShaderRadius(long handle);
    static native int nativeGetShaderRadiusType(long handle);
    static native void nativeSetShaderStops(long handle, float[] stops);
    static native float[] nativeGetShaderStops(long handle);
    static native void nativeSetShaderCenter(long handle, float x, float y);
    static native float[] nativeGetShaderCenter(long handle);
    static native void nativeSetStroke(long handle, int width, int color);
    static native void nativeSetStrokeGradient(long handle, int width, int[] colors);
    static native void nativeSetStrokeDashPathEffect(long handle, int width, int color, float dash,
            float gap);
    static native void nativeSetStrokeDashPathEffectGradient(long handle, int width, int[] colors, float dash,
            float gap);
    static native void nativeSetDashPathEffectValues(long handle, float[] intervals, int count, float phase);
    static native float[] nativeGetDashPathEffectIntervals(long handle);
    static native float nativeGetDashPathEffectPhase(long handle);
    static native int[] nativeGetStrokeColors(long handle);
    static native void nativeSetStrokeCap(long handle, int cap);
    static native int nativeGetStrokeCap(long handle);
    static native void nativeSetStrokeCapEnabled(long handle, boolean enabled);
    static native boolean nativeIsStrokeCapEnabled(long handle);
    static native int nativeGetStrokeWidth(long handle);
    static native void nativeSetStrokeShaderType(long handle, int type);
    static native int nativeGetStrokeShaderType(long handle);
    static native void nativeSetStrokeOrientation(long handle, int orientation);
    static native int nativeGetStrokeOrientation(long handle);
    static native void nativeSetStrokeShaderRadius(long handle, float radius, int type);
    static native float nativeGetStrokeShaderRadius(long handle);
    static native int nativeGetStrokeShaderRadiusType(long handle);
    static native void nativeSetStrokeStops(long handle, float[] stops);
    static native float[] nativeGetStrokeStops(long handle);
    static native void nativeSetStrokeShaderCenter(long handle, float x, float y);
    static native float[] nativeGetStrokeShaderCenter(long handle);
}
