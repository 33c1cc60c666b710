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

/** Makes random screens and deeds. The same seed always makes the same ones. */
final class CaseGenerator {
    private static final int ROWS = 30;
    private static final int PAGE_COUNT = 4;
    private static final int ROWS_OF_LONG_LIST = 20;
    private static final int ROWS_OF_SPARSE_LIST = 60;
    private static final int MOST_ROWS_OF_SHELF = 10;
    private static final int MOST_SHELVES = 8;
    private static final List<Part.Kind> LISTS = List.of(LIST, LIST_CONTAINER);
    /** The longest pause after a deed that does not wait for a rest, in frames. */
    private static final int LONGEST_PAUSE = 60;

    // For the cases of the relation `keys`.
    private static final int MOST_ROWS_FOR_KEYS = 10;
    private static final Set<Part.Kind> ONLY_FOR_KEYS = EnumSet.of(PLAIN);

    final Random random;
    private int lastId;
    /** The kind of the last deed for a part; null before the first. */
    private Deed.Kind lastKind;
    /** The id of that part. */
    private int lastPart;

    CaseGenerator(long seed) {
        // The factor spreads neighbouring seeds, which would begin alike.
        random = new Random(seed * 0x9E3779B97F4A7C15L);
    }

    /** Returns true once in `times` calls on average. */
    boolean oneIn(int times) {
        return random.nextInt(times) == 0;
    }

    <T> T any(List<T> all) {
        return all.get(random.nextInt(all.size()));
    }

    Part.Kind anyKind(boolean isHolder) {
        return any(Stream.of(Part.Kind.values())
                .filter(kind -> kind.isHolder() == isHolder && !ONLY_FOR_KEYS.contains(kind)).toList());
    }

    Part control() {
        Part.Kind kind = anyKind(false);
        return new Part(++lastId, kind, Set.of(), kind.usualLength(),
                LABEL, /*rowCount=*/0, List.of());
    }

    /** Returns a holder with random traits. It has the parts of `inside`, and then rows. */
    Part holder(Part.Kind kind, List<Part> inside) {
        Set<Part.Trait> traits = EnumSet.noneOf(Part.Trait.class);
        Stream.of(Part.Trait.values()).filter(trait -> trait.isCommon() && oneIn(3)).forEach(traits::add);
        // Remove the traits that this kind of holder does not have.
        if (!kind.isListComponent()) {
            traits.removeAll(List.of(ANIMATED, SNAPS, REORDERS, SWIPES));
        }
        if (kind != STAGGERED) {
            traits.remove(HEADED);
        }
        if (kind != SCROLL && kind != NESTED_SCROLL) {
            traits.remove(WIDE);
        }
        Part.Kind rowKind = any(List.of(LABEL, BUTTON, CHECK, SLIDER, FIELD, PICKER));
        int rowCount = switch (kind) {
            case PAGES -> PAGE_COUNT;
            case DRAWER -> 2;  // its content, and what slides over it
            case COLUMN -> 3;
            default -> oneIn(4) ? 6 : ROWS;
        };
        return new Part(++lastId, kind, traits, kind.usualLength(), rowKind, rowCount, inside);
    }

    /** Returns a control, or a holder with other parts. At most `depth` holders lie in each other. */
    Part part(int depth) {
        if (depth == 0 || oneIn(2)) {
            return control();
        }
        List<Part> inside = new ArrayList<>();
        while (oneIn(4)) {
            inside.add(part(depth - 1));
        }
        return holder(anyKind(true), inside);
    }

    /** Returns a page with a few parts below each other, which may scroll. */
    Part page() {
        List<Part> inside = new ArrayList<>();
        for (int count = 2 + random.nextInt(3); count > 0; --count) {
            inside.add(part(2));
        }
        Part.Kind kind = any(List.of(COLUMN, SCROLL, NESTED_SCROLL, LIST));
        return Part.of(++lastId, kind, inside);
    }

    /** Returns a page for which `isSuitable` is true. */
    Part page(Predicate<Part> isSuitable) {
        Part page = page();
        while (!isSuitable.test(page)) {
            page = page();
        }
        return page;
    }

    /** Returns a page on which few parts can take the focus, often only one or two. */
    Part pageWithFewControls() {
        Part page = anyPageWithFewControls();
        // A drawer closes when a list scrolls it away. A column may be longer than its row in a list, and what
        // overflows the row can't be scrolled into view. So lists must not have either.
        while (page.all().filter(part -> part.kind().bindsRows()).flatMap(Part::all)
                .anyMatch(part -> part.kind() == DRAWER || part.kind() == COLUMN)) {
            page = anyPageWithFewControls();
        }
        return page;
    }

    /** Returns a page with a list of so many controls that they are seldom all in view. */
    Part pageWithLongList() {
        boolean isSparse = oneIn(2);
        Part list = list(any(List.of(LIST, GRID, STAGGERED, LIST_CONTAINER)), isSparse, any(List.of(BUTTON, FIELD)),
                isSparse ? ROWS_OF_SPARSE_LIST : ROWS_OF_LONG_LIST, List.of());
        return Part.of(++lastId, COLUMN, withNeighbour(list));
    }

    /** Returns a page with a list of lists, the shelves. In some of them, nothing can take the focus. */
    Part pageWithShelves() {
        Part.Kind shelfKind = any(LISTS);
        boolean isSparse = oneIn(2);
        List<Part> shelves = new ArrayList<>();
        for (int count = 2 + random.nextInt(MOST_SHELVES - 1); count > 0; --count) {
            Part.Kind rowKind = any(List.of(BUTTON, BUTTON, BUTTON, PLAIN));
            shelves.add(list(shelfKind, isSparse, rowKind, 1 + random.nextInt(MOST_ROWS_OF_SHELF), List.of()));
        }
        Part list = list(any(LISTS), /*isSparse=*/false, PLAIN, /*rowCount=*/random.nextInt(3), shelves);
        return Part.of(++lastId, any(List.of(COLUMN, COLUMN, SCROLL, NESTED_SCROLL, PAGES)), withNeighbour(list));
    }

    private Part list(Part.Kind kind, boolean isSparse, Part.Kind rowKind, int rowCount, List<Part> inside) {
        Part list = holder(kind, inside);
        if (isSparse) {
            list.traits().add(SPARSE);
        }
        return new Part(list.id(), list.kind(), list.traits(), list.length(), rowKind, rowCount, inside);
    }

    /** Returns the part, and sometimes a control before or after it. */
    private List<Part> withNeighbour(Part part) {
        List<Part> all = new ArrayList<>(List.of(part));
        if (oneIn(2)) {
            all.add(random.nextInt(2), control());
        }
        return all;
    }

    private Part anyPageWithFewControls() {
        List<Part> inside = new ArrayList<>();
        for (int count = 1 + random.nextInt(3); count > 0; --count) {
            inside.add(withFewControls(part(2)));
        }
        return Part.of(++lastId, any(List.of(COLUMN, COLUMN, SCROLL, NESTED_SCROLL, LIST)), inside);
    }

    /** Replaces some controls by plain texts, which take no focus, and leaves out most rows. */
    private Part withFewControls(Part part) {
        if (!part.kind().isHolder()) {
            return oneIn(3) ? new Part(part.id(), PLAIN, Set.of(), part.length(), LABEL, 0, List.of()) : part;
        }
        Part.Kind rowKind = any(List.of(PLAIN, BUTTON, BUTTON, CHECK, FIELD, SLIDER, PICKER));
        int rowCount = Math.min(part.rowCount(), 1 + random.nextInt(oneIn(2) ? 2 : MOST_ROWS_FOR_KEYS));
        // A drawer keeps both of its rows.
        return new Part(part.id(), part.kind(), part.traits(), part.length(), rowKind,
                part.kind() == DRAWER ? part.rowCount() : rowCount,
                part.parts().stream().map(this::withFewControls).toList());
    }

    /** Returns a deed that concerns the whole screen. */
    Deed deed(Deed.Kind kind) {
        return new Deed(kind, /*part=*/0, /*seed=*/random.nextInt(1 << 20), Deed.REST, List.of());
    }

    /** Returns a deed for one part of the screen. Often the part or the kind is that of the deed before. */
    Deed deed(Part screen, List<Deed.Kind> kinds, int pause) {
        if (lastKind == null || oneIn(2)) {
            lastKind = any(kinds);
            lastPart = any(screen.all().toList()).id();
        }
        boolean keepsKind = kinds.contains(lastKind) && oneIn(3);
        if (!keepsKind) {
            lastKind = any(kinds);
        }
        return new Deed(lastKind, lastPart, /*seed=*/random.nextInt(1 << 20), pause, List.of());
    }

    /**
     * Returns one to `maxCount` deeds. After about half of them the screen comes to rest. After the others only some
     * frames pass.
     */
    List<Deed> deeds(Part screen, List<Deed.Kind> kinds, int maxCount) {
        List<Deed> deeds = new ArrayList<>();
        for (int count = 1 + random.nextInt(maxCount); count > 0; --count) {
            deeds.add(deed(screen, kinds, oneIn(2) ? Deed.REST : random.nextInt(LONGEST_PAUSE)));
        }
        return deeds;
    }
}
