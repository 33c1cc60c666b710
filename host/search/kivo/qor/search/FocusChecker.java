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
import java.util.function.Consumer;
import java.util.function.Supplier;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.PageSlider;
import kivo.qor.desktop.Key;

/** Presses keys while a page is at rest, and notes what the focus does wrong. */
final class FocusChecker {
    private static final Map<String, Key> MOVES = new LinkedHashMap<>();
    private static final Map<String, Key> OTHERS = new LinkedHashMap<>();
    private static final int MOST_KEYS = 100;

    static {
        MOVES.put("Tab", Key.TAB);
        MOVES.put("Shift+Tab", Key.TAB.withShift());
        MOVES.put("Down", Key.DOWN);
        MOVES.put("Up", Key.UP);
        MOVES.put("Left", Key.LEFT);
        MOVES.put("Right", Key.RIGHT);
        OTHERS.put("Enter", Key.ENTER);
        OTHERS.put("Space", Key.of(' '));
        OTHERS.put("x", Key.of('x'));
    }

    private final Stage stage;
    private final Consumer<Key> strike;
    private final Consumer<Runnable> run;
    private final List<String> faults = new ArrayList<>();
    private final Set<String> reached = new TreeSet<>();
    /** The holders around those that were reached. They have the focus only while no row in view can take it. */
    private final Set<String> around = new HashSet<>();
    /** The page sliders around those that were reached. */
    private final Set<PageSlider> sliders = new LinkedHashSet<>();
    private boolean isAfterTouch;

    /** Takes how to press a key and wait, and how to run something on the UI thread. */
    FocusChecker(Stage stage, Consumer<Key> strike, Consumer<Runnable> run) {
        this.stage = stage;
        this.strike = strike;
        this.run = run;
    }

    private <T> T ask(Supplier<T> question) {
        List<T> answer = new ArrayList<>();
        run.accept(() -> answer.add(question.get()));
        return answer.get(0);
    }

    private static <T> T any(Iterable<T> all, int count, Random random) {
        int left = random.nextInt(count);
        for (T each : all) {
            if (left-- == 0) {
                return each;
            }
        }
        throw new AssertionError();
    }

    /** Presses a key of any kind, and returns what it has done. */
    String press(Random random) {
        Map<String, Key> keys = random.nextInt(3) > 0 ? MOVES : OTHERS;
        return press(any(keys.keySet(), keys.size(), random));
    }

    private String press(String name) {
        boolean moves = MOVES.containsKey(name);
        Component before = ask(() -> {
            stage.forget();
            return stage.focused();
        });
        String nameBefore = ask(() -> stage.nameOf(before));
        String describedBefore = ask(this::describeFocus);
        strike.accept(moves ? MOVES.get(name) : OTHERS.get(name));
        run.accept(() -> {
            Component after = stage.focused();
            isAfterTouch &= after == null;
            stage.lastFocused();
            checkMove(name, describedBefore);
            for (Component heard : moves ? Set.<Component>of() : stage.heardFrom()) {
                if (before == null || !stage.contains(heard, before) && !stage.contains(before, heard)) {
                    faults.add("A key acts elsewhere: " + name + " on " + stage.nameOf(heard)
                            + ", but the focus is on " + nameBefore);
                }
            }
        });
        String now = ask(() -> stage.nameOf(stage.focused()));
        if (moves && before == null && now.equals("nothing")) {
            reportLost(name);
        }
        return "press " + name + ", and the focus is on " + now;
    }

    /** Nothing had the focus, and the key has not changed that. Tries the others too, to see how bad it is. */
    private void reportLost(String name) {
        List<String> able = ask(() -> stage.findFocusable().stream().map(stage::nameOf).toList());
        if (able.isEmpty()) {
            return;
        }
        String where = ask(() -> (stage.lastFocused() == null ? " on a new page" : isAfterTouch ? " after a touch" : "")
                + (stage.nameOfFocus().equals("nothing") ? "" : ", while one is awaited"));
        for (Key key : MOVES.values()) {
            strike.accept(key);
            if (ask(() -> stage.focused() != null)) {
                faults.add("A key finds nothing" + where + ": " + name + ", but there is " + able);
                return;
            }
        }
        faults.add("No key finds anything" + where + ": " + name + ", but there is " + able);
    }

    /** Collects all that Tab and Shift+Tab reach. If nothing has the focus, another key may come first. */
    String walk(Random random) {
        String start = "the focus is on " + ask(() -> stage.nameOf(stage.focused()));
        if (ask(stage::focused) == null) {
            start = press(any(MOVES.keySet(), MOVES.size(), random));
        }
        run.accept(stage.model::forgetRequests);
        String way = walk("Tab") + "; " + walk("Shift+Tab") + "; " + walk("Tab");
        // Shift+Tab enters a slider at its present page, and only Tab leads to the later ones. The last walk may have
        // left the slider out: from the end of a page, Tab enters a scrolled list at the first row in view.
        for (PageSlider slider : List.copyOf(sliders)) {
            goBackTo(slider);
            way += "; " + walk("Tab");
        }
        reached.removeAll(around);
        if (reached.isEmpty()) {
            run.accept(this::reachContainer);
        }
        return start + "; " + way;
    }

    private void reach(Component focused) {
        if (focused == null || !focused.isEnabled()) {  // some keep the focus when they are disabled
            return;
        }
        reached.add(stage.nameOf(focused));
        for (Component container : stage.containersAround(focused)) {
            if (!stage.nameOf(container).equals(stage.nameOf(focused))) {
                around.add(stage.nameOf(container));
            }
            if (container instanceof PageSlider slider) {
                sliders.add(slider);
            }
        }
    }

    /** A disabled component that keeps the focus stands for the container that would have it otherwise. */
    private void reachContainer() {
        Component focused = stage.focused();
        if (focused != null) {
            stage.containersAround(focused).stream().filter(stage::canTakeFocus).findFirst()
                    .ifPresent(container -> reached.add(stage.nameOf(container)));
        }
    }

    private void goBackTo(PageSlider slider) {
        for (int i = 0; i < MOST_KEYS && !ask(() -> isFocusIn(slider)); ++i) {
            strike.accept(MOVES.get("Shift+Tab"));
        }
    }

    private boolean isFocusIn(Component container) {
        Component focused = stage.focused();
        return focused != null && stage.contains(container, focused);
    }

    private String walk(String key) {
        StringJoiner way = new StringJoiner(", ", key + " leads to ", "");
        Set<String> seen = new HashSet<>();
        for (int i = 0; i < MOST_KEYS && ask(() -> seen.add(describeFocus())); ++i) {
            String before = ask(this::describeFocus);
            strike.accept(MOVES.get(key));
            run.accept(() -> {
                Component focused = stage.focused();
                checkMove(key, before);
                reach(focused);
                way.add(stage.nameOf(focused));
            });
        }
        return way.toString();
    }

    /** Tab leads around a page, so it goes on as long as there is anything else. */
    private void checkMove(String key, String before) {
        Component now = stage.focused();
        if (now != null && before.equals(describeFocus()) && key.endsWith("Tab")) {
            List<String> others = stage.findFocusable().stream()
                    .filter(other -> !(other instanceof ComponentContainer) && !stage.contains(now, other))
                    .map(stage::nameOf).toList();
            if (!others.isEmpty()) {
                faults.add(key + " does not lead on: from " + stage.nameOf(now) + ", but there is " + others);
            }
        }
    }

    /** Some components have the same name, such as the wheels of a date picker. */
    private String describeFocus() {
        return stage.root.nativeFindFocus(stage.root.getHandle()) + stage.nameOf(stage.focused());
    }

    void touch() {
        isAfterTouch = true;
        run.accept(stage::expectNoReturn);
    }

    /** Checks what has the focus after a deed. */
    void check() {
        run.accept(() -> {
            Component focused = stage.focused();
            if (focused != null && stage.dialogs().cover(focused)) {
                faults.add("The focus is under a dialog"
                        + (stage.dialogs().isFocusLeftToEngine() ? "" : ", as asked for") + ": on " + stage.nameOf(focused));
            }
            Component expected = stage.dialogs().takeExpected();
            // A list holds the focus of a row that has been out of view.
            if (expected != null && (focused == null || !stage.contains(focused, expected))) {
                faults.add("The focus does not return" + (stage.dialogs().isAskedFor() ? ", as asked for" : "")
                        + ": to " + stage.nameOf(expected) + ", but is on " + stage.nameOf(focused));
            }
        });
    }

    void addTo(Snapshot sight) {
        sight.faults.addAll(faults);
        sight.reached.addAll(reached);
    }
}
