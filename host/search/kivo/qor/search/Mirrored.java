package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;
import static kivo.qor.search.Part.Kind.*;
import static kivo.qor.search.Part.Trait.*;

import java.util.ArrayList;
import java.util.EnumSet;
import java.util.List;
import java.util.Set;
import java.util.stream.Stream;

/** A screen from right to left is the mirror image of the same screen from left to right. */
final class Mirrored implements Relation {
    /**
     * What is done to the screen. A kind that is repeated is picked more often. PUSH is left out: its
     * distances count to the right in both layout directions.
     */
    private static final List<Deed.Kind> KINDS = List.of(TAP, LONG_PRESS, DRAG, DRAG, FLING, FLING, CARRY,
            KEY_FROM_FOCUS, KEY_FROM_FOCUS, WHEEL, FOCUS, GO, CHANGE_ROWS, CHANGE_ROWS, CHANGE_ROWS, STATE);
    /**
     * Controls that are no mirror images. Texts and dates have the same order in both layout
     * directions, and a long row of tabs may show one tab more at its left end.
     */
    private static final Set<Part.Kind> NOT_MIRRORED = EnumSet.of(FIELD, NOTE, PROSE, SEARCH, DATE, TABS);

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part screen = cases.page(Mirrored::isSuitable);
        List<Integer> scrollViews = screen.all().filter(part -> part.kind() == SCROLL || part.kind() == NESTED_SCROLL)
                .map(Part::id).toList();
        List<Deed> deeds = cases.deeds(screen, KINDS, /*maxCount=*/4);
        // GO scrolls these views to a pixel that counts from the left in both layout directions.
        deeds.removeIf(deed -> deed.kind() == GO && scrollViews.contains(deed.part()));
        return new Case(screen, Deed.REST, deeds, Manner.MIRRORED);
    }

    /** Returns whether the screen has something sideways to mirror, and none of the NOT_MIRRORED. */
    private static boolean isSuitable(Part screen) {
        return screen.all().flatMap(part -> Stream.of(part.kind(), part.rowKind()))
                .noneMatch(NOT_MIRRORED::contains)
                && screen.all().anyMatch(part -> part.is(SIDEWAYS) || part.is(WIDE));
    }

    @Override
    public Case expectedCase(Case tested) {
        return tested.in(Manner.USUAL);
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        List<String> lines = new ArrayList<>(expected.differencesTo(actual));
        lines.removeIf(line -> line.startsWith("picture"));  // it is not mirrored back
        lines.removeIf(line -> line.contains("slider"));  // its value can be rounded to another pixel
        return lines;
    }
}
