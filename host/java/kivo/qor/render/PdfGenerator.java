package kivo.qor.render;

import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.OutputStream;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * Writes a PDF document whose pages are drawn with a canvas. Sizes are in points, 72 to the inch. Use it on one thread
 * at a time.
 */
public final class PdfGenerator extends NativeObject {
    private static final int BUFFER_SIZE = 8192;

    /** Creates a document without pages. */
    public PdfGenerator() {
        super(nativeCreatePdfGenerator(), PdfGeneratorCleaner::nativePdfGeneratorRelease);
    }

    /** Adds a page, and returns a canvas that draws on it until `endPage`. A page that was never ended stays blank. */
    public Canvas beginPage(int width, int height) {
        return beginPage(width, height, new Rect(0, 0, width, height));
    }

    /** Adds a page. The canvas draws only in the rectangle `content`, and has its origin there. */
    public Canvas beginPage(int width, int height, Rect content) {
        return kept(new Canvas(nativeBeginDrawing(
                handle, width, height, content.left, content.top, content.right, content.bottom)));
    }

    /** Ends the page. */
    public void endPage() {
        nativeEndDrawing(handle);
        keepAlive();
    }

    /** Removes all pages. Does nothing while a page is being drawn. */
    public void clear() {
        nativeClose(handle);
        keepAlive();
    }

    /** Writes the document to the stream. The pages stay. */
    public void writeTo(OutputStream stream) throws IOException {
        // The native does not pass on the exceptions of a stream. This one throws none.
        ByteArrayOutputStream document = new ByteArrayOutputStream();
        nativeWriteTo(handle, document, new byte[BUFFER_SIZE]);
        keepAlive();
        document.writeTo(stream);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreatePdfGenerator();
    static native long nativeBeginDrawing(long handle, int pageWidth, int pageHeight, int contentLeft,
            int contentTop, int contentRight, int contentBottom);
    static native void nativeEndDrawing(long handle);
    static native void nativeClose(long handle);
    static native void nativeWriteTo(long handle, OutputStream stream, byte[] buffer);

    static final class PdfGeneratorCleaner {
        static native void nativePdfGeneratorRelease(long handle);
    }
}
