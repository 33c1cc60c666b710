package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;
import static kivo.qor.search.Part.Kind.*;
import static kivo.qor.search.Part.Trait.*;

import java.util.ArrayList;
import java.util.EnumSet;
import java.util.List;
import java.util.Set;

/** A holder inside another one works as it does alone, as long as the outer one has nothing to scroll. */
final class Nested implements Relation {
    /**
     * What is done to the inner holder. A kind that is repeated is picked more often. CROWN is left out:
     * it scrolls whatever can be scrolled.
     */
    private static final List<Deed.Kind> KINDS =
            List.of(TAP, TAP, DRAG, DRAG, FLING, CARRY, TYPE, KEY, KEY, WHEEL, CHANGE_ROWS, CHANGE_ROWS, GO, PUSH);
    /** With these traits, the outer holder would react to the user even without anything to scroll. */
    private static final Set<Part.Trait> REACTING = EnumSet.of(REBOUND, SWIPES, SNAPS, WIDE);

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part inner = cases.holder(cases.anyKind(/*isHolder=*/true), List.of()).filling();
        Part outer = cases.holder(cases.anyKind(/*isHolder=*/true), List.of());
        outer.traits().removeAll(REACTING);
        List<Deed.Kind> kinds = new ArrayList<>(KINDS);
        if (outer.is(REORDERS)) {  // a long press would pick up the whole inner holder
            kinds.remove(CARRY);
        }
        if (outer.kind() == LIST_CONTAINER) {  // its rows take long presses and the focus themselves
            kinds.removeAll(List.of(CARRY, KEY, TYPE));
        }
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + cases.random.nextInt(5); count > 0; --count) {
            deeds.add(cases.deed(inner, kinds, cases.oneIn(3) ? cases.random.nextInt(30) : Deed.REST));
        }
        Part screen = new Part(outer.id(), outer.kind(), outer.traits(),
                /*length=*/0, /*rowKind=*/LABEL, /*rowCount=*/0, List.of(inner));
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case expectedCase(Case tested) {
        Part outer = tested.screen();
        if (outer.parts().isEmpty()) {  // the search has left out the inner holder
            return tested;
        }
        return tested.with(Part.of(outer.id(), COLUMN, outer.parts()));
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        List<String> lines = new ArrayList<>(expected.differencesTo(actual));
        // A tap in a ListContainer gives the focus to the row. Here that is the inner holder, which was
        // made first and so has the id 1.
        lines.removeIf(line -> line.matches("focus: .* \\| \\w+ 1"));
        return lines;
    }
}
