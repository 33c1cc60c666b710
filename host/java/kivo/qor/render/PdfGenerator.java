package kivo.qor.render;

import java.io.OutputStream;
import kivo.qor.utils.NativeObject;

/**
 * Pages that are drawn with an ordinary canvas and written as one PDF document. Sizes are in points,
 * 72 to the inch. Used by one thread at a time.
 */
public final class PdfGenerator extends NativeObject {
    public PdfGenerator() {
        super(nativeCreatePdfGenerator(), PdfGeneratorCleaner::nativePdfGeneratorRelease);
    }

    public static native long nativeCreatePdfGenerator();
    /**
     * Adds a page. Returns a canvas that draws its content, from the content's corner, until the page
     * ends. The caller releases it. A page that was never ended stays blank.
     */
    public static native long nativeBeginDrawing(long handle, int pageWidth, int pageHeight,
            int contentLeft, int contentTop, int contentRight, int contentBottom);
    public static native void nativeEndDrawing(long handle);
    /** Drops all pages, unless one is being drawn. */
    public static native void nativeClose(long handle);
    /**
     * Writes the pages, which stay, through `buffer`, and flushes the stream. What the stream throws
     * is printed and ends the writing; it does not reach the caller.
     */
    public static native void nativeWriteTo(long handle, OutputStream stream, byte[] buffer);

    static final class PdfGeneratorCleaner {
        static native void nativePdfGeneratorRelease(long handle);
    }
}
