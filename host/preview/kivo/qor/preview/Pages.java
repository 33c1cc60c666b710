package kivo.qor.preview;

import java.util.LinkedHashMap;
import java.util.Map;
import java.util.Set;
import java.util.function.Supplier;

/** All pages, in the order of the menu. The build reads the names from the `add` lines, and makes tests for each. */
final class Pages {
    private static final Map<String, Supplier<Page>> ALL = new LinkedHashMap<>();

    static {
        add("components", ComponentsPage::new);
        add("labels", LabelsPage::new);
        add("editing", EditingPage::new);
        add("layouts", LayoutsPage::new);
        add("controls", ControlsPage::new);
        add("pickers", PickersPage::new);
        add("animation", AnimationPage::new);
        add("tresk", TreskPage::new);
        add("typography", TypographyPage::new);
        add("scrolling", ScrollingPage::new);
        add("widgets", WidgetsPage::new);
        add("list-container", ListContainerPage::new);
        add("lists", ListsPage::new);
        add("styles", StylesPage::new);
        add("canvas", CanvasPage::new);
        add("example", ExamplePage::new);
    }

    private Pages() {}

    static Set<String> names() {
        return ALL.keySet();
    }

    static Page create(String name) {
        return ALL.get(name).get();
    }

    private static void add(String name, Supplier<Page> page) {
        ALL.put(name, page);
    }
}
