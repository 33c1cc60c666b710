package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.ArrayList;
import java.util.List;

/** Few frames lead to the same end as many. */
final class Slowly implements Relation {
    private static final List<Deed.Use> USES = List.of(TAP, TAP, LONG_PRESS, DRAG, DRAG, FLING, CARRY, TYPE,
            KEY, KEY, WHEEL, FOCUS, GO, DATA);

    @Override
    public Case any(Chance chance) {
        Part screen = chance.page();
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + chance.random.nextInt(4); count > 0; --count) {
            deeds.add(chance.deed(screen, USES, Deed.REST));  // a tap hits what the last frame shows
        }
        return new Case(screen, Deed.REST, deeds, Manner.SLOW);
    }

    @Override
    public Case plain(Case other) {
        return other.in(Manner.USUAL);
    }
}
