package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.ArrayList;
import java.util.List;

/** Who leaves a page and comes back finds it as it was. */
final class Returned implements Relation {
    private static final List<Deed.Use> WORK =
            List.of(TAP, TAP, DRAG, DRAG, FLING, TYPE, KEY, KEY, CARRY, DATA, GO, PUSH, WHEEL);

    @Override
    public Case any(CaseGenerator cases) {
        // An open drawer closes with any change of its size, and what is taken out has none.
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
    public Case reference(Case other) {
        return other.withEach(deed -> deed.use() == LEAVE ? deed.as(BLUR) : deed);
    }
}
