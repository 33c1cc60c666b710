package kivo.qor.text;

import kivo.qor.render.Canvas;
import kivo.qor.utils.NativeObject;

/**
 * The base of texts that are laid out once, to be measured and drawn. For most purposes {@link TextLayout} is simpler.
 * Lines and positions in the text count from 0, sizes are in pixels.
 */
public abstract class Layout extends NativeObject {
    /** Takes over a native layout. */
    Layout(long handle) {
        super(handle, LayoutCleaner::nativeLayoutRelease);
    }

    /** Draws the text, at the position that `Paint.setPosition` has set in its paint before the layout was made. */
    public void draw(Canvas canvas) {
        nativeDrawText(handle, canvas.getHandle());
        keepAlive(canvas);
    }

    /** {@return the height of the text} */
    public int getHeight() {
        return kept(nativeGetHeight(handle));
    }

    /** {@return the number of lines that are shown} */
    public int getLineCount() {
        return kept(nativeGetLineCount(handle));
    }

    /** {@return the width of a line, without the spaces at its end; -1 if there is no such line} */
    public float getLineWidth(int line) {
        return kept(nativeGetTextWidth(handle, line));
    }

    /** {@return the position in the text of a line's first character; -1 if there is no such line} */
    public int getLineStart(int line) {
        return kept(nativeGetBeginCharIndex(handle, line));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native void nativeDrawText(long handle, long canvas);
    static native void nativeDrawHighlight(long handle, long canvas, long path, long paint, int offsetY);
    static native int nativeGetWidth(long handle);
    static native int nativeGetHeight(long handle);
    static native int nativeGetLineCount(long handle);
    /** Despite its name, returns the factor of the paint for the height of lines. */
    static native float nativeGetNumOfFontHeight(long handle);
    static native int nativeGetAscent(long handle, int line);
    static native int nativeGetDescent(long handle, int line);
    static native int nativeGetBaseline(long handle, int line);
    static native int nativeGetTop(long handle, int line);
    static native int nativeGetBottom(long handle, int line);
    static native int nativeGetBeginCharIndex(long handle, int line);
    static native int nativeGetEndCharIndex(long handle, int line);
    static native float nativeGetLineStart(long handle, int line);
    static native float nativeGetLineEnd(long handle, int line);
    static native float nativeGetTextWidth(long handle, int line);
    static native int nativeGetLimitWidth(long handle, int line);
    static native int nativeGetLineIndexByCharIndex(long handle, int offset);
    static native int nativeGetLineIndexByCoordinate(long handle, int y);
    static native int nativeGetCharIndexByCoordinate(long handle, int line, float x);
    static native float nativeGetCoordinateInMainDir(long handle, int offset);
    static native float nativeGetCoordinateInSecondDir(long handle, int offset);
    static native float nativeGetCoordinateForVertical(long handle, int offset);

    static final class LayoutCleaner {
        static native void nativeLayoutRelease(long handle);
    }
}
