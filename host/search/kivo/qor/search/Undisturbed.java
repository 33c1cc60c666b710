package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayList;
import java.util.List;

/** Calls of the application that change nothing on the page do not disturb the user's actions. */
final class Undisturbed implements Relation {
    /** In frames. The interruptions of a deed come within this time too. */
    private static final int LONGEST_PAUSE = 80;
    /** A kind that is repeated is picked more often. */
    private static final List<Deed.Kind> WORK = List.of(FLING, FLING, DRAG, TAP,
            TAP, LONG_PRESS, CARRY, TYPE, KEY, KEY, WHEEL);
    /** AGAIN makes a call that has no effect, ASIDE changes something beside the page. */
    private static final List<Deed.Kind> HARMLESS = List.of(AGAIN, AGAIN, ASIDE);

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part screen = cases.page();
        List<Deed> deeds = new ArrayList<>();
        for (int count = 2 + cases.random.nextInt(4); count > 0; --count) {
            List<Deed.Interruption> interruptions = new ArrayList<>();
            for (int more = 1 + cases.random.nextInt(6); more > 0; --more) {
                int frame = cases.random.nextInt(LONGEST_PAUSE);
                interruptions.add(new Deed.Interruption(
                        frame, cases.deed(screen, HARMLESS, /*pause=*/0)));
            }
            int pause = cases.oneIn(2) ? Deed.REST : cases.random.nextInt(LONGEST_PAUSE);
            deeds.add(cases.deed(screen, WORK, pause).withInterruptions(interruptions));
        }
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case expectedCase(Case tested) {
        return tested.withEach(deed -> deed.withInterruptions(List.of()));
    }
}
