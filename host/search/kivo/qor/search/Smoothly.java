package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;
import static kivo.qor.search.Part.Kind.*;
import static kivo.qor.search.Part.Trait.*;

import java.util.ArrayList;
import java.util.List;

/** What moves by itself does so without a jerk. `MoveChecker` finds jerks in the case itself, without a comparison. */
final class Smoothly implements Relation {
    /** In frames. What a deed has set in motion often still moves after such a pause. */
    private static final int LONGEST_PAUSE = 20;
    /** A kind that is repeated is picked more often. */
    private static final List<Deed.Kind> TOUCHES = List.of(TAP, DRAG, FLING, FLING);

    @Override
    public Case randomCase(CaseGenerator cases) {
        Part holder = cases.holder(cases.anyKind(/*isHolder=*/true), List.of()).filling();
        holder.traits().remove(SWIPES);  // the rows below a swiped one jump if the list does not animate them
        if (holder.kind().isListComponent() && cases.oneIn(2)) {
            holder.traits().add(ANIMATED);
        }
        List<Deed.Kind> kinds = holder.is(ANIMATED) && cases.oneIn(2) ? List.of(GLIDE) : TOUCHES;
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + cases.random.nextInt(4); count > 0; --count) {
            int pause = cases.oneIn(2) ? Deed.REST : cases.random.nextInt(LONGEST_PAUSE);
            deeds.add(cases.deed(holder, kinds, pause));
        }
        return new Case(Part.of(/*id=*/0, COLUMN, List.of(holder)), Deed.REST, deeds);
    }

    @Override
    public Case expectedCase(Case tested) {
        return tested;
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        return actual.jerks;
    }
}
