package kivo.qor.search;

import java.io.IOException;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.HashSet;
import java.util.LinkedHashMap;
import java.util.List;
import java.util.Map;
import java.util.Optional;
import java.util.Set;
import java.util.TreeMap;
import kivo.qor.desktop.Screen;

/**
 * Searches for cases that break a relation: Search RELATION [FIRST [COUNT [OTHER-BUILD]]]. FIRST is the first seed.
 *
 * <p>`play` makes a case from each seed, and plays it and its expected case. If they differ, it shrinks the case, and
 * `report` prints it with the differences and writes both pictures. A case is not possible if a deed of one of the two
 * can't be done. The program fails if a case differs, or if most are not possible. With OTHER-BUILD, the expected case
 * is the same case, played on that build.
 */
final class Search {
    private static final Map<String, Relation> RELATIONS = new TreeMap<>();
    private static final int DEFAULT_COUNT = 100;
    /** The most differences that are printed for a case. */
    private static final int MOST_DIFFERENCES = 8;

    static {
        for (Relation relation : List.of(new Keys(), new Mirrored(), new Nested(), new Promptly(), new Repainted(),
                new Returned(), new Reused(), new Slowly(), new Smoothly(), new Steadily(), new Together(),
                new Turned(), new Twins(), new Undisturbed(), new Unharmed())) {
            RELATIONS.put(relation.getClass().getSimpleName().toLowerCase(), relation);
        }
    }

    private final String name;
    private final Relation relation;
    private final CasePlayer player;
    /** Plays the expected cases: `player`, or the other build. */
    private final CasePlayer expectedPlayer;
    /** The seeds that differ, by the `keyOf` their cases. Only the first of each list is reported in full. */
    private final Map<String, List<Integer>> found = new LinkedHashMap<>();
    /** What the differences were about so far, such as "A key finds nothing". */
    private final Set<String> knownSubjects = new HashSet<>();
    /** The number of cases that were compared. */
    private int playedCount;

    private Search(String name) {
        this.name = name;
        relation = RELATIONS.get(name);
        player = relation.newPlayer();
        expectedPlayer = player;
    }

    private Search(String name, Path otherBuild) throws IOException {
        this.name = name;
        relation = new Unchanged(RELATIONS.get(name));
        player = relation.newPlayer();
        String searchClasses = System.getProperty("java.class.path").split(":")[0];
        expectedPlayer = new OtherProcess(searchClasses + ":" + otherBuild.resolve("host/classes"), Player.class);
    }

    public static void main(String[] arguments) throws IOException {
        if (arguments.length == 0 || !RELATIONS.containsKey(arguments[0])) {
            System.out.println("The relations are " + String.join(", ", RELATIONS.keySet()));
            System.exit(2);
        }
        Search search = arguments.length > 3
                ? new Search(arguments[0], Path.of(arguments[3])) : new Search(arguments[0]);
        int first = arguments.length > 1 ? Integer.parseInt(arguments[1]) : 0;
        int count = arguments.length > 2 ? Integer.parseInt(arguments[2]) : DEFAULT_COUNT;
        for (int seed = first; seed < first + count; ++seed) {
            Thread.currentThread().setName(search.name + " " + seed);  // for the report of a crash
            search.play(seed);
        }
        search.sumUp(count);
        boolean playedEnough = search.playedCount >= count / 2;
        System.exit(search.found.isEmpty() && playedEnough ? 0 : 1);
    }

    private void play(int seed) {
        Case randomCase = relation.randomCase(new CaseGenerator(seed));
        Optional<List<String>> compared = findSubjects(randomCase);
        playedCount += compared.isPresent() ? 1 : 0;
        List<String> subjects = compared.orElse(List.of());
        if (!subjects.isEmpty()) {
            // The first new subject, or else the last one.
            String subject = subjects.stream().filter(each -> !knownSubjects.contains(each)).findFirst()
                    .orElse(subjects.get(subjects.size() - 1));
            knownSubjects.add(subject);
            report(seed, subject, Cutter.cut(randomCase,
                    simpler -> findSubjects(simpler).orElse(List.of()).contains(subject)));
        }
    }

    private void sumUp(int count) {
        found.values().stream().filter(alike -> alike.size() > 1).forEach(alike -> System.out.println(
                "Like " + name + " " + alike.get(0) + " are " + alike.subList(1, alike.size())));
        int all = found.values().stream().mapToInt(List::size).sum();
        System.out.println(
                playedCount + " played, " + (count - playedCount) + " not possible, " + all + " differ");
    }

    /** Plays the case and its expected case. Returns the subjects of the differences, or nothing if not possible. */
    private Optional<List<String>> findSubjects(Case played) {
        Snapshot expected = expectedPlayer.play(relation.expectedCase(played), new ArrayList<>());
        Snapshot actual = player.play(played, new ArrayList<>());
        return expected == null || actual == null ? Optional.empty()
                : Optional.of(relation.differences(expected, actual).stream().map(relation::subjectOf).toList());
    }

    /**
     * Returns the key of the case in `found`. Cases are alike if the subject and the kinds of the deeds
     * are the same. Without a subject, the kinds of the parts have to be the same too.
     */
    private static String keyOf(String subject, Case shrunk) {
        String parts = subject.isEmpty() ? shrunk.screen().describe(/*indent=*/"").replaceAll("\\d+", "") : "";
        return subject + describeKinds(shrunk.deeds()) + parts;
    }

    /** Returns the kinds of the deeds, each with those of its interruptions. */
    private static String describeKinds(List<Deed> deeds) {
        return deeds.stream().map(deed -> deed.kind()
                + describeKinds(deed.interruptions().stream().map(Deed.Interruption::deed).toList()))
                .toList().toString();
    }

    /** Prints the case and saves its pictures, unless an earlier one is like it. */
    private void report(int seed, String subject, Case shrunk) {
        // 1. Play the shrunk case again, for its recipe and its pictures.
        List<String> expectedRecipe = new ArrayList<>();
        List<String> actualRecipe = new ArrayList<>();
        Snapshot expected = expectedPlayer.play(relation.expectedCase(shrunk), expectedRecipe);
        Snapshot actual = player.play(shrunk, actualRecipe);

        // 2. Leave out a case that is like an earlier one.
        List<Integer> alike = found.computeIfAbsent(keyOf(subject, shrunk), key -> new ArrayList<>());
        alike.add(seed);
        if (alike.size() > 1) {
            return;  // `sumUp` names this seed
        }

        // 3. Print the screen, what is done on it, and the differences.
        List<String> lines = new ArrayList<>(List.of("", name + " " + seed + ". On this screen",
                shrunk.screen().describe("    ").stripTrailing()));
        lines.add("  this is done");
        actualRecipe.forEach(line -> lines.add("    " + line));
        boolean comparesBuilds = expectedPlayer != player;
        if (comparesBuilds) {
            lines.add("  and is seen on the other build | on this one");
        } else if (actual.faults.isEmpty() && !relation.expectedCase(shrunk).equals(shrunk)) {
            lines.add("  and makes a difference to");
            expectedRecipe.forEach(line -> lines.add("    " + line));
            lines.add("  which is right | wrong");
        } else {
            lines.add("  and is wrong");
        }
        relation.differences(expected, actual).stream().limit(MOST_DIFFERENCES)
                .forEach(line -> lines.add("    " + line));
        System.out.println(String.join("\n", lines));

        // 4. Save what both plays have shown.
        if (actual.picture == null) {
            return;  // the process has ended
        }
        Screen.save(expected.picture, Path.of(name + "-" + seed + (comparesBuilds ? "-other.png" : "-right.png")));
        Screen.save(actual.picture, Path.of(name + "-" + seed + (comparesBuilds ? "-this.png" : "-wrong.png")));
    }
}
