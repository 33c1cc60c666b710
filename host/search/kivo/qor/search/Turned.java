package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;
import static kivo.qor.search.Part.Kind.*;
import static kivo.qor.search.Part.Trait.*;

import java.util.ArrayList;
import java.util.EnumSet;
import java.util.List;
import java.util.Set;

/**
 * A horizontal holder works like a vertical one. The tested case is played with x and y exchanged, for touches and
 * arrow keys too; the expected case as usual.
 */
final class Turned implements Relation {
    /**
     * A kind that is repeated is picked more often. WHEEL is left out: it always turns up and down.
     */
    private static final List<Deed.Kind> KINDS = List.of(TAP, TAP, LONG_PRESS, DRAG, DRAG, FLING, FLING, CARRY,
            KEY_FROM_FOCUS, KEY_FROM_FOCUS, FOCUS, GO, CHANGE_ROWS, CHANGE_ROWS, CHANGE_ROWS);

    @Override
    public Case randomCase(CaseGenerator cases) {
        // `turn` makes most holders horizontal, and `expectedCase` turns them back.
        Part inner = turn(boxes(cases.holder(
                cases.anyKind(/*isHolder=*/true), List.of(cases.part(/*depth=*/1)))));
        // The holder is as high as it is wide, so that all of it is in view when it is turned.
        Part square = new Part(inner.id(), inner.kind(), inner.traits(), Stage.WIDTH, BOX, inner.rowCount(),
                inner.parts());
        Part screen = Part.of(0, COLUMN, List.of(square));
        List<Deed> deeds = cases.deeds(inner, KINDS, /*maxCount=*/4);
        return new Case(screen, Deed.REST, deeds, Manner.TURNED);
    }

    /** Returns the part with boxes as its controls, since these look the same when they are turned. */
    private static Part boxes(Part part) {
        Set<Part.Trait> traits = EnumSet.noneOf(Part.Trait.class);
        traits.addAll(part.traits());
        traits.removeAll(List.of(LOOSE, WIDE));
        return new Part(part.id(), part.kind().isHolder() ? part.kind() : BOX, traits, part.length(), BOX,
                part.rowCount(), part.parts().stream().map(Turned::boxes).toList());
    }

    /** Returns the part with all horizontal holders vertical, and the other way round. */
    private static Part turn(Part part) {
        Set<Part.Trait> traits = EnumSet.noneOf(Part.Trait.class);
        traits.addAll(part.traits());
        if (!traits.remove(SIDEWAYS) && part.kind().isHolder()) {
            traits.add(SIDEWAYS);
        }
        return new Part(part.id(), part.kind(), traits, part.length(), part.rowKind(), part.rowCount(),
                part.parts().stream().map(Turned::turn).toList());
    }

    @Override
    public Case expectedCase(Case tested) {
        Part screen = tested.screen();
        return tested.with(screen.with(screen.parts().stream().map(Turned::turn).toList())).in(Manner.USUAL);
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        List<String> lines = new ArrayList<>(expected.differencesTo(actual));
        lines.removeIf(line -> line.startsWith("picture"));  // the turned picture is not turned back
        return lines;
    }
}
