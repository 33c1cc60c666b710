package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;

import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;
import java.util.concurrent.CompletableFuture;
import java.util.function.Supplier;
import kivo.eventhandler.EventHandler;
import kivo.eventhandler.EventRunner;
import kivo.multimodalinput.event.RotationEvent;
import kivo.qor.components.ComponentContainer;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.window.wmc.QOREngineAdapter;

/**
 * A phone's screen: the engine's window with its UI thread, showing one page. There is one in a
 * process. Any thread but the UI thread may use it.
 */
final class Screen {
    static final int WIDTH = 1080;
    static final int HEIGHT = 2340;

    // What a finger does.
    static final int DOWN = 1;
    static final int UP = 2;
    static final int MOVE = 3;
    static final int FURTHER_DOWN = 4;
    static final int FURTHER_UP = 5;
    static final int CANCEL = 6;

    private static final int KEYBOARD = 1;
    private static final int CROWN = 5;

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

    /** Of the picture. */
    final int width;
    final int height;

    private final QOREngineAdapter engine = new QOREngineAdapter();
    private final long pixelFunction;
    private final EventHandler uiThread;

    // These belong to the UI thread.
    private long window;
    private ComponentContainer root;
    private Page page;
    private ComponentContainer content;

    /** The picture is `scale` times as large as the screen. */
    Screen(float scale) {
        width = Math.round(WIDTH * scale);
        height = Math.round(HEIGHT * scale);
        pixelFunction = Output.open(width, height);
        NativeLibraries.load();
        uiThread = new EventHandler(EventRunner.startThread("UI"));
        uiThread.postTask(this::open);
    }

    private void open() {
        window = engine.nativeCreate();
        createOutput();
        createRoot();
        engine.nativeLoad(window, null, WIDTH, HEIGHT);
    }

    /** On the UI thread. In place of a root that has ended with its page. */
    void createRoot() {
        content = null;
        root = new ComponentContainer();
        ComponentContainer.LayoutConfig.nativeSetMarginLayoutConfig(
                root.getHandle(), new int[] {MATCH_PARENT, MATCH_PARENT, 0, 0, 0, 0}, false);
        engine.nativeSetContentLayout(window, root);
    }

    /** On the UI thread. The first frame of a new output is drawn whole. */
    void createOutput() {
        engine.nativeCreateOutputMultiplatformBuffer(
                window, pixelFunction, WIDTH, HEIGHT, width, height);
    }

    /** The window keeps its upper left corner. */
    void resize(int windowWidth, int windowHeight) {
        uiThread.postTask(() -> engine.nativeLoad(window, null, windowWidth, windowHeight));
    }

    /** In place of the page before. */
    Page show(String name) {
        return show(() -> Pages.create(name));
    }

    Page show(Supplier<Page> maker) {
        return ask(() -> {
            removePage();
            page = maker.get();
            content = page.build();
            content.setSize(MATCH_PARENT, MATCH_PARENT);
            root.addComponent(content);
            return page;
        });
    }

    /** On the UI thread: has the next frame draw the whole page. */
    void invalidate() {
        content.invalidate();
    }

    /** Shows no page. */
    void clear() {
        uiThread.postTask(this::removePage);
    }

    private void removePage() {
        if (content != null) {
            root.removeComponent(content);
            content = null;
            page.stop();
        }
    }

    /** In pixels of the screen. */
    void touch(int action, float x, float y) {
        touch(action, 0, new float[] {x, y, 0});
    }

    /** With x, y and id of each finger that is down, and the index of the one that acts. */
    void touch(int action, int index, float[] fingers) {
        uiThread.postTask(() -> engine.nativeDispatchTouchEvent(
                window, 0, new int[] {index, action, 0}, fingers));
    }

    void turnCrown(float amount) {
        uiThread.postTask(() -> engine.nativeDispatchRotationEvent(window, new Turn(amount)));
    }

    void key(Key key, boolean down) {
        int[] info = {down ? 0 : 1, key.code(), KEYBOARD, 0, key.shift() ? 1 : 0,
            key.ctrl() ? 1 : 0, key.alt() ? 1 : 0, 0, key.typed()};
        long[] times = {0, System.nanoTime() / 1_000_000};
        uiThread.postTask(() -> engine.nativeDispatchKeyboardEvent(
                window, 0, info, times, new String[] {"keyboard"}));
    }

    /** Has the UI thread answer, after the input that is on its way. */
    <T> T ask(Supplier<T> question) {
        return CompletableFuture.supplyAsync(question, uiThread::postTask).join();
    }

    /** Waits until the UI thread has done all that is due by the engine's clock. */
    void finishTasks() {
        CompletableFuture<Void> done = new CompletableFuture<>();
        uiThread.postTask(() -> done.complete(null), 0);  // behind the timers of this moment
        done.join();
    }

    BufferedImage newPicture() {
        return new BufferedImage(width, height, BufferedImage.TYPE_INT_ARGB_PRE);
    }

    /** Fills a picture of `newPicture` with the last frame. */
    void read(BufferedImage picture) {
        Output.read(pixelsOf(picture));
    }

    static int[] pixelsOf(BufferedImage picture) {
        return ((DataBufferInt) picture.getRaster().getDataBuffer()).getData();
    }
}
