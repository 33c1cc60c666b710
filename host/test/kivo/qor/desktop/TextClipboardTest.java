package kivo.qor.desktop;

import static org.junit.Assert.assertEquals;

import java.awt.datatransfer.Clipboard;
import java.awt.datatransfer.DataFlavor;
import java.util.concurrent.CountDownLatch;
import org.junit.Test;

public class TextClipboardTest {
    @Test(timeout = 20_000)
    public void textIsEmptyIfTheClipboardDoesNotRespond() {
        Clipboard clipboard = new Clipboard("hangs") {
            @Override
            public Object getData(DataFlavor flavor) {
                try {
                    new CountDownLatch(1).await();  // never ends
                } catch (InterruptedException end) {
                    Thread.currentThread().interrupt();
                }
                return "late";
            }
        };
        assertEquals("", new TextClipboard(clipboard).read());
    }
}
