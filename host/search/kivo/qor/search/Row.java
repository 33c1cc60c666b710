package kivo.qor.search;

import static kivo.qor.search.Part.Trait.*;

import kivo.qor.components.Component;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.Text;
import kivo.qor.components.element.ShapeElement;

/** A row of a holder: the name of an item, and a control for its value. */
final class Row extends DirectionalLayout {
    private static final int LABEL_WIDTH = 250;
    private static final int CONTROL_WIDTH = 200;

    private final Part holder;
    private final Stage stage;
    private final Text label = new Text();
    private final Control control;
    private Item shown;

    Row(Stage stage, Part holder) {
        super(HORIZONTAL);
        this.stage = stage;
        this.holder = holder;
        control = new Control(stage, holder.rowKind());
        if (holder.rowKind() == Part.Kind.BOX) {  // a box fills the row, without a label
            addComponent(control.component, new LayoutConfig(MATCH_PARENT, MATCH_PARENT));
            return;
        }
        boolean isLoose = holder.is(LOOSE);  // the rows are as long as their texts
        boolean isSideways = holder.is(SIDEWAYS);
        label.setTextSize(Control.TEXT_SIZE);
        addComponent(label, new LayoutConfig(isLoose && isSideways ? MATCH_CONTENT : LABEL_WIDTH,
                isLoose && !isSideways ? MATCH_CONTENT : MATCH_PARENT));
        addComponent(control.component, isLoose && isSideways
                ? new LayoutConfig(CONTROL_WIDTH, MATCH_PARENT) : new LayoutConfig(0, 100).weight(1));
    }

    /** Shows the item, and returns this row. */
    Row show(Item item) {
        String name = nameOf(holder, item);
        stage.name(this, name);
        label.setText("Item " + item.id);
        setBackground(new ShapeElement(colorOf(item)));
        if (holder.is(LOOSE)) {
            if (holder.is(SIDEWAYS)) {
                label.setMinWidth(lengthOf(holder, item) - CONTROL_WIDTH);
            } else {
                label.setMinHeight(lengthOf(holder, item));
            }
        }
        control.show(item, name + "'s " + holder.rowKind().name().toLowerCase());
        shown = item;
        applyState();
        return this;
    }

    /** Enables or disables the control, and shows or hides it, as its item says. */
    void applyState() {
        Item item = shown;
        if (holder.is(SPARSE)) {
            setEnabled(item.enabled);  // a list container also gives the focus to rows whose control is disabled
        }
        Component component = control.component;
        if (component.isEnabled() != item.enabled) {
            component.setEnabled(item.enabled);
        }
        component.setVisibility(item.visible ? VISIBLE : HIDDEN);
        if (item.asksForFocus) {
            item.asksForFocus = false;
            stage.dialogs().noteFocusMove();
            component.requestFocus();
        }
    }

    static String nameOf(Part holder, Item item) {
        return holder.name() + ", item " + item.id;
    }

    /** Returns a background colour, which is different for most items. */
    static int colorOf(Item item) {
        return 0xFFC0C0C0 + item.id * 0x2F1B07 % 0x3F3F3F;
    }

    /**
     * Returns the length of the item's row in pixels, along the axis of the holder. A row with a box
     * has the same length in both orientations, as `Turned` compares them.
     */
    static int lengthOf(Part holder, Item item) {
        return holder.is(SIDEWAYS) && holder.rowKind() != Part.Kind.BOX
                ? 420 + item.id * 37 % 200 : 130 + item.id * 53 % 150;
    }
}
