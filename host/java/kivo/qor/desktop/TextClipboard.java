package kivo.qor.desktop;

import java.awt.datatransfer.Clipboard;
import java.awt.datatransfer.DataFlavor;
import java.awt.datatransfer.StringSelection;
import java.awt.datatransfer.UnsupportedFlavorException;
import java.io.IOException;
import kivo.qor.components.Text;

/** The text in a clipboard of Java's. */
record TextClipboard(Clipboard clipboard) implements Text.Clipboard {
    @Override
    public void write(String text) {
        clipboard.setContents(new StringSelection(text), null);
    }

    @Override
    public String read() {
        try {
            return (String) clipboard.getData(DataFlavor.stringFlavor);
        } catch (UnsupportedFlavorException | IOException | IllegalStateException noText) {
            return "";
        }
    }
}
