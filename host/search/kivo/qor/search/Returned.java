package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayList;
import java.util.List;

/** A page that the user leaves and comes back to is as it was. */
final class Returned implements Relation {
    /** A kind that is repeated is picked more often. */
    private static final List<Deed.Kind> WORK =
            List.of(TAP, TAP, DRAG, DRAG, FLING, TYPE, KEY, KEY, CARRY, CHANGE_ROWS, GO, PUSH, WHEEL);

    @Override
    public Case randomCase(CaseGenerator cases) {
        // No drawers: they close when their size changes, and a removed component has no size.
        Part screen = cases.page(
                page -> page.all().noneMatch(part -> part.kind() == Part.Kind.DRAWER));
        List<Deed> deeds = new ArrayList<>();
        for (int count = 2 + cases.random.nextInt(4); count > 0; --count) {
            deeds.add(cases.deed(screen, WORK, Deed.REST));
        }
        deeds.add(1 + cases.random.nextInt(deeds.size()), cases.deed(LEAVE));
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case expectedCase(Case tested) {
        // BLUR moves the focus away and back like LEAVE, but the page stays.
        return tested.withEach(deed -> deed.kind() == LEAVE ? deed.withKind(BLUR) : deed);
    }
}
