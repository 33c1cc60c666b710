package kivo.qor.search;

import static kivo.qor.components.Component.MATCH_CONTENT;
import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayDeque;
import java.util.Deque;
import java.util.HashSet;
import java.util.Set;
import kivo.qor.components.Alignment;
import kivo.qor.components.Button;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.StackLayout;
import kivo.qor.components.TextField;
import kivo.qor.components.element.ShapeElement;

/**
 * The dialogs over a page, each over the one before.
 *
 * <p>`open` notes which component has the focus. `close` expects that this component gets it back, unless the user or
 * the application has moved the focus meanwhile. `FocusChecker` then asks `takeExpected` for that component.
 */
final class Dialogs {
    // The options of a dialog are made of these bits.
    /** The application remembers which component had the focus, and asks for it again when the dialog closes. */
    private static final int RESTORES_FOCUS = 1;
    /** The dialog's button asks for the focus when the dialog opens. */
    private static final int ASKS_FOR_FOCUS = 2;
    private static final int HAS_FIELD = 4;

    private static final int WIDTH = 600;
    private static final int ROW_HEIGHT = 130;

    /**
     * @param below         the page or dialog that it covers
     * @param container     holds its button and its field
     * @param remembered    the component for which the application asks for the focus when the dialog closes, or null
     * @param focusedBefore the name of the component that had the focus when the dialog opened, or null
     * @param movesBefore   the value of `moves` when the dialog opened
     */
    private record Dialog(ComponentContainer below, ComponentContainer container, Component remembered,
            String focusedBefore, int movesBefore) {}

    private final Stage stage;
    private final StackLayout frame;
    private final ComponentContainer page;
    private final Deque<Dialog> openDialogs = new ArrayDeque<>();
    /** The name of the component that has to have the focus at the next check; null if any may have it. */
    private String expected;
    /** Set if the application has asked for the focus for `expected`; cleared if the engine has to restore it. */
    private boolean isFocusRequested;
    /** Set if a list has been reloaded since the last call of `takeExpected`. */
    private boolean isReloadedSinceCheck;
    /** The lists that have been reloaded since the first of the open dialogs opened. */
    private final Set<Part> reloadedLists = new HashSet<>();
    /** How often the user or the application may have moved the focus. */
    private int moves;

    Dialogs(Stage stage, StackLayout frame, ComponentContainer page) {
        this.stage = stage;
        this.frame = frame;
        this.page = page;
    }

    /** Adds the calls that open and close dialogs. */
    void allow(Target application) {
        addOpenCall(application, "open a dialog", /*options=*/0);
        addOpenCall(application, "open a dialog with the focus", ASKS_FOR_FOCUS);
        addOpenCall(application, "findFocus, and open a dialog", RESTORES_FOCUS);
        addOpenCall(application, "findFocus, and open a dialog with the focus", RESTORES_FOCUS | ASKS_FOR_FOCUS);
        // The argument, the number of open dialogs, only appears in the recipe.
        application.addCall(CLOSE, "close the dialog", seed -> openDialogs.size(), count -> close());
    }

    private void addOpenCall(Target application, String name, int options) {
        application.addCall(OPEN, name, /*argument=*/seed -> seed % 2, fieldCount -> {
            int allOptions = fieldCount > 0 ? options | HAS_FIELD : options;
            stage.model.dialogs.add(allOptions);
            open(allOptions);
        });
    }

    /**
     * Opens the dialogs of the model on a new stage, without the requests for the focus: these were made on the stage
     * before.
     */
    void openAgain() {
        stage.model.dialogs.forEach(options -> open(options & HAS_FIELD));
    }

    private void open(int options) {
        ComponentContainer below = openDialogs.isEmpty() ? page : openDialogs.peek().container;
        Component focused = stage.focused();
        Component remembered = (options & RESTORES_FOCUS) != 0 ? below.findFocus() : null;
        below.setFocusBlocked(true);

        DirectionalLayout container = new DirectionalLayout();
        container.setBackground(new ShapeElement(0xFFE0E0FF));
        String name = "dialog " + (openDialogs.size() + 1);
        Button button = new Button();
        button.setText("OK");
        button.setClickedListener(self -> stage.recordReport(self, "clicked"));
        add(container, button, name + "'s button");
        if ((options & HAS_FIELD) != 0) {
            TextField field = new TextField();
            field.addTextObserver((text, start, before, count) -> stage.recordReport(field, "reads " + text));
            add(container, field, name + "'s field");
        }

        frame.addComponent(container, new StackLayout.LayoutConfig(WIDTH, MATCH_CONTENT).align(Alignment.CENTER));
        if ((options & ASKS_FOR_FOCUS) != 0) {
            button.requestFocus();
        }
        String focusedBefore = focused == null ? null : stage.nameOf(focused);
        openDialogs.push(new Dialog(below, container, remembered, focusedBefore, moves));
    }

    private void add(ComponentContainer container, Component component, String name) {
        stage.name(component, name);
        container.addComponent(component, new DirectionalLayout.LayoutConfig(WIDTH, ROW_HEIGHT));
    }

    private void close() {
        if (openDialogs.isEmpty()) {
            return;
        }
        Dialog closed = openDialogs.pop();
        stage.model.dialogs.remove(openDialogs.size());  // the last one
        closed.below.setFocusBlocked(false);
        if (closed.remembered != null) {
            closed.remembered.requestFocus();
        }
        frame.removeComponent(closed.container);
        // While the dialog was open, a list may have given the component to another row.
        boolean isReused = closed.remembered != null && stage.contains(stage.root, closed.remembered)
                && !stage.nameOf(closed.remembered).equals(closed.focusedBefore);
        // If the focus may have moved since the dialog opened, any component may have it now.
        expected = closed.movesBefore == moves && !isReused ? closed.focusedBefore : null;
        isFocusRequested = closed.remembered != null;
    }

    /** Returns whether the component is under a dialog. */
    boolean isCovered(Component component) {
        return openDialogs.stream().anyMatch(dialog -> stage.contains(dialog.below, component));
    }

    /** Called when the user or the application may have moved the focus. No open dialog has to give it back then. */
    void noteFocusMove() {
        expected = null;
        ++moves;
    }

    /** Returns whether only the engine can have moved the focus since the last dialog opened. */
    boolean isFocusLeftToEngine() {
        return !openDialogs.isEmpty() && openDialogs.peek().movesBefore == moves;
    }

    /**
     * Called when the application has asked for the focus. `name` is the component that has to get it, or null if any
     * may have it.
     */
    void expectFocus(String name) {
        expected = name;
        isFocusRequested = true;
    }

    boolean isFocusRequested() {
        return isFocusRequested;
    }

    boolean areOpen() {
        return !openDialogs.isEmpty();
    }

    /** Called when a list without ids binds all its rows again. */
    void noteReload(Part list) {
        isReloadedSinceCheck = true;
        reloadedLists.add(list);
    }

    /**
     * Returns the component that has to have the focus now, or null if any may have it. Then forgets it, so that it is
     * checked only once.
     */
    Component takeExpected() {
        Component component = expected == null ? null : stage.findFocusable().stream()
                .filter(each -> stage.nameOf(each).equals(expected)).findFirst().orElse(null);
        boolean mayBeLost = mayBeLostByReload(component);
        expected = null;
        isReloadedSinceCheck = false;
        if (openDialogs.isEmpty()) {
            reloadedLists.clear();
        }
        return mayBeLost ? null : component;
    }

    /** Returns whether the expected component may be without the focus because a list has been reloaded. */
    private boolean mayBeLostByReload(Component component) {
        if (isFocusRequested) {
            return isReloadedSinceCheck;  // without a reload, the requested component has to get the focus
        }
        // After a reload, a list without ids can't tell whether a row shows the same record. So a text field in it does
        // not get the focus back when a dialog closes.
        return component instanceof TextField && reloadedLists.stream().anyMatch(list -> list.containsNamed(expected));
    }
}
