package kivo.qor.desktop;

import java.awt.datatransfer.Clipboard;
import java.awt.datatransfer.DataFlavor;
import java.awt.datatransfer.StringSelection;
import java.awt.datatransfer.UnsupportedFlavorException;
import java.io.IOException;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.TimeUnit;
import kivo.qor.components.Text;

/** Lets text components copy to a clipboard of Java, and paste from it. */
record TextClipboard(Clipboard clipboard) implements Text.Clipboard {
    private static final int TIMEOUT_MS = 1000;

    @Override
    public void write(String text) {
        clipboard.setContents(new StringSelection(text), null);
    }

    /** Returns an empty text if the program that has the text does not answer in time, since the UI thread waits. */
    @Override
    public String read() {
        return CompletableFuture.supplyAsync(this::readBlocking)
                .completeOnTimeout("", TIMEOUT_MS, TimeUnit.MILLISECONDS).join();
    }

    private String readBlocking() {
        try {
            return (String) clipboard.getData(DataFlavor.stringFlavor);
        } catch (UnsupportedFlavorException | IOException | IllegalStateException noText) {
            return "";
        }
    }
}
