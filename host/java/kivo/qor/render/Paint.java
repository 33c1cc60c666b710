package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.text.Font;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/** How shapes, images and text are drawn. A canvas keeps a copy of the paint that it is given. */
public final class Paint extends NativeObject {
    public static final int ALIGN_CENTER = 8;
    public static final int BLEND_MULTIPLY = 24;

    private static final int ROUND = 1;

    public Paint() {
        super(nativeGetPaintHandle(), PaintCleaner::nativePaintRelease);
    }

    /** Draws the same as the other. */
    public Paint(Paint other) {
        super(nativeGetPaintHandleWithPaint(other.getHandle()), PaintCleaner::nativePaintRelease);
        Reference.reachabilityFence(other);
    }

    public void setColor(int argb) {
        nativeSetColor(handle, argb);
        Reference.reachabilityFence(this);
    }

    /** Makes the paint draw outlines. */
    public void setStroke(float width) {
        nativeSetStyle(handle, 1);
        nativeSetStrokeWidth(handle, width);
        Reference.reachabilityFence(this);
    }

    /** Whatever the style. */
    public void setStrokeWidth(float width) {
        nativeSetStrokeWidth(handle, width);
        Reference.reachabilityFence(this);
    }

    /** Outlines with round ends and corners. */
    public void setRoundStroke(float width) {
        setStroke(width);
        nativeSetStrokeCap(handle, ROUND);
        nativeSetStrokeJoin(handle, ROUND);
        Reference.reachabilityFence(this);
    }

    public void setDither(boolean enabled) {
        nativeSetDither(handle, enabled);
        Reference.reachabilityFence(this);
    }

    public void setFilterBitmap(boolean enabled) {
        nativeSetFilterBitmap(handle, enabled);
        Reference.reachabilityFence(this);
    }

    public void setBlendMode(int mode) {
        nativeSetBlendMode(handle, mode);
        Reference.reachabilityFence(this);
    }

    public void setShader(Shader shader) {
        nativeSetShader(handle, handleOf(shader));
        Reference.reachabilityFence(shader);
        Reference.reachabilityFence(this);
    }

    public void setMaskFilter(MaskFilter filter) {
        nativeSetMaskFilter(handle, handleOf(filter));
        Reference.reachabilityFence(filter);
        Reference.reachabilityFence(this);
    }

    public void setPathEffect(PathEffect effect) {
        nativeSetPathEffect(handle, handleOf(effect));
        Reference.reachabilityFence(effect);
        Reference.reachabilityFence(this);
    }

    /** 4 rows of 5 values. */
    public void setColorMatrix(float[] matrix) {
        nativeSetColorFilter(handle, matrix);
        Reference.reachabilityFence(this);
    }

    public void setShadow(float dx, float dy, float radius, int color) {
        nativeSetBlurDrawLooper(handle, dx, dy, radius, color);
        Reference.reachabilityFence(this);
    }

    public void setTextSize(int size) {
        nativeSetTextSize(handle, size);
        Reference.reachabilityFence(this);
    }

    public void setFont(Font font) {
        nativeSetFont(handle, handleOf(font));
        Reference.reachabilityFence(font);
        Reference.reachabilityFence(this);
    }

    public void setLocales(String locales) {
        nativeSetLocales(handle, locales);
        Reference.reachabilityFence(this);
    }

    public void setMultipleLine(boolean enabled) {
        nativeSetMultipleLine(handle, enabled);
        Reference.reachabilityFence(this);
    }

    /** Where the ellipsis stands: 1 at the start, 2 in the middle, 3 at the end. */
    public void setTruncationMode(int mode) {
        nativeSetTruncationMode(handle, mode);
        Reference.reachabilityFence(this);
    }

    public void setFakeBoldText(boolean bold) {
        nativeSetFakeBoldText(handle, bold);
        Reference.reachabilityFence(this);
    }

    public void setTextAlign(int align) {
        nativeSetTextAlign(handle, align);
        Reference.reachabilityFence(this);
    }

    public void setLetterSpacing(float ems) {
        nativeSetLetterSpacing(handle, ems);
        Reference.reachabilityFence(this);
    }

    /** Negative leans to the right. */
    public void setTextSkew(float skew) {
        nativeHorizontalTilt(handle, skew);
        Reference.reachabilityFence(this);
    }

    public void setUnderLine(boolean enabled) {
        nativeSetUnderLine(handle, enabled);
        Reference.reachabilityFence(this);
    }

    public void setStrikeThrough(boolean enabled) {
        nativeSetStrikeThrough(handle, enabled);
        Reference.reachabilityFence(this);
    }

    public void setSubpixel(boolean enabled) {
        nativeSetSubpixel(handle, enabled);
        Reference.reachabilityFence(this);
    }

    public float measureText(String text) {
        float width = nativeMeasureText(handle, text);
        Reference.reachabilityFence(this);
        return width;
    }

    /** The outlines of the letters. */
    public Path getTextPath(String text, float x, float y) {
        Path path = new Path();
        nativeAddTextToPath(handle, text, x, y, path.getHandle());
        Reference.reachabilityFence(this);
        return path;
    }

    /** Distances from the baseline; those above it are negative. Made by the engine. */
    public static final class FontMetrics {
        public final float top;
        public final float ascent;
        public final float descent;
        public final float bottom;
        public final float leading;

        public FontMetrics(float top, float ascent, float descent, float bottom, float leading) {
            this.top = top;
            this.ascent = ascent;
            this.descent = descent;
            this.bottom = bottom;
            this.leading = leading;
        }
    }

    public static native long nativeGetPaintHandle();
    public static native long nativeGetPaintHandleWithPaint(long source);
    public static native void nativeSet(long handle, long source);
    public static native void nativeReset(long handle);

    /** Implements {@link #setColor}. */
    public static native void nativeSetColor(long handle, int argb);
    /** From 0 to 1. */
    public static native void nativeSetAlpha(long handle, float alpha);
    /** {@return what {@link #nativeSetAlpha} sets} */
    public static native float nativeGetAlpha(long handle);
    /** 0 fill, 1 stroke, 2 both. */
    public static native void nativeSetStyle(long handle, int style);
    /** {@return what {@link #nativeSetStyle} sets} */
    public static native int nativeGetStyle(long handle);
    /** Implements {@link #setStrokeWidth}. */
    public static native void nativeSetStrokeWidth(long handle, float width);
    /** {@return what {@link #setStrokeWidth} sets} */
    public static native float nativeGetStrokeWidth(long handle);
    public static native void nativeSetStrokeMiter(long handle, float miter);
    /** {@return what {@link #nativeSetStrokeMiter} sets} */
    public static native float nativeGetStrokeMiter(long handle);
    /** 0 butt, 1 round, 2 square. */
    public static native void nativeSetStrokeCap(long handle, int cap);
    /** {@return what {@link #nativeSetStrokeCap} sets} */
    public static native int nativeGetStrokeCap(long handle);
    /** 0 miter, 1 round, 2 bevel. */
    public static native void nativeSetStrokeJoin(long handle, int join);
    /** {@return what {@link #nativeSetStrokeJoin} sets} */
    public static native int nativeGetStrokeJoin(long handle);
    public static native void nativeSetAntiAlias(long handle, boolean enabled);
    /** {@return what {@link #nativeSetAntiAlias} sets} */
    public static native boolean nativeIsAntiAlias(long handle);
    /** Implements {@link #setDither}. */
    public static native void nativeSetDither(long handle, boolean enabled);
    /** {@return what {@link #setDither} sets} */
    public static native boolean nativeGetDither(long handle);
    /** Implements {@link #setFilterBitmap}. */
    public static native void nativeSetFilterBitmap(long handle, boolean enabled);
    /** {@return what {@link #setFilterBitmap} sets} */
    public static native boolean nativeGetFilterBitmap(long handle);
    /** Implements {@link #setBlendMode}. */
    public static native void nativeSetBlendMode(long handle, int mode);

    // The paint shares what it is given here; 0 removes it.
    /** Implements {@link #setShader}. */
    public static native void nativeSetShader(long handle, long shader);
    public static native void nativeSetColorFilterWithFilterHandle(long handle, long colorFilter);
    /** Implements {@link #setMaskFilter}. */
    public static native void nativeSetMaskFilter(long handle, long maskFilter);
    /** Implements {@link #setPathEffect}. */
    public static native void nativeSetPathEffect(long handle, long pathEffect);

    /** 4 rows of 5 values, the last of each from 0 to 255. */
    public static native void nativeSetColorFilter(long handle, float[] matrix);
    /** A shadow under everything that is drawn; none for a radius of 0. */
    public static native void nativeSetBlurDrawLooper(
            long handle, float dx, float dy, float radius, int color);
    /** Two colours. */
    public static native void nativeSetGradientShaderColor(long handle, int[] colors);
    /** Lengths of lines and gaps in turn, up to 20; any odd count turns the dash off. */
    public static native void nativeSetDashPathEffectIntervals(
            long handle, float[] intervals, int count);
    public static native int nativeGetDashIntervalCount(long handle);
    public static native void nativeSetDashPathEffectPhase(long handle, float phase);
    /** {@return what {@link #nativeSetDashPathEffectPhase} sets} */
    public static native float nativeGetDashPathEffectPhase(long handle);
    /** A negative radius removes any path effect. */
    public static native void nativeSetCornerPathEffectRadius(long handle, float radius);
    /** {@return what {@link #nativeSetCornerPathEffectRadius} sets} */
    public static native float nativeGetCornerPathEffectRadius(long handle);

    /** Pixels. */
    public static native void nativeSetTextSize(long handle, int size);
    /** {@return what {@link #setTextSize} sets} */
    public static native int nativeGetTextSize(long handle);
    /** Bits: 8 centre, 16 right; 64 centre, 128 bottom. */
    public static native void nativeSetTextAlign(long handle, int align);
    /** {@return what {@link #setTextAlign} sets} */
    public static native int nativeGetTextAlign(long handle);
    public static native void nativeSetMaxLines(long handle, int lines);
    /** {@return what {@link #nativeSetMaxLines} sets} */
    public static native int nativeGetMaxLines(long handle);
    /** Implements {@link #setMultipleLine}. */
    public static native void nativeSetMultipleLine(long handle, boolean enabled);
    /** {@return what {@link #setMultipleLine} sets} */
    public static native boolean nativeGetMultipleLine(long handle);
    public static native float nativeGetLineHeightCoefficient(long handle);
    public static native float nativeGetLineHeightOffset(long handle);
    public static native void nativeSetPosition(long handle, int x, int y);
    public static native int nativeGetPositionX(long handle);
    public static native int nativeGetPositionY(long handle);
    public static native void nativeHorizontalZoom(long handle, float scale);
    /** Implements {@link #setTextSkew}. */
    public static native void nativeHorizontalTilt(long handle, float skew);
    /** In ems. */
    public static native void nativeSetLetterSpacing(long handle, float spacing);
    /** Implements {@link #setFakeBoldText}. */
    public static native void nativeSetFakeBoldText(long handle, boolean enabled);
    /** {@return what {@link #setFakeBoldText} sets} */
    public static native boolean nativeIsFakeBoldText(long handle);
    /** Implements {@link #setStrikeThrough}. */
    public static native void nativeSetStrikeThrough(long handle, boolean enabled);
    /** Implements {@link #setUnderLine}. */
    public static native void nativeSetUnderLine(long handle, boolean enabled);
    public static native boolean nativeIsUnderLined(long handle);
    /** Implements {@link #setSubpixel}. */
    public static native void nativeSetSubpixel(long handle, boolean enabled);
    /** Implements {@link #setTruncationMode}. */
    public static native void nativeSetTruncationMode(long handle, int mode);
    /** As in "liga=0, smcp". */
    public static native void nativeSetFontFeatures(long handle, String features);
    /** {@return what {@link #nativeSetFontFeatures} sets} */
    public static native String nativeGetFontFeatures(long handle);
    /** As in "ar, en-GB". */
    public static native void nativeSetLocales(long handle, String locales);
    /** The default font for 0. */
    public static native void nativeSetFont(long handle, long font);

    public static native FontMetrics nativeGetFontMetrics(long handle);
    public static native float nativeAscent(long handle);
    public static native float nativeDescent(long handle);
    /** Implements {@link #measureText}. */
    public static native float nativeMeasureText(long handle, String text);
    /** What the text covers when it is drawn at the origin. */
    public static native Rect nativeGetTextBounds(long handle, String text);
    /** Writes one width for each char and returns their sum. */
    public static native float nativeGetAdvanceWidths(long handle, String text, float[] widths);
    /**
     * How many chars fit into `maxWidth`, from the start or from the end. Writes one width for each
     * char of the text.
     */
    public static native int nativeGetDisplayNumber(
            long handle, String text, boolean forwards, float maxWidth, float[] measuredWidths);
    /** Implements {@link #getTextPath}. */
    public static native void nativeAddTextToPath(
            long handle, String text, float x, float y, long path);
    /** Writes into `destination` the outline of what drawing `source` would fill. */
    public static native boolean nativeGetFillPath(long handle, long source, long destination);

    static final class PaintCleaner {
        static native void nativePaintRelease(long handle);
    }
}
