package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;
import static kivo.qor.search.Part.Kind.*;
import static kivo.qor.search.Part.Trait.*;

import java.util.ArrayList;
import java.util.EnumSet;
import java.util.List;
import java.util.Set;
import java.util.stream.Stream;

/** What is read from right to left is a mirror of what is read from left to right. */
final class Mirrored implements Relation {
    /** Without pushes, which count pixels to the right in either direction. */
    private static final List<Deed.Use> USES = List.of(TAP, LONG_PRESS, DRAG, DRAG, FLING, FLING, CARRY, KEY,
            KEY, WHEEL, FOCUS, GO, DATA, DATA, DATA, STATE);
    /** Texts and dates go the same way in either direction, and of many tabs one more may lie to the left. */
    private static final Set<Part.Kind> NO_MIRRORS = EnumSet.of(FIELD, NOTE, PROSE, SEARCH, DATE, TABS);

    @Override
    public Case any(CaseGenerator cases) {
        Part screen = cases.page(Mirrored::isOfUse);
        // To a pixel from the left, in either direction.
        List<Integer> scrolls = screen.all().filter(part -> part.kind() == SCROLL || part.kind() == NESTED)
                .map(Part::id).toList();
        List<Deed> deeds = cases.deeds(screen, USES, 4);
        deeds.removeIf(deed -> deed.use() == GO && scrolls.contains(deed.part()));
        return new Case(screen, Deed.REST, deeds, Manner.MIRRORED);
    }

    private static boolean isOfUse(Part screen) {
        return screen.all().flatMap(part -> Stream.of(part.kind(), part.rows()))
                .noneMatch(NO_MIRRORS::contains)
                && screen.all().anyMatch(part -> part.is(SIDEWAYS) || part.is(WIDE));
    }

    @Override
    public Case reference(Case other) {
        return other.in(Manner.USUAL);
    }

    @Override
    public List<String> differences(Snapshot reference, Snapshot other) {
        List<String> lines = new ArrayList<>(reference.differencesTo(other));
        lines.removeIf(line -> line.startsWith("picture"));  // with texts
        lines.removeIf(line -> line.contains("slider"));  // whose values have pixels of their own
        return lines;
    }
}
