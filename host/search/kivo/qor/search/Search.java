package kivo.qor.search;

import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.Map;
import java.util.TreeMap;
import kivo.qor.desktop.Screen;

/**
 * Plays the seeds of a relation: Search RELATION [FIRST [COUNT]]. Of each that makes a difference it
 * tells the fewest parts and deeds, and writes both pictures; then it fails.
 */
final class Search {
    private static final Map<String, Relation> RELATIONS = new TreeMap<>();
    private static final int SEEDS = 100;
    private static final int MOST_LINES = 8;

    static {
        for (Relation relation : List.of(new Mirrored(), new Nested(), new Promptly(), new Repainted(),
                new Returned(), new Reused(), new Slowly(), new Together(), new Turned(), new Twins(),
                new Undisturbed())) {
            RELATIONS.put(relation.getClass().getSimpleName().toLowerCase(), relation);
        }
    }

    private final String name;
    private final Relation relation;
    private final Player player = new Player();

    private Search(String name) {
        this.name = name;
        relation = RELATIONS.get(name);
    }

    public static void main(String[] arguments) {
        if (arguments.length == 0 || !RELATIONS.containsKey(arguments[0])) {
            System.out.println("The relations are " + String.join(", ", RELATIONS.keySet()));
            System.exit(2);
        }
        Search search = new Search(arguments[0]);
        int first = arguments.length > 1 ? Integer.parseInt(arguments[1]) : 0;
        int count = arguments.length > 2 ? Integer.parseInt(arguments[2]) : SEEDS;
        int found = 0;
        for (int seed = first; seed < first + count; ++seed) {
            Thread.currentThread().setName(search.name + " " + seed);  // for the report of a crash
            found += search.findsDifference(seed) ? 1 : 0;
        }
        System.out.println(found + " of " + count + " seeds differ");
        System.exit(found == 0 ? 0 : 1);
    }

    private boolean findsDifference(int seed) {
        Case any = relation.any(new CaseGenerator(seed));
        if (!differs(any)) {
            return false;
        }
        report(seed, Cutter.cut(any, this::differs));
        return true;
    }

    private boolean differs(Case played) {
        Snapshot reference = player.play(relation.reference(played), new ArrayList<>());
        Snapshot other = player.play(played, new ArrayList<>());
        return reference != null && other != null && !relation.differences(reference, other).isEmpty();
    }

    private void report(int seed, Case least) {
        List<String> plainly = new ArrayList<>();
        List<String> otherwise = new ArrayList<>();
        Snapshot reference = player.play(relation.reference(least), plainly);
        Snapshot other = player.play(least, otherwise);
        List<String> lines = new ArrayList<>(List.of("", name + " " + seed + ". On this screen"));
        lines.add(least.screen().describe("    ").stripTrailing());
        lines.add("  this is done");
        otherwise.forEach(line -> lines.add("    " + line));
        lines.add("  and makes a difference to");
        plainly.forEach(line -> lines.add("    " + line));
        lines.add("  which is right | wrong");
        relation.differences(reference, other).stream().limit(MOST_LINES)
                .forEach(line -> lines.add("    " + line));
        System.out.println(String.join("\n", lines));
        Screen.save(reference.picture, Path.of(name + "-" + seed + "-right.png"));
        Screen.save(other.picture, Path.of(name + "-" + seed + "-wrong.png"));
    }
}
