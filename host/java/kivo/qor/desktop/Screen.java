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
 * The screen of a device, and the picture of what it shows. There can be only one in a process. Any thread may call
 * its methods, unless a comment says otherwise.
 */
public final class Screen {
    /** The width of a phone's screen, in pixels. */
    public static final int WIDTH = 1080;
    /** The height of a phone's screen, in pixels. */
    public static final int HEIGHT = 2340;

    // Actions for `touch`.

    /** The first finger is put down. */
    public static final int DOWN = TouchEvent.DOWN;
    /** The last finger is lifted. */
    public static final int UP = TouchEvent.UP;
    /** One or several fingers move. */
    public static final int MOVE = TouchEvent.MOVE;
    /** A further finger is put down. */
    public static final int FURTHER_DOWN = TouchEvent.FURTHER_DOWN;
    /** A finger is lifted while others stay. */
    public static final int FURTHER_UP = TouchEvent.FURTHER_UP;
    /** The touch ends without a click or any other result. */
    public static final int CANCEL = TouchEvent.CANCEL;

    // The border around the component with the focus, while keys are used. It can't be seen on a dark ground: a
    // component there needs a focused state of its background or foreground.
    private static final int FOCUS_COLOR = 0xFF231A4D;
    private static final int FOCUS_WIDTH = 6;

    // Actions of a key.
    private static final int KEY_DOWN = 0;
    private static final int KEY_UP = 1;

    // Kinds of input devices.
    private static final int KEYBOARD = 1;
    private static final int CROWN = 5;

    private static final AtomicBoolean EXISTS = new AtomicBoolean();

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

    /** The size of the screen, and of the picture of it. */
    private record Size(int width, int height, int pictureWidth, int pictureHeight) {}

    private volatile Size size;
    private final QOREngineAdapter engine = new QOREngineAdapter();
    /** The address of the C function that takes the pixels of each frame. */
    private final long pixelFunction = nativeGetPixelFunction();
    private final EventHandler uiHandler;
    /** The `fingers` of the last touch if they have moved, null if one was put down or lifted: see `Hand.tick`. */
    volatile float[] movedFingers;

    // Only the UI thread uses the fields from here on.
    private Thread uiThread;
    private long window;
    private ComponentContainer root;
    private Component content;
    /** When each key that is down was pressed, in ms. By key code, see `updateKeysDown` for keys without one. */
    private final Map<Integer, Long> keysDown = new HashMap<>();
    /** By key code: the task of `press` that runs when the key is released, unless the edit listener uses the key. */
    private final Map<Integer, Runnable> shortcutsOnRelease = new HashMap<>();

    static {
        NativeLibraries.load("qor_desktop");
    }

    /** Makes a phone's screen. Pictures of it are `scale` times as large: 0.5 halves their lengths. */
    public Screen(float scale) {
        this(WIDTH, HEIGHT, scale);
    }

    /**
     * Makes a screen of this size in pixels. Pictures of it are `scale` times as large: 0.5 halves their lengths.
     * Throws IllegalStateException if there is a screen already.
     */
    public Screen(int screenWidth, int screenHeight, float scale) {
        if (EXISTS.getAndSet(true)) {
            throw new IllegalStateException("There can be only one screen in a process");
        }
        storeSize(screenWidth, screenHeight, scale);
        NativeLibraries.loadForApplication();
        Text.setClipboard(new TextClipboard(new Clipboard("screen")));
        uiHandler = new EventHandler(EventRunner.startThread("UI"));
        uiHandler.postTask(this::open);
    }

    private void open() {
        uiThread = Thread.currentThread();
        window = engine.nativeCreate();
        engine.nativeSetDefaultFocusBorderParams(window, FOCUS_COLOR, FOCUS_WIDTH);
        createOutput();
        createRoot();
        engine.nativeLoad(window, /*surface=*/null, size.width, size.height);
    }

    /** Returns the size of the screen in pixels. */
    Dimension getSize() {
        return new Dimension(size.width, size.height);
    }

    /** Stores the size of the screen, and gives the picture a size to match. */
    private void storeSize(int screenWidth, int screenHeight, float scale) {
        Size next = new Size(screenWidth, screenHeight, Math.max(1, Math.round(screenWidth * scale)),
                Math.max(1, Math.round(screenHeight * scale)));
        nativeSetSize(next.pictureWidth, next.pictureHeight);
        size = next;
    }

    /**
     * Gives the screen a new, empty root. Only needed when the present root has been released: `show` fills the one
     * that is there. Call it on the UI thread.
     */
    public void createRoot() {
        content = null;
        root = new ComponentContainer();
        root.setSize(MATCH_PARENT, MATCH_PARENT);
        engine.nativeSetContentLayout(window, root);
    }

    /** Draws the whole screen again, into a new output. Call it on the UI thread. */
    public void createOutput() {
        Size now = size;
        engine.nativeCreateOutputMultiplatformBuffer(window, pixelFunction, now.width, now.height,
                now.pictureWidth, now.pictureHeight);
    }

    /**
     * Changes the size of the screen in pixels, and the scale of its pictures. Call `newPicture` before the next
     * `read`.
     */
    public void setSize(int screenWidth, int screenHeight, float scale) {
        storeSize(screenWidth, screenHeight, scale);
        Size next = size;
        uiHandler.postTask(() -> {
            if (size == next) {  // if not, a later call has posted a task of its own
                createOutput();
                engine.nativeLoad(window, /*surface=*/null, next.width, next.height);
            }
        });
    }

    /**
     * Changes the size of what is shown, in pixels, but not that of the screen. The upper left corner stays in
     * place. What lies outside stays in the picture until `wipe`.
     */
    public void resize(int windowWidth, int windowHeight) {
        uiHandler.postTask(
                () -> engine.nativeLoad(window, /*surface=*/null, windowWidth, windowHeight));
    }

    /**
     * Fills the screen with the component that `maker` returns, in place of the one before. Null leaves the screen
     * empty. `maker` is called on the UI thread: make all components there.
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

    /** Draws the whole content again with the next frame. Call it on the UI thread. */
    public void invalidate() {
        content.invalidate();
    }

    /** Reports one finger: DOWN, MOVE, UP or CANCEL at this place, in pixels of the screen. */
    public void touch(int action, float x, float y) {
        touch(action, /*index=*/0, new float[] {x, y, /*id=*/0});
    }

    /**
     * Reports several fingers. `fingers` has x, y and id, from 0 to 9, of each that is down, and `index` tells which
     * of them acts. This is a pinch with two fingers; the first move begins it, and each further one zooms:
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
        float[] sent = fingers.clone();  // the caller may use its array for the next touch
        movedFingers = action == MOVE ? sent : null;
        List<Finger> all = IntStream.range(0, sent.length / 3).map(i -> 3 * i)
                .mapToObj(i -> new Finger((int) sent[i + 2], sent[i], sent[i + 1])).toList();
        uiHandler.postTask(() -> {
            boolean isDownOrUp = action != MOVE && action != CANCEL;
            long event = nativeHold(new Touch(all, isDownOrUp ? all.get(index) : null));
            try {
                engine.nativeDispatchTouchEvent(
                        window, event, new int[] {index, action, /*phase=*/0}, sent);
            } finally {  // a listener may throw
                nativeLetGo(event);
            }
        });
    }

    /**
     * Turns the mouse wheel at this place. Positive steps show what lies further right and down. While Ctrl is
     * down, each step down zooms out by 5 percent.
     */
    public void wheel(float x, float y, float stepsRight, float stepsDown) {
        // The engine counts steps to the other side: positive ones move the content right and down.
        uiHandler.postTask(
                () -> engine.nativeDispatchWheelEvent(window, x, y, -stepsRight, -stepsDown));
    }

    /**
     * Turns the crown, which scrolls the component with the focus. -1 scrolls down as far as one step of the wheel.
     */
    public void turnCrown(float amount) {
        uiHandler.postTask(() -> engine.nativeDispatchRotationEvent(window, new Turn(amount)));
    }

    /**
     * Presses or releases a key. If it is pressed again before it is released, it counts as held.
     */
    public void key(Key key, boolean down) {
        uiHandler.postTask(() -> {
            if (down) {
                dispatch(KEY_DOWN, key);
            } else {
                releaseKey(key);
            }
        });
    }

    /** Presses a key. Runs `ifUnused` on the UI thread if no component uses the key. */
    public void press(Key key, Runnable ifUnused) {
        uiHandler.postTask(() -> {
            if (dispatch(KEY_DOWN, key)) {
                return;
            }
            // An edit listener is called only when the key is released. Until then, nobody knows whether it uses the
            // key.
            Component focused = root.findFocus();
            if (key.isEditShortcut() && focused != null && focused.hasEditEventListener()) {
                shortcutsOnRelease.putIfAbsent(key.code(), ifUnused);
            } else {
                ifUnused.run();
            }
        });
    }

    /** Runs `task` on the UI thread, after all input that was sent before. Does not wait for that. */
    void post(Runnable task) {
        uiHandler.postTask(task);
    }

    private void releaseKey(Key key) {
        Runnable ifUnused = shortcutsOnRelease.remove(key.code());
        if (!dispatch(KEY_UP, key) && ifUnused != null) {
            ifUnused.run();
        }
    }

    /** Releases a key without a click of the component that it holds pressed. */
    public void cancel(Key key) {
        uiHandler.postTask(() -> {
            root.cancelKeyPress();
            releaseKey(key);
        });
    }

    private boolean dispatch(int action, Key key) {
        // The order is that of `QOREngineAdapter.nativeDispatchKeyboardEvent`.
        int[] info = {action, key.code(), KEYBOARD, /*device=*/0, key.shift() ? 1 : 0,
            key.ctrl() ? 1 : 0, key.alt() ? 1 : 0, /*meta=*/0, key.typed()};
        long now = System.nanoTime() / 1_000_000;
        return engine.nativeDispatchKeyboardEvent(window, /*event=*/0, info,
                new long[] {updateKeysDown(action, key, now), now}, new String[] {"keyboard"});
    }

    /** Notes in `keysDown` that a key goes down or up. Returns for how many ms it has been down; 0 if it was not. */
    private long updateKeysDown(int action, Key key, long now) {
        // Keys without a code differ by their letters. The number is 0 for Shift, Ctrl and Alt.
        int number = key.code() >= 0 ? key.code() : -Character.toLowerCase(key.typed());
        Long pressedAt = action == KEY_DOWN ? keysDown.putIfAbsent(number, now) : keysDown.remove(number);
        if (pressedAt == null) {
            return 0;
        }
        return Math.max(now - pressedAt, 1);  // 0 would tell the engine that the key goes down only now
    }

    /**
     * Runs `question` on the UI thread and returns its result. This is how other threads, such as the listener of a
     * menu or a test, read and change components. Input that was sent before is handled first.
     */
    public <T> T ask(Supplier<T> question) {
        return Thread.currentThread() == uiThread
                ? question.get()
                : CompletableFuture.supplyAsync(question, uiHandler::postTask).join();
    }

    /** Waits until the UI thread has run all tasks that are due. Do not call it on the UI thread. */
    public void finishTasks() {
        repeat(() -> false);
    }

    /**
     * Runs `step` on the UI thread again and again until it returns false, and waits for that. After each run, the
     * UI thread runs all tasks that are due. Do not call it on the UI thread.
     */
    public void repeat(BooleanSupplier step) {
        CompletableFuture<Void> done = new CompletableFuture<>();
        uiHandler.postTask(() -> repeat(step, done));
        done.join();
    }

    private void repeat(BooleanSupplier step, CompletableFuture<Void> done) {
        try {
            boolean goesOn = step.getAsBoolean();
            // With a delay, even of 0, the task runs after all timers that are due.
            uiHandler.postTask(goesOn ? () -> repeat(step, done) : () -> done.complete(null), 0);
        } catch (RuntimeException | Error failure) {
            done.completeExceptionally(failure);
        }
    }

    /** Returns an empty picture with the size that `read` needs. */
    public BufferedImage newPicture() {
        Size now = size;
        return new BufferedImage(
                now.pictureWidth, now.pictureHeight, BufferedImage.TYPE_INT_ARGB_PRE);
    }

    /**
     * Waits until the screen has changed since the last call of this method or of `hasNewFrame`. Returns at once if
     * it has changed already. Do not call it on the UI thread.
     */
    public void awaitFrame() {
        nativeAwaitFrame();
    }

    /** Returns whether the screen has changed since the last call of this method or of `awaitFrame`. */
    public boolean hasNewFrame() {
        return nativeHasNewFrame();
    }

    /** Waits until all frames that the engine has begun are in the picture. */
    public void finishDrawing() {
        nativeFinishDrawing();
    }

    /** Copies the present picture of the screen into `picture`, which `newPicture` has made. */
    public void read(BufferedImage picture) {
        nativeRead(pixelsOf(picture));
    }

    /** Clears the picture. Only what is drawn afterwards appears in it again. */
    public void wipe() {
        nativeWipe();
    }

    /** Writes the present picture of the screen to a PNG file, and prints its path. */
    public void save(Path file) {
        BufferedImage picture = newPicture();
        finishDrawing();
        read(picture);
        save(picture, file);
    }

    /** Writes a picture to a PNG file, and prints its path. */
    public static void save(BufferedImage picture, Path file) {
        try {
            Files.createDirectories(file.toAbsolutePath().getParent());
            ImageIO.write(picture, "png", file.toFile());
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
        System.out.println("Wrote " + file.toAbsolutePath());
    }

    /** Returns the pixels of a picture that `newPicture` has made: ARGB, with the colours multiplied by alpha. */
    public static int[] pixelsOf(BufferedImage picture) {
        return ((DataBufferInt) picture.getRaster().getDataBuffer()).getData();
    }

    /** Returns the address of the C function that takes the pixels of each frame. */
    private static native long nativeGetPixelFunction();

    /** Sets the size of the picture. What it shows already stays where it is. */
    private static native void nativeSetSize(int width, int height);

    /** Makes a global JNI reference, which is how the engine takes an event. `nativeLetGo` deletes it. */
    private static native long nativeHold(Object event);

    private static native void nativeLetGo(long event);

    private static native void nativeAwaitFrame();

    private static native boolean nativeHasNewFrame();

    private static native void nativeFinishDrawing();

    private static native void nativeRead(int[] pixels);

    private static native void nativeWipe();
}
