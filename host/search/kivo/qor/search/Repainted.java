package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.List;

/** A picture that was updated frame by frame equals one that is drawn as a whole. */
final class Repainted implements Relation {
    /** A kind that is repeated is picked more often. */
    private static final List<Deed.Kind> KINDS = List.of(TAP, TAP, LONG_PRESS, DRAG, DRAG, FLING, FLING, CARRY,
            TYPE, KEY, KEY, WHEEL, FOCUS, STATE, SIZE, GO, PUSH, CHANGE_ROWS, CHANGE_ROWS);

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part screen = cases.page();
        List<Deed> deeds = cases.deeds(screen, KINDS, /*maxCount=*/5);
        // At the end, something beside the page changes. `expectedCase` repaints the whole screen instead.
        deeds.add(cases.deed(ASIDE));
        return new Case(screen, /*pause=*/Deed.REST, deeds);
    }

    @Override
    public Case expectedCase(Case tested) {
        return tested.withEach(deed -> deed.kind() == ASIDE ? deed.withKind(REPAINT) : deed);
    }
}
