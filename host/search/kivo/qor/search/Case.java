package kivo.qor.search;

import java.io.Serializable;
import java.util.ArrayList;
import java.util.List;
import java.util.function.UnaryOperator;
import java.util.stream.Stream;

/** A screen and what happens on it, after so many frames or a rest. */
record Case(Part screen, int pause, List<Deed> deeds, Manner manner) implements Serializable {
    Case(Part screen, int pause, List<Deed> deeds) {
        this(screen, pause, deeds, Manner.USUAL);
    }

    Case with(Part otherScreen) {
        return new Case(otherScreen, pause, deeds, manner);
    }

    Case with(List<Deed> otherDeeds) {
        return new Case(screen, pause, otherDeeds, manner);
    }

    Case in(Manner otherManner) {
        return new Case(screen, pause, deeds, otherManner);
    }

    Case withEach(UnaryOperator<Deed> change) {
        return with(deeds.stream().map(change).toList());
    }

    /** All that are simpler in one point, the simplest first. */
    Stream<Case> simpler() {
        Stream<Case> fewerDeeds = Cutter.fewer(deeds).stream().map(this::with);
        Stream<Case> fewerMeanwhile = Stream.iterate(0, i -> i < deeds.size(), i -> i + 1)
                .flatMap(i -> Cutter.fewer(deeds.get(i).meanwhile()).stream()
                        .map(fewer -> with(i, deeds.get(i).amid(fewer))));
        Stream<Case> rested = Stream.iterate(0, i -> i < deeds.size(), i -> i + 1)
                .filter(i -> deeds.get(i).pause() != Deed.REST)
                .map(i -> with(i, deeds.get(i).then(Deed.REST)));
        Stream<Case> simplerScreen =
                Stream.of(screen).flatMap(all -> all.simpler().stream()).map(this::with);
        return Stream.of(fewerDeeds, fewerMeanwhile, rested, simplerScreen).flatMap(all -> all);
    }

    private Case with(int at, Deed deed) {
        List<Deed> others = new ArrayList<>(deeds);
        others.set(at, deed);
        return with(others);
    }
}
