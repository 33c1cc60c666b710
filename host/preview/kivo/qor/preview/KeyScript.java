package kivo.qor.preview;

import java.awt.image.BufferedImage;
import java.nio.file.Path;
import java.util.List;
import java.util.Set;
import java.util.stream.IntStream;
import kivo.qor.components.ComponentContainer;
import kivo.qor.desktop.Key;
import kivo.qor.utils.Rect;

/**
 * Walks around each view of the pages named, or of all, with Tab and then with Shift and Tab:
 * KeyScript [page...]. Each step has to lead to another component that is in view, and looks as if it
 * had the focus. The steps of Tab have to come round.
 */
final class KeyScript extends HandScript {
    /** In which the focus has been brought into view. */
    private static final int SETTLE_MS = 1500;
    private static final int MAX_STOPS = 80;
    /** The part of a component's width, and of its height, that has to be in view. */
    private static final float MIN_VISIBLE_SHARE = 0.9f;
    private static final int MIN_CHANGED_PIXELS = 60;
    private static final int MIN_CONTRAST = 40;
    private static final Set<String> VIEWS_WITHOUT_STOPS = Set.of("typography", "canvas");

    private final BufferedImage picture = screen.newPicture();
    private ComponentContainer content;
    private String view;

    private KeyScript() {
        super(1);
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
            int position = i;
            view = name + (page.viewCount() > 1 ? " " + i : "");
            content = ask(() -> {
                page.showView(position);
                return pages.getContent();
            });
            tick(SETTLE_MS);
            ask(() -> {
                page.stopEndlessMotion();
                return null;
            });
            int stops = walkRound();
            System.out.println(view + ": " + stops + " stops");
            for (int back = 0; back < stops; ++back) {
                long before = ask(this::findFocus);
                if (moveFocus(Key.TAB.withShift()) == before && stops > 1) {
                    throw failure("the focus is stuck");
                }
            }
        }
    }

    /** Returns the number of stops. */
    private int walkRound() {
        if (VIEWS_WITHOUT_STOPS.contains(view)) {
            key(Key.TAB);
            expect(view + " has nothing to do by keys", () -> findFocus() == 0);
            return 0;
        }
        ask(() -> {
            content.clearFocus();
            return null;
        });
        long first = moveFocus(Key.TAB);
        int stops = 1;
        while (moveFocus(Key.TAB) != first) {
            if (++stops > MAX_STOPS) {
                throw failure("Tab does not come round");
            }
        }
        return stops;
    }

    /** Presses the key and returns the component that has the focus then. Fails if the focus is lost or not visible. */
    private long moveFocus(Key key) {
        key(key);
        tick(SETTLE_MS);
        long focused = ask(this::findFocus);
        if (focused == 0) {
            throw failure("the focus is lost");
        }
        int[] place = ask(() -> placeInView(focused));
        readPicture(picture);
        int[] marked = pixelsIn(place);
        ask(() -> {
            content.clearFocus();
            return null;
        });
        tick(2 * FRAME_MS);
        readPicture(picture);
        int[] plain = pixelsIn(place);
        ask(() -> content.nativeRequestFocus(focused));
        tick(2 * FRAME_MS);
        long different = IntStream.range(0, plain.length)
                .filter(i -> difference(plain[i], marked[i]) > MIN_CONTRAST).count();
        if (different < MIN_CHANGED_PIXELS) {
            throw failure("the focus does not show");
        }
        return focused;
    }

    private long findFocus() {
        return content.nativeFindFocus(content.getHandle());
    }

    /** Left, top, width and height on the screen. */
    private int[] placeInView(long component) {
        Rect seen = new Rect();
        boolean isSeen = content.nativeGetVisibleRectOnScreen(component, seen, new int[2]);
        int width = seen.right - seen.left;
        int height = seen.bottom - seen.top;
        if (!isSeen || width < MIN_VISIBLE_SHARE * content.nativeGetWidth(component)
                || height < MIN_VISIBLE_SHARE * content.nativeGetHeight(component)) {
            throw failure("the focus is out of view: " + seen);
        }
        return new int[] {seen.left, seen.top, width, height};
    }

    private int[] pixelsIn(int[] place) {
        return picture.getRGB(place[0], place[1], place[2], place[3], null, 0, place[2]);
    }

    private AssertionError failure(String what) {
        save(Path.of("failed-" + view.replace(' ', '-') + ".png"));
        return new AssertionError("On " + view + " " + what);
    }
}
