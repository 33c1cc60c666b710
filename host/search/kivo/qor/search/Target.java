package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayList;
import java.util.List;
import java.util.function.IntConsumer;
import java.util.function.IntSupplier;
import java.util.function.IntUnaryOperator;
import kivo.qor.components.Component;

/**
 * The component of a part, with the calls that the application can make for it. The kind and the seed of a deed pick
 * one of these calls. `Stage` has one more target for the calls that concern the whole application.
 */
final class Target {
    private record Call(Deed.Kind kind, String name, IntUnaryOperator argument, IntConsumer act) {}

    final Part part;
    final Component component;

    private final List<Call> calls = new ArrayList<>();
    /** Returns the argument of the turn call for the page, row or drawer state that is shown now. */
    private IntSupplier presentPlace = () -> 0;

    Target(Part part, Component component) {
        this.part = part;
        this.component = component;
        addCall(FOCUS, "requestFocus", seed -> 0, none -> component.requestFocus());
        // A deed of the kind STATE may also hide the component. ENABLE only enables or disables it.
        addCall(STATE, "setVisibility", seed -> seed % 3, component::setVisibility);
        if (!part.kind().isHolder()) {  // a holder would pass it on only to the rows that it has now
            addCall(STATE, "setEnabled", seed -> seed % 2, on -> component.setEnabled(on == 1));
            addCall(ENABLE, "setEnabled", seed -> seed % 2, on -> component.setEnabled(on == 1));
        }
        addCall(SIZE, "setHeight", seed -> 100 + seed % 900, component::setHeight);
        addRepeatableCall("setVisibility", () -> component.setVisibility(component.getVisibility()));
    }

    /** Adds a call. `argument` makes its argument from a seed, which is never negative. */
    void addCall(Deed.Kind kind, String name, IntUnaryOperator argument, IntConsumer act) {
        calls.add(new Call(kind, name, argument, act));
    }

    /**
     * Adds a call that shows another page or row, or opens or closes a drawer. `presentPlace` returns the argument for
     * what is shown now.
     *
     * <p>`turnToPresentPlace` uses that value as a seed. So `argument` must return it unchanged, and a part can
     * have only one such call.
     */
    void addTurnCall(String name, IntUnaryOperator argument, IntConsumer act, IntSupplier presentPlace) {
        addCall(TURN, name, argument, act);
        this.presentPlace = presentPlace;
    }

    /** Returns the deed that brings this part on a new stage to the page, row or drawer state that it shows here. */
    Deed turnToPresentPlace() {
        return new Deed(TURN, part.id(), /*seed=*/presentPlace.getAsInt(), Deed.REST, /*interruptions=*/List.of());
    }

    /** Calls the setter, and adds it to the calls that change nothing. */
    void set(String name, Runnable setter) {
        setter.run();
        addRepeatableCall(name, setter);
    }

    /** Adds a call that changes nothing, because the part has this value already. */
    void addRepeatableCall(String name, Runnable setter) {
        addCall(AGAIN, name, seed -> 0, none -> setter.run());
    }

    /** Makes all calls of this kind, with the argument 0. */
    void callAll(Deed.Kind kind) {
        calls.stream().filter(call -> call.kind == kind).forEach(call -> call.act.accept(0));
    }

    /** Makes the call that the deed picks, and returns its description. */
    String call(Deed deed) {
        List<Call> all = calls.stream().filter(call -> call.kind == deed.kind()).toList();
        if (all.isEmpty()) {
            return "nothing to " + deed.kind().name().toLowerCase();
        }
        Call call = all.get(deed.seed() % all.size());
        int argument = call.argument.applyAsInt(deed.seed() / all.size());
        call.act.accept(argument);
        return call.name + "(" + argument + ")";
    }
}
