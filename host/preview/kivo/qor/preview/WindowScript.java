package kivo.qor.preview;

import java.awt.AWTException;
import java.awt.Point;
import java.awt.Robot;
import java.io.IOException;
import java.io.UncheckedIOException;
import java.util.Map;
import kivo.qor.desktop.Key;
import kivo.qor.desktop.Screen;
import kivo.qor.desktop.ScreenWindow;

/** Plays a script in the real window, with the mouse, the keys and the pixels of the X server. */
final class WindowScript extends Script {
    /** The names that xdotool has for the keys. */
    private static final Map<Key, String> KEY_NAMES = Map.of(Key.TAB, "Tab", Key.ENTER, "Return",
            Key.UP, "Up", Key.DOWN, "Down", Key.LEFT, "Left", Key.RIGHT, "Right");

    private final ScreenWindow window;
    private final Robot robot = new Robot();

    WindowScript(ScreenWindow window) throws AWTException {
        super(window.screen);
        this.window = window;
    }

    /** Plays the script of the page with this name. */
    public static void main(String[] arguments) {
        try {
            PreviewWindow preview = new PreviewWindow();
            WindowScript script = new WindowScript(preview.window);
            Page page = preview.show(arguments[0]);
            // The window is white until the page is there, and no window manager gives it the focus.
            script.expectPixel("the page shows", script.pixelAt(1, 1), Kit.DAWN);
            xdotool("search --sync --onlyvisible --name ^QOR windowfocus --sync");
            page.play(script);
        } catch (AWTException | RuntimeException | AssertionError failure) {
            failure.printStackTrace();
            System.exit(1);
        }
        System.exit(0);
    }

    @Override
    public void tick(int milliseconds) {
        robot.delay(milliseconds);
    }

    @Override
    public void key(Key key) {
        xdotool("key " + KEY_NAMES.get(key));
    }

    @Override
    int pixel(Spot spot) {
        Point point = window.toDesktop(spot.x(), spot.y());
        return robot.getPixelColor(point.x, point.y).getRGB();
    }

    @Override
    protected void touch(int action, float x, float y) {
        Point point = window.toDesktop((int) x, (int) y);
        String button =
                action == Screen.DOWN ? " mousedown 1" : action == Screen.UP ? " mouseup 1" : "";
        xdotool("mousemove " + point.x + " " + point.y + button);
    }

    static void xdotool(String arguments) {
        run("xdotool " + arguments);
    }

    static void run(String command) {
        try {
            ProcessBuilder builder = new ProcessBuilder(command.split(" "));
            if (builder.inheritIO().start().onExit().join().exitValue() != 0) {
                throw new AssertionError(command + " failed");
            }
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
    }
}
