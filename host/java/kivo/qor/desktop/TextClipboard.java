package kivo.qor.desktop;

import java.awt.datatransfer.Clipboard;
import java.awt.datatransfer.DataFlavor;
import java.awt.datatransfer.StringSelection;
import java.awt.datatransfer.UnsupportedFlavorException;
import java.io.IOException;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.TimeUnit;
import kivo.qor.components.Text;

/** The text in a clipboard of Java's. */
record TextClipboard(Clipboard clipboard) implements Text.Clipboard {
    private static final int PATIENCE_MS = 1000;

    @Override
    public void write(String text) {
        clipboard.setContents(new StringSelection(text), null);
    }

    /** Nothing from a program that does not answer: the UI thread waits here. */
    @Override
    public String read() {
        return CompletableFuture.supplyAsync(this::readPatiently)
                .completeOnTimeout("", PATIENCE_MS, TimeUnit.MILLISECONDS).join();
    }

    private String readPatiently() {
        try {
            return (String) clipboard.getData(DataFlavor.stringFlavor);
        } catch (UnsupportedFlavorException | IOException | IllegalStateException noText) {
            return "";
        }
    }
}
