package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.ArrayList;
import java.util.List;

/** Who leaves a page and comes back finds it as it was. */
final class Returned implements Relation {
    private static final List<Deed.Use> WORK =
            List.of(TAP, TAP, DRAG, DRAG, FLING, TYPE, KEY, KEY, CARRY, DATA, GO, PUSH, WHEEL);

    @Override
    public Case any(Chance chance) {
        // An open drawer closes with any change of its size, and what is taken out has none.
        Part screen = chance.page(
                page -> page.all().noneMatch(part -> part.kind() == Part.Kind.DRAWER));
        List<Deed> deeds = new ArrayList<>();
        for (int count = 2 + chance.random.nextInt(4); count > 0; --count) {
            deeds.add(chance.deed(screen, WORK, Deed.REST));
        }
        deeds.add(1 + chance.random.nextInt(deeds.size()), chance.deed(LEAVE));
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case plain(Case other) {
        return other.withEach(deed -> deed.use() == LEAVE ? deed.as(BLUR) : deed);
    }
}
