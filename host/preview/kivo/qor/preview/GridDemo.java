package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Kit.*;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.components.Text;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.LaneInfoHelper;
import kivo.qor.components.listcomponent.ListAdornment;
import kivo.qor.components.listcomponent.ListGridLayoutManager;
import kivo.qor.components.listcomponent.ListState;
import kivo.qor.components.listcomponent.Provider;
import kivo.qor.utils.Rect;

/** A photo album in a grid, with headers between the photos. A lane helper gives each header all lanes. */
final class GridDemo extends ListDemo {
    private static final String[] MONTHS = {"January", "February", "March", "April", "May", "June",
        "July", "August", "September", "October", "November", "December"};
    private static final int[] PHOTOS_IN_MONTH = {5, 6, 8, 3, 9, 12, 14, 11, 6, 7, 2, 9};

    private static final int TYPE_HEADER = 0;
    private static final int TYPE_PHOTO = 1;

    private static final int LANES = 3;
    /** The margin around each item. */
    private static final int ITEM_MARGIN = 2;
    private static final int PHOTO_SIZE = (FULL_WIDTH - 2 * (PADDING - ITEM_MARGIN)) / LANES - 2 * ITEM_MARGIN;

    /** A header with the number of its month, or a photo with the number of the place that it shows. */
    private record Entry(int type, int number) {}

    private final List<Entry> entries = new ArrayList<>();
    private final ListGridLayoutManager manager = new ListGridLayoutManager();

    private final class Album extends Provider<ComponentOwner> {
        @Override
        public int getItemNumber() {
            return entries.size();
        }

        @Override
        public int getItemComponentType(int position) {
            return entries.get(position).type;
        }

        @Override
        protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
            boolean header = viewType == TYPE_HEADER;
            Component item = header ? title() : new Photo(/*radius=*/8, /*sunSize=*/18);
            item.setLayoutConfig(
                    new ListLayoutConfig(MATCH_PARENT, vp(header ? 38 : PHOTO_SIZE)).margins(vp(ITEM_MARGIN)));
            return new ComponentOwner(item);
        }

        @Override
        protected void onBindComponentOwner(ComponentOwner owner, int position) {
            int number = entries.get(position).number;
            if (owner.getComponent() instanceof Photo photo) {
                photo.show(number);
            } else {
                ((Text) owner.getComponent()).setText(titleOf(number));
            }
        }
    }

    private final class Lanes extends LaneInfoHelper {
        Lanes() {
            setLaneIndexCacheEnabled(true);
        }

        @Override
        public int getLaneCountAt(int position) {
            return entries.get(position).type == TYPE_HEADER ? LANES : 1;
        }
    }

    /** Leaves space below the last row. A padding would cut the photos off while the list scrolls. */
    private final class EndSpace extends ListAdornment {
        @Override
        protected void getItemDeltas(Rect deltas, Component item, ListComponent list, ListState state) {
            int lastRow = entries.size() - LANES;  // December fills its last row
            if (list.getChildProviderPosition(item) >= lastRow) {
                deltas.bottom = vp(PADDING - ITEM_MARGIN);
            }
        }
    }

    GridDemo() {
        super("Grid", "A YEAR IN PICTURES");
        for (int month = 0; month < MONTHS.length; ++month) {
            entries.add(new Entry(TYPE_HEADER, month));
            for (int i = 0; i < PHOTOS_IN_MONTH[month]; ++i) {
                entries.add(new Entry(TYPE_PHOTO, entries.size()));
            }
        }
    }

    private static Text title() {
        Text title = boldLabel("", INK, 16);
        title.setTextAlignment(Text.ALIGN_START | Text.ALIGN_VERTICAL_CENTER);
        return title;
    }

    /**
     * Returns the name of the month after a thin space. A text is cut off at its left edge, and
     * without the space the J of January would reach beyond it.
     */
    private static String titleOf(int month) {
        return "\u2009" + MONTHS[month];
    }

    @Override
    void build(ComponentContainer card) {
        place(card, list, 0, CARD_TOP, FULL_WIDTH, HEIGHT - CARD_TOP);
        list.setPadding(vp(PADDING - ITEM_MARGIN), 0, vp(PADDING - ITEM_MARGIN), 0);
        list.addListAdornment(new EndSpace());
        list.setListLayoutManager(manager);
        manager.setLaneInfoHelper(new Lanes());
        manager.setLaneCount(LANES);
        list.setReboundEffect(true);
        list.setProvider(new Album());
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    void play(Script script) {
        expectEntries(script, "the album begins with its first month");
        // January has 5 photos, so the last lane above the second header is empty.
        Component secondHeader = item(script, 1 + PHOTOS_IN_MONTH[0]);
        script.expectPixel("the last row of that month is not full",
                script.pixelIn(secondHeader, FULL_WIDTH - 2 * PADDING - PHOTO_SIZE / 2f, -PHOTO_SIZE / 2f), WHITE);
        flingTowardsEnd(script);
        // Position 14 is the first photo of March.
        script.expect("a fling goes on to later months", () -> manager.findFirstVisiblePosition() > 14);
        expectEntries(script, "the later months are packed alike");
    }

    /** Checks the text of each header in view, and the lane and the pixels of each photo. */
    private void expectEntries(Script script, String claim) {
        int first = script.ask(manager::findFirstVisiblePosition);
        int last = script.ask(manager::findLastVisiblePosition) - LANES;  // the end may cut off the last row
        for (int position = first; position <= last; ++position) {
            Entry entry = entries.get(position);
            Component item = item(script, position);
            if (item instanceof Photo photo) {
                int widthOfAllLanes = vp(FULL_WIDTH - 2 * (PADDING - ITEM_MARGIN));
                int left = vp(PADDING) + laneOf(position) * widthOfAllLanes / LANES;
                script.expect(claim, () -> photo.getLeft() == left);
                if (position >= first + LANES) {  // the start of the list may cut off the first row
                    photo.expectPlace(script, claim, entry.number);
                }
            } else {
                script.expect(claim, () -> ((Text) item).getText().equals(titleOf(entry.number))
                        && item.getWidth() == vp(FULL_WIDTH - 2 * PADDING));
            }
        }
    }

    /** Returns the lane of a photo. The photos of each month begin in the first lane. */
    private int laneOf(int position) {
        int photosBefore = 0;
        while (entries.get(position - photosBefore - 1).type == TYPE_PHOTO) {
            ++photosBefore;
        }
        return photosBefore % LANES;
    }
}
