package kivo.qor.preview;

import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ListComponent;
import kivo.qor.components.listcomponent.ComponentOwner;

/** One view of the page of lists: a card with a list in it. */
abstract class ListDemo {
    /** Of the card. */
    static final int HEIGHT = Kit.BOTTOM - Kit.BELOW_TABS;
    static final int SETTLE_MS = 1000;

    final String name;
    final String heading;
    protected final ListComponent list = new ListComponent();

    ListDemo(String name, String heading) {
        this.name = name;
        this.heading = heading;
    }

    abstract void build(ComponentContainer card);

    /** Begins with the view on the screen. */
    abstract void play(Script script);

    // For the scripts. ----------------------------------------------------------------------------

    /** Of an item that has to be shown. */
    protected final ComponentOwner owner(Script script, int position) {
        script.expect("item " + position + " is shown",
                () -> list.findComponentOwnerForProviderPosition(position) != null);
        return script.ask(() -> list.findComponentOwnerForProviderPosition(position));
    }

    protected final Component item(Script script, int position) {
        return owner(script, position).getComponent();
    }

    /** Towards the end of a vertical list, until it rests. */
    protected final void flingOn(Script script) {
        Script.Spot middle = script.center(list);
        script.fling(middle.plus(0, 200), middle.plus(0, -200));
        script.tick(4 * SETTLE_MS);
    }
}
