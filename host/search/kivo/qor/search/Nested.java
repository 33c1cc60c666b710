package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;
import static kivo.qor.search.Part.Kind.*;
import static kivo.qor.search.Part.Trait.*;

import java.util.ArrayList;
import java.util.EnumSet;
import java.util.List;
import java.util.Set;

/** A holder in another one, which has nothing to scroll, works as it does alone. */
final class Nested implements Relation {
    /** Without a crown, which turns whatever scrolls. */
    private static final List<Deed.Use> USES = List.of(TAP, TAP, DRAG, DRAG,
            FLING, CARRY, TYPE, KEY, KEY, WHEEL, DATA,
            DATA, GO, PUSH);
    /** What the outer holder would do by itself. */
    private static final Set<Part.Trait> OWN = EnumSet.of(REBOUND, SWIPES, SNAPS, WIDE);

    @Override
    public Case any(CaseGenerator cases) {
        Part inner = cases.holder(cases.anyKind(true), List.of()).whole();
        Part outer = cases.holder(cases.anyKind(true), List.of());
        outer.traits().removeAll(OWN);
        List<Deed.Use> uses = new ArrayList<>(USES);
        if (outer.is(REORDERS)) {
            uses.remove(CARRY);
        }
        if (outer.kind() == CONTAINER) {  // its rows take long presses and the focus
            uses.removeAll(List.of(CARRY, KEY, TYPE));
        }
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + cases.random.nextInt(5); count > 0; --count) {
            deeds.add(cases.deed(inner, uses, cases.one(3) ? cases.random.nextInt(30) : Deed.REST));
        }
        Part screen = new Part(outer.id(), outer.kind(), outer.traits(), 0, LABEL, 0, List.of(inner));
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case reference(Case other) {
        Part outer = other.screen();
        if (outer.parts().isEmpty()) {
            return other;
        }
        return other.with(new Part(outer.id(), COLUMN, Set.of(), 0, LABEL, 0, outer.parts()));
    }

    @Override
    public List<String> differences(Snapshot reference, Snapshot other) {
        List<String> lines = new ArrayList<>(reference.differencesTo(other));
        // A tap gives the focus to the row of a container, and so to a holder that stands there.
        lines.removeIf(line -> line.matches("focus: .* \\| \\w+ 1"));
        return lines;
    }
}
