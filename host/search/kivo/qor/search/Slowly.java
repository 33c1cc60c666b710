package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.ArrayList;
import java.util.List;

/** Few frames lead to the same end as many. */
final class Slowly implements Relation {
    /** Without long drags, under which a list scrolls on from frame to frame. */
    private static final List<Deed.Use> TOUCHES =
            List.of(TAP, TAP, LONG_PRESS, DRAG, DRAG, FLING, WHEEL, GO, DATA);
    private static final List<Deed.Use> KEYS = List.of(TYPE, TYPE, KEY, FOCUS, DATA);

    @Override
    public Case any(CaseGenerator cases) {
        Part screen = cases.page();
        boolean touches = cases.one(2);
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + cases.random.nextInt(4); count > 0; --count) {
            // A tap hits what the last frame shows.
            int pause = touches || cases.one(2) ? Deed.REST : cases.random.nextInt(10);
            deeds.add(cases.deed(screen, touches ? TOUCHES : KEYS, pause));
        }
        return new Case(screen, Deed.REST, deeds, Manner.SLOW);
    }

    @Override
    public Case reference(Case other) {
        return other.in(Manner.USUAL);
    }

    @Override
    public List<String> differences(Snapshot reference, Snapshot other) {
        List<String> lines = new ArrayList<>(reference.differencesTo(other));
        if (reference.hasFocus()) {
            // A view that follows the focus scrolls no further than it has to, from where it is.
            Snapshot.forgetPlaces(lines);
        }
        // A wheel that is turned stops at the value that the last frame shows.
        lines.removeIf(line -> line.matches(".*(picker|date).*"));
        return lines;
    }
}
