package kivo.qor.preview;

import java.awt.image.BufferedImage;
import java.nio.file.Path;
import kivo.qor.desktop.Key;
import kivo.qor.desktop.Screen;
import kivo.qor.vsync.VsyncSchedulerNativeAdapter;

/** Plays without a display. Time passes only when the script says so. */
class HandScript extends Script {
    protected final PageSwitch pages = new PageSwitch(screen);

    private final BufferedImage picture = screen.newPicture();

    // These belong to the UI thread.
    private static long request;
    private long time = 1_000_000_000;

    /** Pixels can be expected at scale 1 only. */
    HandScript(float scale) {
        super(screenWithoutDisplay(scale));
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

    private static Screen screenWithoutDisplay(float scale) {
        VsyncSchedulerNativeAdapter.setDisplay(token -> request = token);
        return new Screen(scale);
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
    void tick(int milliseconds) {
        int left = milliseconds;
        do {
            int step = Math.min(left, FRAME_MS);
            ask(() -> frame(step));
            screen.finishTasks();
            left -= step;
        } while (left > 0);
    }

    /** On the UI thread: answers the engine's request for a frame. False when there is none. */
    boolean frame(int milliseconds) {
        time += milliseconds * 1_000_000L;
        EngineHooks.setClock(time);
        long token = request;
        request = 0;
        if (token != 0) {
            VsyncSchedulerNativeAdapter.tick(token, time);
        }
        return token != 0;
    }

    @Override
    final void key(Key key) {
        press(key, true);
        tick(FRAME_MS);
        press(key, false);
        tick(FRAME_MS);
    }

    protected void press(Key key, boolean down) {
        screen.key(key, down);
    }

    @Override
    int pixel(Spot spot) {
        look(picture);
        return picture.getRGB(spot.x(), spot.y());
    }

    @Override
    protected void touch(int action, Spot spot) {
        screen.touch(action, spot.x(), spot.y());
    }

    /** Fills the picture with what the frames so far have left. */
    void look(BufferedImage target) {
        screen.finishDrawing();
        screen.read(target);
    }
}
