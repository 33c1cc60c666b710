package kivo.qor.render;

import kivo.qor.text.Font;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Point;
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

    /** For `setStyle`: draws the inside of a shape. */
    public static final int FILL = 0;
    /** For `setStyle`: draws the outline of a shape. */
    public static final int OUTLINE = 1;
    /** For `setStyle`: draws both. */
    public static final int FILL_AND_OUTLINE = 2;

    /** For `setStrokeCap`: lines end at their last point. */
    public static final int CAP_BUTT = 0;
    /** For `setStrokeCap`: lines have round ends. */
    public static final int CAP_ROUND = 1;
    /** For `setStrokeCap`: lines are longer by half of their width at each end. */
    public static final int CAP_SQUARE = 2;

    /** For `setStrokeJoin`: corners are sharp. */
    public static final int JOIN_MITER = 0;
    /** For `setStrokeJoin`: corners are round. */
    public static final int JOIN_ROUND = 1;
    /** For `setStrokeJoin`: corners are cut off. */
    public static final int JOIN_BEVEL = 2;

    // Blend modes: how a drawing is combined with what is below it.

    /** Removes what is below. */
    public static final int BLEND_CLEAR = 0;
    /** Replaces what is below. */
    public static final int BLEND_SOURCE = 1;
    /** Draws nothing. */
    public static final int BLEND_DESTINATION = 2;
    /** Draws on top, as by default. */
    public static final int BLEND_SOURCE_OVER = 3;
    /** Draws below what is there. */
    public static final int BLEND_DESTINATION_OVER = 4;
    /** Draws only where something is already, and replaces it. */
    public static final int BLEND_SOURCE_IN = 5;
    /** Removes what is below where the drawing is transparent. */
    public static final int BLEND_DESTINATION_IN = 6;
    /** Draws only where nothing is yet, and removes what is below. */
    public static final int BLEND_SOURCE_OUT = 7;
    /** Removes what is below where the drawing is opaque. */
    public static final int BLEND_DESTINATION_OUT = 8;
    /** Draws on top, but only where something is already. */
    public static final int BLEND_SOURCE_ATOP = 9;
    /** Draws below what is there, and removes that where the drawing is transparent. */
    public static final int BLEND_DESTINATION_ATOP = 10;
    /** Draws where nothing is yet, and removes what is below where the drawing is opaque. */
    public static final int BLEND_XOR = 11;
    /** Adds the colours. */
    public static final int BLEND_PLUS = 12;
    /** Multiplies the colours, and also their alpha. */
    public static final int BLEND_MODULATE = 13;
    /** Multiplies the inverted colours, which makes them lighter. */
    public static final int BLEND_SCREEN = 14;
    /** Makes dark colours darker, and light ones lighter. */
    public static final int BLEND_OVERLAY = 15;
    /** Keeps the darker colour. */
    public static final int BLEND_DARKEN = 16;
    /** Keeps the lighter colour. */
    public static final int BLEND_LIGHTEN = 17;
    /** Makes the colours below lighter, to reflect the new ones. */
    public static final int BLEND_COLOR_DODGE = 18;
    /** Makes the colours below darker, to reflect the new ones. */
    public static final int BLEND_COLOR_BURN = 19;
    /** Makes colours darker or lighter, depending on the new ones. */
    public static final int BLEND_HARD_LIGHT = 20;
    /** Like BLEND_HARD_LIGHT, but less. */
    public static final int BLEND_SOFT_LIGHT = 21;
    /** Subtracts the darker colour from the lighter one. */
    public static final int BLEND_DIFFERENCE = 22;
    /** Like BLEND_DIFFERENCE, with less contrast. */
    public static final int BLEND_EXCLUSION = 23;
    /** Multiplies the colours, which makes them darker. */
    public static final int BLEND_MULTIPLY = 24;
    /** Takes the hue of the new colour. */
    public static final int BLEND_HUE = 25;
    /** Takes the saturation of the new colour. */
    public static final int BLEND_SATURATION = 26;
    /** Takes the hue and the saturation of the new colour. */
    public static final int BLEND_COLOR = 27;
    /** Takes the brightness of the new colour. */
    public static final int BLEND_LUMINOSITY = 28;

    /** Creates a black paint. */
    public Paint() {
        super(nativeGetPaintHandle(), PaintCleaner::nativePaintRelease);
    }

    /** Creates a copy of a paint. */
    public Paint(Paint other) {
        super(nativeGetPaintHandleWithPaint(other.handle), PaintCleaner::nativePaintRelease);
        keepAlive(other);
    }

    /** Copies all settings of another paint. */
    public void set(Paint other) {
        nativeSet(handle, other.handle);
        keepAlive(other);
    }

    /** Sets the colour as ARGB. By default it is black. */
    public void setColor(int argb) {
        nativeSetColor(handle, argb);
        keepAlive();
    }

    /** Sets the alpha of the colour, from 0, invisible, to 1. */
    public void setAlpha(float alpha) {
        nativeSetAlpha(handle, alpha);
        keepAlive();
    }

    /** {@return the alpha of the colour, from 0 to 1} */
    public float getAlpha() {
        return kept(nativeGetAlpha(handle));
    }

    /** Sets what is drawn of a shape: FILL, the default, OUTLINE or FILL_AND_OUTLINE. */
    public void setStyle(int style) {
        nativeSetStyle(handle, style);
        keepAlive();
    }

    /** {@return what `setStyle` sets} */
    public int getStyle() {
        return kept(nativeGetStyle(handle));
    }

    /** Draws only the outlines of shapes, with this width in pixels. */
    public void setStroke(float width) {
        setStyle(OUTLINE);
        setStrokeWidth(width);
    }

    /** Sets the width of lines in pixels. Shapes stay filled, or outlined, as they are. */
    public void setStrokeWidth(float width) {
        nativeSetStrokeWidth(handle, width);
        keepAlive();
    }

    /** {@return the width of lines in pixels} */
    public float getStrokeWidth() {
        return kept(nativeGetStrokeWidth(handle));
    }

    /** Sets the ends of lines: CAP_BUTT, the default, CAP_ROUND or CAP_SQUARE. */
    public void setStrokeCap(int cap) {
        nativeSetStrokeCap(handle, cap);
        keepAlive();
    }

    /** {@return what `setStrokeCap` sets} */
    public int getStrokeCap() {
        return kept(nativeGetStrokeCap(handle));
    }

    /** Sets the corners of outlines: JOIN_MITER, the default, JOIN_ROUND or JOIN_BEVEL. */
    public void setStrokeJoin(int join) {
        nativeSetStrokeJoin(handle, join);
        keepAlive();
    }

    /** {@return what `setStrokeJoin` sets} */
    public int getStrokeJoin() {
        return kept(nativeGetStrokeJoin(handle));
    }

    /**
     * Sets how long sharp corners of outlines may become, as a multiple of the stroke width. Longer ones are cut off.
     * By default it is 4.
     */
    public void setStrokeMiter(float miter) {
        nativeSetStrokeMiter(handle, miter);
        keepAlive();
    }

    /** {@return what `setStrokeMiter` sets} */
    public float getStrokeMiter() {
        return kept(nativeGetStrokeMiter(handle));
    }

    /** Draws only the outlines of shapes, with round ends and corners and this width in pixels. */
    public void setRoundStroke(float width) {
        setStroke(width);
        setStrokeCap(CAP_ROUND);
        setStrokeJoin(JOIN_ROUND);
    }

    /** Sets whether edges are smooth. On by default. */
    public void setAntiAlias(boolean enabled) {
        nativeSetAntiAlias(handle, enabled);
        keepAlive();
    }

    /** {@return whether edges are smooth} */
    public boolean isAntiAlias() {
        return kept(nativeIsAntiAlias(handle));
    }

    /** Sets whether gradients are dithered, which hides their steps. Off by default. */
    public void setDither(boolean enabled) {
        nativeSetDither(handle, enabled);
        keepAlive();
    }

    /** {@return whether gradients are dithered} */
    public boolean isDither() {
        return kept(nativeGetDither(handle));
    }

    /** Sets whether pictures that are scaled look smooth. Off by default. */
    public void setFilterBitmap(boolean enabled) {
        nativeSetFilterBitmap(handle, enabled);
        keepAlive();
    }

    /** {@return whether pictures that are scaled look smooth} */
    public boolean isFilterBitmap() {
        return kept(nativeGetFilterBitmap(handle));
    }

    /** Sets how a drawing is combined with what is below it: one of the BLEND constants. */
    public void setBlendMode(int mode) {
        nativeSetBlendMode(handle, mode);
        keepAlive();
    }

    /**
     * Sets a gradient or a picture to draw with in place of the colour. Null removes it. For a linear gradient, see
     * {@link Canvas#drawGradient}.
     */
    public void setShader(Shader shader) {
        nativeSetShader(handle, handleOf(shader));
        keepAlive(shader);
    }

    /** Sets the two colours for {@link Canvas#drawGradient}. */
    public void setGradientColors(int startColor, int endColor) {
        nativeSetGradientShaderColor(handle, new int[] {startColor, endColor});
        keepAlive();
    }

    /** Sets a blur, or another effect for the edges of shapes. Null removes it. */
    public void setMaskFilter(MaskFilter filter) {
        nativeSetMaskFilter(handle, handleOf(filter));
        keepAlive(filter);
    }

    /** Sets dashes or another effect for lines. Null removes it. */
    public void setPathEffect(PathEffect effect) {
        nativeSetPathEffect(handle, handleOf(effect));
        keepAlive(effect);
    }

    /** Sets a matrix that changes all colours: 4 rows of 5 values, the last of each from 0 to 255. */
    public void setColorMatrix(float[] matrix) {
        nativeSetColorFilter(handle, matrix);
        keepAlive();
    }

    /** Sets a filter that changes all colours, in place of a colour matrix. Null removes both. */
    public void setColorFilter(ColorFilter filter) {
        nativeSetColorFilterWithFilterHandle(handle, handleOf(filter));
        keepAlive(filter);
    }

    /**
     * Adds a shadow to everything that is drawn, moved by `dx` and `dy` pixels. A greater `radius`, in pixels, makes it
     * softer; 0 removes it. If it is more than 90, see {@link MaskFilter#blur}.
     */
    public void setShadow(float dx, float dy, float radius, int color) {
        nativeSetBlurDrawLooper(handle, dx, dy, radius, color);
        keepAlive();
    }

    /** Sets the height of the letters in pixels. By default it is 24. */
    public void setTextSize(int size) {
        nativeSetTextSize(handle, size);
        keepAlive();
    }

    /** {@return the height of the letters in pixels} */
    public int getTextSize() {
        return kept(nativeGetTextSize(handle));
    }

    /** Sets the font. Null sets the default one. */
    public void setFont(Font font) {
        nativeSetFont(handle, handleOf(font));
        keepAlive(font);
    }

    /** Sets the languages of the text, such as `ar, en-GB`, for characters that look different in some of them. */
    public void setLocales(String locales) {
        nativeSetLocales(handle, locales);
        keepAlive();
    }

    /** Sets features of the font, such as `liga=0, smcp`. */
    public void setFontFeatures(String features) {
        nativeSetFontFeatures(handle, features);
        keepAlive();
    }

    /** {@return what `setFontFeatures` sets} */
    public String getFontFeatures() {
        return kept(nativeGetFontFeatures(handle));
    }

    /**
     * Sets whether a {@link kivo.qor.text.SimpleTextLayout} with this paint can have several lines, and a {@link
     * kivo.qor.text.TextLayout} after `setTruncationMode`. Off by default. `Canvas.drawText` does not break lines.
     */
    public void setMultipleLine(boolean enabled) {
        nativeSetMultipleLine(handle, enabled);
        keepAlive();
    }

    /** {@return whether a text layout with this paint can have several lines} */
    public boolean isMultipleLine() {
        return kept(nativeGetMultipleLine(handle));
    }

    /**
     * Sets how many lines a text layout with this paint has at most. For a {@link kivo.qor.text.TextLayout}, also call
     * `setTruncationMode`.
     */
    public void setMaxLines(int lines) {
        nativeSetMaxLines(handle, lines);
        keepAlive();
    }

    /** {@return what `setMaxLines` sets} */
    public int getMaxLines() {
        return kept(nativeGetMaxLines(handle));
    }

    /** Sets where a {@link kivo.qor.text.Layout} with this paint draws its text, in pixels. */
    public void setPosition(int x, int y) {
        nativeSetPosition(handle, x, y);
        keepAlive();
    }

    /** {@return what `setPosition` sets} */
    public Point getPosition() {
        Point position = new Point(nativeGetPositionX(handle), nativeGetPositionY(handle));
        keepAlive();
        return position;
    }

    /**
     * Sets where a text layout with this paint gets an ellipsis if the text is too long, for example
     * `Text.ELLIPSIS_AT_END`. By default it gets none.
     */
    public void setTruncationMode(int mode) {
        nativeSetTruncationMode(handle, mode);
        keepAlive();
    }

    /** Makes letters thicker, for fonts that have no bold letters. */
    public void setFakeBoldText(boolean bold) {
        nativeSetFakeBoldText(handle, bold);
        keepAlive();
    }

    /** {@return whether letters are made thicker} */
    public boolean isFakeBoldText() {
        return kept(nativeIsFakeBoldText(handle));
    }

    /**
     * Sets which part of a text stands at the x of `drawText`: `Text.ALIGN_LEFT`, the default, for its left end,
     * `Paint.ALIGN_CENTER` for its middle, or `Text.ALIGN_RIGHT` for its right end. A text layout can also align it
     * vertically, for example with `Text.ALIGN_BOTTOM`.
     */
    public void setTextAlign(int align) {
        nativeSetTextAlign(handle, align);
        keepAlive();
    }

    /** {@return what `setTextAlign` sets} */
    public int getTextAlign() {
        return kept(nativeGetTextAlign(handle));
    }

    /** Sets additional space between letters, as a part of the text size. By default it is 0. */
    public void setLetterSpacing(float ems) {
        nativeSetLetterSpacing(handle, ems);
        keepAlive();
    }

    /** Makes letters wider or narrower by this factor. */
    public void setTextScaleX(float factor) {
        nativeHorizontalZoom(handle, factor);
        keepAlive();
    }

    /** Leans the letters: negative values to the right, for example -0.25. */
    public void setTextSkew(float skew) {
        nativeHorizontalTilt(handle, skew);
        keepAlive();
    }

    /** Sets whether texts are underlined. */
    public void setUnderLine(boolean enabled) {
        nativeSetUnderLine(handle, enabled);
        keepAlive();
    }

    /** {@return whether texts are underlined} */
    public boolean isUnderLine() {
        return kept(nativeIsUnderLined(handle));
    }

    /** Sets whether texts have a line through them. */
    public void setStrikeThrough(boolean enabled) {
        nativeSetStrikeThrough(handle, enabled);
        keepAlive();
    }

    /** Sets whether letters can stand between two pixels, which makes their distances more exact. Off by default. */
    public void setSubpixel(boolean enabled) {
        nativeSetSubpixel(handle, enabled);
        keepAlive();
    }

    /** {@return the width of the text in pixels} */
    public float measureText(String text) {
        return kept(nativeMeasureText(handle, text));
    }

    /** {@return the width of each char of the text, in pixels} */
    public float[] getAdvanceWidths(String text) {
        float[] widths = new float[text.length()];
        if (widths.length > 0) {  // the native would log an empty text as a mistake
            nativeGetAdvanceWidths(handle, text, widths);
        }
        keepAlive();
        return widths;
    }

    /** Returns how many chars of the text fit into this width in pixels, from its start or from its end. */
    public int countFittingChars(String text, float maxWidth, boolean fromStart) {
        return kept(nativeGetDisplayNumber(handle, text, fromStart, maxWidth, new float[text.length()]));
    }

    /** {@return the rectangle that the text covers if it is drawn at 0, 0} */
    public Rect getTextBounds(String text) {
        return kept(nativeGetTextBounds(handle, text));
    }

    /** {@return the measures of the font in its present size} */
    public FontMetrics getFontMetrics() {
        return kept(nativeGetFontMetrics(handle));
    }

    /** Returns the outlines of the letters as a path; `y` is the baseline. */
    public Path getTextPath(String text, float x, float y) {
        Path path = new Path();
        nativeAddTextToPath(handle, text, x, y, path.getHandle());
        keepAlive();
        return path;
    }

    /**
     * Returns the outline of what drawing the path would fill. Returns null if the paint draws only outlines, and their
     * width is 0.
     */
    public Path getFillPath(Path path) {
        Path outline = new Path();
        return kept(nativeGetFillPath(handle, path.getHandle(), outline.getHandle()), path) ? outline : null;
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

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetPaintHandle();
    static native long nativeGetPaintHandleWithPaint(long source);
    static native void nativeSet(long handle, long source);
    static native void nativeReset(long handle);
    static native void nativeSetColor(long handle, int argb);
    static native void nativeSetAlpha(long handle, float alpha);
    static native float nativeGetAlpha(long handle);
    static native void nativeSetStyle(long handle, int style);
    static native int nativeGetStyle(long handle);
    static native void nativeSetStrokeWidth(long handle, float width);
    static native float nativeGetStrokeWidth(long handle);
    static native void nativeSetStrokeMiter(long handle, float miter);
    static native float nativeGetStrokeMiter(long handle);
    static native void nativeSetStrokeCap(long handle, int cap);
    static native int nativeGetStrokeCap(long handle);
    static native void nativeSetStrokeJoin(long handle, int join);
    static native int nativeGetStrokeJoin(long handle);
    static native void nativeSetAntiAlias(long handle, boolean enabled);
    static native boolean nativeIsAntiAlias(long handle);
    static native void nativeSetDither(long handle, boolean enabled);
    static native boolean nativeGetDither(long handle);
    static native void nativeSetFilterBitmap(long handle, boolean enabled);
    static native boolean nativeGetFilterBitmap(long handle);
    static native void nativeSetBlendMode(long handle, int mode);
    static native void nativeSetShader(long handle, long shader);
    static native void nativeSetColorFilterWithFilterHandle(long handle, long colorFilter);
    static native void nativeSetMaskFilter(long handle, long maskFilter);
    static native void nativeSetPathEffect(long handle, long pathEffect);
    static native void nativeSetColorFilter(long handle, float[] matrix);
    static native void nativeSetBlurDrawLooper(long handle, float dx, float dy, float radius, int color);
    static native void nativeSetGradientShaderColor(long handle, int[] colors);
    static native void nativeSetDashPathEffectIntervals(long handle, float[] intervals, int count);
    static native int nativeGetDashIntervalCount(long handle);
    static native void nativeSetDashPathEffectPhase(long handle, float phase);
    static native float nativeGetDashPathEffectPhase(long handle);
    static native void nativeSetCornerPathEffectRadius(long handle, float radius);
    static native float nativeGetCornerPathEffectRadius(long handle);
    static native void nativeSetTextSize(long handle, int size);
    static native int nativeGetTextSize(long handle);
    static native void nativeSetTextAlign(long handle, int align);
    static native int nativeGetTextAlign(long handle);
    static native void nativeSetMaxLines(long handle, int lines);
    static native int nativeGetMaxLines(long handle);
    static native void nativeSetMultipleLine(long handle, boolean enabled);
    static native boolean nativeGetMultipleLine(long handle);
    static native float nativeGetLineHeightCoefficient(long handle);
    static native float nativeGetLineHeightOffset(long handle);
    static native void nativeSetPosition(long handle, int x, int y);
    static native int nativeGetPositionX(long handle);
    static native int nativeGetPositionY(long handle);
    static native void nativeHorizontalZoom(long handle, float scale);
    static native void nativeHorizontalTilt(long handle, float skew);
    static native void nativeSetLetterSpacing(long handle, float spacing);
    static native void nativeSetFakeBoldText(long handle, boolean enabled);
    static native boolean nativeIsFakeBoldText(long handle);
    static native void nativeSetStrikeThrough(long handle, boolean enabled);
    static native void nativeSetUnderLine(long handle, boolean enabled);
    static native boolean nativeIsUnderLined(long handle);
    static native void nativeSetSubpixel(long handle, boolean enabled);
    static native void nativeSetTruncationMode(long handle, int mode);
    static native void nativeSetFontFeatures(long handle, String features);
    static native String nativeGetFontFeatures(long handle);
    static native void nativeSetLocales(long handle, String locales);
    static native void nativeSetFont(long handle, long font);
    static native FontMetrics nativeGetFontMetrics(long handle);
    static native float nativeAscent(long handle);
    static native float nativeDescent(long handle);
    static native float nativeMeasureText(long handle, String text);
    static native Rect nativeGetTextBounds(long handle, String text);
    static native float nativeGetAdvanceWidths(long handle, String text, float[] widths);
    static native int nativeGetDisplayNumber(long handle, String text, boolean forwards, float maxWidth,
            float[] measuredWidths);
    static native void nativeAddTextToPath(long handle, String text, float x, float y, long path);
    static native boolean nativeGetFillPath(long handle, long source, long destination);

    static final class PaintCleaner {
        static native void nativePaintRelease(long handle);
    }
}
