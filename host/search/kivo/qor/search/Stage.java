package kivo.qor.search;

import static java.util.stream.Collectors.toMap;
import static java.util.stream.Collectors.toSet;
import static kivo.qor.components.Component.MATCH_CONTENT;
import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.search.Deed.Kind.*;

import java.awt.Rectangle;
import java.util.ArrayList;
import java.util.HashMap;
import java.util.HashSet;
import java.util.List;
import java.util.Map;
import java.util.Set;
import java.util.WeakHashMap;
import java.util.stream.IntStream;
import kivo.qor.components.AbsButton;
import kivo.qor.components.Button;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ComponentNatives;
import kivo.qor.components.DatePicker;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.PageSlider;
import kivo.qor.components.Picker;
import kivo.qor.components.ProgressBar;
import kivo.qor.components.Rating;
import kivo.qor.components.SlideDrawer;
import kivo.qor.components.StackLayout;
import kivo.qor.components.TabList;
import kivo.qor.components.Text;
import kivo.qor.components.TextField;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.desktop.Screen;
import kivo.qor.transition.TransitionFade;
import kivo.qor.transition.TransitionScene;
import kivo.qor.transition.TransitionScheduler;
import kivo.qor.utils.CallbackHelper;

/**
 * The application that shows the screen of a case. UI thread only.
 *
 * <p>At the top is a bar with a label, which is not compared. Below it, `frame` holds the page of the case, and the
 * dialogs over the page. Each component of the page has a name, by which the snapshots of two plays are compared.
 *
 * <p>The constructor makes the component of each part, and adds the calls that concern the whole application. After
 * that, `call` makes the calls that deeds ask for, `recordReport` records what listeners report, and `look` returns
 * what can be seen.
 */
final class Stage {
    static final int WIDTH = 1080;
    static final int HEIGHT = 1600;
    /** The height of the bar. */
    static final int TOP = 100;
    /** The rest of the screen, below the bar. */
    static final Rectangle PAGE = new Rectangle(0, TOP, WIDTH, HEIGHT - TOP);

    /** A component counts as visible if at least this much of its width and height is in view, in pixels. */
    private static final int MIN_VISIBLE = 5;
    /** A component counts as wholly visible if at most this much of its width and height is cut off, in pixels. */
    private static final int MAX_CUT = 30;
    private static final int MOST_LETTERS = 60;
    private static final StackLayout.LayoutConfig WHOLE =
            new StackLayout.LayoutConfig(MATCH_PARENT, MATCH_PARENT);

    final StackLayout root = new StackLayout();
    final Model model;

    private final Screen screen;
    private final Part content;
    /** The components of the parts, each with its calls, by the ids of the parts. */
    private final Map<Integer, Target> parts = new HashMap<>();
    private final Map<Component, String> names = new WeakHashMap<>();
    /** The rows to which calls have scrolled, by the names of their holders. */
    private final Map<String, String> goals = new HashMap<>();
    /** What listeners have reported. */
    private final List<String> reports = new ArrayList<>();
    /** The objects that the stage keeps alive. */
    private final List<Object> kept = new ArrayList<>();
    private final Text label = new Text();
    private final Text toast = new Text();
    private final StackLayout frame = new StackLayout();
    private final StackLayout page = new StackLayout();
    private final Target application;
    private final Dialogs dialogs;
    /** Set while listeners write into the label, which must not matter to the page. */
    private boolean listenersWrite;
    /** The last component of the page that `noteFocus` has found with the focus; null before the first. */
    private Component lastFocused;
    /** The components whose listeners were called since `forget`. */
    private final Set<Component> reporters = new HashSet<>();
    /** The number of nested calls of `make`. The constructor counts as one, as it makes the whole page. */
    private int makeDepth = 1;
    /** Ends what `leaveAndRestoreFocus` or `leaveFocusToEngine` has begun. */
    private Runnable comeBack;

    Stage(Screen screen, Part content, Model model) {
        this.screen = screen;
        this.content = content;
        this.model = model;
        dialogs = new Dialogs(this, frame, page);

        // 1. Build the screen: a column with the bar and the frame, and the toast over it.
        root.setBackground(new ShapeElement(0xFFFFFFFF));
        DirectionalLayout column = new DirectionalLayout();
        StackLayout bar = new StackLayout();
        write(label, "Nothing yet");
        write(toast, "Saved");
        bar.addComponent(label);
        column.addComponent(bar, new DirectionalLayout.LayoutConfig(MATCH_PARENT, TOP));
        Component contentComponent = make(content).component;
        page.addComponent(contentComponent, WHOLE);
        frame.addComponent(page, WHOLE);
        column.addComponent(frame, new DirectionalLayout.LayoutConfig(MATCH_PARENT, PAGE.height));
        root.addComponent(column, WHOLE);
        root.addComponent(toast, new StackLayout.LayoutConfig(MATCH_CONTENT, TOP));
        names.remove(contentComponent);  // snapshots leave it out, as it always fills the page

        // 2. Set again what was set on the screen before this one.
        makeDepth = 0;
        restoreSettings(content);

        // 3. Add the calls that concern the whole application.
        application = new Target(content, column);  // any part will do: the calls do not use it
        addAsideCalls();
        addLeaveCalls();
        dialogs.allow(application);  // adds the calls that open and close dialogs
        dialogs.openAgain();  // those that were open on the stage before
        addWindowCalls();
        addStartCalls();
    }

    private static void write(Text text, String words) {
        text.setText(words);
        text.setTextSize(Control.TEXT_SIZE);
    }

    private void addWindowCalls() {
        application.addCall(REPAINT, "all is drawn anew", seed -> 0, none -> repaint());
        application.addCall(RESIZE, "the window has another width", seed -> 100 + seed % WIDTH, width ->
                leaveAndRestoreFocus(() -> screen.resize(width, HEIGHT), () -> screen.resize(WIDTH, HEIGHT)));
        application.addCall(LEAVE_FOCUS_TO_ENGINE, "the window has another width", seed -> 100 + seed % WIDTH, width ->
                leaveFocusToEngine(
                        /*asksForFocus=*/false, () -> screen.resize(width, HEIGHT),
                        () -> screen.resize(WIDTH, HEIGHT)));
        // The page stays. `comeBack` moves the focus to the bar, and then back.
        application.addCall(BLUR, "the focus is elsewhere", seed -> 0,
                none -> leaveAndRestoreFocus(/*away=*/() -> {}, /*back=*/() -> {}));
    }

    private void addStartCalls() {
        application.addCall(START, "all start over", seed -> 0, none -> startOver());
        application.addCall(RENEW, "all start over, with other data in so many rows",
                seed -> seed % 2 == 0 ? 30 : 2 + seed % 10, rows -> {
            model.renew(rows);
            startOver();
        });
    }

    /** Adds the calls that must not matter to the page. */
    private void addAsideCalls() {
        application.addCall(ASIDE, "the label says", seed -> seed, number -> label.setText("Sum " + number));
        application.addCall(ASIDE, "the toast's setVisibility", seed -> seed % 3, toast::setVisibility);
        application.addCall(ASIDE, "listeners write into the label",
                seed -> seed % 2, on -> listenersWrite = on == 1);
        application.addCall(ASIDE, "the window is drawn anew", seed -> 0, none -> screen.createOutput());
        application.addCall(ASIDE, "the window is told its size",
                seed -> 0, none -> screen.resize(WIDTH, HEIGHT));
    }

    private void repaint() {
        screen.wipe();
        screen.createOutput();
    }

    /** Adds the calls that take the page away for a while. */
    private void addLeaveCalls() {
        addBothLeaveCalls("hidden", () -> page.setVisibility(Component.HIDDEN),
                () -> page.setVisibility(Component.VISIBLE));
        addBothLeaveCalls("taken out", () -> frame.removeComponent(page), () -> frame.addComponent(page, WHOLE));
        TransitionScheduler scheduler = new TransitionScheduler();
        scheduler.setTransition(new TransitionFade());
        StackLayout other = new StackLayout();
        addBothLeaveCalls("left for another scene",
                () -> scheduler.startTransition(new TransitionScene(frame, other)),
                () -> scheduler.startTransition(new TransitionScene(frame, page)));
        Button dialog = new Button();
        addLeaveCall("covered by a dialog", () -> {
            frame.addComponent(dialog, WHOLE);
            page.setFocusBlocked(true);
            dialog.requestFocus();
        }, () -> {
            frame.removeComponent(dialog);
            page.setFocusBlocked(false);
        });
    }

    /** Adds a call for LEAVE. */
    private void addLeaveCall(String how, Runnable away, Runnable back) {
        application.addCall(LEAVE, "the page is " + how, seed -> 0, none -> leaveAndRestoreFocus(away, back));
    }

    /** Adds a call for LEAVE, and two for LEAVE_FOCUS_TO_ENGINE: without and with a request for the focus. */
    private void addBothLeaveCalls(String how, Runnable away, Runnable back) {
        addLeaveCall(how, away, back);
        application.addCall(LEAVE_FOCUS_TO_ENGINE, "the page is " + how, seed -> 0,
                none -> leaveFocusToEngine(/*asksForFocus=*/false, away, back));
        application.addCall(LEAVE_FOCUS_TO_ENGINE, "the page is " + how + ", then asks for the focus", seed -> 0,
                none -> leaveFocusToEngine(/*asksForFocus=*/true, away, back));
    }

    /**
     * Takes the page away. When it comes back, the engine restores the focus. With `asksForFocus`, the application asks
     * for it too. Does nothing while a dialog is open.
     */
    private void leaveFocusToEngine(boolean asksForFocus, Runnable away, Runnable back) {
        if (dialogs.areOpen()) {
            comeBack = () -> {};
            return;
        }
        dialogs.noteFocusMove();
        Component focused = root.findFocus();
        String name = nameOfPresentOrPendingFocus();
        away.run();
        comeBack = () -> {
            back.run();
            if (asksForFocus && focused != null && focused != root) {
                focused.requestFocus();
                // A list that has changed while the page faded out may not use the component any longer.
                boolean isUsed = contains(root, focused) && name.equals(names.get(focused));
                dialogs.expectFocus(isUsed ? name : null);
            }
        };
    }

    /** Takes the page away. When it comes back, the component with the focus gets it again, if it was visible. */
    private void leaveAndRestoreFocus(Runnable away, Runnable back) {
        Component focused = findPlaces().containsKey(nameOfPresentOrPendingFocus()) ? root.findFocus() : null;
        away.run();
        comeBack = () -> {
            back.run();
            focusBar();  // so that the next key does not depend on where the focus has been meanwhile
            if (focused != null) {
                focused.requestFocus();
            }
        };
    }

    void comeBack() {
        comeBack.run();
    }

    /** Shows all parts from the start, and moves the focus to the bar: the next key starts from there. */
    private void startOver() {
        List.copyOf(parts.values()).forEach(target -> target.callAll(START));  // a copy: new parts may come into view
        focusBar();
    }

    private void focusBar() {
        label.setFocusable(true);
        label.setTouchFocusable(true);
        label.requestFocus();
    }

    /** Forgets all that listeners have reported. */
    void forget() {
        reports.clear();
        reporters.clear();
    }

    Set<Component> reporters() {
        return reporters;
    }

    /** Returns the component of the part, with its calls. The first call for a part makes the component. */
    Target make(Part part) {
        Target target = parts.get(part.id());
        if (target == null) {
            ++makeDepth;
            target = part.kind().isHolder() ? Holder.build(this, part) : control(part);
            parts.put(part.id(), target);
            names.put(target.component, part.name());
            --makeDepth;
            restoreSettings(part);
        }
        return target;
    }

    /**
     * Sets again what was set on the screen before this one, for the part and those in it. A nested call of `make`
     * leaves this to the outermost one, at whose end all these parts exist.
     */
    private void restoreSettings(Part part) {
        if (makeDepth == 0) {
            Set<Integer> all = part.all().map(Part::id).filter(parts::containsKey).collect(toSet());
            model.settings.stream().filter(call -> all.contains(call.part()))
                    .forEach(call -> parts.get(call.part()).call(call));
        }
    }

    private Target control(Part part) {
        Control control = new Control(this, part.kind());
        Target target = new Target(part, control.component);
        control.repeatableCalls.forEach(target::addRepeatableCall);
        List<Item> items = model.itemsOf(part);
        target.addCall(START, "start", seed -> 0, none -> {
            control.show(items.get(0), part.name());
            ComponentNatives.scrollToStart(target.component);
            if (target.component instanceof TextField field) {
                field.setSelection(0, 0);
            }
        });
        control.show(items.get(0), part.name());
        return target;
    }

    /** Notes that a call has scrolled the holder to the row of this name. */
    void setGoal(Part holder, String row) {
        goals.put(holder.name(), row);
    }

    /** Notes that a call has scrolled the holder, but not to a certain row. */
    void forgetGoal(Part holder) {
        goals.remove(holder.name());
    }

    void name(Component component, String name) {
        names.put(component, name);
    }

    /** Keeps the object alive: the engine knows only its address. */
    void keepAlive(Object object) {
        kept.add(object);
    }

    /**
     * Records what a listener reports. Each click is added. Anything else replaces the last report
     * if that came from the same component, since a drag reports many values.
     */
    void recordReport(Component component, String what) {
        String name = names.get(component);
        if (name == null) {
            return;  // the outermost part has no name
        }
        reporters.add(component);
        int last = reports.size() - 1;
        if (!what.equals("clicked") && last >= 0 && reports.get(last).startsWith(name + " ")) {
            reports.remove(last);
        }
        reports.add(name + " " + onOneLine(what));
        maybeWriteIntoLabel(reports.size());
    }

    void maybeWriteIntoLabel(int number) {
        if (listenersWrite) {
            label.setText("Heard " + number);
        }
    }

    /** Shows or hides the controls that are not in a row. */
    void showControls(boolean visible) {
        parts.values().stream().filter(target -> !target.part.kind().isHolder())
                .forEach(target -> target.component.setVisibility(visible ? Component.VISIBLE : Component.HIDDEN));
    }

    /** Makes the call, and returns its description; null if the part has not been made yet. */
    String call(Deed deed) {
        if (deed.kind().concernsWholeScreen()) {
            return application.call(deed);
        }
        if (deed.kind() == FOCUS) {
            dialogs.noteFocusMove();
        }
        int part = deed.part() == Deed.FOCUSED ? partOfLastFocus() : deed.part();
        if (part == Deed.FOCUSED) {
            return "nothing, as nothing has had the focus";
        }
        Target target = parts.get(part);
        if (target != null && deed.kind().isSetting()) {
            model.settings.add(deed.withPart(part));
        }
        return target == null ? null : target.part.name() + ": " + target.call(deed);
    }

    private int partOfLastFocus() {
        String last = nameOfLastFocus();
        // The name of a component in a part begins with the name of the part, as in "list 3, item 5".
        return parts.values().stream().filter(target -> last.matches(target.part.name() + "\\b.*"))
                .map(target -> target.part.id()).findFirst().orElse(Deed.FOCUSED);
    }

    // What can be seen. ---------------------------------------------------------------------------

    Snapshot look() {
        Snapshot snapshot = new Snapshot();
        snapshot.goals.putAll(goals);
        findVisible(snapshot).forEach(seen -> snapshot.facts.put(names.get(seen), stateOf(seen)));
        String name = nameOfPresentOrPendingFocus();
        boolean isSeen = root.findFocus() == null || snapshot.places.containsKey(name);
        String cursor = root.findFocus() instanceof TextField field ? " at letter " + field.getSelectionStart() : "";
        snapshot.facts.put("focus", name + cursor + (isSeen ? "" : ", out of view"));
        snapshot.facts.put("heard", reports.toString());
        return snapshot;
    }

    /** Returns the places of the visible components, by their names. */
    Map<String, Rectangle> findPlaces() {
        Snapshot snapshot = new Snapshot();
        findVisible(snapshot);
        return snapshot.places;
    }

    /** Returns the visible components, and adds their places to the snapshot. */
    private List<Component> findVisible(Snapshot snapshot) {
        List<Component> visible = new ArrayList<>();
        addVisible(root.getHandle(), PAGE, snapshot, visible);
        return visible;
    }

    /**
     * Adds the component and those in it to `visible`, and their places to the snapshot, as far as they are visible
     * within `clip`. Uses handles, as some components have no host object.
     */
    private void addVisible(long handle, Rectangle clip, Snapshot snapshot, List<Component> visible) {
        int[] corner = ComponentNatives.getLocationOnScreen(handle);
        Rectangle place = new Rectangle(corner[0], corner[1], ComponentNatives.getWidth(handle),
                ComponentNatives.getHeight(handle));
        Rectangle visiblePart = place.intersection(clip);
        boolean isVisible = ComponentNatives.getVisibility(handle) == Component.VISIBLE;
        if (!isVisible || visiblePart.width < MIN_VISIBLE || visiblePart.height < MIN_VISIBLE) {
            return;
        }
        Component component = (Component) CallbackHelper.find(handle);
        String name = names.get(component);
        if (name != null) {
            snapshot.places.put(name, place);
            snapshot.visibleParts.put(name, visiblePart);
            if (isWhollyVisible(place, visiblePart, clip)) {
                snapshot.whollyVisible.add(name);
            }
            visible.add(component);
        }
        // A picker counts as a single component: its wheels are left out.
        boolean isPicker = component instanceof Picker || component instanceof DatePicker;
        if (component == null || component instanceof ComponentContainer && !isPicker) {
            long child = ComponentNatives.getComponentAt(handle, 0);
            for (int next = 1; child != 0; ++next) {
                addVisible(child, visiblePart, snapshot, visible);
                child = ComponentNatives.getComponentAt(handle, next);
            }
        }
    }

    /** Returns whether the visible part is almost the whole place, or fills the clip. */
    private static boolean isWhollyVisible(Rectangle place, Rectangle visiblePart, Rectangle clip) {
        return visiblePart.width >= Math.min(place.width, clip.width) - MAX_CUT
                && visiblePart.height >= Math.min(place.height, clip.height) - MAX_CUT;
    }

    /** Returns the name of the component that has the focus, or gets it with the next frame. */
    String nameOfPresentOrPendingFocus() {
        Component focused = root.findFocus();
        return focused == null ? "nothing" : names.getOrDefault(focused, "something else");
    }

    // The focus of a page at rest. ----------------------------------------------------------------
    // `focused` is the component that gets the keys now, and `lastFocused` the one on the page that got them last.
    // `nameOfPresentOrPendingFocus` also knows a component that gets the focus only with the next frame.

    /**
     * Returns the component that gets the keys. Returns null if there is none, or if it is a
     * container around the page: the focus is lost then.
     */
    Component focused() {
        // For a component without a host object, such as the wheel of a picker, the host object
        // around it counts.
        long focused = ComponentNatives.findFocus(root);
        while (focused != 0 && CallbackHelper.find(focused) == null) {
            focused = ComponentNatives.getParent(focused);
        }
        Component component = (Component) CallbackHelper.find(focused);
        return component == null || contains(component, page) ? null : component;
    }

    /** Returns whether the component is the holder, or in it. */
    boolean contains(Component holder, Component component) {
        long handle = component.getHandle();
        while (handle != 0 && handle != holder.getHandle()) {
            handle = ComponentNatives.getParent(handle);
        }
        return handle != 0;
    }

    /** Returns whether the component can take the focus if it is visible. */
    boolean canTakeFocus(Component component) {
        return component.isEnabled() && component.isFocusable() && !dialogs.isCovered(component);
    }

    /** Returns the visible components that can take the focus. */
    List<Component> findFocusable() {
        return findVisible(new Snapshot()).stream().filter(this::canTakeFocus).toList();
    }

    /** Returns the containers around the component that have a host object, the innermost first. */
    List<Component> containersAround(Component component) {
        List<Component> around = new ArrayList<>();
        long container = ComponentNatives.getParent(component.getHandle());
        for (; container != 0; container = ComponentNatives.getParent(container)) {
            if (CallbackHelper.find(container) instanceof Component found) {
                around.add(found);
            }
        }
        return around;
    }

    /**
     * Returns the position of the first row in view, for each list that no holder around it cuts off. Leaves out lists
     * that snap: they align their rows again when the focus has left them.
     */
    Map<Component, Integer> firstRowsOfLists() {
        Set<String> whollyVisible = look().whollyVisible;
        return parts.values().stream()
                .filter(list -> list.part.kind().bindsRows() && !list.part.is(Part.Trait.SNAPS)
                        && whollyVisible.contains(list.part.name()))
                .collect(toMap(list -> list.component, list -> list.turnToPresentPlace().seed()));
    }

    /** Enables or disables the whole page. What was disabled alone before stays disabled. */
    void setPageEnabled(boolean enabled) {
        page.setEnabled(enabled);
        if (enabled) {
            names.keySet().stream().filter(Row.class::isInstance).forEach(row -> ((Row) row).applyState());
        }
    }

    /** Returns the component's name. Without one, returns its type and the part that it belongs to. */
    String nameOf(Component component) {
        if (component == null) {
            return "nothing";
        }
        if (names.containsKey(component)) {
            return names.get(component);
        }
        Component owner = component;
        while (owner != null && !names.containsKey(owner)) {
            owner = (Component) CallbackHelper.find(ComponentNatives.getParent(owner.getHandle()));
        }
        String type = component.getClass().getSimpleName()
                + (owner instanceof PageSlider slider ? " at page " + slider.getCurrentPage() : "");
        return owner == null ? "the " + type : names.get(owner) + "'s " + type;
    }

    /**
     * Returns whether the component `one` comes before `two` in the order of Tab. Returns false if one of these names
     * is neither that of a control nor of something in a plain row.
     */
    boolean comesBefore(String one, String two) {
        int place = placeInOrder(one);
        return place >= 0 && place < placeInOrder(two);
    }

    /** Returns -1 if there is no control and no plain row with this name. */
    private int placeInOrder(String name) {
        List<String> order = model.namesIn(content).toList();
        return IntStream.range(0, order.size())
                .filter(at -> name.matches(order.get(at) + "\\b.*")).findFirst().orElse(-1);
    }

    /** Returns the name of `lastFocused`. */
    String nameOfLastFocus() {
        return lastFocused() == null ? "nothing" : nameOf(lastFocused);
    }

    /** Remembers the component with the focus, if it is on the page and not in a dialog. */
    void noteFocus() {
        Component focused = focused();
        lastFocused = focused != null && contains(page, focused) ? focused : lastFocused;
    }

    /**
     * Returns the component of the page that has the focus, or the last one that `noteFocus` has
     * found with it.
     */
    Component lastFocused() {
        noteFocus();
        return lastFocused;
    }

    Dialogs dialogs() {
        return dialogs;
    }

    /** Returns the calls that make a new stage show the same pages, rows and drawers as this one. */
    List<Deed> turnsToPresentPlaces() {
        // The seed 0 stands for the first page or row, or a closed drawer, as on any new stage.
        return parts.values().stream().map(Target::turnToPresentPlace).filter(turn -> turn.seed() > 0).toList();
    }

    private static String stateOf(Component component) {
        if (component instanceof DatePicker date) {
            return date.getYear() + "-" + date.getMonth() + "-" + date.getDayOfMonth();
        }
        Object state = component instanceof AbsButton button ? button.isChecked()
                : component instanceof Text text ? selectionOf(text) + text.getText()
                : component instanceof Rating rating ? rating.getScore()
                : component instanceof ProgressBar bar ? bar.getProgress()
                : component instanceof Picker picker ? picker.getValue()
                : component instanceof TabList tabs ? tabs.getSelectedTabPosition()
                : component instanceof PageSlider slider ? slider.getCurrentPage()
                : component instanceof SlideDrawer drawer ? drawer.getState() : "";
        return onOneLine(state.toString());
    }

    private static String selectionOf(Text text) {
        boolean isSelected = text.getSelectionEnd() > text.getSelectionStart();
        return isSelected
                ? "from " + text.getSelectionStart() + " to " + text.getSelectionEnd() + " of " : "";
    }

    private static String onOneLine(String text) {
        String line = text.strip().replace("\n", "/");
        int more = line.length() - MOST_LETTERS;
        return more <= 0 ? line : line.substring(0, MOST_LETTERS) + "... and " + more + " more letters";
    }
}
