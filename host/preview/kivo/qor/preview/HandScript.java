package kivo.qor.preview;

import java.awt.image.BufferedImage;
import java.nio.file.Path;

/** Plays without a display. Time passes only when the script says so. */
class HandScript extends Script {
    protected final PageSwitch pages = new PageSwitch(screen);

    private final BufferedImage picture = screen.newPicture();

    /** Pixels can be expected at scale 1 only. */
    HandScript(float scale) {
        super(scale);
    }

    /** Plays the script of the page named. When it fails, failed-PAGE.png shows the screen. */
    public static void main(String[] arguments) {
        HandScript script = new HandScript(1);
        try {
            script.show(arguments[0]).play(script);
            script.pages.clear();
            script.expect("no frame is asked for once the page has gone", () -> !script.frame(100));
        } catch (AssertionError failure) {
            script.save(Path.of("failed-" + arguments[0] + ".png"));
            throw failure;
        }
    }

    /** With its first frame. */
    Page show(String name) {
        tick(0);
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

    /** Fills the picture with what the frames so far have left. */
    void readPicture(BufferedImage target) {
        screen.finishDrawing();
        screen.read(target);
    }
}
