package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_CONTENT;
import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Kit.*;

import java.util.Arrays;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.DirectionalLayout.LayoutConfig;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.components.Text;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.ListStaggeredGridLayoutManager;
import kivo.qor.components.listcomponent.Provider;

/** A wall of pictures with different heights. Each is added to the lane that is shortest so far. */
final class StaggeredDemo extends ListDemo {
    private static final int COUNT = 500;
    private static final int LANES = 2;
    private static final int[] PHOTO_HEIGHTS = {176, 104, 148, 96, 132, 188, 112, 160};
    /** The left and right margin of each item. */
    private static final int ITEM_MARGIN = 5;

    private final ListStaggeredGridLayoutManager manager = new ListStaggeredGridLayoutManager();

    /** A picture on the wall, with the name of the place and the walk to it. */
    private static final class Pin extends ComponentOwner {
        private final Photo photo = new Photo(/*radius=*/10, /*sunSize=*/26);
        private final Text name = label("", INK, 13);
        private final Text walk = label("", MUTED, 10);

        Pin(DirectionalLayout column) {
            super(column);
            column.setLayoutConfig(new ListLayoutConfig(MATCH_PARENT, MATCH_CONTENT)
                    .margins(vp(ITEM_MARGIN), 0, vp(ITEM_MARGIN), vp(GAP)));
            name.setTextAlignment(Text.ALIGN_START | Text.ALIGN_VERTICAL_CENTER);
            walk.setTextAlignment(Text.ALIGN_START | Text.ALIGN_VERTICAL_CENTER);
            column.addComponent(photo);
            column.addComponent(name, new LayoutConfig(MATCH_PARENT, vp(20)).margins(0, vp(4), 0, 0));
            column.addComponent(walk, new LayoutConfig(MATCH_PARENT, vp(14)));
        }
    }

    private static final class Pins extends Provider<Pin> {
        @Override
        public int getItemNumber() {
            return COUNT;
        }

        @Override
        protected Pin onCreateComponentOwner(ListComponent list, int viewType) {
            return new Pin(new DirectionalLayout());
        }

        @Override
        protected void onBindComponentOwner(Pin pin, int position) {
            pin.photo.setLayoutConfig(new LayoutConfig(MATCH_PARENT, heightOf(position)));
            pin.photo.show(position);
            pin.name.setText(Photo.nameOf(position));
            pin.walk.setText(Photo.describeWalk(position));
        }
    }

    StaggeredDemo() {
        super("Wall", "PLACES TO GO");
    }

    @Override
    void build(ComponentContainer card) {
        place(card, list, 0, CARD_TOP, FULL_WIDTH, HEIGHT - CARD_TOP);
        list.setPadding(vp(PADDING - ITEM_MARGIN), 0, vp(PADDING - ITEM_MARGIN), 0);
        list.setListLayoutManager(manager);
        manager.setLaneCount(LANES);
        list.setReboundEffect(true);
        list.setProvider(new Pins());
    }

    private static int heightOf(int position) {
        return vp(PHOTO_HEIGHTS[position % PHOTO_HEIGHTS.length]);
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    void play(Script script) {
        expectStart(script, "the third item goes below the shorter of the first two");
        flingTowardsEnd(script);
        // Each lane has a first visible item, whose top may be cut off. This is the later one of them. The items after
        // it begin in view.
        int first = Arrays.stream(script.ask(manager::findFirstVisiblePositions)).max().orElseThrow();
        // At the start, the items 0 to 6 were in view.
        script.expect("a fling goes on to later items", () -> first > 6);
        expectPins(script, "which have their own heights", first + 1, first + 2);

        Script.Spot middle = script.center(list);
        for (int i = 0; i < 2; ++i) {
            script.fling(middle.plus(0, -200), middle.plus(0, 200));
            script.tick(4 * SETTLE_MS);
        }
        expectStart(script, "back at the start, the lanes are as they were");
    }

    private void expectStart(Script script, String claim) {
        expectPins(script, claim, 0, 4);
        Component first = item(script, 0);
        Component second = item(script, 1);
        Component third = item(script, 2);
        script.expect(claim, () -> first.getTop() == 0 && second.getTop() == 0
                && first.getLeft() < second.getLeft() && third.getLeft() == second.getLeft()
                && third.getTop() == second.getHeight() + vp(GAP));
    }

    private void expectPins(Script script, String claim, int first, int last) {
        for (int position = first; position <= last; ++position) {
            Pin pin = (Pin) owner(script, position);
            String name = Photo.nameOf(position);
            int height = heightOf(position);
            script.expect(claim, () -> pin.name.getText().equals(name) && pin.photo.getHeight() == height);
            pin.photo.expectPlace(script, claim, position);
        }
    }
}
