package kivo.qor.search;

import java.io.Serializable;
import java.util.ArrayList;
import java.util.List;
import java.util.function.UnaryOperator;
import java.util.stream.IntStream;
import java.util.stream.Stream;

/**
 * A screen, and the deeds that are done on it one after the other.
 *
 * @param pause  how many frames pass before the first deed, or Deed.REST until the engine has nothing to do
 * @param manner how the case is played, such as from right to left
 */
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

    /** Returns all cases that are simpler in one respect. Those that lack the most deeds come first. */
    Stream<Case> simpler() {
        Stream<Case> fewerDeeds = Cutter.fewer(deeds).stream().map(this::with);
        Stream<Case> fewerInterruptions = IntStream.range(0, deeds.size()).boxed()
                .flatMap(i -> Cutter.fewer(deeds.get(i).interruptions()).stream()
                        .map(fewer -> with(i, deeds.get(i).withInterruptions(fewer))));
        // A recipe is simpler if the screen rests after a deed than if a number of frames passes.
        Stream<Case> withAnotherRest = IntStream.range(0, deeds.size())
                .filter(i -> deeds.get(i).pause() != Deed.REST)
                .mapToObj(i -> with(i, deeds.get(i).withPause(Deed.REST)));
        Stream<Case> simplerScreen = screen.simpler().stream().map(this::with);
        return Stream.of(fewerDeeds, fewerInterruptions, withAnotherRest, simplerScreen).flatMap(cases -> cases);
    }

    private Case with(int index, Deed deed) {
        List<Deed> newDeeds = new ArrayList<>(deeds);
        newDeeds.set(index, deed);
        return with(newDeeds);
    }
}
