package kivo.qor.preview;

import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import kivo.qor.utils.NativeLibraries;

/** Draws the gallery through the host classes and writes it to the PNG file that it is given. */
public final class Preview {
    private Preview() {}

    public static void main(String[] arguments) {
        if (arguments.length != 1) {
            System.err.println("Usage: Preview <picture.png>");
            System.exit(2);
        }
        Path file = Path.of(arguments[0]).toAbsolutePath();
        NativeLibraries.loadGraphics();

        Sheet sheet = new Sheet(Gallery.WIDTH, Gallery.HEIGHT);
        new Gallery(sheet).draw();
        try {
            Files.createDirectories(file.getParent());
            Files.write(file, sheet.toPng());
        } catch (IOException failure) {
            System.err.println("Cannot write " + file + ": " + failure);
            System.exit(1);
        }
        System.out.println("Wrote " + file);
    }
}
