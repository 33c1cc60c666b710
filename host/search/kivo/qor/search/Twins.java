package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayList;
import java.util.List;

/** A screen that was changed step by step behaves like one that is built from the same data. */
final class Twins implements Relation {
    /** A kind that is repeated is picked more often. */
    private static final List<Deed.Kind> WORK = List.of(TAP, DRAG, FLING, TYPE, KEY, CARRY, CHANGE_ROWS, CHANGE_ROWS,
            CHANGE_ROWS, GO, STATE, STATE, SIZE, SIZE, LEAVE, RESIZE);
    private static final List<Deed.Kind> AFTERWARDS = List.of(TAP, DRAG, FLING, KEY, WHEEL, CHANGE_ROWS);

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part screen = cases.page();
        List<Deed> deeds = cases.deeds(screen, WORK, /*maxCount=*/5);
        // Let the screen come to rest after these deeds. Otherwise a picker could still turn, unlike on a new screen.
        int last = deeds.size() - 1;
        deeds.set(last, deeds.get(last).withPause(Deed.REST));
        // START makes both screens show their data from the start. Otherwise their scroll positions would differ.
        deeds.add(cases.deed(START));
        for (int count = cases.random.nextInt(3); count > 0; --count) {
            deeds.add(cases.deed(screen, AFTERWARDS, Deed.REST));
        }
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case expectedCase(Case tested) {
        List<Deed> deeds = new ArrayList<>(tested.deeds());
        int start = deeds.stream().map(Deed::kind).toList().indexOf(START);
        // Build the screen anew just before START. A simplified case may have no START.
        if (start >= 0) {
            deeds.add(start, new Deed(REBUILD, /*part=*/0, /*seed=*/0, Deed.REST, List.of()));
        }
        return tested.with(deeds);
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        List<String> lines = new ArrayList<>(expected.differencesTo(actual));
        // A text that has been used keeps the place of its cursor.
        lines.removeIf(line -> line.matches("focus: (.*) at letter \\d+ \\| \\1 at letter \\d+"));
        return lines;
    }
}
