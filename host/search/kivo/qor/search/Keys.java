package kivo.qor.search;

import static kivo.qor.search.Deed.Kind.*;

import java.util.ArrayList;
import java.util.List;
import java.util.Set;
import java.util.TreeSet;
import java.util.stream.Stream;

/** The keyboard focus can't get lost: keys reach on a page in use what they reach on one that is built anew. */
final class Keys implements Relation {
    /** A kind that is repeated is picked more often. */
    private static final List<Deed.Kind> BY_USER = List.of(PRESS, PRESS, PRESS, PRESS, PRESS, TAP, DRAG, WHEEL, WHEEL);
    private static final List<Deed.Kind> BY_APPLICATION =
            List.of(FOCUS, STATE, GO, PUSH, CHANGE_ROWS, REBIND_ROWS, REBIND_ROWS, REBIND_ROWS, TURN);
    /** How many kinds of calls a case has: so few that calls of the same kind often follow each other. */
    private static final int KINDS_OF_CALLS = 3;
    /** The kinds of calls in a case with a long list. */
    private static final List<Deed.Kind> WITH_LONG_LIST = List.of(GO, PUSH, PUSH, REBIND_ROWS);
    /** Calls come within this many frames after the page was left. */
    private static final int FRAMES_WITH_CALLS = 10;

    @Override
    public Case randomCase(CaseGenerator cases) {
        // 1. Choose the screen, and the kinds of calls that the application makes.
        boolean hasLongList = cases.oneIn(4);
        boolean hasShelves = !hasLongList && cases.oneIn(3);
        Part screen;
        do {
            screen = hasLongList ? cases.pageWithLongList()
                    : hasShelves ? cases.pageWithShelves() : cases.pageWithFewControls();
        } while (hasDrawerOnPage(screen));
        List<Deed.Kind> callKinds = hasLongList ? WITH_LONG_LIST
                : Stream.generate(() -> cases.any(BY_APPLICATION)).limit(KINDS_OF_CALLS).toList();
        boolean hasList = hasLongList || hasShelves;
        Part target = hasList ? findList(screen) : screen;

        // 2. Mix input of the user, calls of the application, and dialogs that open and close.
        List<Deed> deeds = new ArrayList<>();
        int openDialogs = 0;
        for (int count = 2 + cases.random.nextInt(8); count > 0; --count) {
            int deedsPerDialogCall = openDialogs > 0 ? 3 : hasLongList ? 4 : 6;
            if (cases.oneIn(deedsPerDialogCall)) {
                boolean opens = openDialogs == 0 || cases.oneIn(4);
                openDialogs += opens ? 1 : -1;
                deeds.add(inOneTask(cases, target, callKinds, cases.deed(opens ? OPEN : CLOSE)));
            } else if (hasLongList && cases.oneIn(4)) {
                deeds.add(cases.deed(PRESS_WHILE_DISABLED));
            } else if (cases.oneIn(2)) {
                Deed deed = cases.deed(target, BY_USER, Deed.REST);
                // The data of a list may change after a key, before the next frame.
                deeds.add(!hasList || cases.oneIn(2) ? deed : deed.withInterruptions(List.of(
                        new Deed.Interruption(/*frame=*/0, cases.deed(target, List.of(CHANGE_ROWS), Deed.REST)))));
            } else {
                deeds.add(anyCalls(cases, target, callKinds));
            }
        }
        deeds.add(cases.deed(WALK));  // collects all that Tab and Shift+Tab reach
        return new Case(screen, Deed.REST, deeds, cases.oneIn(4) ? Manner.MIRRORED : Manner.USUAL);
    }

    /** Returns the list on the page, with at most two shelves: the calls need those that have been built already. */
    private static Part findList(Part page) {
        Part list = page.parts().stream().filter(part -> part.kind().bindsRows()).findFirst().orElseThrow();
        return list.with(list.parts().stream().limit(2).toList());
    }

    /**
     * Returns whether a page slider has a drawer in it. Such screens are left out: a slider that
     * turns its pages for a key builds them anew, with their drawers closed.
     */
    private static boolean hasDrawerOnPage(Part screen) {
        return screen.all().filter(part -> part.kind() == Part.Kind.PAGES).flatMap(Part::all)
                .anyMatch(part -> part.kind() == Part.Kind.DRAWER);
    }

    /** Returns what an application does in one task, or while its page is not shown. */
    private static Deed anyCalls(CaseGenerator cases, Part screen, List<Deed.Kind> kinds) {
        if (cases.oneIn(8)) {
            // The page is left for a while, and the calls come during the frames after that. The engine restores
            // the focus.
            List<Deed.Interruption> interruptions = new ArrayList<>();
            while (cases.oneIn(2)) {
                int frame = cases.random.nextInt(FRAMES_WITH_CALLS);
                interruptions.add(new Deed.Interruption(frame, anyCall(cases, screen, kinds)));
            }
            return cases.deed(LEAVE_FOCUS_TO_ENGINE).withInterruptions(interruptions);
        }
        return inOneTask(cases, screen, kinds, anyCall(cases, screen, kinds));
    }

    /**
     * Returns the call with what else happens in the same task: sometimes further calls follow, and sometimes the
     * control in use is disabled before all calls and enabled after them.
     */
    private static Deed inOneTask(CaseGenerator cases, Part screen, List<Deed.Kind> kinds, Deed call) {
        List<Deed> task = new ArrayList<>(List.of(call));
        while (cases.oneIn(4)) {
            task.add(anyCall(cases, screen, kinds));
        }
        if (cases.oneIn(6)) {
            // The seed 0 disables the control, and 1 enables it.
            task.add(0, new Deed(ENABLE, Deed.FOCUSED, /*seed=*/0, Deed.REST, List.of()));
            task.add(new Deed(ENABLE, Deed.FOCUSED, /*seed=*/1, Deed.REST, List.of()));
        }
        return task.get(0).withInterruptions(task.stream().skip(1)
                .map(other -> new Deed.Interruption(Deed.SAME_TASK, other)).toList());
    }

    /** Returns any call. Half of them concern the part with the focus, where most faults are. */
    private static Deed anyCall(CaseGenerator cases, Part screen, List<Deed.Kind> kinds) {
        Deed deed = cases.deed(screen, kinds, Deed.REST);
        return cases.oneIn(2) ? deed.withPart(Deed.FOCUSED) : deed;
    }

    @Override
    public Case expectedCase(Case tested) {
        List<Deed> deeds = new ArrayList<>(tested.deeds());
        int walk = deeds.stream().map(Deed::kind).toList().indexOf(WALK);
        // RESUME builds the screen anew before the walk. A simplified case may have no walk.
        if (walk >= 0) {
            deeds.add(walk, new Deed(RESUME, /*part=*/0, /*seed=*/0, Deed.REST, List.of()));
        }
        return tested.with(deeds);
    }

    @Override
    public String subjectOf(String difference) {
        return difference.split(":")[0];
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        List<String> lines = new ArrayList<>(actual.faults);
        Set<String> onlyExpected = new TreeSet<>(expected.reached);
        onlyExpected.removeAll(actual.reached);
        Set<String> onlyActual = new TreeSet<>(actual.reached);
        onlyActual.removeAll(expected.reached);
        if (!onlyExpected.isEmpty() || !onlyActual.isEmpty()) {
            // What is right stands before the bar, as in `Snapshot.differencesTo`.
            lines.add("Keys reach others: also " + onlyExpected + " | also " + onlyActual);
        }
        return lines;
    }
}
