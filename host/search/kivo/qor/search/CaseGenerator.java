package kivo.qor.search;

import static kivo.qor.search.Part.Kind.*;
import static kivo.qor.search.Part.Trait.*;

import java.util.ArrayList;
import java.util.EnumSet;
import java.util.List;
import java.util.Random;
import java.util.Set;
import java.util.function.Predicate;
import java.util.stream.Stream;

/** Makes screens and deeds at random. The same seed always makes the same. */
final class CaseGenerator {
    private static final int ROWS = 30;
    private static final int FEW = 4;
    private static final int MOST_ROWS_FOR_KEYS = 10;
    private static final int ROWS_OF_LONG_LIST = 20;
    /** In frames. */
    private static final int LONGEST_PAUSE = 60;

    private static final Set<Part.Kind> ONLY_FOR_KEYS = EnumSet.of(PLAIN);

    final Random random;
    private int parts;
    private Deed last;

    CaseGenerator(long seed) {
        random = new Random(seed * 0x9E3779B97F4A7C15L);  // near seeds begin alike
    }

    boolean one(int in) {
        return random.nextInt(in) == 0;
    }

    <T> T any(List<T> all) {
        return all.get(random.nextInt(all.size()));
    }

    Part.Kind anyKind(boolean holds) {
        return any(Stream.of(Part.Kind.values())
                .filter(kind -> kind.holds() == holds && !ONLY_FOR_KEYS.contains(kind)).toList());
    }

    Part control() {
        Part.Kind kind = anyKind(false);
        return new Part(++parts, kind, Set.of(), kind.usualLength(), LABEL, 0, List.of());
    }

    /** With rows, and with those parts before them. */
    Part holder(Part.Kind kind, List<Part> inside) {
        Set<Part.Trait> traits = EnumSet.noneOf(Part.Trait.class);
        Stream.of(Part.Trait.values()).filter(trait -> one(3)).forEach(traits::add);
        if (!kind.isList()) {
            traits.removeAll(List.of(
                    ANIMATED, SNAPS, REORDERS, SWIPES));
        }
        if (kind != STAGGERED) {
            traits.remove(HEADED);
        }
        if (kind != SCROLL && kind != NESTED) {
            traits.remove(WIDE);
        }
        Part.Kind rows = any(List.of(LABEL, BUTTON, CHECK, SLIDER,
                FIELD, PICKER));
        int count = kind == PAGES ? FEW : kind == DRAWER ? 2
                : kind == COLUMN ? 3 : one(4) ? 6 : ROWS;
        return new Part(++parts, kind, traits, kind.usualLength(), rows, count, inside);
    }

    /** A control or a holder, which may have others in it. */
    Part part(int depth) {
        if (depth == 0 || one(2)) {
            return control();
        }
        List<Part> inside = new ArrayList<>();
        while (one(4)) {
            inside.add(part(depth - 1));
        }
        return holder(anyKind(true), inside);
    }

    /** Some parts below each other, with or without scrolling. */
    Part page() {
        List<Part> inside = new ArrayList<>();
        for (int count = 2 + random.nextInt(3); count > 0; --count) {
            inside.add(part(2));
        }
        Part.Kind kind = any(List.of(COLUMN, SCROLL, NESTED, LIST));
        return new Part(++parts, kind, Set.of(), 0, LABEL, 0, inside);
    }

    Part page(Predicate<Part> isOfUse) {
        Part page = page();
        while (!isOfUse.test(page)) {
            page = page();
        }
        return page;
    }

    /** A page on which few parts can take the focus, often only one or two. */
    Part pageWithFewControls() {
        Part page = anyPageWithFewControls();
        while (page.all().filter(part -> part.kind().bindsRows()).flatMap(Part::all)
                .anyMatch(part -> part.kind() == DRAWER)) {  // which closes as soon as a list scrolls it away
            page = anyPageWithFewControls();
        }
        return page;
    }

    /** A page with a list of many controls, which are seldom all in view. */
    Part pageWithLongList() {
        Part list = holder(any(List.of(LIST, GRID, STAGGERED, CONTAINER)), List.of());
        Part rows = new Part(list.id(), list.kind(), list.traits(), list.length(), any(List.of(BUTTON, FIELD)),
                ROWS_OF_LONG_LIST, List.of());
        List<Part> inside = one(2) ? List.of(rows) : List.of(control(), rows);
        return new Part(++parts, COLUMN, Set.of(), 0, LABEL, 0, inside);
    }

    private Part anyPageWithFewControls() {
        List<Part> inside = new ArrayList<>();
        for (int count = 1 + random.nextInt(3); count > 0; --count) {
            inside.add(withFewControls(part(2)));
        }
        return new Part(++parts, any(List.of(COLUMN, COLUMN, SCROLL, NESTED, LIST)), Set.of(), 0, LABEL, 0, inside);
    }

    private Part withFewControls(Part part) {
        if (!part.kind().holds()) {
            return one(3) ? new Part(part.id(), PLAIN, Set.of(), part.length(), LABEL, 0, List.of()) : part;
        }
        Part.Kind rows = any(List.of(PLAIN, BUTTON, BUTTON, CHECK, FIELD, SLIDER, PICKER));
        int count = Math.min(part.count(), one(2) ? 1 + random.nextInt(2) : 1 + random.nextInt(MOST_ROWS_FOR_KEYS));
        return new Part(part.id(), part.kind(), part.traits(), part.length(), rows,
                part.kind() == DRAWER ? part.count() : count,
                part.parts().stream().map(this::withFewControls).toList());
    }

    /** To the application as a whole. */
    Deed deed(Deed.Use use) {
        return new Deed(use, 0, random.nextInt(1 << 20), Deed.REST, List.of());
    }

    /** To one of the parts on the screen. Often it is the same part, or the same deed, as before. */
    Deed deed(Part screen, List<Deed.Use> uses, int pause) {
        if (last == null || one(2)) {
            last = new Deed(any(uses), any(screen.all().toList()).id(), 0, 0, List.of());
        }
        Deed.Use use = uses.contains(last.use()) && one(3) ? last.use() : any(uses);
        last = new Deed(use, last.part(), random.nextInt(1 << 20), pause, List.of());
        return last;
    }

    /** Up to so many. After every other one only some frames pass, and not a rest. */
    List<Deed> deeds(Part screen, List<Deed.Use> uses, int most) {
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + random.nextInt(most); count > 0; --count) {
            deeds.add(deed(screen, uses, one(2) ? Deed.REST : random.nextInt(LONGEST_PAUSE)));
        }
        return deeds;
    }
}
