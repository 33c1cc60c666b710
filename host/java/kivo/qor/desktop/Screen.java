package kivo.qor.desktop;

import static kivo.qor.components.Component.MATCH_PARENT;

import java.awt.Dimension;
import java.awt.datatransfer.Clipboard;
import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;
import java.io.IOException;
import java.io.UncheckedIOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.atomic.AtomicBoolean;
import java.util.function.BooleanSupplier;
import java.util.function.Supplier;
import java.util.stream.IntStream;
import javax.imageio.ImageIO;
import kivo.eventhandler.EventHandler;
import kivo.eventhandler.EventRunner;
import kivo.multimodalinput.event.RotationEvent;
import kivo.multimodalinput.event.TouchEvent;
import kivo.multimodalinput.event.TouchEvent.Finger;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.Text;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.window.wmc.QOREngineAdapter;

/**
 * The screen of a device: the engine's window with its UI thread, and the picture that its frames leave.
 * There is one in a process. Any thread but the UI thread may use it.
 */
public final class Screen {
    private static final int KEY_DOWN = 0;
    private static final int KEY_UP = 1;

    /** The width of a phone's screen. */
    public static final int WIDTH = 1080;
    public static final int HEIGHT = 2340;

    // What a finger does.
    public static final int DOWN = 1;
    public static final int UP = 2;
    public static final int MOVE = 3;
    public static final int FURTHER_DOWN = 4;
    public static final int FURTHER_UP = 5;
    public static final int CANCEL = 6;

    // The border around the component with the focus, while keys are used. On a dark ground the
    // component has to show it by itself, with a focused state of its background or foreground.
    private static final int FOCUS_COLOR = 0xFF231A4D;
    private static final int FOCUS_WIDTH = 6;

    private static final int KEYBOARD = 1;
    private static final int CROWN = 5;

    private record Touch(List<Finger> getFingers, Finger getChangedFinger) implements TouchEvent {}

    private record Turn(float getRotationValue) implements RotationEvent {
        @Override
        public int getSourceDevice() {
            return CROWN;
        }

        @Override
        public String getDeviceId() {
            return "crown";
        }

        @Override
        public int getInputDeviceId() {
            return 0;
        }

        @Override
        public long getOccurredTime() {
            return 0;
        }
    }

    private static final AtomicBoolean EXISTS = new AtomicBoolean();

    /** The size of the screen, and of the picture of it. */
    private record Size(int width, int height, int pictureWidth, int pictureHeight) {}

    private volatile Size size;
    private final QOREngineAdapter engine = new QOREngineAdapter();
    private final long pixelFunction;
    private final EventHandler uiThread;

    // Only the UI thread uses the fields from here on.
    private Thread ownThread;
    private long window;
    private ComponentContainer root;
    private Component content;
    private final Map<Integer, Long> keysDown = new HashMap<>();  // by code; since when, in ms
    /** By key code: the menu shortcut to run on release if the edit listener does not use the key. */
    private final Map<Integer, Runnable> shortcutsOnRelease = new HashMap<>();

    static {
        NativeLibraries.load("qor_desktop");
    }

    /** Makes a phone's screen, and a picture of it that is `scale` times as large. */
    public Screen(float scale) {
        this(WIDTH, HEIGHT, scale);
    }

    public Screen(int screenWidth, int screenHeight, float scale) {
        if (EXISTS.getAndSet(true)) {
            throw new IllegalStateException("There can be only one screen in a process");
        }
        pixelFunction = nativeOpen();
        setPictureSize(screenWidth, screenHeight, scale);
        NativeLibraries.load();
        Text.setClipboard(new TextClipboard(new Clipboard("screen")));
        uiThread = new EventHandler(EventRunner.startThread("UI"));
        uiThread.postTask(this::open);
    }

    private void open() {
        ownThread = Thread.currentThread();
        window = engine.nativeCreate();
        engine.nativeSetDefaultFocusBorderParams(window, FOCUS_COLOR, FOCUS_WIDTH);
        createOutput();
        createRoot();
        engine.nativeLoad(window, null, size.width, size.height);
    }

    /** In pixels of the screen. */
    Dimension getSize() {
        return new Dimension(size.width, size.height);
    }

    private void setPictureSize(int screenWidth, int screenHeight, float scale) {
        Size next = new Size(screenWidth, screenHeight, Math.max(1, Math.round(screenWidth * scale)),
                Math.max(1, Math.round(screenHeight * scale)));
        nativeSetSize(next.pictureWidth, next.pictureHeight);
        size = next;
    }

    /** On the UI thread: gives the window an empty content, in place of one that has ended. */
    public void createRoot() {
        content = null;
        root = new ComponentContainer();
        root.setSize(MATCH_PARENT, MATCH_PARENT);
        engine.nativeSetContentLayout(window, root);
    }

    /** On the UI thread. The first frame of a new output is drawn whole. */
    public void createOutput() {
        Size now = size;
        engine.nativeCreateOutputMultiplatformBuffer(window, pixelFunction, now.width, now.height,
                now.pictureWidth, now.pictureHeight);
    }

    /** Changes the size of the screen and of the window in it. Afterwards `read` needs a `newPicture`. */
    public void setSize(int screenWidth, int screenHeight, float scale) {
        setPictureSize(screenWidth, screenHeight, scale);
        Size next = size;
        uiThread.postTask(() -> {
            if (size == next) {  // or else the next one is due already
                createOutput();
                engine.nativeLoad(window, null, next.width, next.height);
            }
        });
    }

    /** The window keeps its upper left corner. What it leaves stays in the picture until `wipe`. */
    public void resize(int windowWidth, int windowHeight) {
        uiThread.postTask(() -> engine.nativeLoad(window, null, windowWidth, windowHeight));
    }

    /**
     * Fills the screen with a component in place of the one before; with none for null. It is made on
     * the UI thread, as every component has to be.
     */
    public void show(Supplier<? extends Component> maker) {
        ask(() -> {
            if (content != null) {
                root.removeComponent(content);
            }
            content = maker.get();
            if (content != null) {
                content.setSize(MATCH_PARENT, MATCH_PARENT);
                root.addComponent(content);
            }
            return null;
        });
    }

    /** On the UI thread: has the next frame draw the whole content. */
    public void invalidate() {
        content.invalidate();
    }

    /** One finger, in pixels of the screen. CANCEL takes the touch away from who has it. */
    public void touch(int action, float x, float y) {
        touch(action, 0, new float[] {x, y, 0});
    }

    /**
     * `fingers` has x, y and id of each finger that is down, and `index` tells which of them acts. This is a pinch
     * with two fingers; the first move begins it, and each further one zooms:
     *
     * <pre>
     * screen.touch(Screen.DOWN, 0, new float[] {400, 500, 0});
     * screen.touch(Screen.FURTHER_DOWN, 1, new float[] {400, 500, 0, 600, 500, 1});
     * screen.touch(Screen.MOVE, 0, new float[] {300, 500, 0, 700, 500, 1});
     * screen.touch(Screen.MOVE, 0, new float[] {200, 500, 0, 800, 500, 1});
     * screen.touch(Screen.FURTHER_UP, 1, new float[] {200, 500, 0, 800, 500, 1});
     * screen.touch(Screen.UP, 0, new float[] {200, 500, 0});
     * </pre>
     */
    public void touch(int action, int index, float[] fingers) {
        List<Finger> all = IntStream.range(0, fingers.length / 3).map(i -> 3 * i)
                .mapToObj(i -> new Finger((int) fingers[i + 2], fingers[i], fingers[i + 1])).toList();
        uiThread.postTask(() -> {
            boolean changes = action != MOVE && action != CANCEL;
            long event = nativeHold(new Touch(all, changes ? all.get(index) : null));
            try {
                engine.nativeDispatchTouchEvent(
                        window, event, new int[] {index, action, 0}, fingers);
            } finally {  // a listener may throw
                nativeLetGo(event);
            }
        });
    }

    /**
     * Turns the wheel of a mouse there. Its steps show what lies further right and down. With Ctrl, each step down
     * zooms out by 5 percent.
     */
    public void wheel(float x, float y, float stepsRight, float stepsDown) {
        uiThread.postTask(
                () -> engine.nativeDispatchWheelEvent(window, x, y, -stepsRight, -stepsDown));
    }

    /** For the component with the focus. A step of -1 scrolls as far as one down of the wheel. */
    public void turnCrown(float amount) {
        uiThread.postTask(() -> engine.nativeDispatchRotationEvent(window, new Turn(amount)));
    }

    /** A key that goes down again before it has gone up is held. */
    public void key(Key key, boolean down) {
        uiThread.postTask(() -> {
            if (down) {
                dispatch(KEY_DOWN, key, false);
            } else {
                releaseKey(key, false);
            }
        });
    }

    /** Presses the key. Runs `ifUnused` on the UI thread if no component uses the key. */
    public void press(Key key, Runnable ifUnused) {
        uiThread.postTask(() -> {
            if (dispatch(KEY_DOWN, key, false)) {
                return;
            }
            Component focused = root.findFocus();
            if (key.isEditShortcut() && focused != null && focused.mEditEventListener != null) {
                shortcutsOnRelease.putIfAbsent(key.code(), ifUnused);
            } else {
                ifUnused.run();
            }
        });
    }

    private void releaseKey(Key key, boolean meta) {
        Runnable shortcut = shortcutsOnRelease.remove(key.code());
        if (!dispatch(KEY_UP, key, meta) && shortcut != null) {
            shortcut.run();
        }
    }

    /** Lets the key go without a click of what it holds pressed. */
    public void cancel(Key key) {
        uiThread.postTask(() -> {
            long focused = root.nativeFindFocus(root.getHandle());
            if (focused != 0) {
                root.nativeSetPressed(focused, false);
            }
            releaseKey(key, true);  // a text does nothing for Enter with a modifier
        });
    }

    private boolean dispatch(int action, Key key, boolean meta) {
        int[] info = {action, key.code(), KEYBOARD, 0, key.shift() ? 1 : 0, key.ctrl() ? 1 : 0,
            key.alt() ? 1 : 0, meta ? 1 : 0, key.typed()};
        long now = System.nanoTime() / 1_000_000;
        Long since = action == 0 ? keysDown.putIfAbsent(key.code(), now) : keysDown.remove(key.code());
        long[] times = {since != null ? Math.max(now - since, 1) : 0, now};
        return engine.nativeDispatchKeyboardEvent(
                window, 0, info, times, new String[] {"keyboard"});
    }

    /**
     * Runs `question` on the UI thread and returns its result. Input that was sent before is handled first. On the
     * UI thread itself it runs at once.
     */
    public <T> T ask(Supplier<T> question) {
        return Thread.currentThread() == ownThread
                ? question.get()
                : CompletableFuture.supplyAsync(question, uiThread::postTask).join();
    }

    /** Waits until the UI thread has done all that is due by the engine's clock. */
    public void finishTasks() {
        repeat(() -> false);
    }

    /**
     * Runs `step` on the UI thread again and again until it returns false, and waits for that. After each run the
     * UI thread does all that is due by the engine's clock.
     */
    public void repeat(BooleanSupplier step) {
        CompletableFuture<Void> done = new CompletableFuture<>();
        uiThread.postTask(() -> repeat(step, done));
        done.join();
    }

    private void repeat(BooleanSupplier step, CompletableFuture<Void> done) {
        try {
            boolean goesOn = step.getAsBoolean();
            uiThread.postTask(goesOn ? () -> repeat(step, done) : () -> done.complete(null),
                    0);  // behind the timers of this moment
        } catch (RuntimeException | Error failure) {
            done.completeExceptionally(failure);
        }
    }

    public BufferedImage newPicture() {
        Size now = size;
        return new BufferedImage(
                now.pictureWidth, now.pictureHeight, BufferedImage.TYPE_INT_ARGB_PRE);
    }

    /** Waits for a frame that came after the last call. */
    public void awaitFrame() {
        nativeAwaitFrame();
    }

    /** Whether a frame has come after the last call of this or of `awaitFrame`. */
    public boolean hasNewFrame() {
        return nativeHasNewFrame();
    }

    /** Waits until the frames that were begun have arrived. */
    public void finishDrawing() {
        nativeFinishDrawing();
    }

    /** Fills a picture of `newPicture` with what the frames have left. */
    public void read(BufferedImage picture) {
        nativeRead(pixelsOf(picture));
    }

    /** Forgets what the frames have left. */
    public void wipe() {
        nativeWipe();
    }

    /** Writes what the frames have left to a PNG file. */
    public void save(Path file) {
        BufferedImage picture = newPicture();
        finishDrawing();
        read(picture);
        save(picture, file);
    }

    public static void save(BufferedImage picture, Path file) {
        try {
            Files.createDirectories(file.toAbsolutePath().getParent());
            ImageIO.write(picture, "png", file.toFile());
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
        System.out.println("Wrote " + file.toAbsolutePath());
    }

    /** Premultiplied ARGB. */
    public static int[] pixelsOf(BufferedImage picture) {
        return ((DataBufferInt) picture.getRaster().getDataBuffer()).getData();
    }

    /** Once. Returns the pixel function, and quietens the engine's log. */
    private static native long nativeOpen();

    /** Sets the size of the picture. What the frames have left stays where it is. */
    private static native void nativeSetSize(int width, int height);

    /** A global reference, as the engine takes events. */
    private static native long nativeHold(Object event);

    private static native void nativeLetGo(long event);

    private static native void nativeAwaitFrame();

    private static native boolean nativeHasNewFrame();

    private static native void nativeFinishDrawing();

    private static native void nativeRead(int[] pixels);

    private static native void nativeWipe();
}
