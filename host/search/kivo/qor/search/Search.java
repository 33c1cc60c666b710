package kivo.qor.search;

import java.io.IOException;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.HashSet;
import java.util.LinkedHashMap;
import java.util.List;
import java.util.Map;
import java.util.Set;
import java.util.TreeMap;
import kivo.qor.desktop.Screen;

/**
 * Plays the seeds of a relation: Search RELATION [FIRST [COUNT [OTHER-BUILD]]]. Of each that makes a difference it
 * tells the fewest parts and deeds, and writes both pictures; then it fails. With another build it plays each case
 * there too, in place of the relation's reference.
 */
final class Search {
    private static final Map<String, Relation> RELATIONS = new TreeMap<>();
    private static final int SEEDS = 100;
    private static final int MOST_LINES = 8;

    static {
        for (Relation relation : List.of(new Keys(), new Mirrored(), new Nested(), new Promptly(), new Repainted(),
                new Returned(), new Reused(), new Slowly(), new Together(), new Turned(), new Twins(),
                new Undisturbed())) {
            RELATIONS.put(relation.getClass().getSimpleName().toLowerCase(), relation);
        }
    }

    private final String name;
    private final Relation relation;
    private final CasePlayer player = new Player();
    private final CasePlayer referencePlayer;
    /** The seeds that are about the same, after the same kinds of deeds. Only the first of them is reported in full. */
    private final Map<String, List<Integer>> found = new LinkedHashMap<>();
    /** What the reported differences are about. Others are reported first. */
    private final Set<String> reported = new HashSet<>();

    private Search(String name) {
        this.name = name;
        relation = RELATIONS.get(name);
        referencePlayer = player;
    }

    private Search(String name, Path otherBuild) throws IOException {
        this.name = name;
        relation = new Unchanged(RELATIONS.get(name));
        referencePlayer = new OtherBuild(otherBuild);
    }

    public static void main(String[] arguments) throws IOException {
        if (arguments.length == 0 || !RELATIONS.containsKey(arguments[0])) {
            System.out.println("The relations are " + String.join(", ", RELATIONS.keySet()));
            System.exit(2);
        }
        Search search = arguments.length > 3
                ? new Search(arguments[0], Path.of(arguments[3])) : new Search(arguments[0]);
        int first = arguments.length > 1 ? Integer.parseInt(arguments[1]) : 0;
        int count = arguments.length > 2 ? Integer.parseInt(arguments[2]) : SEEDS;
        for (int seed = first; seed < first + count; ++seed) {
            Thread.currentThread().setName(search.name + " " + seed);  // for the report of a crash
            search.play(seed);
        }
        search.sumUp(count);
        System.exit(search.found.isEmpty() ? 0 : 1);
    }

    private void play(int seed) {
        Case any = relation.any(new CaseGenerator(seed));
        List<String> subjects = findSubjects(any);
        if (!subjects.isEmpty()) {
            String subject = subjects.stream().filter(reported::add).findFirst()
                    .orElse(subjects.get(subjects.size() - 1));
            report(seed, subject, Cutter.cut(any, simpler -> findSubjects(simpler).contains(subject)));
        }
    }

    private static String describeUses(List<Deed> deeds) {
        return deeds.stream().map(deed -> deed.use()
                + describeUses(deed.meanwhile().stream().map(Deed.Interruption::deed).toList())).toList().toString();
    }

    private void sumUp(int count) {
        found.values().stream().filter(alike -> alike.size() > 1).forEach(alike -> System.out.println(
                "Like " + name + " " + alike.get(0) + " are " + alike.subList(1, alike.size())));
        int all = found.values().stream().mapToInt(List::size).sum();
        System.out.println(all + " of " + count + " seeds differ");
    }

    /** Returns what the differences are about. */
    private List<String> findSubjects(Case played) {
        Snapshot reference = referencePlayer.play(relation.reference(played), new ArrayList<>());
        Snapshot other = player.play(played, new ArrayList<>());
        return reference == null || other == null ? List.of()
                : relation.differences(reference, other).stream().map(relation::subjectOf).toList();
    }

    private void report(int seed, String subject, Case least) {
        List<String> plainly = new ArrayList<>();
        List<String> otherwise = new ArrayList<>();
        Snapshot reference = referencePlayer.play(relation.reference(least), plainly);
        Snapshot other = player.play(least, otherwise);
        String screen = least.screen().describe("    ").stripTrailing();
        String where = subject.isEmpty() ? screen.replaceAll("\\d+", "") : "";
        List<Integer> alike = found.computeIfAbsent(
                subject + describeUses(least.deeds()) + where, recipe -> new ArrayList<>());
        alike.add(seed);
        if (alike.size() > 1) {
            return;
        }
        List<String> lines = new ArrayList<>(List.of("", name + " " + seed + ". On this screen", screen));
        lines.add("  this is done");
        otherwise.forEach(line -> lines.add("    " + line));
        boolean comparesBuilds = referencePlayer != player;
        if (comparesBuilds) {
            lines.add("  and is seen on the other build | on this one");
        } else if (other.faults.isEmpty()) {
            lines.add("  and makes a difference to");
            plainly.forEach(line -> lines.add("    " + line));
            lines.add("  which is right | wrong");
        } else {
            lines.add("  and is wrong");
        }
        relation.differences(reference, other).stream().limit(MOST_LINES)
                .forEach(line -> lines.add("    " + line));
        System.out.println(String.join("\n", lines));
        Screen.save(reference.picture, Path.of(name + "-" + seed + (comparesBuilds ? "-other.png" : "-right.png")));
        Screen.save(other.picture, Path.of(name + "-" + seed + (comparesBuilds ? "-this.png" : "-wrong.png")));
    }
}
