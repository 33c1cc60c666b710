package kivo.qor.search;

import java.io.Serializable;
import java.util.ArrayList;
import java.util.EnumSet;
import java.util.List;
import java.util.Set;
import java.util.StringJoiner;
import java.util.stream.Stream;

/**
 * A part of a screen as plain data, so that it can be left out, stand elsewhere, and be built in more
 * than one way. A holder has `count` rows with a control of the kind `rows` in each, after its parts.
 *
 * @param length along the holder that it stands in, in pixels; 0 for all of it
 */
record Part(int id, Kind kind, Set<Trait> traits, int length, Kind rows, int count, List<Part> parts)
        implements Serializable {
    enum Kind {
        COLUMN, SCROLL, NESTED, PAGES, DRAWER, LIST, GRID, STAGGERED, CONTAINER,
        /** Which has nothing that would lie elsewhere when it is turned. */
        BOX,
        LABEL, BUTTON, CHECK, SWITCH, SLIDER, RATING, FIELD, NOTE, PROSE, SEARCH, PICKER, DATE, TABS,
        /** A text that takes no focus. */
        PLAIN;

        boolean holds() {
            return compareTo(BOX) < 0;
        }

        boolean isList() {
            return this == LIST || this == GRID || this == STAGGERED;
        }

        /** Whether it shows its rows by itself, as they come into view. */
        boolean bindsRows() {
            return isList() || this == CONTAINER;
        }

        int usualLength() {
            boolean isTall = this == NOTE || this == PROSE || this == PICKER || this == DATE;
            return holds() ? 700 : isTall ? 400 : 130;
        }
    }

    enum Trait {
        SIDEWAYS, REBOUND, ANIMATED,
        /** Comes to rest with a row at its edge. */
        SNAPS,
        /** Its rows are dragged after a long press. */
        REORDERS,
        /** Its rows are swiped away. */
        SWIPES,
        /** Its rows are as long as their texts. */
        LOOSE,
        /** Its first row takes all lanes. */
        HEADED,
        /** Its content is wider than the screen. */
        WIDE
    }

    boolean is(Trait trait) {
        return traits.contains(trait);
    }

    Part with(List<Part> otherParts) {
        return new Part(id, kind, traits, length, rows, count, otherParts);
    }

    /** As long as the holder that it stands in. */
    Part whole() {
        return new Part(id, kind, traits, 0, rows, count, parts);
    }

    /** Returns this part and all in it. */
    Stream<Part> all() {
        return Stream.concat(Stream.of(this), parts.stream().flatMap(Part::all));
    }

    /** All that are simpler in one point. */
    List<Part> simpler() {
        List<Part> simpler = new ArrayList<>();
        Cutter.fewer(parts).forEach(fewer -> simpler.add(with(fewer)));
        for (int i = 0; i < parts.size(); ++i) {
            for (Part part : parts.get(i).simpler()) {
                List<Part> others = new ArrayList<>(parts);
                others.set(i, part);
                simpler.add(with(others));
            }
        }
        for (Trait trait : traits) {
            Set<Trait> fewer = EnumSet.copyOf(traits);
            fewer.remove(trait);
            simpler.add(new Part(id, kind, fewer, length, rows, count, parts));
        }
        if (count > 0 && rows.compareTo(Kind.LABEL) > 0) {
            simpler.add(new Part(id, kind, traits, length, Kind.LABEL, count, parts));
        }
        return simpler;
    }

    String name() {
        return kind.name().toLowerCase() + " " + id;
    }

    /** A line for each part. */
    String describe(String indent) {
        StringJoiner line = new StringJoiner(", ", indent, "\n");
        line.add(name());
        traits.forEach(trait -> line.add(trait.name().toLowerCase()));
        if (count > 0) {
            line.add(count + " rows with a " + rows.name().toLowerCase());
        }
        StringBuilder lines = new StringBuilder(line.toString());
        parts.forEach(part -> lines.append(part.describe(indent + "  ")));
        return lines.toString();
    }
}
