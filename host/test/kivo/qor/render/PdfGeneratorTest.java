package kivo.qor.render;

import static java.nio.charset.StandardCharsets.ISO_8859_1;
import static java.nio.charset.StandardCharsets.UTF_8;
import static kivo.qor.testkit.EngineLog.assertLogs;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertThrows;
import static org.junit.Assert.assertTrue;

import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.OutputStream;
import java.util.ArrayList;
import java.util.List;
import java.util.regex.Pattern;
import kivo.qor.testkit.EngineLog;
import kivo.qor.utils.NativeLibraries;
import org.junit.BeforeClass;
import org.junit.Test;

public class PdfGeneratorTest {
    private final PdfGenerator generator = new PdfGenerator();
    private final long handle = generator.getHandle();
    private final Paint paint = new Paint();
    /** Keeps the canvases from being collected, which would release their handles. */
    private final List<Canvas> canvases = new ArrayList<>();

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    /** Records each call. Throws from the call that `failingCall` names. */
    private static class Stream extends OutputStream {
        final ByteArrayOutputStream bytes = new ByteArrayOutputStream();
        final List<String> calls = new ArrayList<>();
        String failingCall = "";

        private void recordCall(String call) throws IOException {
            calls.add(call);
            if (call.equals(failingCall)) {
                throw new IOException("as the test asked");
            }
        }

        @Override
        public void write(int value) throws IOException {
            recordCall("one byte");
        }

        @Override
        public void write(byte[] buffer, int offset, int length) throws IOException {
            recordCall("write from " + offset);
            bytes.write(buffer, offset, length);
        }

        @Override
        public void flush() throws IOException {
            recordCall("flush");
        }
    }

    /** Begins a page without margins, and returns the handle of its canvas. */
    private long begin(int width, int height) {
        return begin(width, height, 0, 0, width, height);
    }

    /** Begins a page whose content has these edges, and returns the handle of its canvas. */
    private long begin(int width, int height, int left, int top, int right, int bottom) {
        Canvas canvas = new Canvas(
                PdfGenerator.nativeBeginDrawing(handle, width, height, left, top, right, bottom));
        canvases.add(canvas);
        return canvas.getHandle();
    }

    private void draw(long canvas, String text) {
        Paint.nativeSetTextSize(paint.getHandle(), 12);
        Canvas.nativeDrawText(canvas, paint.getHandle(), text, 5, 20);
    }

    /** Adds a page with a text, and returns the handle of its canvas. */
    private long addPage(int width, int height, String text) {
        long canvas = begin(width, height);
        draw(canvas, text);
        PdfGenerator.nativeEndDrawing(handle);
        return canvas;
    }

    /** Returns the document. */
    private byte[] write() {
        Stream stream = new Stream();
        assertEquals(List.of(), write(stream, 4096));
        return stream.bytes.toByteArray();
    }

    /** Writes the document to a stream, and returns the errors that were logged. */
    private List<String> write(OutputStream stream, int bufferLength) {
        return EngineLog.errorsOf(
                () -> PdfGenerator.nativeWriteTo(handle, stream, new byte[bufferLength]));
    }

    /** Passes the document to a program, and returns what this prints, errors included. */
    private static String run(byte[] document, String... command) throws Exception {
        Process process = new ProcessBuilder(command).redirectErrorStream(true).start();
        try (OutputStream input = process.getOutputStream()) {
            input.write(document);
        }
        String output = new String(process.getInputStream().readAllBytes(), UTF_8);
        assertEquals(output, 0, process.waitFor());
        return output;
    }

    /** Returns the first group of each match. */
    private static List<String> find(String pattern, String text) {
        return Pattern.compile(pattern).matcher(text).results().map(r -> r.group(1)).toList();
    }

    /** Returns the sizes of the pages, up to the 99th. */
    private static List<String> sizesOf(byte[] document) throws Exception {
        return find("size: +(\\d+ x \\d+) pts", run(document, "pdfinfo", "-l", "99", "-"));
    }

    /** Returns the text of each page. pdftotext ends each page with a form feed. */
    private static List<String> textsOf(byte[] document) throws Exception {
        return find("([^\f]*?)\n*\f", run(document, "pdftotext", "-", "-"));
    }

    @Test
    public void pagesKeepSizeAndTextEachTimeTheyAreWritten() throws Exception {
        addPage(595, 842, "Grüße 你好");
        PdfGenerator.nativeEndDrawing(handle);  // ignored: no page is being drawn
        addPage(300, 100, "second");

        byte[] document = write();
        assertEquals(List.of("595 x 842", "300 x 100"), sizesOf(document));
        assertEquals(List.of("Grüße 你好", "second"), textsOf(document));
        assertArrayEquals(document, write());
    }

    @Test
    public void documentHasNoMetadataOrErrors() throws Exception {
        addPage(100, 100, "text");
        byte[] document = write();
        // Lines that begin with "Syntax" are errors and warnings.
        assertEquals(List.of(), find("(?m)^(Title|Subject|Keywords|Author|Creator|Producer|\\w+Date"
                + "|Syntax \\w+): *\\S", run(document, "pdfinfo", "-rawdates", "-")));
        assertOffsetsAreRight(document);
    }

    /** Checks the offsets of all objects: programs that read the document would repair wrong ones silently. */
    private static void assertOffsetsAreRight(byte[] document) {
        String text = new String(document, ISO_8859_1);
        int table = Integer.parseInt(find("startxref\n(\\d+)\n%%EOF\n$", text).get(0));
        List<String> offsets = find("(\\d{10}) 00000 n", text.substring(table));
        if (offsets.isEmpty()) {  // newer versions of cairo compress the table
            assertTrue(text.substring(table).matches("(?s)\\d+ 0 obj\n<< /Type /XRef\n.*"));
        } else {
            assertTrue(text.startsWith("xref\n", table));
        }
        for (int i = 0; i < offsets.size(); ++i) {
            assertTrue(text.startsWith((i + 1) + " 0 obj", Integer.parseInt(offsets.get(i))));
        }
    }

    @Test
    public void closeDropsThePagesUnlessDrawingGoesOn() throws Exception {
        addPage(100, 100, "kept");
        begin(100, 100);
        assertEquals(List.of("PdfGenerator: current page is not nullptr"),
                EngineLog.errorsOf(() -> PdfGenerator.nativeClose(handle)));
        // Nothing was dropped, because the second page is still being drawn.
        assertEquals(List.of("kept", ""), textsOf(write()));

        PdfGenerator.nativeEndDrawing(handle);
        assertEquals(List.of(), EngineLog.errorsOf(() -> PdfGenerator.nativeClose(handle)));
        byte[] empty = write();
        assertEquals(List.of("0"), find("/Count (\\d+)", new String(empty, ISO_8859_1)));
        assertOffsetsAreRight(empty);
    }

    @Test
    public void pageThatIsNeverEndedIsBlank() throws Exception {
        draw(begin(100, 100), "first");
        addPage(100, 100, "second");
        assertEquals(List.of("", "second"), textsOf(write()));
    }

    @Test
    public void pageWithoutASizeIsLeftOutAndWithoutContentBlank() throws Exception {
        // Width and height, then the content rectangle: left, top, right and bottom.
        // The widths 101 to 103 mark the pages that are written.
        int[][] pages = {
            {0, 100, 0, 0, 100, 100},
            {101, 100, 0, 0, 0, 100},
            {102, 100, 90, 90, 0, 0},
            {100, -1, 0, 0, 100, 100},
            {103, 100, 200, 0, 300, 100},
        };
        for (int[] page : pages) {
            draw(begin(page[0], page[1], page[2], page[3], page[4], page[5]), "text");
            PdfGenerator.nativeEndDrawing(handle);
        }

        assertEquals(List.of("101 x 100", "102 x 100", "103 x 100"), sizesOf(write()));
        assertEquals(List.of("", "", ""), textsOf(write()));
    }

    @Test
    public void canvasDrawsNothingAfterItsPageHasEnded() throws Exception {
        long ended = addPage(100, 100, "early");
        begin(100, 100);
        draw(ended, "late");
        PdfGenerator.nativeEndDrawing(handle);
        assertEquals(List.of("early", ""), textsOf(write()));
    }

    @Test
    public void canvasDrawsNothingAfterItsGeneratorIsReleased() {
        long other = PdfGenerator.nativeCreatePdfGenerator();
        Canvas canvas = new Canvas(PdfGenerator.nativeBeginDrawing(other, 9, 9, 0, 0, 9, 9));
        canvases.add(canvas);
        assertEquals(9, Canvas.nativeGetDeviceClipBounds(canvas.getHandle()).right);

        PdfGenerator.PdfGeneratorCleaner.nativePdfGeneratorRelease(other);
        draw(canvas.getHandle(), "gone");
        assertEquals(0, Canvas.nativeGetDeviceClipBounds(canvas.getHandle()).right);
    }

    @Test
    public void documentIsWrittenThroughABufferOfAnyLength() {
        addPage(100, 100, "text");
        Stream stream = new Stream();
        assertEquals(List.of(), write(stream, /*bufferLength=*/4));
        assertArrayEquals(write(), stream.bytes.toByteArray());
        // The only flush is the last call.
        assertEquals(List.of("write from 0", "flush"), stream.calls.stream().distinct().toList());
        assertEquals(stream.calls.size() - 1, stream.calls.indexOf("flush"));
    }

    @Test
    public void emptyBufferPassesNothingToTheStream() {
        addPage(100, 100, "text");
        Stream unused = new Stream();
        assertEquals(List.of(), write(unused, /*bufferLength=*/0));
        assertEquals(List.of(), unused.calls);
    }

    @Test
    public void exceptionOfWriteIsLoggedAndEndsTheWriting() {
        addPage(100, 100, "first");
        addPage(100, 100, "second");
        Stream stream = new Stream();
        stream.failingCall = "write from 0";
        assertEquals(List.of("PdfGenerator jni: write to outputStream occoured Exception"),
                write(stream, /*bufferLength=*/16));
        assertEquals(List.of("write from 0"), stream.calls);
    }

    @Test
    public void exceptionOfWriteReachesTheCallerOfWriteTo() {
        addPage(100, 100, "first");
        Stream stream = new Stream();
        stream.failingCall = "write from 0";
        assertThrows(IOException.class, () -> generator.writeTo(stream));
    }

    @Test
    public void exceptionOfFlushIsNotLogged() {
        addPage(100, 100, "first");
        addPage(100, 100, "second");
        Stream stream = new Stream();
        stream.failingCall = "flush";
        assertEquals(List.of(), write(stream, 4096));
        assertEquals(stream.calls.size() - 1, stream.calls.indexOf("flush"));
    }

    @Test
    public void streamMayCloseTheGeneratorDuringWriting() throws Exception {
        addPage(100, 100, "first");
        addPage(100, 100, "second");
        Stream stream = new Stream() {
            @Override
            public void write(byte[] buffer, int offset, int length) throws IOException {
                PdfGenerator.nativeClose(handle);
                super.write(buffer, offset, length);
            }
        };
        write(stream, 4096);
        assertEquals(List.of("first", "second"), textsOf(stream.bytes.toByteArray()));
    }

    @Test
    public void missingArgumentsAreLogged() {
        String noGenerator = "PdfGenerator jni: generator is nullptr";
        String noPdfGenerator = "PdfGenerator jni: PdfGenerator is nullptr";
        String noStream = "PdfGenerator jni: outputStream or buffer is nullptr";
        assertLogs(() -> assertEquals(0, PdfGenerator.nativeBeginDrawing(0, 9, 9, 0, 0, 9, 9)),
                noGenerator);
        assertLogs(() -> PdfGenerator.nativeEndDrawing(0), noGenerator);
        assertLogs(() -> PdfGenerator.nativeClose(0), noGenerator);
        assertLogs(() -> PdfGenerator.nativeWriteTo(0, new Stream(), new byte[1]), noPdfGenerator);
        assertLogs(() -> PdfGenerator.PdfGeneratorCleaner.nativePdfGeneratorRelease(0),
                noPdfGenerator);
        assertLogs(() -> PdfGenerator.nativeWriteTo(handle, null, new byte[1]), noStream);
        assertLogs(() -> PdfGenerator.nativeWriteTo(handle, new Stream(), null), noStream);
    }
}
