package kivo.qor.search;

import java.util.ArrayList;
import java.util.List;

/**
 * A case of another relation looks the same on two builds of the engine, in each frame: a change of the engine leaves
 * it as it was. So the expected case is the same, and `Search` plays it on the other build.
 */
record Unchanged(Relation relation) implements Relation {
    @Override
    public Case randomCase(CaseGenerator cases) {
        return relation.randomCase(cases);
    }

    @Override
    public Case expectedCase(Case tested) {
        return tested;
    }

    @Override
    public List<String> differences(Snapshot expected, Snapshot actual) {
        // A different end comes last, so that the search rather cuts a case down to that.
        List<String> lines = new ArrayList<>(expected.findOtherMove(actual).stream().toList());
        lines.addAll(expected.differencesTo(actual));
        return lines;
    }

    @Override
    public String subjectOf(String difference) {
        return difference.startsWith(Snapshot.MOVE) ? "a move" : "the end";
    }
}
