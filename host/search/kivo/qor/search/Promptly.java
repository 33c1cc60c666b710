package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.ArrayList;
import java.util.List;

/** Who goes on as soon as nothing moves any more does the same as who waits longer. */
final class Promptly implements Relation {
    private static final List<Deed.Use> WORK =
            List.of(TAP, TAP, TAP, FLING, FLING, FLING, DRAG, LONG_PRESS, KEY, WHEEL, GO, PUSH);

    @Override
    public Case any(Chance chance) {
        Part screen = chance.page();
        List<Deed> deeds = new ArrayList<>();
        for (int count = 2 + chance.random.nextInt(4); count > 0; --count) {
            deeds.add(chance.deed(screen, WORK, Deed.STILL));
        }
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case plain(Case other) {
        return other.withEach(deed -> deed.then(Deed.REST));
    }

    @Override
    public List<String> differences(Sight plain, Sight other) {
        List<String> lines = new ArrayList<>(plain.differencesTo(other));
        if (other.facts.get("focus").contains(" at letter ")) {
            lines.removeIf(line -> line.startsWith("picture"));  // of the handle that a cursor has for a while
        }
        return lines;
    }
}
