package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayList;
import java.util.List;

/** Calls that are made at once have the same result as if each had waited until the one before was done. */
final class Together implements Relation {
    private static final List<Deed.Kind> AT_REST = List.of(TAP, KEY, FLING, FOCUS, GO, PUSH, CHANGE_ROWS);
    /**
     * A kind that is repeated is picked more often. GO scrolls to a row or a page. Taps and arrow
     * keys are left out, as they act on what the last frame shows. So is PUSH, which scrolls by a
     * distance: a new scroll replaces the one that is under way.
     */
    private static final List<Deed.Kind> AT_ONCE =
            List.of(TYPE, FOCUS, FOCUS, STATE, GO, GO, SIZE, CHANGE_ROWS, CHANGE_ROWS);
    /**
     * CHANGE_ROWS is left out: when the data change, a list keeps its scroll position, but a new list has
     * none yet.
     */
    private static final List<Deed.Kind> BEFORE_THE_FIRST_FRAME = List.of(TYPE, FOCUS, FOCUS, STATE, GO);
    /** As in "focus: list 1 | button 5". A list with the focus passes it on when a row appears that can take it. */
    private static final String PASSED_ON =
            "focus: (something else|(list|grid|staggered|list_container|pages) \\d+).*";

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part screen = cases.page();
        return cases.oneIn(3) ? caseBeforeFirstFrame(cases, screen) : caseAfterRest(cases, screen);
    }

    /** Makes a case whose calls all come before the screen has been drawn. */
    private static Case caseBeforeFirstFrame(CaseGenerator cases, Part screen) {
        List<Deed> deeds = deedsAtOnce(cases, withoutPartsInLists(screen), BEFORE_THE_FIRST_FRAME);
        // A request for the focus is pending until the first frame. So the part must not be hidden or
        // disabled before that.
        deeds.removeIf(deed -> deed.kind() == STATE && deeds.stream()
                .anyMatch(other -> other.kind() == FOCUS && other.part() == deed.part()));
        return new Case(screen, /*pause=*/0, deeds);
    }

    /** Returns the screen without the parts that are built only with the first frame. */
    private static Part withoutPartsInLists(Part screen) {
        return screen.with(screen.kind().bindsRows() ? List.of()
                : screen.parts().stream().map(Together::withoutPartsInLists).toList());
    }

    private static Case caseAfterRest(CaseGenerator cases, Part screen) {
        List<Deed> deeds = new ArrayList<>();
        for (int count = cases.random.nextInt(3); count > 0; --count) {
            deeds.add(cases.deed(screen, AT_REST, Deed.REST));
        }
        deeds.addAll(deedsAtOnce(cases, screen, AT_ONCE));
        return new Case(screen, Deed.REST, deeds);
    }

    /** Returns two or three deeds of these kinds, without a frame between them. */
    private static List<Deed> deedsAtOnce(CaseGenerator cases, Part screen, List<Deed.Kind> kinds) {
        List<Deed> deeds = new ArrayList<>();
        boolean scrolls = false;
        for (int count = 2 + cases.random.nextInt(2); count > 0; --count) {
            Deed deed = cases.deed(screen, kinds, /*pause=*/0);
            if (!scrolls || deed.kind() != SIZE) {  // a pending scroll uses the size that is set later
                deeds.add(deed);
            }
            scrolls |= deed.kind() == GO;
        }
        return deeds;
    }

    @Override
    public Case expectedCase(Case tested) {
        return new Case(tested.screen(), Deed.REST,
                tested.deeds().stream().map(deed -> deed.withPause(Deed.REST)).toList());
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        List<String> lines = new ArrayList<>(expected.differencesTo(actual));
        if (!expected.goals.isEmpty() || expected.hasFocus()) {
            // A view scrolls just far enough to show a row, so its place depends on where it was before.
            Snapshot.forgetPlaces(lines);
        }
        // A list that passes the focus on also scrolls to the row that gets it.
        boolean isPassedOn = lines.removeIf(line -> line.matches(PASSED_ON));
        // Otherwise, each row to which a call has scrolled has to be in view in both plays.
        expected.goals.forEach((holder, row) -> {
            if (!isPassedOn && expected.whollyVisible.contains(row) && !actual.whollyVisible.contains(row)) {
                lines.add(holder + " does not show " + row);
            }
        });
        return lines;
    }
}
