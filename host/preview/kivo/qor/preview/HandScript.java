package kivo.qor.preview;

import java.awt.image.BufferedImage;
import java.nio.file.Path;

/** Plays scripts without a display. Time passes only while one of its methods runs, such as `tick`. */
class HandScript extends Script {
    protected final PageSwitch pages = new PageSwitch(screen);

    private final BufferedImage picture = screen.newPicture();

    /** Pictures are `scale` times as large as the screen. Pixels can be checked only with the scale 1. */
    HandScript(float scale) {
        super(scale);
    }

    /** Plays the script of the page with this name. If it fails, writes the screen to failed-PAGE.png. */
    public static void main(String[] arguments) {
        HandScript script = new HandScript(/*scale=*/1);
        try {
            script.show(arguments[0]).play(script);
            script.pages.clear();
            script.expect("no frame is asked for once the page has gone", () -> !script.frame(/*milliseconds=*/100));
        } catch (AssertionError failure) {
            script.save(Path.of("failed-" + arguments[0] + ".png"));
            throw failure;
        }
    }

    /** Shows a new page with this name, and lets it draw its first frame. */
    Page show(String name) {
        Page page = pages.show(name);
        tick(FRAME_MS);
        return page;
    }

    /** Writes the screen as a PNG file. */
    void save(Path file) {
        screen.save(file);
    }

    @Override
    int pixel(Spot spot) {
        readPicture(picture);
        return picture.getRGB(spot.x(), spot.y());
    }

    /** Copies the screen to `target`, after all frames so far have been drawn. */
    void readPicture(BufferedImage target) {
        screen.finishDrawing();
        screen.read(target);
    }
}
