package kivo.qor.preview;

import java.io.UncheckedIOException;
import java.nio.file.Path;
import java.util.List;
import kivo.qor.desktop.Desktop;

/**
 * Shows a page in a window: the one that the argument names, or the first. Without a display, writes pictures of the
 * pages that the arguments name, or of all, to the folder in the system property "qor.pictures".
 */
public final class Preview {
    /** How long a page runs before its picture is taken, so that its animations have begun. */
    private static final int PICTURE_TIME_MS = 400;

    private Preview() {}

    public static void main(String[] arguments) {
        List<String> names = arguments.length == 0 ? List.copyOf(Pages.names()) : List.of(arguments);
        if (!Desktop.hasDisplay()) {
            writePictures(names, Path.of(System.getProperty("qor.pictures", "out")));
        } else {
            new PreviewWindow().show(names.get(0));
        }
    }

    private static void writePictures(List<String> names, Path folder) {
        HandScript script = new HandScript(/*scale=*/1);
        try {
            for (String name : names) {
                Page page = script.show(name);
                script.tick(PICTURE_TIME_MS);
                page.prepareForPicture(script);
                script.save(folder.resolve(name + ".png"));
            }
        } catch (UncheckedIOException failure) {
            System.err.println("Cannot write to " + folder + ": " + failure.getCause());
            System.exit(1);
        }
    }
}
