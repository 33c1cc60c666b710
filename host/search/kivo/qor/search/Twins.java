package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.ArrayList;
import java.util.List;

/** What has come about in steps is the same as what is built so from the start. */
final class Twins implements Relation {
    private static final List<Deed.Use> WORK =
            List.of(TAP, DRAG, FLING, TYPE, KEY, CARRY,
            DATA, DATA, DATA, GO, STATE, STATE, SIZE, SIZE, LEAVE, RESIZE);
    private static final List<Deed.Use> AFTERWARDS = List.of(TAP, DRAG, FLING, KEY, WHEEL, DATA);

    @Override
    public Case any(CaseGenerator cases) {
        Part screen = cases.page();
        List<Deed> deeds = cases.deeds(screen, WORK, 5);
        deeds.add(deeds.remove(deeds.size() - 1).then(Deed.REST));
        deeds.add(cases.deed(START));
        for (int count = cases.random.nextInt(3); count > 0; --count) {
            deeds.add(cases.deed(screen, AFTERWARDS, Deed.REST));
        }
        return new Case(screen, Deed.REST, deeds);
    }

    @Override
    public Case reference(Case other) {
        List<Deed> deeds = new ArrayList<>(other.deeds());
        int started = deeds.stream().map(Deed::use).toList().indexOf(START);
        if (started >= 0) {
            deeds.add(started, new Deed(REBUILD, 0, 0, Deed.REST, List.of()));
        }
        return other.with(deeds);
    }

    @Override
    public List<String> differences(Snapshot reference, Snapshot other) {
        List<String> lines = new ArrayList<>(reference.differencesTo(other));
        lines.removeIf(line -> line.matches("focus: (.*) at letter \\d+ \\| \\1 at letter \\d+"));  // which a text keeps
        return lines;
    }
}
