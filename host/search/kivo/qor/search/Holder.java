package kivo.qor.search;

import static kivo.qor.components.Component.MATCH_CONTENT;
import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.search.Deed.Use.*;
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

/** Builds what holds other parts and rows, over data that can change. */
final class Holder {
    /** Most changes are made where they can be seen. */
    private static final int NEAR = 8;
    private static final int FAR = 1 << 20;

    private final Stage stage;
    private final Part part;
    private final int orientation;  // 0 and 1 are the same in all classes
    private final int lanes;
    private final List<Item> items;
    private Shown shown;
    private int place;  // to which the application has sent it

    private Holder(Stage stage, Part part) {
        this.stage = stage;
        this.part = part;
        orientation = part.is(SIDEWAYS) ? 0 : 1;
        lanes = part.count() > 0 ? 2 : 1;
        items = stage.model.itemsOf(part);
    }

    static Shown build(Stage stage, Part part) {
        Holder holder = new Holder(stage, part);
        switch (part.kind()) {
            case LIST, GRID, STAGGERED -> holder.buildList();
            case CONTAINER -> holder.buildContainer();
            case PAGES -> holder.buildPages();
            case DRAWER -> holder.buildDrawer();
            default -> holder.buildColumn();
        }
        return holder.shown;
    }

    // Rows and their data. ------------------------------------------------------------------------

    private Item newItem() {
        return stage.model.newItem(part);
    }

    /** For a call that brings the row into view. */
    private void aim(int position, IntConsumer scroll) {
        place = position;
        if (position < items.size()) {
            stage.aim(part, nameOf(items.get(position)));
        }
        scroll.accept(position);
    }

    private String nameOf(Item item) {
        return item.part != null ? item.part.name() : Row.nameOf(part, item);
    }

    /** For a call that goes elsewhere. */
    private void stray(Runnable scroll) {
        place = 0;
        stage.aim(part, null);
        scroll.run();
    }

    private Component row(int position, Component old) {
        Item item = items.get(position);
        if (item.part != null) {
            return stage.make(item.part).component;
        }
        return (old instanceof Row row ? row : new Row(stage, part)).show(item);
    }

    private int lengthOf(int position) {
        Item item = items.get(position);
        if (item.part == null) {
            return part.is(LOOSE) ? MATCH_CONTENT : Row.lengthOf(part, item);
        }
        // Lists have no other length for the whole: along its own axis none knows how much there is.
        int whole = part.is(SIDEWAYS) ? Stage.PAGE.width : Stage.PAGE.height;
        return item.part.length() > 0 ? item.part.length() : whole;
    }

    private int widthOf(int position) {
        return part.is(SIDEWAYS) ? lengthOf(position) : part.is(WIDE) ? 2 * Stage.WIDTH : MATCH_PARENT;
    }

    private int heightOf(int position) {
        return part.is(SIDEWAYS) ? MATCH_PARENT : lengthOf(position);
    }

    private int anywhere(int seed) {
        return seed % Math.max(items.size(), 1);
    }

    private int near(int seed) {
        int inUse = seed % 4 == 1 ? positionOf(stage.nameOfFocus()) : -1;
        return inUse >= 0 ? inUse : anywhere(seed % 4 == 0 ? seed / 4 : place + seed / 4 % NEAR);
    }

    /** Returns the row with that control; -1 when it is in none. */
    private int positionOf(String control) {
        return IntStream.range(0, items.size())
                .filter(at -> control.startsWith(nameOf(items.get(at)))).findFirst().orElse(-1);
    }

    /** Returns mostly the row that has the focus, or had it last. */
    private int inUse(int seed) {
        int last = seed % 3 == 0 ? -1 : positionOf(stage.nameOfLastFocus());
        return last >= 0 ? last : anywhere(seed / 3);
    }

    /** What can happen to the controls of the rows. After it, the row is shown again. */
    private void canChangeControls(IntConsumer show, Runnable showAll) {
        canChangeControl("disable or enable the control of row", this::inUse,
                item -> item.enabled = !item.enabled, show);
        canChangeControl("hide or show the control of row", this::inUse, item -> item.shown = !item.shown, show);
        canChangeControl("bind row again", this::inUse, item -> {}, show);
        canChangeControl("ask for the focus from row", this::anywhere, item -> item.asks = true, show);
        shown.can(ROW, "bind all rows again", seed -> 0, none -> {
            showAll.run();
            stage.dialogs().reload();
        });
        shown.can(ENABLE, "setEnabled of the control in use", seed -> seed % 2, on -> {
            int at = positionOf(stage.nameOfLastFocus());
            if (at >= 0 && items.get(at).part == null && !(stage.lastFocused() instanceof Row)) {
                items.get(at).enabled = on == 1;
                stage.lastFocused().setEnabled(on == 1);
            }
        });
    }

    private void canChangeControl(
            String name, IntUnaryOperator row, Consumer<Item> change, IntConsumer show) {
        shown.can(ROW, name, row, at -> {
            if (at < items.size() && items.get(at).part == null) {
                change.accept(items.get(at));
                show.accept(at);
            }
        });
    }

    /** Returns 0 when none is in view. */
    private int firstInView() {
        Set<String> seen = stage.look().places.keySet();
        return IntStream.range(0, items.size()).filter(at -> seen.contains(nameOf(items.get(at)))).findFirst().orElse(0);
    }

    /** How all rows are shown again, and the first one brought into view. */
    private void canStart(Runnable bind, Runnable scroll) {
        shown.can(START, "start", seed -> 0, none -> {
            bind.run();
            stray(scroll);
        });
    }

    /** What the holder is told after a change of its data. */
    private void canChange(IntConsumer inserted, IntConsumer removed, IntConsumer changed,
            BiConsumer<Integer, Integer> moved, Runnable reloaded) {
        shown.can(DATA, "inserted", this::near, at -> {
            items.add(at, newItem());
            inserted.accept(at);
        });
        shown.can(DATA, "removed", this::near, at -> {
            if (items.size() > 1) {
                items.remove(at);
                removed.accept(at);
            }
        });
        shown.can(DATA, "changed", this::near, at -> {
            if (items.get(at).part == null) {
                items.set(at, newItem());
                changed.accept(at);
            }
        });
        shown.can(DATA, "moved to the start", this::near, at -> {
            items.add(0, items.remove(at));
            moved.accept(at, 0);
        });
        shown.can(DATA, "reloaded with less", this::anywhere, from -> {
            items.removeIf(item -> item.part == null && items.indexOf(item) > from);
            reloaded.run();
            stage.dialogs().reload();
        });
        shown.can(AGAIN, "notified of no change", this::near, at -> {
            if (items.get(at).part == null) {  // a list that animates the change shows the row twice
                changed.accept(at);
            }
        });
    }

    // Lists. --------------------------------------------------------------------------------------

    private final class Rows extends Provider<ComponentOwner> {
        private final ListComponent list;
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
            Part own = items.get(position).part;
            if (own == null) {
                return 0;
            }
            types.put(own.id(), own);
            return own.id();
        }

        @Override
        protected ComponentOwner onCreateComponentOwner(ListComponent list, int type) {
            return new ComponentOwner(
                    type == 0 ? new Row(stage, part) : stage.make(types.get(type)).component);
        }

        @Override
        protected void onBindComponentOwner(ComponentOwner owner, int position) {
            row(position, owner.getComponent()).setLayoutConfig(configOf(position));
        }

        @Override
        protected void onComponentBoundToWindow(ComponentOwner owner) {
            int position = owner.getBindingProviderPosition();
            if (part.is(HEADED) && position >= 0) {
                ListComponent.ListLayoutConfig config = configOf(position);
                list.setItemLayoutConfig(
                        owner.getComponent(), items.get(position).leads ? config.fullLane() : config);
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
        shown = new Shown(part, list);
        list.setListLayoutManager(layoutManager());
        shown.set("setReboundEffect", () -> list.setReboundEffect(part.is(REBOUND)));
        if (part.is(ANIMATED)) {
            list.setItemAnimation(new DefaultItemAnimation());
        }
        if (part.is(SNAPS)) {
            list.setStickHelper(new LinearStickHelper());
        }
        if (part.is(REORDERS) || part.is(SWIPES)) {
            list.setItemTouchExpand(new ItemTouchExpand(editing(rows)));
        }
        list.setProvider(rows);
        list.setScrolledListener((self, x, y, oldX, oldY) -> stage.react(x + y));
        canChange(rows::notifyItemInserted, rows::notifyItemRemoved, rows::notifyItemChanged,
                rows::notifyItemMoved, rows::notifyDataChanged);
        shown.canTurn("scrollToPosition", this::anywhere, list::scrollToPosition, this::firstInView);
        shown.can(GO, "scrollToPosition", this::near, at -> aim(at, list::scrollToPosition));
        shown.can(GO, "smoothScrollToPosition", this::near,
                at -> aim(at, list::smoothScrollToPosition));
        canChangeControls(rows::notifyItemChanged, rows::notifyDataChanged);
        canStart(rows::notifyDataChanged, () -> {
            if (part.is(SNAPS)) {  // by itself, after a pixel too
                list.scrollToPosition(0);
            } else {  // as far as a finger would get
                list.stopScroll();
                list.scrollBy(-FAR, -FAR);
            }
        });
        shown.can(PUSH, "scrollBy", Holder::distance, by -> stray(() -> list.scrollBy(by, by)));
        shown.can(PUSH, "smoothScrollBy", Holder::distance,
                by -> stray(() -> list.smoothScrollBy(by, by)));
    }

    private static int distance(int seed) {
        return seed % 2000 - 700;
    }

    private ListLayoutManager layoutManager() {
        if (part.kind() == STAGGERED) {
            ListStaggeredGridLayoutManager staggered = new ListStaggeredGridLayoutManager();
            staggered.setLaneCount(lanes);
            staggered.nativeSetLayoutOrientation(staggered.getHandle(), orientation);
            return staggered;
        }
        ListLinearLayoutManager linear =
                part.kind() == GRID ? new ListGridLayoutManager() : new ListLinearLayoutManager();
        if (linear instanceof ListGridLayoutManager grid) {
            grid.setLaneCount(lanes);
        }
        shown.set("setOrientation", () -> linear.setOrientation(orientation));
        return linear;
    }

    private ItemTouchExpandCallback editing(Rows rows) {
        int along = part.is(SIDEWAYS)
                ? ItemTouchExpandCallback.LEFT | ItemTouchExpandCallback.RIGHT
                : ItemTouchExpandCallback.UP | ItemTouchExpandCallback.DOWN;
        int across = along ^ (ItemTouchExpandCallback.LEFT | ItemTouchExpandCallback.RIGHT
                | ItemTouchExpandCallback.UP | ItemTouchExpandCallback.DOWN);
        return new ItemTouchExpandCallback(
                part.is(REORDERS) ? along : 0, part.is(SWIPES) ? across : 0) {
            @Override
            public boolean onMove(ListComponent list, ComponentOwner dragged, ComponentOwner target) {
                int from = dragged.getBindingProviderPosition();
                int to = target.getBindingProviderPosition();
                if (from >= 0 && to >= 0) {
                    items.add(to, items.remove(from));
                    rows.notifyItemMoved(from, to);
                }
                return from >= 0 && to >= 0;
            }

            @Override
            public void onSwipeDetected(ComponentOwner owner, int direction) {
                int at = owner.getBindingProviderPosition();
                if (at >= 0) {
                    stage.hear(shown.component, "lost item " + items.remove(at).id);
                    rows.notifyItemRemoved(at);
                }
            }
        };
    }

    private void buildContainer() {
        ListContainer list = new ListContainer();
        shown = new Shown(part, list);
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
                Component row = row(position, old);
                row.setSize(widthOf(position), heightOf(position));
                return row;
            }
        };
        shown.set("setOrientation", () -> list.setOrientation(orientation));
        shown.set("setReboundEffect", () -> list.setReboundEffect(part.is(REBOUND)));
        list.setItemProvider(provider);
        list.setItemSelectedListener((self, item, position, id) ->
                stage.hear(list, "selects " + position));
        canChange(provider::notifyItemInserted, provider::notifyItemRemoved,
                provider::notifyItemChanged, (from, to) -> provider.notifyDataChanged(), provider::notifyDataChanged);
        canChangeControls(provider::notifyItemChanged, provider::notifyDataChanged);
        canStart(provider::notifyDataChanged, () -> {
            list.setSelectedItemIndex(-1);
            list.scrollTo(0);
        });
        shown.canTurn("scrollTo", this::anywhere, list::scrollTo, this::firstInView);
        shown.can(GO, "scrollTo", this::near, at -> aim(at, list::scrollTo));
        shown.can(GO, "setSelectedItemIndex", this::anywhere, list::setSelectedItemIndex);
    }

    // The others. ---------------------------------------------------------------------------------

    private void buildPages() {
        PageSlider slider = new PageSlider();
        shown = new Shown(part, slider);
        Deque<Component> spare = new ArrayDeque<>();
        Map<Integer, Component> pages = new HashMap<>();
        PageSliderProvider provider = new PageSliderProvider() {
            @Override
            public int getCount() {
                return items.size();
            }

            @Override
            public Component createPage(int position) {
                Component page = row(position, spare.poll());
                pages.put(position, page);
                return page;
            }

            @Override
            public void onPageDestroyed(int position, Component page) {
                pages.values().remove(page);
                if (page instanceof Row) {
                    spare.add(page);
                }
            }
        };
        stage.keep(provider);
        shown.set("setOrientation", () -> slider.setOrientation(orientation));
        slider.nativeSetReboundEffect(slider.getHandle(), part.is(REBOUND));
        slider.setProvider(provider);
        slider.setPageChangedListener(position -> stage.hear(slider, "shows " + position));
        // The slider builds its pages anew only when their number has changed.
        Runnable update = () -> {
            provider.notifyDataChanged();
            boolean fit = pages.entrySet().stream().allMatch(page -> page.getKey() >= items.size()
                    || page.getValue() instanceof Row == (items.get(page.getKey()).part == null));
            if (fit) {
                pages.forEach((at, page) -> showPage(page, at));
            } else {
                stage.expectNoReturn();
                slider.setProvider(provider);
            }
        };
        canChange(at -> update.run(), at -> update.run(), at -> update.run(), (from, to) -> update.run(), update);
        canChangeControls(at -> showPage(pages.get(at), at), update);
        canStart(() -> slider.setProvider(provider), () -> slider.setCurrentPage(0, false));
        shown.canTurn("setCurrentPage", this::anywhere, at -> {
            slider.setCurrentPage(at, false);
            stage.expectNoReturn();
        }, slider::getCurrentPage);
        shown.can(GO, "setCurrentPage", this::anywhere, at -> {
            slider.setCurrentPage(at, false);
            stage.expectNoReturn();
        });
        shown.can(GO, "setCurrentPage smoothly", this::anywhere, at -> {
            slider.setCurrentPage(at, true);
            stage.expectNoReturn();
        });
    }

    private void showPage(Component page, int at) {
        if (page instanceof Row row && at < items.size()) {
            row.show(items.get(at));
        }
    }

    /** Its first row is the content, and the others are drawers. */
    private void buildDrawer() {
        SlideDrawer drawer = new SlideDrawer();
        shown = new Shown(part, drawer);
        List<Component> rows = new ArrayList<>();
        for (int i = 0; i < Math.min(items.size(), 2); ++i) {
            int direction = i == 0 ? SlideDrawer.NO_DIRECTION
                    : part.is(SIDEWAYS) ? SlideDrawer.START : SlideDrawer.TOP;
            int length = i == 0 ? MATCH_PARENT : 500;
            Component row = row(i, null);
            rows.add(row);
            SlideDrawer.LayoutConfig config = part.is(SIDEWAYS)
                    ? new SlideDrawer.LayoutConfig(length, MATCH_PARENT)
                    : new SlideDrawer.LayoutConfig(MATCH_PARENT, length);
            drawer.addComponent(row, config.direction(direction));
        }
        canStart(() -> rows.forEach(row -> row(rows.indexOf(row), row)),
                () -> drawer.nativeClose(drawer.getHandle(), SlideDrawer.NO_DIRECTION));
        canChangeControls(at -> {
            if (at < rows.size()) {
                row(at, rows.get(at));
            }
        }, () -> {});
        shown.canTurn("open or close", seed -> seed % 2, open -> {
            if (open == 1) {
                drawer.nativeOpen(drawer.getHandle(), SlideDrawer.NO_DIRECTION);
            } else {
                drawer.nativeClose(drawer.getHandle(), SlideDrawer.NO_DIRECTION);
            }
        }, () -> drawer.getState() == SlideDrawer.OPEN ? 1 : 0);
        shown.can(GO, "openSmoothly", seed -> 0, none -> drawer.openSmoothly());
        shown.can(GO, "closeSmoothly", seed -> 0, none -> drawer.closeSmoothly());
    }

    /** As it is, or in a view that scrolls. */
    private void buildColumn() {
        DirectionalLayout column = new DirectionalLayout(orientation);
        Map<Item, Component> rows = new LinkedHashMap<>();
        Deque<Component> spare = new ArrayDeque<>();
        IntConsumer add = at -> {
            Component row = row(at, spare.poll());
            row.setSize(widthOf(at), heightOf(at));
            rows.put(items.get(at), row);
            column.addComponent(row);
        };
        Runnable fill = () -> {
            stage.expectNoReturn();
            column.removeAllComponents();
            rows.values().stream().filter(row -> row instanceof Row).forEach(spare::add);
            rows.clear();
            for (int i = 0; i < items.size(); ++i) {
                add.accept(i);
            }
        };
        fill.run();
        if (part.kind() == COLUMN) {
            shown = new Shown(part, column);
        } else {
            buildScroll(column);
        }
        canStart(fill, () -> shown.component.nativeScrollTo(shown.component.getHandle(), 0, 0));
        canChangeControls(at -> row(at, rows.get(items.get(at))), fill);
        shown.can(DATA, "added", seed -> items.size(), at -> {
            items.add(newItem());
            add.accept(at);
        });
        shown.can(DATA, "removed", this::near, at -> {
            if (at < items.size()) {
                column.removeComponent(rows.remove(items.remove(at)));
            }
        });
        shown.can(DATA, "changed", this::near, at -> {
            if (at < items.size() && items.get(at).part == null) {
                Component row = rows.remove(items.set(at, newItem()));
                rows.put(items.get(at), row(at, row));
                row.setSize(widthOf(at), heightOf(at));
            }
        });
    }

    private void buildScroll(DirectionalLayout content) {
        ScrollView view = part.kind() == NESTED ? new NestedScrollView() : new ScrollView();
        shown = new Shown(part, view);
        shown.set("setReboundEffect", () -> view.setReboundEffect(part.is(REBOUND)));
        view.addComponent(content, new StackLayout.LayoutConfig(
                part.is(SIDEWAYS) || part.is(WIDE) ? MATCH_CONTENT : MATCH_PARENT,
                part.is(SIDEWAYS) ? MATCH_PARENT : MATCH_CONTENT));
        view.setScrolledListener((self, x, y, oldX, oldY) -> stage.react(x + y));
        shown.can(GO, "scrollTo", seed -> seed % 4000, to -> view.scrollTo(to, to));
        shown.can(GO, "smoothScrollTo", seed -> seed % 4000, to -> view.smoothScrollTo(to, to));
        shown.can(PUSH, "smoothScrollBy", Holder::distance, by -> view.smoothScrollBy(by, by));
    }
}
