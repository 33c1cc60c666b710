package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayList;
import java.util.List;

/** A case ends in the same way with few frames as with many. */
final class Slowly implements Relation {
    /**
     * A kind that is repeated is picked more often. CARRY is left out: while a row is dragged at the
     * edge of a list, each frame scrolls the list.
     */
    private static final List<Deed.Kind> WITH_TOUCHES =
            List.of(TAP, TAP, LONG_PRESS, DRAG, DRAG, FLING, WHEEL, GO, CHANGE_ROWS);
    private static final List<Deed.Kind> WITH_KEYS = List.of(TYPE, TYPE, KEY, FOCUS, CHANGE_ROWS);

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part screen = cases.page();
        boolean touches = cases.oneIn(2);
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + cases.random.nextInt(4); count > 0; --count) {
            // A touch hits what the last frame shows, so the screen has to be at rest before it.
            int pause = touches || cases.oneIn(2) ? Deed.REST : cases.random.nextInt(10);
            deeds.add(cases.deed(screen, touches ? WITH_TOUCHES : WITH_KEYS, pause));
        }
        return new Case(screen, Deed.REST, deeds, Manner.SLOW);
    }

    @Override
    public Case expectedCase(Case tested) {
        return tested.in(Manner.USUAL);
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        List<String> lines = new ArrayList<>(expected.differencesTo(actual));
        if (expected.hasFocus()) {
            // A view scrolls just far enough to show the focus, so its place depends on where it was before.
            Snapshot.forgetPlaces(lines);
        }
        // The turning wheel of a picker stops at the value that the last frame shows.
        lines.removeIf(line -> line.matches(".*(picker|date).*"));
        return lines;
    }
}
