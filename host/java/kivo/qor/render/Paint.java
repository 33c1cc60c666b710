package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.text.Font;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * Says how shapes, pictures and texts are drawn: colour, width of lines, font and effects. A new paint is black and
 * fills shapes. A canvas uses the paint as it is during the call: you can change it afterwards.
 */
public final class Paint extends NativeObject {
    /**
     * For `setTextAlign`: the middle of the text stands at the x of `drawText`. The same as
     * `Text.ALIGN_HORIZONTAL_CENTER`. `Text.ALIGN_CENTER` also centres vertically.
     */
    public static final int ALIGN_CENTER = 8;
    /** For `setBlendMode`: multiplies the colours, which makes them darker. */
    public static final int BLEND_MULTIPLY = 24;

    /** For `nativeSetStyle`: draws the outline of a shape. */
    private static final int OUTLINE = 1;
    /** For `nativeSetStrokeCap` and `nativeSetStrokeJoin`. */
    private static final int ROUND = 1;

    /** Creates a black paint. */
    public Paint() {
        super(nativeGetPaintHandle(), PaintCleaner::nativePaintRelease);
    }

    /** Creates a copy of a paint. */
    public Paint(Paint other) {
        super(nativeGetPaintHandleWithPaint(other.getHandle()), PaintCleaner::nativePaintRelease);
        Reference.reachabilityFence(other);
    }

    /** Sets the colour as ARGB. By default it is black. */
    public void setColor(int argb) {
        nativeSetColor(handle, argb);
        Reference.reachabilityFence(this);
    }

    /** Draws only the outlines of shapes, with this width in pixels. */
    public void setStroke(float width) {
        nativeSetStyle(handle, OUTLINE);
        nativeSetStrokeWidth(handle, width);
        Reference.reachabilityFence(this);
    }

    /** Sets the width of lines in pixels. Shapes stay filled, or outlined, as they are. */
    public void setStrokeWidth(float width) {
        nativeSetStrokeWidth(handle, width);
        Reference.reachabilityFence(this);
    }

    /** Draws only the outlines of shapes, with round ends and corners and this width in pixels. */
    public void setRoundStroke(float width) {
        setStroke(width);
        nativeSetStrokeCap(handle, ROUND);
        nativeSetStrokeJoin(handle, ROUND);
        Reference.reachabilityFence(this);
    }

    /** Sets whether gradients are dithered, which hides their steps. Off by default. */
    public void setDither(boolean enabled) {
        nativeSetDither(handle, enabled);
        Reference.reachabilityFence(this);
    }

    /** Sets whether pictures that are scaled look smooth. Off by default. */
    public void setFilterBitmap(boolean enabled) {
        nativeSetFilterBitmap(handle, enabled);
        Reference.reachabilityFence(this);
    }

    /**
     * Sets how new colours are combined with those below: a blend mode as in {@link Canvas}, by default 3, which draws
     * on top.
     */
    public void setBlendMode(int mode) {
        nativeSetBlendMode(handle, mode);
        Reference.reachabilityFence(this);
    }

    /**
     * Sets a gradient or a picture to draw with in place of the colour. Null removes it. For a linear gradient, see
     * {@link Shader}.
     */
    public void setShader(Shader shader) {
        nativeSetShader(handle, handleOf(shader));
        Reference.reachabilityFence(shader);
        Reference.reachabilityFence(this);
    }

    /** Sets a blur. Null removes it. */
    public void setMaskFilter(MaskFilter filter) {
        nativeSetMaskFilter(handle, handleOf(filter));
        Reference.reachabilityFence(filter);
        Reference.reachabilityFence(this);
    }

    /** Sets dashes or another effect for lines. Null removes it. */
    public void setPathEffect(PathEffect effect) {
        nativeSetPathEffect(handle, handleOf(effect));
        Reference.reachabilityFence(effect);
        Reference.reachabilityFence(this);
    }

    /** Sets a matrix that changes all colours: 4 rows of 5 values, the last of each from 0 to 255. */
    public void setColorMatrix(float[] matrix) {
        nativeSetColorFilter(handle, matrix);
        Reference.reachabilityFence(this);
    }

    /** Sets a filter that changes all colours, in place of a colour matrix. Null removes both. */
    public void setColorFilter(ColorFilter filter) {
        nativeSetColorFilterWithFilterHandle(handle, handleOf(filter));
        Reference.reachabilityFence(filter);
        Reference.reachabilityFence(this);
    }

    /**
     * Adds a shadow to everything that is drawn, moved by `dx` and `dy` pixels. A greater `radius`, in pixels, makes it
     * softer; 0 removes it. If it is more than 90, see {@link MaskFilter#blur}.
     */
    public void setShadow(float dx, float dy, float radius, int color) {
        nativeSetBlurDrawLooper(handle, dx, dy, radius, color);
        Reference.reachabilityFence(this);
    }

    /** Sets the height of the letters in pixels. By default it is 24. */
    public void setTextSize(int size) {
        nativeSetTextSize(handle, size);
        Reference.reachabilityFence(this);
    }

    /** Sets the font. Null sets the default one. */
    public void setFont(Font font) {
        nativeSetFont(handle, handleOf(font));
        Reference.reachabilityFence(font);
        Reference.reachabilityFence(this);
    }

    /** Sets the languages of the text, such as `ar, en-GB`, for characters that look different in some of them. */
    public void setLocales(String locales) {
        nativeSetLocales(handle, locales);
        Reference.reachabilityFence(this);
    }

    /**
     * Sets whether a text layout with this paint, such as a {@link kivo.qor.text.TextLayout}, can have several lines.
     * Off by default. `Canvas.drawText` does not break lines.
     */
    public void setMultipleLine(boolean enabled) {
        nativeSetMultipleLine(handle, enabled);
        Reference.reachabilityFence(this);
    }

    /**
     * Sets where a text layout with this paint gets an ellipsis if the text is too long: 0, the default, nowhere, 1
     * at the start, 2 in the middle, 3 at the end.
     */
    public void setTruncationMode(int mode) {
        nativeSetTruncationMode(handle, mode);
        Reference.reachabilityFence(this);
    }

    /** Makes letters thicker, for fonts that have no bold letters. */
    public void setFakeBoldText(boolean bold) {
        nativeSetFakeBoldText(handle, bold);
        Reference.reachabilityFence(this);
    }

    /**
     * Sets which part of a text stands at the x of `drawText`: `Text.ALIGN_LEFT`, the default, for its left end,
     * `Paint.ALIGN_CENTER` for its middle, or `Text.ALIGN_RIGHT` for its right end.
     */
    public void setTextAlign(int align) {
        nativeSetTextAlign(handle, align);
        Reference.reachabilityFence(this);
    }

    /** Sets additional space between letters, as a part of the text size. By default it is 0. */
    public void setLetterSpacing(float ems) {
        nativeSetLetterSpacing(handle, ems);
        Reference.reachabilityFence(this);
    }

    /** Leans the letters: negative values to the right, for example -0.25. */
    public void setTextSkew(float skew) {
        nativeHorizontalTilt(handle, skew);
        Reference.reachabilityFence(this);
    }

    /** Sets whether texts are underlined. */
    public void setUnderLine(boolean enabled) {
        nativeSetUnderLine(handle, enabled);
        Reference.reachabilityFence(this);
    }

    /** Sets whether texts have a line through them. */
    public void setStrikeThrough(boolean enabled) {
        nativeSetStrikeThrough(handle, enabled);
        Reference.reachabilityFence(this);
    }

    /** Sets whether letters can stand between two pixels, which makes their distances more exact. Off by default. */
    public void setSubpixel(boolean enabled) {
        nativeSetSubpixel(handle, enabled);
        Reference.reachabilityFence(this);
    }

    /** {@return the width of the text in pixels} */
    public float measureText(String text) {
        float width = nativeMeasureText(handle, text);
        Reference.reachabilityFence(this);
        return width;
    }

    /** Returns the outlines of the letters as a path; `y` is the baseline. */
    public Path getTextPath(String text, float x, float y) {
        Path path = new Path();
        nativeAddTextToPath(handle, text, x, y, path.getHandle());
        Reference.reachabilityFence(this);
        return path;
    }

    /** The measures of a font in pixels. They count from the baseline: those above it are negative. */
    public static final class FontMetrics {
        /** The highest point of all letters. */
        public final float top;
        /** The top of usual letters. */
        public final float ascent;
        /** The bottom of usual letters. */
        public final float descent;
        /** The lowest point of all letters. */
        public final float bottom;
        /** The space between two lines. */
        public final float leading;

        /** Called by the engine. */
        public FontMetrics(float top, float ascent, float descent, float bottom, float leading) {
            this.top = top;
            this.ascent = ascent;
            this.descent = descent;
            this.bottom = bottom;
            this.leading = leading;
        }
    }

    /** Creates a native paint. */
    public static native long nativeGetPaintHandle();
    /** Creates a copy of a native paint. */
    public static native long nativeGetPaintHandleWithPaint(long source);
    /** Copies all settings of another paint. */
    public static native void nativeSet(long handle, long source);
    /** Sets everything to the defaults, except that edges are no longer smooth. */
    public static native void nativeReset(long handle);

    /** Implements {@link #setColor}. */
    public static native void nativeSetColor(long handle, int argb);
    /** Sets the alpha of the colour, from 0, invisible, to 1. */
    public static native void nativeSetAlpha(long handle, float alpha);
    /** {@return what {@link #nativeSetAlpha} sets} */
    public static native float nativeGetAlpha(long handle);
    /** Sets what is drawn of a shape: 0, the default, its inside, 1 its outline, 2 both. */
    public static native void nativeSetStyle(long handle, int style);
    /** {@return what {@link #nativeSetStyle} sets} */
    public static native int nativeGetStyle(long handle);
    /** Implements {@link #setStrokeWidth}. */
    public static native void nativeSetStrokeWidth(long handle, float width);
    /** {@return what {@link #setStrokeWidth} sets} */
    public static native float nativeGetStrokeWidth(long handle);
    /** Sets how long sharp corners of outlines may become, as a multiple of the stroke width. By default it is 4. */
    public static native void nativeSetStrokeMiter(long handle, float miter);
    /** {@return what {@link #nativeSetStrokeMiter} sets} */
    public static native float nativeGetStrokeMiter(long handle);
    /** Sets the ends of lines: 0, the default, flat, 1 round, 2 square. */
    public static native void nativeSetStrokeCap(long handle, int cap);
    /** {@return what {@link #nativeSetStrokeCap} sets} */
    public static native int nativeGetStrokeCap(long handle);
    /** Sets the corners of outlines: 0, the default, sharp, 1 round, 2 cut off. */
    public static native void nativeSetStrokeJoin(long handle, int join);
    /** {@return what {@link #nativeSetStrokeJoin} sets} */
    public static native int nativeGetStrokeJoin(long handle);
    /** Sets whether edges are smooth. On by default. */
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

    /** Sets the shader. 0 removes it. */
    public static native void nativeSetShader(long handle, long shader);
    /** Implements {@link #setColorFilter}. 0 removes it. */
    public static native void nativeSetColorFilterWithFilterHandle(long handle, long colorFilter);
    /** Sets the mask filter. 0 removes it. */
    public static native void nativeSetMaskFilter(long handle, long maskFilter);
    /** Sets the path effect. 0 removes it. */
    public static native void nativeSetPathEffect(long handle, long pathEffect);

    /** Implements {@link #setColorMatrix}. */
    public static native void nativeSetColorFilter(long handle, float[] matrix);
    /** Implements {@link #setShadow}. */
    public static native void nativeSetBlurDrawLooper(
            long handle, float dx, float dy, float radius, int color);
    /** Sets the two colours for `Canvas.nativeDrawPolylineShadow`. */
    public static native void nativeSetGradientShaderColor(long handle, int[] colors);
    /**
     * Draws lines with dashes: the first `count` lengths, of dashes and gaps in turn, in pixels. The count has to be
     * even, and 20 at most.
     */
    public static native void nativeSetDashPathEffectIntervals(
            long handle, float[] intervals, int count);
    /** {@return how many lengths {@link #nativeSetDashPathEffectIntervals} has set} */
    public static native int nativeGetDashIntervalCount(long handle);
    /** Sets where in the pattern the dashes begin, in pixels. */
    public static native void nativeSetDashPathEffectPhase(long handle, float phase);
    /** {@return what {@link #nativeSetDashPathEffectPhase} sets} */
    public static native float nativeGetDashPathEffectPhase(long handle);
    /**
     * Rounds the corners of outlines with this radius in pixels, in place of dashes. A negative radius removes any path
     * effect.
     */
    public static native void nativeSetCornerPathEffectRadius(long handle, float radius);
    /** {@return what {@link #nativeSetCornerPathEffectRadius} sets} */
    public static native float nativeGetCornerPathEffectRadius(long handle);

    /** Implements {@link #setTextSize}. */
    public static native void nativeSetTextSize(long handle, int size);
    /** {@return what {@link #setTextSize} sets} */
    public static native int nativeGetTextSize(long handle);
    /** Sets the alignment of texts, joined with `|`: 4 left, 8 centre, 16 right; 64 vertical centre, 128 bottom. */
    public static native void nativeSetTextAlign(long handle, int align);
    /** {@return what {@link #setTextAlign} sets} */
    public static native int nativeGetTextAlign(long handle);
    /** Sets how many lines a text layout with this paint has at most. */
    public static native void nativeSetMaxLines(long handle, int lines);
    /** {@return what {@link #nativeSetMaxLines} sets} */
    public static native int nativeGetMaxLines(long handle);
    /** Implements {@link #setMultipleLine}. */
    public static native void nativeSetMultipleLine(long handle, boolean enabled);
    /** {@return what {@link #setMultipleLine} sets} */
    public static native boolean nativeGetMultipleLine(long handle);
    /** {@return the factor for the height of lines} */
    public static native float nativeGetLineHeightCoefficient(long handle);
    /** {@return the pixels that are added to the height of lines} */
    public static native float nativeGetLineHeightOffset(long handle);
    /** Sets where a {@link kivo.qor.text.Layout} draws its text, in pixels. */
    public static native void nativeSetPosition(long handle, int x, int y);
    /** {@return the x that {@link #nativeSetPosition} sets} */
    public static native int nativeGetPositionX(long handle);
    /** {@return the y that {@link #nativeSetPosition} sets} */
    public static native int nativeGetPositionY(long handle);
    /** Makes letters wider or narrower by this factor. */
    public static native void nativeHorizontalZoom(long handle, float scale);
    /** Implements {@link #setTextSkew}. */
    public static native void nativeHorizontalTilt(long handle, float skew);
    /** Implements {@link #setLetterSpacing}. */
    public static native void nativeSetLetterSpacing(long handle, float spacing);
    /** Implements {@link #setFakeBoldText}. */
    public static native void nativeSetFakeBoldText(long handle, boolean enabled);
    /** {@return what {@link #setFakeBoldText} sets} */
    public static native boolean nativeIsFakeBoldText(long handle);
    /** Implements {@link #setStrikeThrough}. */
    public static native void nativeSetStrikeThrough(long handle, boolean enabled);
    /** Implements {@link #setUnderLine}. */
    public static native void nativeSetUnderLine(long handle, boolean enabled);
    /** {@return what {@link #setUnderLine} sets} */
    public static native boolean nativeIsUnderLined(long handle);
    /** Implements {@link #setSubpixel}. */
    public static native void nativeSetSubpixel(long handle, boolean enabled);
    /** Implements {@link #setTruncationMode}. */
    public static native void nativeSetTruncationMode(long handle, int mode);
    /** Sets features of the font, such as `liga=0, smcp`. */
    public static native void nativeSetFontFeatures(long handle, String features);
    /** {@return what {@link #nativeSetFontFeatures} sets} */
    public static native String nativeGetFontFeatures(long handle);
    /** Implements {@link #setLocales}. */
    public static native void nativeSetLocales(long handle, String locales);
    /** Implements {@link #setFont}. 0 sets the default font. */
    public static native void nativeSetFont(long handle, long font);

    /** {@return the measures of the font in its present size} */
    public static native FontMetrics nativeGetFontMetrics(long handle);
    /** {@return how far usual letters reach above the baseline, as a negative number in pixels} */
    public static native float nativeAscent(long handle);
    /** {@return how far usual letters reach below the baseline, in pixels} */
    public static native float nativeDescent(long handle);
    /** Implements {@link #measureText}. */
    public static native float nativeMeasureText(long handle, String text);
    /** {@return the rectangle that the text covers if it is drawn at the origin} */
    public static native Rect nativeGetTextBounds(long handle, String text);
    /** Writes one width for each char, and returns their sum in pixels. */
    public static native float nativeGetAdvanceWidths(long handle, String text, float[] widths);
    /**
     * Returns how many chars fit into `maxWidth` pixels, from the start or from the end. Also writes one width for each
     * char of the text.
     */
    public static native int nativeGetDisplayNumber(
            long handle, String text, boolean forwards, float maxWidth, float[] measuredWidths);
    /** Implements {@link #getTextPath}. */
    public static native void nativeAddTextToPath(
            long handle, String text, float x, float y, long path);
    /**
     * Writes into `destination` the outline of what drawing `source` would fill. Returns false, and writes nothing, if
     * the paint draws only outlines and their width is 0.
     */
    public static native boolean nativeGetFillPath(long handle, long source, long destination);

    static final class PaintCleaner {
        static native void nativePaintRelease(long handle);
    }
}
