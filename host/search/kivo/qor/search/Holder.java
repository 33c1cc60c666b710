package kivo.qor.search;

import static kivo.qor.components.Component.MATCH_CONTENT;
import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.search.Deed.Kind.*;
import static kivo.qor.search.Part.Kind.*;
import static kivo.qor.search.Part.Trait.*;

import java.util.ArrayDeque;
import java.util.ArrayList;
import java.util.Deque;
import java.util.HashMap;
import java.util.LinkedHashMap;
import java.util.List;
import java.util.Map;
import java.util.Set;
import java.util.function.BiConsumer;
import java.util.function.Consumer;
import java.util.function.IntConsumer;
import java.util.function.IntUnaryOperator;
import java.util.stream.IntStream;
import kivo.qor.components.BaseItemProvider;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentNatives;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListContainer;
import kivo.qor.components.NestedScrollView;
import kivo.qor.components.PageSlider;
import kivo.qor.components.PageSliderProvider;
import kivo.qor.components.ScrollView;
import kivo.qor.components.SlideDrawer;
import kivo.qor.components.StackLayout;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.DefaultItemAnimation;
import kivo.qor.components.listcomponent.ItemTouchExpand;
import kivo.qor.components.listcomponent.ItemTouchExpandCallback;
import kivo.qor.components.listcomponent.LinearStickHelper;
import kivo.qor.components.listcomponent.ListGridLayoutManager;
import kivo.qor.components.listcomponent.ListLayoutManager;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.components.listcomponent.ListStaggeredGridLayoutManager;
import kivo.qor.components.listcomponent.Provider;

/**
 * Builds the component of a part that holds rows: a list, pages, a drawer, or a column that may scroll.
 *
 * <p>The calls that change the data change `items` first, and then notify the component, which gets its rows from
 * `bindRow`.
 */
final class Holder {
    /** The free space at each end of a list with the trait ROOM, in pixels. */
    static final int ROOM_LENGTH = 150;
    /** The number of rows from `goal` on that can probably be seen. */
    private static final int NEARBY_ROWS = 8;
    /** Further than any list can scroll, in pixels. */
    private static final int FAR = 1 << 20;
    /** A list with the trait GROWS stops growing at this number of rows. */
    private static final int ROWS_OF_GROWN_LIST = 80;

    private final Stage stage;
    private final Part part;
    private final int orientation;  // 0 is horizontal and 1 vertical in all these classes
    private final int lanes;
    private final List<Item> items;
    private Target target;
    /** The row to which the application has last scrolled; 0 if it has scrolled elsewhere since. */
    private int goal;

    private Holder(Stage stage, Part part) {
        this.stage = stage;
        this.part = part;
        orientation = part.is(SIDEWAYS) ? 0 : 1;
        lanes = part.rowCount() > 0 ? 2 : 1;  // a holder of parts alone gives them its whole width
        items = stage.model.itemsOf(part);
    }

    static Target build(Stage stage, Part part) {
        Holder holder = new Holder(stage, part);
        switch (part.kind()) {
            case LIST, GRID, STAGGERED -> holder.buildList();
            case LIST_CONTAINER -> holder.buildContainer();
            case PAGES -> holder.buildPages();
            case DRAWER -> holder.buildDrawer();
            default -> holder.buildColumn();
        }
        return holder.target;
    }

    // Rows and their data. ------------------------------------------------------------------------

    private Item newItem() {
        return stage.model.newItem(part);
    }

    /** Calls `scroll`, which brings the row into view. */
    private void scrollToRow(int position, IntConsumer scroll) {
        goal = position;
        if (position < items.size()) {
            stage.setGoal(part, nameOf(items.get(position)));
        }
        scroll.accept(position);
    }

    private String nameOf(Item item) {
        return item.part != null ? item.part.name() : Row.nameOf(part, item);
    }

    /** Calls `scroll`, which does not lead to a certain row. */
    private void scrollElsewhere(Runnable scroll) {
        goal = 0;
        stage.forgetGoal(part);
        scroll.run();
    }

    /** Shows the item in the row `recycled`, or in a new one. For an item with a part, returns the part's component. */
    private Component bindRow(int position, Component recycled) {
        Item item = items.get(position);
        if (item.part != null) {
            return stage.make(item.part).component;
        }
        return (recycled instanceof Row row ? row : new Row(stage, part)).show(item);
    }

    private int lengthOf(int position) {
        Item item = items.get(position);
        if (item.part == null) {
            return part.is(LOOSE) ? MATCH_CONTENT : Row.lengthOf(part, item);
        }
        // A part without a length gets that of the page: along its own axis, a list does not limit its rows.
        int whole = part.is(SIDEWAYS) ? Stage.PAGE.width : Stage.PAGE.height;
        return item.part.length() > 0 ? item.part.length() : whole;
    }

    private int widthOf(int position) {
        return part.is(SIDEWAYS) ? lengthOf(position) : part.is(WIDE) ? 2 * Stage.WIDTH : MATCH_PARENT;
    }

    private int heightOf(int position) {
        return part.is(SIDEWAYS) ? MATCH_PARENT : lengthOf(position);
    }

    /** Returns the position of any row. */
    private int anyPosition(int seed) {
        return seed % Math.max(items.size(), 1);
    }

    /** Returns the position of any row, of the one with the focus, or mostly of one that can probably be seen. */
    private int nearbyPosition(int seed) {
        // The remainder by 4 decides how the row is chosen, and the rest of the seed decides which one.
        int rest = seed / 4;
        int nearGoal = anyPosition(goal + rest % NEARBY_ROWS);
        int focused = positionOf(stage.nameOfPresentOrPendingFocus());
        return switch (seed % 4) {
            case 0 -> anyPosition(rest);
            case 1 -> focused >= 0 ? focused : nearGoal;
            default -> nearGoal;
        };
    }

    /** Returns the position of the row with the control of this name; -1 if there is none. */
    private int positionOf(String control) {
        return IntStream.range(0, items.size())
                .filter(at -> control.matches(nameOf(items.get(at)) + "\\b.*")).findFirst().orElse(-1);
    }

    /** Mostly returns the position of the row that has the focus, or had it last. */
    private int usedPosition(int seed) {
        if (seed % 3 > 0) {
            int lastFocused = positionOf(stage.nameOfLastFocus());
            if (lastFocused >= 0) {
                return lastFocused;
            }
        }
        return anyPosition(seed / 3);
    }

    /** Adds the calls that change the controls of rows. `show` binds one row again, and `showAll` binds all rows. */
    private void addRowCalls(IntConsumer show, Runnable showAll) {
        addRowCall("disable or enable the control of row", this::usedPosition,
                item -> item.enabled = !item.enabled, show);
        addRowCall("hide or show the control of row", this::usedPosition, item -> item.visible = !item.visible, show);
        addRowCall("bind row again", this::usedPosition, item -> {}, show);
        addRowCall("ask for the focus from row", this::anyPosition, item -> item.asksForFocus = true, show);
        target.addCall(REBIND_ROWS, "bind all rows again", seed -> 0, none -> {
            showAll.run();
            noteReload();
        });
        target.addCall(ENABLE, "setEnabled of the control in use", seed -> seed % 2, on -> {
            // The row itself may have had the focus, and not its control.
            int at = positionOf(stage.nameOfLastFocus());
            if (at >= 0 && items.get(at).part == null && !(stage.lastFocused() instanceof Row)) {
                items.get(at).enabled = on == 1;
                stage.lastFocused().setEnabled(on == 1);
            }
        });
    }

    /** Called after all rows were bound again. */
    private void noteReload() {
        if (part.kind().isListComponent()) {  // its items have no ids, so it may lose the focus
            stage.dialogs().noteReload(part);
        }
    }

    private void addRowCall(
            String name, IntUnaryOperator row, Consumer<Item> change, IntConsumer show) {
        target.addCall(REBIND_ROWS, name, row, at -> {
            if (at < items.size() && items.get(at).part == null) {
                change.accept(items.get(at));
                show.accept(at);
            }
        });
    }

    /** Returns the position of the first visible row; 0 if there is none. */
    private int firstInView() {
        Set<String> seen = stage.findPlaces().keySet();
        return IntStream.range(0, items.size())
                .filter(at -> seen.contains(nameOf(items.get(at)))).findFirst().orElse(0);
    }

    /** Adds the call that starts over: `bind` shows all rows again, and `scroll` goes to the first. */
    private void addStartCall(Runnable bind, Runnable scroll) {
        target.addCall(START, "start", seed -> 0, none -> {
            bind.run();
            scrollElsewhere(scroll);
        });
    }

    /** Adds a call that inserts or removes a row. */
    private void addRowChange(String name, IntUnaryOperator row, IntConsumer act) {
        target.addCall(CHANGE_ROWS, name, row, act);
        if (part.is(ANIMATED)) {
            target.addCall(GLIDE, name, row, act);
        }
    }

    /** Adds the calls that change the data. After the change, each reports it with one of these functions. */
    private void addDataCalls(IntConsumer inserted, IntConsumer removed, IntConsumer changed,
            BiConsumer<Integer, Integer> moved, Runnable reloaded) {
        addRowChange("inserted", this::nearbyPosition, at -> {
            items.add(at, newItem());
            inserted.accept(at);
        });
        addRowChange("removed", this::nearbyPosition, at -> {
            if (items.size() > 1) {
                items.remove(at);
                removed.accept(at);
            }
        });
        target.addCall(CHANGE_ROWS, "changed", this::nearbyPosition, at -> {
            if (items.get(at).part == null) {
                items.set(at, newItem());
                changed.accept(at);
            }
        });
        target.addCall(CHANGE_ROWS, "moved to the start", this::nearbyPosition, at -> {
            items.add(0, items.remove(at));
            moved.accept(at, 0);
        });
        target.addCall(CHANGE_ROWS, "reloaded with less", this::anyPosition, from -> {
            items.removeIf(item -> item.part == null && items.indexOf(item) > from);
            reloaded.run();
            noteReload();
        });
        target.addCall(AGAIN, "notified of no change", this::nearbyPosition, at -> {
            // Only for plain rows: a list that animates the change shows the row twice, but a part has only one
            // component.
            if (items.get(at).part == null) {
                changed.accept(at);
            }
        });
    }

    // Lists. --------------------------------------------------------------------------------------

    /**
     * Provides the rows. The component type of a plain row is 0, and that of a part is the part's
     * id.
     */
    private final class Rows extends Provider<ComponentOwner> {
        private final ListComponent list;
        /** The parts that items have, by the component type of their rows. */
        private final Map<Integer, Part> types = new HashMap<>();

        private Rows(ListComponent list) {
            this.list = list;
        }

        @Override
        public int getItemNumber() {
            return items.size();
        }

        @Override
        public int getItemComponentType(int position) {
            Part itemPart = items.get(position).part;
            if (itemPart == null) {
                return 0;
            }
            types.put(itemPart.id(), itemPart);
            return itemPart.id();
        }

        @Override
        protected ComponentOwner onCreateComponentOwner(ListComponent list, int type) {
            return new ComponentOwner(
                    type == 0 ? new Row(stage, part) : stage.make(types.get(type)).component);
        }

        @Override
        protected void onBindComponentOwner(ComponentOwner owner, int position) {
            bindRow(position, owner.getComponent()).setLayoutConfig(configOf(position));
        }

        @Override
        protected void onComponentBoundToWindow(ComponentOwner owner) {
            // An item can take all lanes only once it is in the list.
            int position = owner.getBindingProviderPosition();
            if (part.is(HEADED) && position >= 0) {
                ListComponent.ListLayoutConfig config = configOf(position);
                list.setItemLayoutConfig(
                        owner.getComponent(), items.get(position).isHeader ? config.fullLane() : config);
            }
            super.onComponentBoundToWindow(owner);
        }

        private ListComponent.ListLayoutConfig configOf(int position) {
            return new ListComponent.ListLayoutConfig(widthOf(position), heightOf(position));
        }
    }

    private void buildList() {
        ListComponent list = new ListComponent();
        Rows rows = new Rows(list);
        target = new Target(part, list);
        list.setListLayoutManager(layoutManager());
        target.set("setReboundEffect", () -> list.setReboundEffect(part.is(REBOUND)));
        if (part.is(ANIMATED)) {
            list.setItemAnimation(new DefaultItemAnimation());
        }
        if (part.is(SNAPS)) {
            list.setStickHelper(new LinearStickHelper());
        }
        if (part.is(REORDERS) || part.is(SWIPES)) {
            list.setItemTouchExpand(new ItemTouchExpand(editing(rows)));
        }
        if (part.is(ROOM)) {
            list.setPadding(0, ROOM_LENGTH, 0, ROOM_LENGTH);
        }
        list.setProvider(rows);
        list.setScrolledListener((self, x, y, oldX, oldY) -> {
            stage.maybeWriteIntoLabel(x + y);
            answerScroll(x + y - oldX - oldY, rows::notifyItemInserted);
        });
        addListCalls(list, rows);
    }

    /** Does what applications do when the user has scrolled a list by this distance. */
    private void answerScroll(int distance, IntConsumer inserted) {
        if (part.is(HIDES) && distance != 0) {
            stage.showControls(distance < 0);
        }
        if (part.is(GROWS) && items.size() < ROWS_OF_GROWN_LIST) {
            int end = distance < 0 ? 0 : items.size();
            int rowsAhead = distance < 0 ? firstInView() : end - firstInView() - NEARBY_ROWS;
            for (int i = 0; i < NEARBY_ROWS && rowsAhead < NEARBY_ROWS; ++i) {
                items.add(end, newItem());
                inserted.accept(end);
            }
        }
    }

    private void addListCalls(ListComponent list, Rows rows) {
        addDataCalls(rows::notifyItemInserted, rows::notifyItemRemoved, rows::notifyItemChanged,
                rows::notifyItemMoved, rows::notifyDataChanged);
        target.addTurnCall("scrollToPosition", this::anyPosition, list::scrollToPosition, this::firstInView);
        target.addCall(GO, "scrollToPosition", this::nearbyPosition, at -> scrollToRow(at, list::scrollToPosition));
        target.addCall(GO, "smoothScrollToPosition", this::nearbyPosition,
                at -> scrollToRow(at, list::smoothScrollToPosition));
        addRowCalls(rows::notifyItemChanged, rows::notifyDataChanged);
        addStartCall(rows::notifyDataChanged, () -> {
            if (part.is(SNAPS)) {  // scrollBy would leave the rows unaligned
                list.scrollToPosition(0);
            } else {  // to the very start, as far as a finger would get
                list.stopScroll();
                list.scrollBy(-FAR, -FAR);
            }
        });
        target.addCall(PUSH, "scrollBy", Holder::distance, by -> scrollElsewhere(() -> list.scrollBy(by, by)));
        target.addCall(PUSH, "smoothScrollBy", Holder::distance,
                by -> scrollElsewhere(() -> list.smoothScrollBy(by, by)));
    }

    private static int distance(int seed) {
        return seed % 2000 - 700;  // mostly forward
    }

    private ListLayoutManager layoutManager() {
        if (part.kind() == STAGGERED) {
            ListStaggeredGridLayoutManager staggered = new ListStaggeredGridLayoutManager();
            staggered.setLaneCount(lanes);
            staggered.setOrientation(orientation);
            return staggered;
        }
        ListLinearLayoutManager linear =
                part.kind() == GRID ? new ListGridLayoutManager() : new ListLinearLayoutManager();
        if (linear instanceof ListGridLayoutManager grid) {
            grid.setLaneCount(lanes);
        }
        target.set("setOrientation", () -> linear.setOrientation(orientation));
        return linear;
    }

    /** Returns a callback that moves the rows that the user drags, and removes those that the user swipes away. */
    private ItemTouchExpandCallback editing(Rows rows) {
        int along = part.is(SIDEWAYS)
                ? ItemTouchExpandCallback.LEFT | ItemTouchExpandCallback.RIGHT
                : ItemTouchExpandCallback.UP | ItemTouchExpandCallback.DOWN;
        int across = along ^ (ItemTouchExpandCallback.LEFT | ItemTouchExpandCallback.RIGHT
                | ItemTouchExpandCallback.UP | ItemTouchExpandCallback.DOWN);
        return new ItemTouchExpandCallback(
                part.is(REORDERS) ? along : 0, part.is(SWIPES) ? across : 0) {
            @Override
            public boolean onMove(ListComponent list, ComponentOwner dragged, ComponentOwner over) {
                int from = dragged.getBindingProviderPosition();
                int to = over.getBindingProviderPosition();
                if (from < 0 || to < 0) {
                    return false;
                }
                items.add(to, items.remove(from));
                rows.notifyItemMoved(from, to);
                return true;
            }

            @Override
            public void onSwipeDetected(ComponentOwner owner, int direction) {
                int at = owner.getBindingProviderPosition();
                if (at >= 0) {
                    stage.recordReport(target.component, "lost item " + items.remove(at).id);
                    rows.notifyItemRemoved(at);
                }
            }
        };
    }

    private void buildContainer() {
        ListContainer list = new ListContainer();
        target = new Target(part, list);
        BaseItemProvider provider = new BaseItemProvider() {
            @Override
            public int getCount() {
                return items.size();
            }

            @Override
            public long getItemId(int position) {
                return items.get(position).id;
            }

            @Override
            public Component getComponent(int position, Component old, ListContainer self) {
                Component row = bindRow(position, old);
                row.setSize(widthOf(position), heightOf(position));
                return row;
            }
        };
        target.set("setOrientation", () -> list.setOrientation(orientation));
        target.set("setReboundEffect", () -> list.setReboundEffect(part.is(REBOUND)));
        if (part.is(ROOM)) {
            list.setContentOffset(ROOM_LENGTH, ROOM_LENGTH);
        }
        if (part.is(SNAPS)) {
            boolean[] aligns = {false};
            list.setScrollListener(() -> {
                aligns[0] = !aligns[0];  // not again at the end of this scroll
                if (aligns[0]) {
                    list.scrollTo(list.getFirstVisiblePosition());
                }
            });
        }
        list.setItemProvider(provider);
        list.setScrolledListener((self, x, y, oldX, oldY) ->
                answerScroll(x + y - oldX - oldY, provider::notifyItemInserted));
        list.setItemSelectedListener((self, item, position, id) ->
                stage.recordReport(list, "selects " + position));
        addDataCalls(provider::notifyItemInserted, provider::notifyItemRemoved,
                provider::notifyItemChanged, (from, to) -> provider.notifyDataChanged(), provider::notifyDataChanged);
        addRowCalls(provider::notifyItemChanged, provider::notifyDataChanged);
        addStartCall(provider::notifyDataChanged, () -> {
            list.setSelectedItemIndex(-1);
            list.scrollTo(0);
        });
        target.addTurnCall("scrollTo", this::anyPosition, list::scrollTo, this::firstInView);
        target.addCall(GO, "scrollTo", this::nearbyPosition, at -> scrollToRow(at, list::scrollTo));
        target.addCall(GO, "setSelectedItemIndex", this::anyPosition, list::setSelectedItemIndex);
    }

    // Other holders. ------------------------------------------------------------------------------

    /** Provides the pages of a slider. */
    private final class Pages extends PageSliderProvider {
        private final PageSlider slider;
        /** The present pages, by their positions. */
        private final Map<Integer, Component> present = new HashMap<>();
        /** The rows of removed pages, for new pages. */
        private final Deque<Component> spare = new ArrayDeque<>();

        private Pages(PageSlider slider) {
            this.slider = slider;
        }

        @Override
        public int getCount() {
            return items.size();
        }

        @Override
        public Component createPage(int position) {
            Component page = bindRow(position, spare.poll());
            present.put(position, page);
            return page;
        }

        @Override
        public void onPageDestroyed(int position, Component page) {
            present.values().remove(page);
            if (page instanceof Row) {
                spare.add(page);
            }
        }

        /** Binds the page at this position again. */
        void show(int position) {
            showPage(present.get(position), position);
        }

        /**
         * Binds all pages again. The slider makes new pages only if their number has changed, so the present ones are
         * updated here. That can't be done if a page shows a part and its new item has none, or the other way round.
         */
        void showAll() {
            notifyDataChanged();
            boolean canUpdate = present.entrySet().stream().allMatch(page ->
                    page.getKey() >= items.size() || canShow(page.getValue(), items.get(page.getKey())));
            if (canUpdate) {
                present.forEach((at, page) -> showPage(page, at));
            } else {
                stage.dialogs().noteFocusMove();
                slider.setProvider(this);
            }
        }
    }

    private void buildPages() {
        PageSlider slider = new PageSlider();
        target = new Target(part, slider);
        Pages pages = new Pages(slider);
        stage.keepAlive(pages);
        target.set("setOrientation", () -> slider.setOrientation(orientation));
        slider.setReboundEffect(part.is(REBOUND));
        slider.setProvider(pages);
        slider.setPageChangedListener(position -> stage.recordReport(slider, "shows " + position));
        addDataCalls(at -> pages.showAll(), at -> pages.showAll(), at -> pages.showAll(),
                (from, to) -> pages.showAll(), pages::showAll);
        addRowCalls(pages::show, pages::showAll);
        addStartCall(() -> slider.setProvider(pages),
                () -> slider.setCurrentPage(0, /*smooth=*/false));
        target.addTurnCall("setCurrentPage", this::anyPosition,
                at -> turnTo(slider, at, /*smooth=*/false), slider::getCurrentPage);
        target.addCall(GO, "setCurrentPage", this::anyPosition,
                at -> turnTo(slider, at, /*smooth=*/false));
        target.addCall(GO, "setCurrentPage smoothly", this::anyPosition,
                at -> turnTo(slider, at, /*smooth=*/true));
    }

    private void turnTo(PageSlider slider, int position, boolean smooth) {
        slider.setCurrentPage(position, smooth);
        stage.dialogs().noteFocusMove();
    }

    /** Returns whether both the page and the item have a part, or neither has. */
    private static boolean canShow(Component page, Item item) {
        boolean isPlainPage = page instanceof Row;
        boolean isPlainItem = item.part == null;
        return isPlainPage == isPlainItem;
    }

    /** Shows the item at this position, unless the page shows a part or is null. */
    private void showPage(Component page, int at) {
        if (page instanceof Row row && at < items.size()) {
            row.show(items.get(at));
        }
    }

    /** Builds a drawer. The first row is the content, and the second is in the drawer. */
    private void buildDrawer() {
        SlideDrawer drawer = new SlideDrawer();
        target = new Target(part, drawer);
        List<Component> rows = new ArrayList<>();
        for (int i = 0; i < Math.min(items.size(), 2); ++i) {
            int direction = i == 0 ? SlideDrawer.NO_DIRECTION
                    : part.is(SIDEWAYS) ? SlideDrawer.START : SlideDrawer.TOP;
            int length = i == 0 ? MATCH_PARENT : 500;  // the width or height of the drawer
            Component row = bindRow(i, /*recycled=*/null);
            rows.add(row);
            SlideDrawer.LayoutConfig config = part.is(SIDEWAYS)
                    ? new SlideDrawer.LayoutConfig(length, MATCH_PARENT)
                    : new SlideDrawer.LayoutConfig(MATCH_PARENT, length);
            drawer.addComponent(row, config.direction(direction));
        }
        addStartCall(() -> rows.forEach(row -> bindRow(rows.indexOf(row), row)),
                drawer::close);
        addRowCalls(at -> {
            if (at < rows.size()) {
                bindRow(at, rows.get(at));
            }
        }, /*showAll=*/() -> {});
        target.addTurnCall("open or close", seed -> seed % 2, open -> {
            if (open == 1) {
                drawer.open(SlideDrawer.NO_DIRECTION);
            } else {
                drawer.close();
            }
        }, () -> drawer.getState() == SlideDrawer.OPEN ? 1 : 0);
        target.addCall(GO, "openSmoothly", seed -> 0, none -> drawer.openSmoothly());
        target.addCall(GO, "closeSmoothly", seed -> 0, none -> drawer.closeSmoothly());
    }

    /** The rows of a column, each with its item. */
    private final class ColumnRows {
        private final DirectionalLayout column;
        private final Map<Item, Component> rows = new LinkedHashMap<>();
        /** Removed rows, for other items. */
        private final Deque<Component> spare = new ArrayDeque<>();

        private ColumnRows(DirectionalLayout column) {
            this.column = column;
        }

        /** Removes all rows, and adds one for each item. */
        void fill() {
            stage.dialogs().noteFocusMove();  // a row that is removed loses the focus
            column.removeAllComponents();
            rows.values().stream().filter(row -> row instanceof Row).forEach(spare::add);
            rows.clear();
            for (int i = 0; i < items.size(); ++i) {
                add(i);
            }
        }

        /** Adds a row for the item at this position, below the others. */
        void add(int position) {
            Component row = bindRow(position, spare.poll());
            // A part without a length fills what the others leave.
            boolean fills = items.get(position).part != null && items.get(position).part.length() == 0;
            row.setLayoutConfig(new DirectionalLayout.LayoutConfig(widthOf(position), heightOf(position))
                    .weight(fills ? 1 : 0));
            rows.put(items.get(position), row);
            column.addComponent(row);
        }

        void bind(int position) {
            bindRow(position, rows.get(items.get(position)));
        }

        /** Removes the item at this position, and its row. */
        void remove(int position) {
            column.removeComponent(rows.remove(items.remove(position)));
        }

        /** Replaces the item at this position by a new one, which gets the same row. */
        void replaceItem(int position) {
            Item old = items.set(position, newItem());
            Component row = rows.remove(old);
            rows.put(items.get(position), bindRow(position, row));
            row.setSize(widthOf(position), heightOf(position));
        }
    }

    /** Builds a column. Unless the part is a plain column, it stands in a view that scrolls. */
    private void buildColumn() {
        DirectionalLayout column = new DirectionalLayout(orientation);
        ColumnRows rows = new ColumnRows(column);
        rows.fill();
        if (part.kind() == COLUMN) {
            target = new Target(part, column);
        } else {
            buildScroll(column);
        }
        addStartCall(rows::fill, () -> ComponentNatives.scrollToStart(target.component));
        addRowCalls(rows::bind, rows::fill);
        target.addCall(CHANGE_ROWS, "added", seed -> items.size(), at -> {
            items.add(newItem());
            rows.add(at);
        });
        target.addCall(CHANGE_ROWS, "removed", this::nearbyPosition, at -> {
            if (at < items.size()) {
                rows.remove(at);
            }
        });
        target.addCall(CHANGE_ROWS, "changed", this::nearbyPosition, at -> {
            if (at < items.size() && items.get(at).part == null) {
                rows.replaceItem(at);
            }
        });
    }

    private void buildScroll(DirectionalLayout content) {
        ScrollView view = part.kind() == NESTED_SCROLL ? new NestedScrollView() : new ScrollView();
        target = new Target(part, view);
        target.set("setReboundEffect", () -> view.setReboundEffect(part.is(REBOUND)));
        view.addComponent(content, new StackLayout.LayoutConfig(
                part.is(SIDEWAYS) || part.is(WIDE) ? MATCH_CONTENT : MATCH_PARENT,
                part.is(SIDEWAYS) ? MATCH_PARENT : MATCH_CONTENT));
        view.setScrolledListener((self, x, y, oldX, oldY) -> stage.maybeWriteIntoLabel(x + y));
        target.addCall(GO, "scrollTo", seed -> seed % 4000, to -> view.scrollTo(to, to));
        target.addCall(GO, "smoothScrollTo", seed -> seed % 4000, to -> view.smoothScrollTo(to, to));
        target.addCall(PUSH, "smoothScrollBy", Holder::distance, by -> view.smoothScrollBy(by, by));
    }
}
