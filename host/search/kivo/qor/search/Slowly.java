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
    public Case any(Chance chance) {
        Part screen = chance.page();
        boolean touches = chance.one(2);
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + chance.random.nextInt(4); count > 0; --count) {
            // A tap hits what the last frame shows.
            int pause = touches || chance.one(2) ? Deed.REST : chance.random.nextInt(10);
            deeds.add(chance.deed(screen, touches ? TOUCHES : KEYS, pause));
        }
        return new Case(screen, Deed.REST, deeds, Manner.SLOW);
    }

    @Override
    public Case plain(Case other) {
        return other.in(Manner.USUAL);
    }

    @Override
    public List<String> differences(Sight plain, Sight other) {
        List<String> lines = new ArrayList<>(plain.differencesTo(other));
        if (plain.hasFocus()) {
            // A view that follows the focus scrolls no further than it has to, from where it is.
            Sight.forgetPlaces(lines);
        }
        // A wheel that is turned stops at the value that the last frame shows.
        lines.removeIf(line -> line.matches(".*(picker|date).*"));
        return lines;
    }
}
