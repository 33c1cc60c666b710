package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.ArrayList;
import java.util.List;

/** Who goes on as soon as nothing moves any more does the same as who waits longer. */
final class Promptly implements Relation {
    private static final List<Deed.Use> WORK =
            List.of(TAP, TAP, TAP, FLING, FLING, FLING, DRAG, LONG_PRESS, KEY, WHEEL, GO, PUSH);

    @Override
    public Case any(CaseGenerator cases) {
        Part screen = cases.page();
        List<Deed> deeds = new ArrayList<>();
        for (int count = 2 + cases.random.nextInt(4); count > 0; --count) {
            deeds.add(cases.deed(screen, WORK, Deed.STILL));
        }
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case reference(Case other) {
        return other.withEach(deed -> deed.then(Deed.REST));
    }

    @Override
    public List<String> differences(Snapshot reference, Snapshot other) {
        List<String> lines = new ArrayList<>(reference.differencesTo(other));
        if (other.facts.get("focus").contains(" at letter ")) {
            lines.removeIf(line -> line.startsWith("picture"));  // of the handle that a cursor has for a while
        }
        return lines;
    }
}
