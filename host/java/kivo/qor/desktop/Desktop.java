package kivo.qor.desktop;

import java.awt.AWTError;
import java.awt.GraphicsEnvironment;
import java.nio.file.Path;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.locks.LockSupport;
import java.util.function.Supplier;
import kivo.qor.components.Component;

/**
 * Starts an application: shows a component on the screen of a phone, or of another device, in a window of the
 * desktop. For a menu bar, or to save something at the end, open a {@link ScreenWindow} instead; for tests without a
 * window, use a {@link Hand}.
 */
public final class Desktop {
    /** How long the component is shown before the picture is taken: its animations have begun by then. */
    private static final long PICTURE_DELAY_NS = TimeUnit.MILLISECONDS.toNanos(400);

    private Desktop() {}

    /**
     * Opens a window and shows the component that `content` returns, on a screen of 1080 x 2340 pixels. `content`
     * is called on the UI thread: make all components there. Closing the window ends the program. Without a
     * display, this method writes a picture to TITLE.png in the current folder and ends the program.
     */
    public static void show(String title, Supplier<? extends Component> content) {
        show(title, Screen.WIDTH, Screen.HEIGHT, content);
    }

    /**
     * Like `show(title, content)`, but with a screen of this size in pixels. One vp always has 3 pixels, so a screen
     * of 1280 x 800 vp has 3840 x 2400 pixels.
     */
    public static void show(
            String title, int width, int height, Supplier<? extends Component> content) {
        if (hasDisplay()) {
            ScreenWindow.open(title, /*menu=*/null, width, height).screen.show(content);
            return;
        }
        Screen screen = new Screen(width, height, /*scale=*/1);
        screen.show(content);
        screen.awaitFrame();
        LockSupport.parkNanos(PICTURE_DELAY_NS);
        // The first frame of a large page can take longer than that. A page that never answers is shown as it is.
        CompletableFuture.runAsync(() -> {}, screen::post).completeOnTimeout(null, 10, TimeUnit.SECONDS).join();
        screen.save(Path.of(title + ".png"));
        System.exit(0);
    }

    /** Returns whether a window can be opened. */
    public static boolean hasDisplay() {
        try {
            return !GraphicsEnvironment.isHeadless()
                    && GraphicsEnvironment.getLocalGraphicsEnvironment().getScreenDevices().length > 0;
        } catch (AWTError unreachable) {
            return false;
        }
    }
}
