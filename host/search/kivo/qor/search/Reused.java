package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.List;

/** What has been used, and gets other data, is as new. */
final class Reused implements Relation {
    private static final List<Deed.Use> WORK = List.of(TAP, TAP, LONG_PRESS, DRAG, DRAG, FLING, FLING, TYPE,
            KEY, KEY, CARRY, DATA, GO, PUSH, WHEEL, FOCUS, LEAVE);

    @Override
    public Case any(CaseGenerator cases) {
        Part screen = cases.page();
        List<Deed> deeds = cases.deeds(screen, WORK, 5);
        deeds.add(deeds.remove(deeds.size() - 1).then(Deed.REST));  // as a wheel goes on
        deeds.add(cases.deed(RENEW));
        for (int count = cases.random.nextInt(4); count > 0; --count) {
            deeds.add(cases.deed(screen, WORK, Deed.REST));
        }
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case reference(Case other) {
        int renewed = Math.max(0, other.deeds().stream().map(Deed::use).toList().indexOf(RENEW));
        return other.with(other.deeds().subList(renewed, other.deeds().size()));
    }
}
