package kivo.qor.preview;

import java.awt.image.BufferedImage;
import java.nio.file.Path;
import java.util.List;
import java.util.Set;
import java.util.stream.IntStream;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ComponentNatives;
import kivo.qor.desktop.Key;
import kivo.qor.utils.Rect;

/**
 * Moves the focus through some pages, or all, first with Tab and then back with Shift+Tab: `KeyScript [page...]`. Each
 * key has to lead to another component, which has to be in view and to show that it has the focus. Tab has to come back
 * to the component that it began with. A page can have several views, such as tabs. The script does this in each.
 */
final class KeyScript extends HandScript {
    /** How long a view may take to scroll the component with the focus into view. */
    private static final int SETTLE_MS = 1500;
    /** The most stops that a view may have: the components that Tab reaches. */
    private static final int MAX_STOPS = 80;
    /** The part of a component's width, and of its height, that has to be in view. */
    private static final float MIN_VISIBLE_SHARE = 0.9f;
    // The focus has to change this many pixels by more than this contrast.
    private static final int MIN_CHANGED_PIXELS = 60;
    private static final int MIN_CONTRAST = 40;
    /** The views without a component that takes keys. */
    private static final Set<String> VIEWS_WITHOUT_STOPS = Set.of("typography", "canvas");

    private final BufferedImage picture = screen.newPicture();
    private ComponentContainer content;
    /** The name of the present view, for messages and files. */
    private String view;

    private KeyScript() {
        super(/*scale=*/1);
    }

    public static void main(String[] arguments) {
        KeyScript script = new KeyScript();
        List<String> names = List.of(arguments);
        for (String name : names.isEmpty() ? Pages.names() : names) {
            script.walk(name);
        }
    }

    private void walk(String name) {
        Page page = show(name);
        for (int i = 0; i < page.viewCount(); ++i) {
            int viewIndex = i;
            view = name + (page.viewCount() > 1 ? " " + i : "");
            content = ask(() -> {
                page.showView(viewIndex);
                return pages.getContent();
            });
            tick(SETTLE_MS);
            runOnUiThread(page::stopEndlessMotion);
            if (VIEWS_WITHOUT_STOPS.contains(view)) {
                expectNoStops();
            } else {
                int stops = walkRound();
                System.out.println(view + ": " + stops + " stops");
                walkBack(stops);
            }
        }
    }

    private void expectNoStops() {
        key(Key.TAB);
        expect(view + " has nothing to do by keys", () -> findFocus() == 0);
        System.out.println(view + ": 0 stops");
    }

    /** Presses Tab until the focus comes back to the first component. Returns the number of components. */
    private int walkRound() {
        runOnUiThread(content::clearFocus);
        long first = moveFocus(Key.TAB);
        int stops = 1;
        while (moveFocus(Key.TAB) != first) {
            if (++stops > MAX_STOPS) {
                throw failure("Tab does not come round");
            }
        }
        return stops;
    }

    /** Presses Shift+Tab once for each stop. Each time, the focus has to move on. */
    private void walkBack(int stops) {
        for (int i = 0; i < stops; ++i) {
            long before = ask(this::findFocus);
            if (moveFocus(Key.TAB.withShift()) == before && stops > 1) {
                throw failure("the focus is stuck");
            }
        }
    }

    /** Presses the key, and returns the handle of the component that has the focus then. Fails if it does not show. */
    private long moveFocus(Key key) {
        key(key);
        tick(SETTLE_MS);
        long focused = ask(this::findFocus);
        if (focused == 0) {
            throw failure("the focus is lost");
        }
        expectVisibleFocus(focused);
        return focused;
    }

    /**
     * Compares the component's pixels with and without the focus. Fails if they are too much alike. The component has
     * the focus before and after the call.
     */
    private void expectVisibleFocus(long focused) {
        int[] place = ask(() -> placeInView(focused));
        readPicture(picture);
        int[] withFocus = pixelsIn(place);
        runOnUiThread(content::clearFocus);
        tick(2 * FRAME_MS);
        readPicture(picture);
        int[] withoutFocus = pixelsIn(place);
        ask(() -> ComponentNatives.requestFocus(focused));
        tick(2 * FRAME_MS);
        long different = IntStream.range(0, withoutFocus.length)
                .filter(i -> difference(withoutFocus[i], withFocus[i]) > MIN_CONTRAST).count();
        if (different < MIN_CHANGED_PIXELS) {
            throw failure("the focus does not show");
        }
    }

    private long findFocus() {
        return ComponentNatives.findFocus(content);
    }

    /** Returns left, top, width and height of the visible part on the screen. Fails if too much is out of view. */
    private int[] placeInView(long component) {
        Rect visible = new Rect();
        boolean isVisible = ComponentNatives.getVisibleRectOnScreen(component, visible);
        int width = visible.right - visible.left;
        int height = visible.bottom - visible.top;
        if (!isVisible || width < MIN_VISIBLE_SHARE * ComponentNatives.getWidth(component)
                || height < MIN_VISIBLE_SHARE * ComponentNatives.getHeight(component)) {
            throw failure("the focus is out of view: " + visible);
        }
        return new int[] {visible.left, visible.top, width, height};
    }

    private int[] pixelsIn(int[] place) {
        return picture.getRGB(place[0], place[1], place[2], place[3], null, 0, place[2]);
    }

    /** Writes the screen to a file, and returns the error to throw. */
    private AssertionError failure(String problem) {
        save(Path.of("failed-" + view.replace(' ', '-') + ".png"));
        return new AssertionError("On " + view + " " + problem);
    }
}
