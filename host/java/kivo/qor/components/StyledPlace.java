package kivo.qor.components;

import java.util.EnumMap;
import java.util.EnumSet;
import java.util.Locale;
import java.util.Map;
import java.util.Set;
import kivo.qor.components.DependentLayout.Rule;
import kivo.qor.styles.Style;

/**
 * What styles say of a component's place in a layout. Each kind of LayoutConfig reads its own part:
 * the same style may serve in several layouts, and be applied before the component is in one.
 */
final class StyledPlace {
    /** Takes the place of a sibling's id in a rule that refers to the layout. */
    private static final int LAYOUT = -1;
    /** The rules that refer to the layout. All others refer to a sibling, their anchor. */
    private static final Set<Rule> RULES_WITHOUT_ANCHOR =
            EnumSet.range(Rule.ALIGN_PARENT_TOP, Rule.CENTER_IN_PARENT);

    static {
        RULES_WITHOUT_ANCHOR.addAll(EnumSet.range(Rule.ALIGN_PARENT_START, Rule.ALIGN_PARENT_END));
    }

    /** Null while no style has set it. */
    Integer alignment;
    /** Null while no style has set it. */
    Float weight;
    /** For each rule that a style has set: the id of its anchor, LAYOUT, or 0 to remove the rule. */
    final Map<Rule, Integer> anchors = new EnumMap<>(Rule.class);

    /** Returns a copy of `earlier`, which may be null, with the values of the style. Null if the style has none. */
    static StyledPlace merge(StyledPlace earlier, Style style) {
        StyledPlace place = new StyledPlace();
        if (earlier != null) {
            place.alignment = earlier.alignment;
            place.weight = earlier.weight;
            place.anchors.putAll(earlier.anchors);
        }
        return place.readStyle(style) ? place : null;
    }

    /** Takes the values that the style has, and returns whether it has any. */
    private boolean readStyle(Style style) {
        // `|` and not `||`, because each call takes another property.
        boolean any = style.takeInt("layout_alignment", value -> alignment = value)
                | style.takeDouble("weight", value -> weight = (float) value);
        for (Rule rule : Rule.values()) {
            String name = rule.name().toLowerCase(Locale.ROOT);
            any |= RULES_WITHOUT_ANCHOR.contains(rule)
                    ? style.takeBoolean(name, on -> anchors.put(rule, on ? LAYOUT : 0))
                    : style.takeInt(name, id -> anchors.put(rule, id));
        }
        return any;
    }
}
