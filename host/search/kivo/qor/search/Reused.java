package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.List;

/** Parts that have been used and then get other data behave like new ones. */
final class Reused implements Relation {
    /** A kind that is repeated is picked more often. */
    private static final List<Deed.Kind> WORK = List.of(TAP, TAP, LONG_PRESS, DRAG, DRAG, FLING, FLING, TYPE,
            KEY, KEY, CARRY, CHANGE_ROWS, GO, PUSH, WHEEL, FOCUS, LEAVE);

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part screen = cases.page();
        List<Deed> deeds = cases.deeds(screen, WORK, /*maxCount=*/5);
        // The screen rests after the last of them, or the wheel of a picker would still turn.
        int last = deeds.size() - 1;
        deeds.set(last, deeds.get(last).withPause(Deed.REST));
        deeds.add(cases.deed(RENEW));  // gives all parts other data
        for (int count = cases.random.nextInt(4); count > 0; --count) {
            deeds.add(cases.deed(screen, WORK, Deed.REST));
        }
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case expectedCase(Case tested) {
        // Leave out the deeds before RENEW, so that the parts are new. A simplified case may have no RENEW. Then all
        // its deeds are played.
        int renewal = Math.max(0, tested.deeds().stream().map(Deed::kind).toList().indexOf(RENEW));
        return tested.with(tested.deeds().subList(renewal, tested.deeds().size()));
    }
}
