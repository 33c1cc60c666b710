package kivo.qor.render;

import java.io.OutputStream;
import kivo.qor.utils.NativeObject;

/**
 * Writes a PDF document whose pages are drawn with a canvas. Sizes are in points, 72 to the inch. Use it on one thread
 * at a time.
 */
public final class PdfGenerator extends NativeObject {
    /** Creates a document without pages. */
    public PdfGenerator() {
        super(nativeCreatePdfGenerator(), PdfGeneratorCleaner::nativePdfGeneratorRelease);
    }

    /** Creates the native document. */
    public static native long nativeCreatePdfGenerator();
    /**
     * Adds a page, and returns the handle of a canvas that draws on it until `nativeEndDrawing`. Its origin is the
     * upper left corner of the content. The caller releases the canvas: pass the handle to {@link Canvas#Canvas(long)}.
     * A page that was never ended stays blank.
     */
    public static native long nativeBeginDrawing(long handle, int pageWidth, int pageHeight,
            int contentLeft, int contentTop, int contentRight, int contentBottom);
    /** Ends the page. */
    public static native void nativeEndDrawing(long handle);
    /** Drops all pages. Does nothing while a page is being drawn. */
    public static native void nativeClose(long handle);
    /**
     * Writes the document to the stream, piece by piece through `buffer`. The pages stay. An exception of the stream is
     * printed and ends the writing; it does not reach the caller.
     */
    public static native void nativeWriteTo(long handle, OutputStream stream, byte[] buffer);

    static final class PdfGeneratorCleaner {
        static native void nativePdfGeneratorRelease(long handle);
    }
}
