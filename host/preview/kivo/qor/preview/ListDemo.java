package kivo.qor.preview;

import java.util.List;
import java.util.stream.IntStream;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ListComponent;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.desktop.Key;

/** A tab of {@link ListsPage}: a card with a list. */
abstract class ListDemo {
    /** The height of the card. */
    static final int HEIGHT = Kit.BOTTOM - Kit.BELOW_TABS;
    /** How long a script waits for the end of an animation. */
    static final int SETTLE_MS = 1000;
    /** How far an arrow key scrolls, in vp. */
    private static final int KEY_SCROLL = 120;

    /** The text of the tab. */
    final String name;
    final String heading;
    protected final ListComponent list = new ListComponent();

    ListDemo(String name, String heading) {
        this.name = name;
        this.heading = heading;
        Keys.roundFocusBorder(list, Kit.RADIUS);
        Keys.stepWithArrows(list, Key.UP, Key.DOWN, step -> list.smoothScrollBy(0, step * Kit.vp(KEY_SCROLL)));
    }

    /** Adds the list to its card. */
    abstract void build(ComponentContainer card);

    /** Uses the list and checks what it shows. The card is already on the screen. */
    abstract void play(Script script);

    // For the scripts. ----------------------------------------------------------------------------

    /**
     * Checks what must be true after any use, once nothing moves. Checks no pixels, because the pictures of
     * RandomScript can be smaller than the screen.
     */
    void expectAtRest(Script script) {
        script.expect("no item is left half way through an animation", () -> children().stream().allMatch(
                item -> list.getChildProviderPosition(item) >= 0 && item.getAlpha() == 1
                        && item.getShownLeft() == item.getLeft() && item.getShownTop() == item.getTop()));
        // A list that is pulled beyond its start has free space above its first item.
        script.expect("the list is not left beyond its start", () -> children().isEmpty()
                || children().stream().anyMatch(item -> item.getTop() < Kit.vp(Kit.GAP)));
    }

    /** Returns the components of the list's items. Call it on the UI thread. */
    protected final List<Component> children() {
        return IntStream.range(0, list.getChildCount()).mapToObj(list::getComponentAt).toList();
    }

    /** Returns the owner of an item, which has to be in view. */
    protected final ComponentOwner owner(Script script, int position) {
        script.expect("item " + position + " is shown",
                () -> list.findComponentOwnerForProviderPosition(position) != null);
        return script.ask(() -> list.findComponentOwnerForProviderPosition(position));
    }

    protected final Component item(Script script, int position) {
        return owner(script, position).getComponent();
    }

    protected final void jumpTo(Script script, int position) {
        script.runOnUiThread(() -> list.scrollToPosition(position));
        script.tick(Script.FRAME_MS);
    }

    /** Flings a vertical list, and waits until it rests. */
    protected final void flingTowardsEnd(Script script) {
        Script.Spot middle = script.center(list);
        script.fling(middle.plus(0, 200), middle.plus(0, -200));
        script.tick(4 * SETTLE_MS);
    }
}
