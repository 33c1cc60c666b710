package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;

import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;
import java.util.concurrent.CompletableFuture;
import java.util.function.Supplier;
import kivo.eventhandler.EventHandler;
import kivo.eventhandler.EventRunner;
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

    private static final int KEYBOARD = 1;

    /** Of the picture. */
    final int width;
    final int height;

    private final QOREngineAdapter engine = new QOREngineAdapter();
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
        long pixelFunction = Output.open(width, height);
        NativeLibraries.load();
        uiThread = new EventHandler(EventRunner.startThread("UI"));
        uiThread.postTask(() -> open(pixelFunction));
    }

    private void open(long pixelFunction) {
        window = engine.nativeCreate();
        engine.nativeCreateOutputMultiplatformBuffer(
                window, pixelFunction, WIDTH, HEIGHT, width, height);
        root = new ComponentContainer();
        ComponentContainer.LayoutConfig.nativeSetMarginLayoutConfig(
                root.getHandle(), new int[] {MATCH_PARENT, MATCH_PARENT, 0, 0, 0, 0}, false);
        engine.nativeSetContentLayout(window, root);
        engine.nativeLoad(window, null, WIDTH, HEIGHT);
    }

    /** In place of the page before. */
    Page show(String name) {
        return ask(() -> {
            removePage();
            page = Pages.create(name);
            content = page.build();
            content.setSize(MATCH_PARENT, MATCH_PARENT);
            root.addComponent(content);
            return page;
        });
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
        uiThread.postTask(() -> engine.nativeDispatchTouchEvent(
                window, 0, new int[] {0, action, 0}, new float[] {x, y, 0}));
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

    BufferedImage newPicture() {
        return new BufferedImage(width, height, BufferedImage.TYPE_INT_ARGB_PRE);
    }

    /** Fills a picture of `newPicture` with the last frame. */
    void read(BufferedImage picture) {
        Output.read(((DataBufferInt) picture.getRaster().getDataBuffer()).getData());
    }
}
