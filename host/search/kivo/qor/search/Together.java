package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.ArrayList;
import java.util.List;
import java.util.Objects;

/** What is asked for in one go leads to the same as one by one, each after a rest. */
final class Together implements Relation {
    private static final List<Deed.Use> AT_REST = List.of(TAP, KEY, FLING,
            FOCUS, GO, PUSH, DATA);
    /**
     * Without taps and arrows, which act on what the last frame shows, and without pushes, of which a
     * later one takes the place of the one on its way.
     */
    private static final List<Deed.Use> AT_ONCE = List.of(TYPE, FOCUS, FOCUS,
            STATE, GO, GO, SIZE, DATA, DATA);
    /** A new list has no place that it could keep when its data change. */
    private static final List<Deed.Use> BEFORE_THE_FIRST_FRAME =
            List.of(TYPE, FOCUS, FOCUS, STATE, GO);
    /** A list that has the focus hands it on to a row that comes. */
    private static final String GIVEN_ON =
            "focus: (something else|(list|grid|staggered|container|pages) \\d+).*";

    @Override
    public Case any(CaseGenerator cases) {
        Part screen = cases.page();
        boolean isNew = cases.one(3);
        List<Deed> deeds = new ArrayList<>();
        for (int before = isNew ? 0 : cases.random.nextInt(3); before > 0; --before) {
            deeds.add(cases.deed(screen, AT_REST, Deed.REST));
        }
        boolean scrolls = false;
        for (int together = 2 + cases.random.nextInt(2); together > 0; --together) {
            Deed deed = cases.deed(screen, isNew ? BEFORE_THE_FIRST_FRAME : AT_ONCE, 0);
            if (!scrolls || deed.use() != SIZE) {  // a scroll that waits goes by the later sizes
                deeds.add(deed);
            }
            scrolls |= deed.use() == GO;
        }
        if (isNew) {  // what waits for its first frame to get the focus must still be able to take it
            deeds.removeIf(deed -> deed.use() == STATE && deeds.stream()
                    .anyMatch(other -> other.use() == FOCUS && other.part() == deed.part()));
        }
        return new Case(screen, isNew ? 0 : Deed.REST, deeds);
    }

    @Override
    public Case reference(Case other) {
        return new Case(other.screen(), Deed.REST,
                other.deeds().stream().map(deed -> deed.then(Deed.REST)).toList());
    }

    @Override
    public List<String> differences(Snapshot reference, Snapshot other) {
        List<String> lines = new ArrayList<>(reference.differencesTo(other));
        reference.goals.values().removeIf(Objects::isNull);
        if (!reference.goals.isEmpty() || reference.hasFocus()) {
            // What is to come into view scrolls no further than it has to, from where it is.
            Snapshot.forgetPlaces(lines);
        }
        reference.goals.forEach((holder, row) -> {
            if (reference.whole.contains(row) && !other.whole.contains(row)) {
                lines.add(holder + " does not show " + row);
            }
        });
        lines.removeIf(line -> line.matches(GIVEN_ON));
        return lines;
    }
}
