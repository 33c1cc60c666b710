package kivo.qor.bench;

import java.util.ArrayList;
import java.util.List;
import java.util.stream.Collectors;

/**
 * The largest result that a benchmark accepts from a measurement. Other programs on the machine make most results
 * larger, and hardly any smaller. So a benchmark measures again while a goal is missed, and the smallest result counts.
 */
public final class Goal {
    /** The limit of a measurement without a goal. */
    public static final double NONE = Double.POSITIVE_INFINITY;

    private static final int MARGIN_PERCENT = 10;
    private static final int MAX_RUNS = 3;

    private final String name;
    private final double limit;
    private final List<Double> results = new ArrayList<>();

    /** `name` says what is measured, and in which unit. */
    public Goal(String name, double limit) {
        this.name = name;
        this.limit = limit;
    }

    public void add(double result) {
        results.add(result);
    }

    /** Runs `measurement`, which adds a result to each goal. Runs it up to three times, until all goals are met. */
    public static void measure(List<Goal> goals, Runnable measurement) {
        int runs = 0;
        do {
            measurement.run();
        } while (++runs < MAX_RUNS && !areMet(goals));
    }

    /** Prints a line for each goal, with the results of all runs. Returns whether all goals are met. */
    public static boolean report(List<Goal> goals) {
        System.out.printf("The best run counts. It may exceed the goal by %d percent, for noise.%n", MARGIN_PERCENT);
        goals.forEach(System.out::println);
        return areMet(goals);
    }

    private static boolean areMet(List<Goal> goals) {
        return goals.stream().allMatch(Goal::isMet);
    }

    private boolean isMet() {
        return limit == NONE
                || results.stream().anyMatch(result -> result <= limit * (100 + MARGIN_PERCENT) / 100);
    }

    @Override
    public String toString() {
        String all = results.stream().map(result -> String.format("%.3g", result)).collect(Collectors.joining(" "));
        String goal = limit == NONE ? "no goal" : String.format("goal %.3g, %s", limit, isMet() ? "met" : "MISSED");
        return String.format("%-60s %-16s %s", name, results.isEmpty() ? "-" : all, goal);
    }
}
