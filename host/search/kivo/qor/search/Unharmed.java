package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayList;
import java.util.List;

/**
 * Whatever the application calls, the process goes on. `Misuser` plays the cases, in a process that `Guard` starts: the
 * calls can end or block it.
 */
final class Unharmed implements Relation {
    private static final int MOST_DEEDS = 100;
    /** In frames. Most calls follow each other without a frame. */
    private static final int LONGEST_PAUSE = 20;
    private static final List<Deed.Kind> INPUT = List.of(TAP, LONG_PRESS, DRAG, FLING, KEY, WHEEL);

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part screen = cases.page();
        // The calls of a case use the same few classes, so that their objects meet.
        int classes = cases.random.nextInt(Integer.MAX_VALUE);
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + cases.random.nextInt(MOST_DEEDS); count > 0; --count) {
            Deed.Kind kind = cases.oneIn(20) ? cases.any(INPUT) : MISUSE;
            int pause = cases.oneIn(5) ? cases.random.nextInt(LONGEST_PAUSE) : 0;
            deeds.add(new Deed(kind, classes, cases.random.nextInt(Integer.MAX_VALUE), pause, List.of()));
        }
        return new Case(screen, /*pause=*/1, deeds);
    }

    /** Returns the screen alone: only what happens to the process counts. */
    @Override
    public Case expectedCase(Case tested) {
        return tested.with(List.of());
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        return actual.faults;
    }

    @Override
    public String subjectOf(String difference) {
        return difference;
    }

    @Override
    public CasePlayer newPlayer() {
        return new Guard();
    }
}
