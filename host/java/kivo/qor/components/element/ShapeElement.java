package kivo.qor.components.element;

import kivo.qor.render.Arc;

/** A geometric shape, filled and stroked with colours or gradients. At first it is transparent. */
public class ShapeElement extends Element {
    public static final int RECTANGLE = 0;
    public static final int OVAL = 1;
    public static final int LINE = 2;
    public static final int ARC = 3;
    public static final int PATH = 4;
    public static final int RING = 5;

    public static final int LINEAR_GRADIENT = 0;
    public static final int RADIAL_GRADIENT = 1;
    public static final int SWEEP_GRADIENT = 2;

    // Orientations run from 0 to 7 in steps of 45 degrees; 8 to 13 follow the layout direction.
    public static final int TOP_TO_BOTTOM = 0;
    public static final int LEFT_TO_RIGHT = 6;
    public static final int TOP_LEFT_TO_BOTTOM_RIGHT = 7;

    public ShapeElement() {
        super(nativeGetShapeElementHandle());
    }

    /** A rectangle of one colour, or with a gradient of several. */
    public ShapeElement(int... colors) {
        this();
        nativeSetColors(handle, colors);
    }

    public void setShape(int shape) {
        nativeSetShape(handle, shape);
    }

    public void setCornerRadius(float radius) {
        nativeSetCornerRadius(handle, radius);
    }

    public void setColors(int... colors) {
        nativeSetColors(handle, colors);
    }

    public void setShaderType(int type) {
        nativeSetShaderType(handle, type);
    }

    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
    }

    public void setStroke(int width, int color) {
        nativeSetStroke(handle, width, color);
    }

    /** Replaces the element's properties by `props`, which several elements can share. */
    public void setSharedProps(ShapeElementSharedProps props) {
        nativeBindShapeElementProps(handle, props.getHandle());
        mProps = props;
    }

    public static native long nativeGetShapeElementHandle();
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindShapeElementProps(long handle, long props);

    // Geometry. -----------------------------------------------------------------------------------

    /** Implements {@link #setShape}. */
    public static native void nativeSetShape(long handle, int shape);
    /** {@return what {@link #setShape} sets} */
    public static native int nativeGetShape(long handle);
    public static native void nativeSetShapeSize(long handle, int width, int height);
    /** Implements {@link #setCornerRadius}. */
    public static native void nativeSetCornerRadius(long handle, float radius);
    /** {@return what {@link #setCornerRadius} sets} */
    public static native float nativeGetCornerRadius(long handle);
    /** Left or start, top, right or end, bottom. */
    public static native void nativeSetPadding(long handle, int[] padding);
    public static native void nativeSetPaddingRtl(long handle, int[] padding);
    /** x and y of each corner, clockwise from the upper left or, if relative, the upper start. */
    public static native void nativeSetCornerRadii(long handle, float[] radii, boolean relative);
    /** {@return what {@link #nativeSetCornerRadii} sets} */
    public static native float[] nativeGetCornerRadii(long handle);
    public static native float[] nativeGetCornerRadiiResolved(long handle);
    public static native void nativeSetArc(
            long handle, float startAngle, float sweepAngle, boolean useCenter);
    /** {@return what {@link #nativeSetArc} sets} */
    public native Arc nativeGetArc(long handle);
    /** The path is copied. */
    public static native void nativeSetPath(long handle, long path);
    public static native void nativeSetSectorEnabled(long handle, boolean enabled);
    /** {@return what {@link #nativeSetSectorEnabled} sets} */
    public static native boolean nativeIsSectorEnabled(long handle);
    /** Without pixels, a ring's radius and thickness are its size divided by the proportion. */
    public static native void nativeSetRingRadius(long handle, int radius);
    /** {@return what {@link #nativeSetRingRadius} sets} */
    public static native int nativeGetRingRadius(long handle);
    public static native void nativeSetRingRadiusProportion(long handle, float proportion);
    /** {@return what {@link #nativeSetRingRadiusProportion} sets} */
    public static native float nativeGetRingRadiusProportion(long handle);
    public static native void nativeSetRingThickness(long handle, int thickness);
    /** {@return what {@link #nativeSetRingThickness} sets} */
    public static native int nativeGetRingThickness(long handle);
    public static native void nativeSetRingThicknessProportion(long handle, float proportion);
    /** {@return what {@link #nativeSetRingThicknessProportion} sets} */
    public static native float nativeGetRingThicknessProportion(long handle);

    // The fill. -----------------------------------------------------------------------------------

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
    /** Types: 0 pixels, 1 a fraction of the shorter side. */
    public static native void nativeSetShaderRadius(long handle, float radius, int type);
    /** {@return what {@link #nativeSetShaderRadius} sets} */
    public static native float nativeGetShaderRadius(long handle);
    public static native int nativeGetShaderRadiusType(long handle);
    public static native void nativeSetShaderStops(long handle, float[] stops);
    /** {@return what {@link #nativeSetShaderStops} sets} */
    public static native float[] nativeGetShaderStops(long handle);
    /** Fractions of the width and the height. */
    public static native void nativeSetShaderCenter(long handle, float x, float y);
    /** {@return what {@link #nativeSetShaderCenter} sets} */
    public static native float[] nativeGetShaderCenter(long handle);

    // The stroke. ---------------------------------------------------------------------------------

    /** Implements {@link #setStroke}. */
    public static native void nativeSetStroke(long handle, int width, int color);
    public static native void nativeSetStrokeGradient(long handle, int width, int[] colors);
    public static native void nativeSetStrokeDashPathEffect(
            long handle, int width, int color, float dash, float gap);
    public static native void nativeSetStrokeDashPathEffectGradient(
            long handle, int width, int[] colors, float dash, float gap);
    /** The first `count` lengths, of lines and gaps in turn. */
    public static native void nativeSetDashPathEffectValues(
            long handle, float[] intervals, int count, float phase);
    public static native float[] nativeGetDashPathEffectIntervals(long handle);
    public static native float nativeGetDashPathEffectPhase(long handle);
    public static native int[] nativeGetStrokeColors(long handle);
    /** 0 butt, 1 round, 2 square; any other is ignored. It counts while it is enabled. */
    public static native void nativeSetStrokeCap(long handle, int cap);
    /** {@return what {@link #nativeSetStrokeCap} sets} */
    public static native int nativeGetStrokeCap(long handle);
    public static native void nativeSetStrokeCapEnabled(long handle, boolean enabled);
    /** {@return what {@link #nativeSetStrokeCapEnabled} sets} */
    public static native boolean nativeIsStrokeCapEnabled(long handle);
    public static native int nativeGetStrokeWidth(long handle);
    public static native void nativeSetStrokeShaderType(long handle, int type);
    /** {@return what {@link #nativeSetStrokeShaderType} sets} */
    public static native int nativeGetStrokeShaderType(long handle);
    public static native void nativeSetStrokeOrientation(long handle, int orientation);
    /** {@return what {@link #nativeSetStrokeOrientation} sets} */
    public static native int nativeGetStrokeOrientation(long handle);
    public static native void nativeSetStrokeShaderRadius(long handle, float radius, int type);
    /** {@return what {@link #nativeSetStrokeShaderRadius} sets} */
    public static native float nativeGetStrokeShaderRadius(long handle);
    public static native int nativeGetStrokeShaderRadiusType(long handle);
    public static native void nativeSetStrokeStops(long handle, float[] stops);
    /** {@return what {@link #nativeSetStrokeStops} sets} */
    public static native float[] nativeGetStrokeStops(long handle);
    public static native void nativeSetStrokeShaderCenter(long handle, float x, float y);
    /** {@return what {@link #nativeSetStrokeShaderCenter} sets} */
    public static native float[] nativeGetStrokeShaderCenter(long handle);

    public static final class ShapeElementSharedProps extends SharedProps {
        /** A copy of `source`, or for null the defaults. The element uses them from now on. */
        public ShapeElementSharedProps(ShapeElement element, ShapeElementSharedProps source) {
            super(nativeGetShapeElementPropsHandle(handleOf(source), element.handle, true));
            element.mProps = this;
        }

        public static native long nativeGetShapeElementPropsHandle(
                long props, long element, boolean copy);
    }
}
