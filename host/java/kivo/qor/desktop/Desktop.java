package kivo.qor.desktop;

import java.awt.AWTError;
import java.awt.GraphicsEnvironment;
import java.nio.file.Path;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.locks.LockSupport;
import java.util.function.Supplier;
import kivo.qor.components.Component;

/** The way in for an application: its component on the screen of a phone, or of another device. */
public final class Desktop {
    /** Into the component's life, so that its animations have begun. */
    private static final long PICTURE_TIME_NS = TimeUnit.MILLISECONDS.toNanos(400);

    private Desktop() {}

    /**
     * Opens a window with the component in it. Without a display it writes TITLE.png, and ends the
     * program. The component is made on the UI thread, and so must be all others.
     */
    public static void show(String title, Supplier<? extends Component> content) {
        show(title, Screen.WIDTH, Screen.HEIGHT, content);
    }

    /** On a screen of that many pixels. */
    public static void show(
            String title, int width, int height, Supplier<? extends Component> content) {
        if (hasDisplay()) {
            ScreenWindow.open(title, null, width, height).screen.show(content);
            return;
        }
        Screen screen = new Screen(width, height, 1);
        screen.show(content);
        screen.awaitFrame();
        LockSupport.parkNanos(PICTURE_TIME_NS);
        screen.save(Path.of(title + ".png"));
        System.exit(0);
    }

    /** Also false when the display named cannot be reached. */
    public static boolean hasDisplay() {
        try {
            return !GraphicsEnvironment.isHeadless()
                    && GraphicsEnvironment.getLocalGraphicsEnvironment().getScreenDevices().length > 0;
        } catch (AWTError unreachable) {
            return false;
        }
    }
}
