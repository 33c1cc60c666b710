package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;
import static kivo.qor.search.Part.Kind.*;
import static kivo.qor.search.Part.Trait.*;

import java.util.ArrayList;
import java.util.List;
import java.util.Set;
import java.util.stream.Stream;

/**
 * The rows of a list follow the finger and come to rest where they belong, also if the application answers each scroll:
 * it hides a bar, adds rows, or aligns the first one. `MoveChecker` looks at the case itself, without a comparison.
 */
final class Steadily implements Relation {
    /** In frames. What a deed has set in motion often still moves after such a pause. */
    private static final int LONGEST_PAUSE = 20;
    /** In frames. Within this time after the start of a deed, the application makes a call that changes nothing. */
    private static final int LATEST_CALL = 30;
    private static final int ROWS_BESIDE_BAR = 30;

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part any = cases.holder(cases.any(List.of(LIST_CONTAINER, LIST_CONTAINER, LIST)), List.of());
        any.traits().removeAll(Set.of(SIDEWAYS, SNAPS, REORDERS, SWIPES));
        Stream.of(ROOM, GROWS, SNAPS, HIDES).filter(trait -> cases.oneIn(3)).forEach(any.traits()::add);
        if (any.kind() == LIST) {
            any.traits().removeAll(Set.of(SNAPS, HIDES));  // a bar beside it would move what is under the finger
        }
        if (any.is(SNAPS) && !any.is(REBOUND)) {
            any.traits().remove(HIDES);  // if it rests near its end, a bar beside it comes and goes under the finger
        }
        // The bar would come and go for ever beside a list that fits only without it.
        int rowCount = any.is(HIDES) ? ROWS_BESIDE_BAR : any.rowCount();
        // The list fills what the bar leaves. Its rows have labels, as some controls take drags.
        Part list = new Part(any.id(), any.kind(), any.traits(), /*length=*/0, LABEL, rowCount, List.of());
        List<Part> parts = list.is(HIDES) ? List.of(list, cases.control()) : List.of(list);
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + cases.random.nextInt(4); count > 0; --count) {
            // Aligning the first row takes time too, and would move it under the next finger.
            boolean rests = cases.oneIn(2) || count == 1 || list.is(SNAPS);
            int pause = rests ? Deed.REST : cases.random.nextInt(LONGEST_PAUSE);
            deeds.add(cases.deed(list, List.of(DRAG, FLING), pause).withInterruptions(List.of(new Deed.Interruption(
                    cases.random.nextInt(LATEST_CALL), cases.deed(list, List.of(AGAIN), /*pause=*/0)))));
        }
        return new Case(Part.of(/*id=*/0, COLUMN, parts), Deed.REST, deeds);
    }

    @Override
    public Case expectedCase(Case tested) {
        return tested;
    }

    /** Leaves out the numbers: a simpler case may show the same fault in another frame or row. */
    @Override
    public String subjectOf(String difference) {
        return difference.replaceAll("-?\\d+", "");
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        List<String> lines = new ArrayList<>(actual.jerks);
        lines.addAll(actual.slips);
        lines.removeIf(line -> line.endsWith(" after the start"));  // a list that still grows has no place yet
        return lines;
    }
}
