package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import java.util.List;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.TabList;

/** Shows six uses of a ListComponent in tabs. Each keeps its state while another one is shown. */
final class ListsPage implements Page {
    private final RowsDemo rows = new RowsDemo();
    private final List<ListDemo> demos = List.of(rows, new GridDemo(), new StaggeredDemo(),
            new CardsDemo(), new PackingDemo(), new AlbumsDemo());
    private final ComponentContainer page = page("Lists", "Any number of items, a handful of components");
    private final TabList bar = tabBar(page);
    private final List<TabList.Tab> tabs = demos.stream().map(demo -> bar.addTab(demo.name)).toList();
    private final ComponentContainer[] cards = new ComponentContainer[demos.size()];

    @Override
    public ComponentContainer build() {
        bar.setSelectionHandler((position, previous) -> switchTo(position));
        showView(0);
        return page;
    }

    @Override
    public int viewCount() {
        return demos.size();
    }

    @Override
    public void showView(int view) {
        bar.selectTab(view);
    }

    /** Shows the card of this tab, and hides the others. The card is made when it is shown for the first time. */
    private void switchTo(int position) {
        if (cards[position] == null) {
            ListDemo demo = demos.get(position);
            cards[position] = card(page, demo.heading, MARGIN, BELOW_TABS, FULL_WIDTH, ListDemo.HEIGHT);
            demo.build(cards[position]);
        }
        for (int i = 0; i < cards.length; ++i) {
            if (cards[i] != null) {
                cards[i].setVisibility(i == position ? Component.VISIBLE : Component.HIDDEN);
            }
        }
    }

    @Override
    public void prepareForPicture(Script script) {
        script.tap(tabs.get(2));  // the wall of pictures
        script.tick(ListDemo.SETTLE_MS);
    }

    @Override
    public void play(Script script) {
        for (int i = 0; i < demos.size(); ++i) {
            script.tap(tabs.get(i));
            script.tick(ListDemo.SETTLE_MS);
            demos.get(i).play(script);
        }
        script.tap(tabs.get(0));
        rows.expectEnd(script, "a view comes back as it was left");
    }

    @Override
    public void expectAtRest(Script script) {
        demos.get(script.ask(bar::getSelectedTabPosition)).expectAtRest(script);
    }
}
