package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ListComponent;
import kivo.qor.components.Text;

/** Shows `Laps`, the example of the README, in a card. */
final class ExamplePage implements Page {
    private static final int HEIGHT = BOTTOM - TOP;

    private final Laps laps = new Laps();

    @Override
    public ComponentContainer build() {
        ComponentContainer page = page("Example", "A label, a button and a list");
        place(card(page, "", MARGIN, TOP, FULL_WIDTH, HEIGHT),
                laps, MARGIN, 4, FULL_WIDTH - 2 * MARGIN, HEIGHT - 4);
        return page;
    }

    @Override
    public void play(Script script) {
        // Laps has a label, a button and a list, in this order.
        Text label = script.ask(() -> (Text) laps.getComponentAt(0));
        Text button = script.ask(() -> (Text) laps.getComponentAt(1));
        ListComponent list = script.ask(() -> (ListComponent) laps.getComponentAt(2));
        script.expectPixel("the button shows", script.pixelIn(button, 4, 4), VIOLET);
        script.expect("so do three rows", () -> list.getChildCount() == 3);
        script.tap(button);
        script.expect("the label counts", () -> label.getText().equals("4 laps"));
        script.tickUntil("the list has grown", () -> list.getChildCount() == 4
                && ((Text) list.getComponentAt(3)).getText().equals("Lap 4"));
    }
}
