package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.ArrayList;
import java.util.List;
import java.util.function.IntConsumer;
import java.util.function.IntSupplier;
import java.util.function.IntUnaryOperator;
import kivo.qor.components.Component;

/** A part as it stands on the screen, with the calls that an application makes of it. */
final class Shown {
    private record Call(Deed.Use use, String name, IntUnaryOperator argument, IntConsumer act) {}

    final Part part;
    final Component component;

    private final List<Call> calls = new ArrayList<>();
    private IntSupplier place = () -> 0;

    Shown(Part part, Component component) {
        this.part = part;
        this.component = component;
        can(FOCUS, "requestFocus", seed -> 0, none -> component.requestFocus());
        can(STATE, "setVisibility", seed -> seed % 3, component::setVisibility);
        if (!part.kind().holds()) {  // which would pass it on to what it holds at the moment
            can(STATE, "setEnabled", seed -> seed % 2, on -> component.setEnabled(on == 1));
            can(ENABLE, "setEnabled", seed -> seed % 2, on -> component.setEnabled(on == 1));
        }
        can(SIZE, "setHeight", seed -> 100 + seed % 900, component::setHeight);
        again("setVisibility", () -> component.setVisibility(component.getVisibility()));
    }

    /** The argument is made of a seed, which is never negative. */
    void can(Deed.Use use, String name, IntUnaryOperator argument, IntConsumer act) {
        calls.add(new Call(use, name, argument, act));
    }

    /** The call shows another place of the part at once, and `place` returns the present one. */
    void canTurn(String name, IntUnaryOperator argument, IntConsumer act, IntSupplier place) {
        can(TURN, name, argument, act);
        this.place = place;
    }

    /** Returns the call that leads another one like this to the same place. */
    Deed turn() {
        return new Deed(TURN, part.id(), place.getAsInt(), Deed.REST, List.of());
    }

    /** Calls the setter, which changes nothing when it comes again. */
    void set(String name, Runnable setter) {
        setter.run();
        again(name, setter);
    }

    /** A call that changes nothing. */
    void again(String name, Runnable setter) {
        can(AGAIN, name, seed -> 0, none -> setter.run());
    }

    /** All calls of that use. */
    void callAll(Deed.Use use) {
        calls.stream().filter(call -> call.use == use).forEach(call -> call.act.accept(0));
    }

    /** Returns what it has called. */
    String call(Deed deed) {
        List<Call> all = calls.stream().filter(call -> call.use == deed.use()).toList();
        if (all.isEmpty()) {
            return "nothing to " + deed.use().name().toLowerCase();
        }
        Call call = all.get(deed.seed() % all.size());
        int argument = call.argument.applyAsInt(deed.seed() / all.size());
        call.act.accept(argument);
        return call.name + "(" + argument + ")";
    }
}
