package kivo.qor.search;

import static kivo.qor.search.Deed.Use.*;

import java.util.ArrayList;
import java.util.List;

/** The keyboard focus can't get lost: keys reach on a page in use what they reach on one that is built anew. */
final class Keys implements Relation {
    private static final List<Deed.Use> BY_USER = List.of(PRESS, PRESS, PRESS, PRESS, PRESS, TAP, DRAG, WHEEL);
    private static final List<Deed.Use> BY_APPLICATION =
            List.of(FOCUS, STATE, STATE, GO, PUSH, DATA, DATA, ROW, ROW, ROW, TURN);
    private static final List<Deed.Use> OF_THE_PAGE = List.of(DIALOG, DIALOG, DIALOG, AWAY);
    private static final int LONGEST_AWAY = 10;

    @Override
    public Case any(CaseGenerator cases) {
        Part screen = cases.pageWithFewControls();
        List<Deed> deeds = new ArrayList<>();
        for (int count = 2 + cases.random.nextInt(8); count > 0; --count) {
            if (cases.one(2)) {
                deeds.add(cases.deed(screen, BY_USER, Deed.REST));
            } else {
                List<Deed.Interruption> meanwhile = new ArrayList<>();
                Deed deed = call(cases, screen);
                if (deed.use() != AWAY && cases.one(6)) {  // as while it saves
                    Deed enable = new Deed(ENABLE, Deed.FOCUSED, 1, Deed.REST, List.of());
                    meanwhile.add(new Deed.Interruption(Deed.SAME_TASK, deed));
                    meanwhile.add(new Deed.Interruption(Deed.SAME_TASK, enable));
                    deed = new Deed(ENABLE, Deed.FOCUSED, 0, Deed.REST, List.of());
                }
                while (cases.one(3)) {
                    int frame = deed.use() == AWAY ? cases.random.nextInt(LONGEST_AWAY) : Deed.SAME_TASK;
                    Deed other = call(cases, screen);
                    if (other.use() != AWAY && (deed.use() != AWAY || other.use() != DIALOG)) {
                        meanwhile.add(new Deed.Interruption(frame, other));
                    }
                }
                deeds.add(deed.amid(meanwhile));
            }
        }
        deeds.add(cases.deed(WALK));
        return new Case(screen, Deed.REST, deeds, cases.one(4) ? Manner.MIRRORED : Manner.USUAL);
    }

    private static Deed call(CaseGenerator cases, Part screen) {
        if (cases.one(3)) {
            return cases.deed(cases.any(OF_THE_PAGE));
        }
        Deed deed = cases.deed(screen, BY_APPLICATION, Deed.REST);
        return cases.one(2) ? deed.to(Deed.FOCUSED) : deed;
    }

    @Override
    public Case reference(Case other) {
        List<Deed> deeds = new ArrayList<>(other.deeds());
        int walk = deeds.stream().map(Deed::use).toList().indexOf(WALK);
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
        String anew = reference.facts.getOrDefault("keys", "");
        String now = other.facts.getOrDefault("keys", "");
        if (!now.equals(anew)) {
            lines.add("Keys reach others: " + anew + " | " + now);
        }
        return lines;
    }
}
