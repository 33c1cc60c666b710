package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayList;
import java.util.List;
import java.util.Set;
import java.util.TreeSet;
import java.util.stream.Stream;

/** The keyboard focus can't get lost: keys reach on a page in use what they reach on one that is built anew. */
final class Keys implements Relation {
    private static final List<Deed.Kind> BY_USER = List.of(PRESS, PRESS, PRESS, PRESS, PRESS, TAP, DRAG, WHEEL, WHEEL);
    private static final List<Deed.Kind> BY_APPLICATION =
            List.of(FOCUS, STATE, GO, PUSH, DATA, ROW, ROW, ROW, TURN);
    /** Each case has only some kinds of calls, so that the same ones often meet. */
    private static final int KINDS_OF_CALLS = 3;
    private static final List<Deed.Kind> WITH_LONG_LIST = List.of(GO, PUSH, PUSH, ROW);
    private static final int LONGEST_AWAY = 10;

    @Override
    public Case randomCase(CaseGenerator cases) {
        boolean scrolls = cases.oneIn(4);
        Part screen;
        do {
            screen = scrolls ? cases.pageWithLongList() : cases.pageWithFewControls();
        } while (hasDrawerOnPage(screen));
        List<Deed> deeds = new ArrayList<>();
        List<Deed.Kind> kinds = scrolls ? WITH_LONG_LIST
                : Stream.generate(() -> cases.any(BY_APPLICATION)).limit(KINDS_OF_CALLS).toList();
        Part used = scrolls ? screen.parts().get(screen.parts().size() - 1) : screen;
        int dialogs = 0;
        for (int count = 2 + cases.random.nextInt(8); count > 0; --count) {
            if (cases.oneIn(dialogs > 0 ? 3 : scrolls ? 4 : 6)) {
                boolean opens = dialogs == 0 || cases.oneIn(4);
                dialogs += opens ? 1 : -1;
                deeds.add(amidCalls(cases, used, kinds, cases.deed(opens ? OPEN : CLOSE)));
            } else if (cases.oneIn(2)) {
                deeds.add(cases.deed(used, BY_USER, Deed.REST));
            } else {
                deeds.add(calls(cases, used, kinds));
            }
        }
        deeds.add(cases.deed(WALK));
        return new Case(screen, Deed.REST, deeds, cases.oneIn(4) ? Manner.MIRRORED : Manner.USUAL);
    }

    /** A slider that turns its pages for a key builds them anew, with their drawers closed. */
    private static boolean hasDrawerOnPage(Part screen) {
        return screen.all().filter(part -> part.kind() == Part.Kind.PAGES).flatMap(Part::all)
                .anyMatch(part -> part.kind() == Part.Kind.DRAWER);
    }

    /** What an application does in one task, or while its page is not shown. */
    private static Deed calls(CaseGenerator cases, Part screen, List<Deed.Kind> kinds) {
        if (cases.oneIn(8)) {
            List<Deed.Interruption> meanwhile = new ArrayList<>();
            while (cases.oneIn(2)) {
                meanwhile.add(new Deed.Interruption(cases.random.nextInt(LONGEST_AWAY), call(cases, screen, kinds)));
            }
            return cases.deed(LEAVE_FOCUS_TO_ENGINE).amid(meanwhile);
        }
        return amidCalls(cases, screen, kinds, call(cases, screen, kinds));
    }

    /** In the same task, others may come after the call. Or the control in use is disabled until it ends. */
    private static Deed amidCalls(CaseGenerator cases, Part screen, List<Deed.Kind> kinds, Deed call) {
        List<Deed> task = new ArrayList<>(List.of(call));
        while (cases.oneIn(4)) {
            task.add(call(cases, screen, kinds));
        }
        if (cases.oneIn(6)) {
            task.add(0, new Deed(ENABLE, Deed.FOCUSED, 0, Deed.REST, List.of()));
            task.add(new Deed(ENABLE, Deed.FOCUSED, 1, Deed.REST, List.of()));
        }
        return task.get(0).amid(task.stream().skip(1)
                .map(other -> new Deed.Interruption(Deed.SAME_TASK, other)).toList());
    }

    /** Mostly what has the focus changes: there the faults are. */
    private static Deed call(CaseGenerator cases, Part screen, List<Deed.Kind> kinds) {
        Deed deed = cases.deed(screen, kinds, Deed.REST);
        return cases.oneIn(2) ? deed.to(Deed.FOCUSED) : deed;
    }

    @Override
    public Case expectedCase(Case other) {
        List<Deed> deeds = new ArrayList<>(other.deeds());
        int walk = deeds.stream().map(Deed::kind).toList().indexOf(WALK);
        if (walk >= 0) {
            deeds.add(walk, new Deed(RESUME, 0, 0, Deed.REST, List.of()));
        }
        return other.with(deeds);
    }

    @Override
    public String subjectOf(String difference) {
        return difference.split(":")[0];
    }

    @Override
    public List<String> differences(Snapshot reference, Snapshot other) {
        List<String> lines = new ArrayList<>(other.faults);
        Set<String> onlyAnew = new TreeSet<>(reference.reached);
        onlyAnew.removeAll(other.reached);
        Set<String> onlyNow = new TreeSet<>(other.reached);
        onlyNow.removeAll(reference.reached);
        if (!onlyAnew.isEmpty() || !onlyNow.isEmpty()) {
            lines.add("Keys reach others: also " + onlyAnew + " | also " + onlyNow);
        }
        return lines;
    }
}
