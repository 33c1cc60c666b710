package kivo.qor.search;

import java.util.ArrayList;
import java.util.HashSet;
import java.util.LinkedHashMap;
import java.util.LinkedHashSet;
import java.util.List;
import java.util.Map;
import java.util.Random;
import java.util.Set;
import java.util.StringJoiner;
import java.util.TreeSet;
import java.util.function.BiPredicate;
import java.util.function.Consumer;
import java.util.function.Predicate;
import java.util.function.Supplier;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ComponentNatives;
import kivo.qor.components.PageSlider;
import kivo.qor.desktop.Key;

/** Presses keys while a page is at rest, and notes what the focus does wrong. */
final class FocusChecker {
    /** The keys that move the focus, by their names. */
    private static final Map<String, Key> MOVING_KEYS = new LinkedHashMap<>();
    /** Some keys that act on the component with the focus, by their names. */
    private static final Map<String, Key> ACTING_KEYS = new LinkedHashMap<>();
    /** The most keys of a walk, in case the focus does not come round. */
    private static final int MOST_KEYS = 200;
    /** A step of a list that nobody notices, in pixels. */
    private static final int SMALL_STEP = 20;

    static {
        MOVING_KEYS.put("Tab", Key.TAB);
        MOVING_KEYS.put("Shift+Tab", Key.TAB.withShift());
        MOVING_KEYS.put("Down", Key.DOWN);
        MOVING_KEYS.put("Up", Key.UP);
        MOVING_KEYS.put("Left", Key.LEFT);
        MOVING_KEYS.put("Right", Key.RIGHT);
        ACTING_KEYS.put("Enter", Key.ENTER);
        ACTING_KEYS.put("Space", Key.of(' '));
        ACTING_KEYS.put("x", Key.of('x'));
    }

    private final Stage stage;
    private final Consumer<Key> pressAndRest;
    private final Consumer<Runnable> onUiThread;
    private final List<String> faults = new ArrayList<>();
    /** The names of the components that Tab and Shift+Tab have reached. */
    private final Set<String> reached = new TreeSet<>();
    /** The names of the containers around the reached components. */
    private final Set<String> containers = new HashSet<>();
    /** The page sliders among these containers. */
    private final Set<PageSlider> sliders = new LinkedHashSet<>();
    /** Set by a touch, until a component has the focus after a key. */
    private boolean isAfterTouch;
    /** Set if the last key has led to a component. That may have lost the focus since, with its row. */
    private boolean hasFound;

    /** `pressAndRest` presses a key and waits for a rest. `onUiThread` runs a task on the UI thread. */
    FocusChecker(Stage stage, Consumer<Key> pressAndRest, Consumer<Runnable> onUiThread) {
        this.stage = stage;
        this.pressAndRest = pressAndRest;
        this.onUiThread = onUiThread;
    }

    /** Asks the question on the UI thread, and returns the answer. */
    private <T> T ask(Supplier<T> question) {
        List<T> answer = new ArrayList<>();
        onUiThread.accept(() -> answer.add(question.get()));
        return answer.get(0);
    }

    /** Returns the name of any of the keys. */
    private static String anyOf(Map<String, Key> keys, Random random) {
        return keys.keySet().stream().skip(random.nextInt(keys.size())).findFirst().orElseThrow();
    }

    /** Presses any key, and returns a description of what it has done. */
    String pressAnyKey(Random random) {
        return pressKey(anyOf(random.nextInt(3) > 0 ? MOVING_KEYS : ACTING_KEYS, random));
    }

    /** Presses the key with this name, checks what it does, and returns a description of that. */
    private String pressKey(String name) {
        boolean movesFocus = MOVING_KEYS.containsKey(name);
        Component focusedBefore = ask(() -> {
            stage.forget();  // so that `checkListeners` finds only those that this key calls
            return stage.focused();
        });
        String nameBefore = ask(() -> stage.nameOf(focusedBefore));
        String identityBefore = ask(this::identityOfFocus);
        if (name.endsWith("Tab")) {
            pressTab(name);
        } else {
            pressAndRest.accept(movesFocus ? MOVING_KEYS.get(name) : ACTING_KEYS.get(name));
        }
        onUiThread.accept(() -> {
            if (stage.focused() != null) {
                isAfterTouch = false;
            }
            stage.noteFocus();
            checkMove(name, identityBefore);
            if (!movesFocus) {
                checkListeners(name, focusedBefore, nameBefore);
            }
        });
        String nameAfter = ask(() -> stage.nameOf(stage.focused()));
        if (movesFocus && focusedBefore == null && !hasFound && nameAfter.equals("nothing")) {
            checkKeyThatFoundNothing(name);
        }
        return "press " + name + ", and the focus is on " + nameAfter;
    }

    /**
     * Presses Tab or Shift+Tab. Adds a fault if that scrolls a list that does not have the focus afterwards, or leads
     * the wrong way.
     */
    private void pressTab(String name) {
        Map<Component, Integer> firstRows = ask(stage::firstRowsOfLists);
        String nameBefore = ask(() -> stage.nameOf(stage.focused()));
        pressAndRest.accept(MOVING_KEYS.get(name));
        onUiThread.accept(() -> {
            checkLists("A key scrolls a list that it passes: " + name, firstRows,
                    list -> stage.focused() == null || !stage.contains(list, stage.focused()));
            checkDirection(name, nameBefore);
        });
    }

    /**
     * Adds a fault if a key has led from one row of a list to another, and has made the list jerk. The list has moved
     * by `way` pixels, and by `longestStep` in its fastest frame.
     */
    void checkScroll(String from, String to, int way, int longestStep) {
        boolean staysInList = from.contains(",") && to.startsWith(from.split(",")[0] + ",");
        // The fastest frame of a smooth scroll makes about a fifth of the way.
        if (staysInList && way > 0 && longestStep > 2 * way / 5 + SMALL_STEP) {
            faults.add("A key makes a list jerk: from " + from + " to " + to + ", by " + longestStep + " of " + way
                    + " pixels in a frame");
        }
    }

    /** Adds a fault if Tab has led back, or Shift+Tab forward, although something in view lies on the other side. */
    private void checkDirection(String key, String nameBefore) {
        BiPredicate<String, String> leadsOn = (from, to) ->
                key.equals("Tab") ? stage.comesBefore(from, to) : stage.comesBefore(to, from);
        String nameAfter = stage.nameOf(stage.focused());
        List<String> passed = stage.findFocusable().stream().map(stage::nameOf)
                .filter(other -> leadsOn.test(nameBefore, other)).toList();
        if (leadsOn.test(nameAfter, nameBefore) && !passed.isEmpty()) {
            faults.add(key + " leads the wrong way: from " + nameBefore + " to " + nameAfter + ", but there is "
                    + passed);
        }
    }

    /** Disables the page, presses any key that moves the focus, and enables the page. Returns a description. */
    String pressWhileDisabled(Random random) {
        String name = anyOf(MOVING_KEYS, random);
        onUiThread.accept(() -> stage.setPageEnabled(false));
        Map<Component, Integer> firstRows = ask(stage::firstRowsOfLists);
        pressAndRest.accept(MOVING_KEYS.get(name));
        onUiThread.accept(() -> {
            checkLists("A key scrolls a disabled list: " + name, firstRows, list -> true);
            stage.setPageEnabled(true);
        });
        return "press " + name + " while the page is disabled";
    }

    /** Adds the fault for each of these lists whose first row in view was another one before. */
    private void checkLists(String fault, Map<Component, Integer> firstRowsBefore, Predicate<Component> isChecked) {
        stage.firstRowsOfLists().forEach((list, row) -> {
            int rowBefore = firstRowsBefore.getOrDefault(list, row);
            if (row != rowBefore && isChecked.test(list)) {
                faults.add(fault + " on " + stage.nameOf(list) + ", from row " + rowBefore + " to " + row);
            }
        });
    }

    /**
     * Adds a fault for each component whose listener was called, unless it had the focus, or lies
     * around the component with the focus or in it.
     */
    private void checkListeners(String key, Component focused, String nameOfFocused) {
        for (Component reporter : stage.reporters()) {
            if (focused == null || !stage.contains(reporter, focused) && !stage.contains(focused, reporter)) {
                faults.add("A key acts elsewhere: " + key + " on " + stage.nameOf(reporter)
                        + ", but the focus is on " + nameOfFocused);
            }
        }
    }

    /**
     * Adds a fault if there is a component that can take the focus. Then tries all keys that move the
     * focus, to report whether any of them finds a component.
     */
    private void checkKeyThatFoundNothing(String name) {
        List<String> able = ask(() -> stage.findFocusable().stream().map(stage::nameOf).toList());
        if (able.isEmpty()) {
            return;
        }
        String situation = ask(this::describeSituation);
        for (Key key : MOVING_KEYS.values()) {
            pressAndRest.accept(key);
            if (ask(() -> stage.focused() != null)) {
                faults.add("A key finds nothing" + situation + ": " + name + ", but there is " + able);
                return;
            }
        }
        faults.add("No key finds anything" + situation + ": " + name + ", but there is " + able);
    }

    /** Returns since when nothing has the focus, and whether a component is about to get it. */
    private String describeSituation() {
        String since = stage.lastFocused() == null ? " on a new page" : isAfterTouch ? " after a touch" : "";
        boolean isPending = !stage.nameOfPresentOrPendingFocus().equals("nothing");
        return since + (isPending ? ", while a request for the focus is pending" : "");
    }

    /**
     * Collects all that Tab and Shift+Tab reach, and returns a description of the way. If nothing has the focus, starts
     * with any key that moves it.
     */
    String walkAround(Random random) {
        String start = "the focus is on " + ask(() -> stage.nameOf(stage.focused()));
        if (ask(stage::focused) == null) {
            start = pressKey(anyOf(MOVING_KEYS, random));
        }
        onUiThread.accept(stage.model::forgetRequests);  // no control asks for the focus from now on
        // Shift+Tab enters a page slider at its present page, and only Tab leads to the later
        // pages. So a second walk with Tab follows.
        String way = walkWith("Tab") + "; " + walkWith("Shift+Tab") + "; " + walkWith("Tab");
        // A slider in a list may still be left out: from the end of the page, Tab leads to the first
        // row in view, which may come after the slider.
        for (PageSlider slider : List.copyOf(sliders)) {
            goBackTo(slider);
            way += "; " + walkWith("Tab");
        }
        // A container itself has the focus only while no row in view can take it, so it does not count.
        reached.removeAll(containers);
        if (reached.isEmpty()) {
            onUiThread.accept(this::noteReachedContainer);
        }
        return start + "; " + way;
    }

    /** Notes that a key has led to this component. */
    private void noteReached(Component focused) {
        if (focused == null || !focused.isEnabled()) {  // some keep the focus when they are disabled
            return;
        }
        String name = stage.nameOf(focused);
        reached.add(name);
        for (Component container : stage.containersAround(focused)) {
            if (!stage.nameOf(container).equals(name)) {  // some share their name with what is in them
                containers.add(stage.nameOf(container));
            }
            if (container instanceof PageSlider slider) {
                sliders.add(slider);
            }
        }
    }

    /**
     * Notes the innermost focusable container around a disabled component that has kept the focus. When
     * the same page is built anew, that container gets the focus.
     */
    private void noteReachedContainer() {
        Component focused = stage.focused();
        if (focused != null) {
            stage.containersAround(focused).stream().filter(stage::canTakeFocus).findFirst()
                    .ifPresent(container -> reached.add(stage.nameOf(container)));
        }
    }

    private void goBackTo(PageSlider slider) {
        for (int i = 0; i < MOST_KEYS && !ask(() -> isFocusIn(slider)); ++i) {
            pressAndRest.accept(MOVING_KEYS.get("Shift+Tab"));
        }
    }

    private boolean isFocusIn(Component container) {
        Component focused = stage.focused();
        return focused != null && stage.contains(container, focused);
    }

    /** Presses the key until the focus comes to a component for the second time. */
    private String walkWith(String key) {
        StringJoiner way = new StringJoiner(", ", key + " leads to ", "");
        Set<String> seen = new HashSet<>();
        for (int i = 0; i < MOST_KEYS && ask(() -> seen.add(identityOfFocus())); ++i) {
            String identityBefore = ask(this::identityOfFocus);
            pressTab(key);
            onUiThread.accept(() -> {
                Component focused = stage.focused();
                checkMove(key, identityBefore);
                noteReached(focused);
                way.add(stage.nameOf(focused));
            });
        }
        return way.toString();
    }

    /** Adds a fault if Tab or Shift+Tab has left the focus where it was, although another component can take it. */
    private void checkMove(String key, String identityBefore) {
        Component focused = stage.focused();
        if (!key.endsWith("Tab") || focused == null || !identityBefore.equals(identityOfFocus())) {
            return;
        }
        List<String> others = stage.findFocusable().stream()
                .filter(other -> !(other instanceof ComponentContainer) && !stage.contains(focused, other))
                .map(stage::nameOf).toList();
        if (!others.isEmpty()) {
            faults.add(key + " does not lead on: from " + stage.nameOf(focused) + ", but there is " + others);
        }
    }

    /**
     * Returns a text that tells the component with the focus from all others. Its name alone does
     * not: the wheels of a date picker share one.
     */
    private String identityOfFocus() {
        return ComponentNatives.findFocus(stage.root) + stage.nameOf(stage.focused());
    }

    /** Called after each key, before the data of a list may change. */
    void noteFound() {
        hasFound = ask(stage::focused) != null;
    }

    /** Called when a finger touches the screen. */
    void touch() {
        isAfterTouch = true;
        onUiThread.accept(stage.dialogs()::noteFocusMove);
    }

    /**
     * Checks what has the focus after a deed. "As asked for" in a fault means that the user or the application may have
     * moved the focus, and not only the engine.
     */
    void check() {
        onUiThread.accept(() -> {
            Component focused = stage.focused();
            if (focused != null && stage.dialogs().isCovered(focused)) {
                faults.add("The focus is under a dialog"
                        + (stage.dialogs().isFocusLeftToEngine() ? "" : ", as asked for")
                        + ": on " + stage.nameOf(focused));
            }
            Component expected = stage.dialogs().takeExpected();
            // While a row is out of view, its list may have the focus in place of the row.
            if (expected != null && (focused == null || !stage.contains(focused, expected))) {
                faults.add("The focus does not return" + (stage.dialogs().isFocusRequested() ? ", as asked for" : "")
                        + ": to " + stage.nameOf(expected) + ", but is on " + stage.nameOf(focused));
            }
        });
    }

    void addTo(Snapshot snapshot) {
        snapshot.faults.addAll(faults);
        snapshot.reached.addAll(reached);
    }
}
