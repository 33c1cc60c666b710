package kivo.qor.text;

import kivo.qor.utils.NativeObject;

/** A text that was laid out once, in a rectangle. It has copies of what it was made of. */
public abstract class Layout extends NativeObject {
    /** Takes over a native layout. */
    protected Layout(long handle) {
        super(handle, LayoutCleaner::nativeLayoutRelease);
    }

    public static native void nativeDrawText(long handle, long canvas);
    public static native void nativeDrawHighlight(
            long handle, long canvas, long path, long paint, int offsetY);
    public static native int nativeGetWidth(long handle);
    public static native int nativeGetHeight(long handle);
    public static native int nativeGetLineCount(long handle);
    /** The paint's line-height coefficient. */
    public static native float nativeGetNumOfFontHeight(long handle);

    public static native int nativeGetAscent(long handle, int line);
    public static native int nativeGetDescent(long handle, int line);
    public static native int nativeGetBaseline(long handle, int line);
    public static native int nativeGetTop(long handle, int line);
    public static native int nativeGetBottom(long handle, int line);
    public static native int nativeGetBeginCharIndex(long handle, int line);
    /** One past the line's last character. */
    public static native int nativeGetEndCharIndex(long handle, int line);
    public static native float nativeGetLineStart(long handle, int line);
    public static native float nativeGetLineEnd(long handle, int line);
    /** Without the spaces at the line's end. */
    public static native float nativeGetTextWidth(long handle, int line);
    /** With them. */
    public static native int nativeGetLimitWidth(long handle, int line);

    public static native int nativeGetLineIndexByCharIndex(long handle, int offset);
    public static native int nativeGetLineIndexByCoordinate(long handle, int y);
    public static native int nativeGetCharIndexByCoordinate(long handle, int line, float x);
    /** A cursor's distance from its line's start: there are two where the direction changes. */
    public static native float nativeGetCoordinateInMainDir(long handle, int offset);
    public static native float nativeGetCoordinateInSecondDir(long handle, int offset);
    /** The character's baseline. */
    public static native float nativeGetCoordinateForVertical(long handle, int offset);

    static final class LayoutCleaner {
        static native void nativeLayoutRelease(long handle);
    }
}
