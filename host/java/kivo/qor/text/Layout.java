package kivo.qor.text;

import kivo.qor.utils.NativeObject;

/**
 * The base of texts that are laid out once, to be measured and drawn. For most purposes {@link TextLayout} is simpler.
 * Lines and positions count from 0, sizes are in pixels. For a line that does not exist most methods return -1.
 */
public abstract class Layout extends NativeObject {
    /** Takes over a native layout. */
    protected Layout(long handle) {
        super(handle, LayoutCleaner::nativeLayoutRelease);
    }

    /** Draws the text onto a canvas, at the position that `Paint.setPosition` has set in its paint. */
    public static native void nativeDrawText(long handle, long canvas);
    /** Draws a path with this paint, moved down by `offsetY`. */
    public static native void nativeDrawHighlight(
            long handle, long canvas, long path, long paint, int offsetY);
    /** {@return the width of the text} */
    public static native int nativeGetWidth(long handle);
    /** {@return the height of the text} */
    public static native int nativeGetHeight(long handle);
    /** {@return the number of lines that are shown} */
    public static native int nativeGetLineCount(long handle);
    /** Despite its name, returns the factor of the paint for the height of lines. */
    public static native float nativeGetNumOfFontHeight(long handle);

    /** {@return how far the line reaches above its baseline, as a negative number; 0 for a line that does not exist} */
    public static native int nativeGetAscent(long handle, int line);
    /**
     * {@return how far the line reaches below its baseline, with the space to the next line; 0 for a line that does not
     * exist}
     */
    public static native int nativeGetDescent(long handle, int line);
    /** {@return the y of the line's baseline} */
    public static native int nativeGetBaseline(long handle, int line);
    /** {@return the y of the line's top} */
    public static native int nativeGetTop(long handle, int line);
    /** {@return the y of the line's bottom} */
    public static native int nativeGetBottom(long handle, int line);
    /** {@return the position of the line's first character} */
    public static native int nativeGetBeginCharIndex(long handle, int line);
    /** {@return the position behind the line's last character} */
    public static native int nativeGetEndCharIndex(long handle, int line);
    /** {@return the x of the line's left edge} */
    public static native float nativeGetLineStart(long handle, int line);
    /** {@return the x of the line's right edge} */
    public static native float nativeGetLineEnd(long handle, int line);
    /** {@return the width of the line without the spaces at its end} */
    public static native float nativeGetTextWidth(long handle, int line);
    /** {@return the width of the line with the spaces at its end} */
    public static native int nativeGetLimitWidth(long handle, int line);

    /** {@return the line that has the character at this position; -1 outside the text} */
    public static native int nativeGetLineIndexByCharIndex(long handle, int offset);
    /** {@return the line at this y} */
    public static native int nativeGetLineIndexByCoordinate(long handle, int y);
    /** {@return the position of the character at this x in a line} */
    public static native int nativeGetCharIndexByCoordinate(long handle, int line, float x);
    /**
     * Returns how far a cursor at this position stands from the start of its line. Where a text changes its direction
     * there are two such places: this is the one in the direction of the line.
     */
    public static native float nativeGetCoordinateInMainDir(long handle, int offset);
    /** Returns the other of the two places of {@link #nativeGetCoordinateInMainDir}. */
    public static native float nativeGetCoordinateInSecondDir(long handle, int offset);
    /** {@return the y of the baseline of the character at this position} */
    public static native float nativeGetCoordinateForVertical(long handle, int offset);

    static final class LayoutCleaner {
        static native void nativeLayoutRelease(long handle);
    }
}
