package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Kit.*;

import java.util.List;
import kivo.qor.components.Alignment;
import kivo.qor.components.Component.InnerDragEventListener;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.DirectionalLayout.LayoutConfig;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.components.Text;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.components.listcomponent.Provider;
import kivo.qor.preview.Script.Spot;

/** Pictures that can be dragged onto the albums of a list, after a long press. */
final class AlbumsDemo extends ListDemo {
    private static final List<String> NAMES = List.of("Weekends", "Alps", "By the sea", "With the kids",
            "Rainy days", "Next year", "Favourites", "Autumn", "Old friends", "Night walks");
    private static final int PHOTO_COUNT = 3;
    private static final int PHOTO_SIZE = (FULL_WIDTH - 2 * PADDING - (PHOTO_COUNT - 1) * GAP) / PHOTO_COUNT;
    private static final int LIST_Y = CARD_TOP + PHOTO_SIZE + GAP;
    private static final int ROW_HEIGHT = 56;

    /** How many pictures each album has. */
    private final int[] counts = new int[NAMES.size()];
    private final Photo[] photos = new Photo[PHOTO_COUNT];
    /** The number of the place on each picture. */
    private final int[] places = new int[PHOTO_COUNT];
    private int nextPlace;
    /** The index of the picture that was dragged last. */
    private int draggedIndex;
    /** The picture under the finger. The engine has only its address, so this field keeps it alive. */
    private Photo shadow;

    private static final class Album extends ComponentOwner {
        private final DirectionalLayout row;
        private final Text name = boldLabel("", INK, 14);
        private final Text count = label("", MUTED, 12);

        Album(DirectionalLayout row) {
            super(row);
            this.row = row;
            row.setLayoutConfig(new ListLayoutConfig(MATCH_PARENT, vp(ROW_HEIGHT)).margins(0, 0, 0, vp(GAP / 2f)));
            row.setAlignment(Alignment.VERTICAL_CENTER);
            row.setPadding(vp(PADDING), 0, vp(PADDING), 0);
            row.addComponent(name, new LayoutConfig(0, vp(24)).weight(1));
            row.addComponent(count, new LayoutConfig(vp(90), vp(24)));
            count.setTextAlignment(Text.ALIGN_END | Text.ALIGN_VERTICAL_CENTER);
        }

        void highlight(boolean on) {
            row.setBackground(rounded(10, on ? AMBER : MIST));
        }
    }

    private final class Albums extends Provider<Album> {
        @Override
        public int getItemNumber() {
            return NAMES.size();
        }

        @Override
        protected Album onCreateComponentOwner(ListComponent list, int viewType) {
            Album album = new Album(new DirectionalLayout(DirectionalLayout.HORIZONTAL));
            album.row.setDragAndDropListener((row, action, x, y) -> {
                switch (action) {
                    case InnerDragEventListener.ENTERED -> album.highlight(true);
                    case InnerDragEventListener.LEFT -> album.highlight(false);
                    case InnerDragEventListener.DROPPED -> addToAlbum(list.getChildProviderPosition(row));
                    default -> { }
                }
                return true;
            });
            return album;
        }

        @Override
        protected void onBindComponentOwner(Album album, int position) {
            album.name.setText(NAMES.get(position));
            album.count.setText(countOf(position));
            album.highlight(false);
        }
    }

    AlbumsDemo() {
        super("Drop", "HOLD A PICTURE, AND DROP IT ON AN ALBUM");
    }

    @Override
    void build(ComponentContainer card) {
        for (int i = 0; i < PHOTO_COUNT; ++i) {
            int index = i;
            photos[i] = place(card, new Photo(/*radius=*/10, /*sunSize=*/18),
                    PADDING + i * (PHOTO_SIZE + GAP), CARD_TOP, PHOTO_SIZE, PHOTO_SIZE);
            photos[i].setLongClickedListener(self -> startDrag(index));
            showNextPlace(i);
        }
        place(card, list, PADDING, LIST_Y, FULL_WIDTH - 2 * PADDING, HEIGHT - LIST_Y - PADDING);
        list.setListLayoutManager(new ListLinearLayoutManager());
        list.setProvider(new Albums());
    }

    private void showNextPlace(int index) {
        places[index] = nextPlace++;
        photos[index].show(places[index]);
    }

    private void startDrag(int index) {
        draggedIndex = index;
        shadow = new Photo(/*radius=*/10, /*sunSize=*/18);
        shadow.setSize(vp(PHOTO_SIZE), vp(PHOTO_SIZE));
        shadow.show(places[index]);
        photos[index].startDragAndDrop(shadow);
    }

    private void addToAlbum(int album) {
        ++counts[album];
        list.getProvider().notifyItemChanged(album);
        showNextPlace(draggedIndex);
    }

    private String countOf(int album) {
        return counts[album] == 1 ? "1 picture" : counts[album] + " pictures";
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    void play(Script script) {
        int position = 1;
        Album album = (Album) owner(script, position);
        Spot edge = script.pixelIn(album.row, PADDING / 2f, ROW_HEIGHT / 2f);
        script.press(script.center(photos[0]));
        script.tick(Script.LONG_PRESS_MS);
        script.moveTo(script.center(album.row));
        script.expectPixel("the album under the finger lights up", edge, AMBER);
        script.release();
        script.tick(SETTLE_MS);
        script.expect("the album has the picture", () ->
                ((Album) list.findComponentOwnerForProviderPosition(position)).count.getText().equals("1 picture"));
        script.expectPixel("the album no longer lights up", edge, MIST);
        // The pictures began with the places from 0 to PHOTO_COUNT - 1.
        script.expect("another picture replaces it", () -> places[0] == PHOTO_COUNT);
    }
}
