package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayList;
import java.util.List;

/**
 * A user who goes on as soon as the picture stands still gets the same result as one who waits until the engine has
 * nothing more to do.
 */
final class Promptly implements Relation {
    /** A kind that is repeated is picked more often. */
    private static final List<Deed.Kind> WORK =
            List.of(TAP, TAP, TAP, FLING, FLING, FLING, DRAG, LONG_PRESS, KEY, WHEEL, GO, PUSH);

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part screen = cases.page();
        List<Deed> deeds = new ArrayList<>();
        for (int count = 2 + cases.random.nextInt(4); count > 0; --count) {
            deeds.add(cases.deed(screen, WORK, Deed.STILL));
        }
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case expectedCase(Case tested) {
        return tested.withEach(deed -> deed.withPause(Deed.REST));
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        List<String> lines = new ArrayList<>(expected.differencesTo(actual));
        if (actual.hasCursor()) {
            lines.removeIf(line -> line.startsWith("picture"));  // the cursor's bubble disappears after some time
        }
        return lines;
    }
}
