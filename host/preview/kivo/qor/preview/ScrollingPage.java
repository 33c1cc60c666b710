package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_CONTENT;
import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Drawing.*;
import static kivo.qor.preview.Kit.*;

import java.util.List;
import kivo.qor.animation.AnimatorProperty;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.NestedScrollCoordinator;
import kivo.qor.components.NestedScrollView;
import kivo.qor.components.PageFlipper;
import kivo.qor.components.PageSlider;
import kivo.qor.components.PageSliderIndicator;
import kivo.qor.components.PageSliderProvider;
import kivo.qor.components.ScrollView;
import kivo.qor.components.SlideDrawer;
import kivo.qor.components.StackLayout;
import kivo.qor.components.TabList;
import kivo.qor.components.Text;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.PixelMapElement;
import kivo.qor.components.element.VectorElement;
import kivo.qor.desktop.Key;
import kivo.qor.preview.Script.Spot;
import kivo.qor.render.Canvas;
import kivo.qor.render.Path;

/**
 * Shows a page slider with tabs and dots. Its pages are an article, a list with a collapsing header, and a flipper with
 * pictures. A drawer lists them too.
 */
final class ScrollingPage implements Page {
    private record Picture(String name, int sky, int hills) {}

    private static final String[] TABS = {"Article", "Stages", "Pictures"};
    private static final int[] COLORS = {VIOLET, PINK, AMBER, TEAL};
    private static final int DOTS_HEIGHT = 24;
    private static final int SLIDER_HEIGHT = BOTTOM - DOTS_HEIGHT - BELOW_TABS;
    private static final int INSET = 18;
    private static final int BANNER_HEIGHT = 200;
    private static final int COLLAPSED_HEIGHT = 56;
    private static final int DRAWER_WIDTH = 240;
    /** How far an arrow key scrolls, in vp. */
    private static final int KEY_SCROLL = 120;
    private static final int FLIP_MS = 3000;
    private static final int SETTLE_MS = 1000;

    /** Each heading, and after it its paragraph. */
    private static final String[] ARTICLE = {
        "Over the hills", "We left the valley before the bakers had lit their ovens. The path climbed"
                + " through beeches, then through pines, and then through nothing at all but wind.",
        "The ridge", "By noon the ridge lay ahead like the back of a sleeping animal. On either side"
                + " the land fell away in folds, each a little paler than the one before it.",
        "The hut", "Someone had left dry wood by the stove and a note that asked us to do the same."
                + " We ate what we had carried and watched the light go out of the west.",
        "The lake", "It was smaller than the map had promised, and far colder. We swam all the"
                + " same, and lay on the warm stones until our teeth stood still.",
        "The way down", "Going down is harder than it looks. The knees complain, the stones roll, and"
                + " the village stays the same size for hours, until all at once you are in it."};
    private static final String[] STAGES = {"Mill Bridge", "Beech Wood", "Shepherd's Well",
        "Windy Gap", "The Ridge", "Old Hut", "Cold Lake", "Scree Slope", "Goat Meadow", "Chapel",
        "Vineyards", "Market Square"};
    private static final Picture[] PICTURES = {new Picture("Morning", AMBER, PINK),
        new Picture("Noon", TEAL, INK), new Picture("Night", INK, VIOLET)};

    private final SlideDrawer drawer = new SlideDrawer();
    private final Component menuButton = showing(rounded(20, WHITE));
    private final PageSlider slider = new PageSlider();
    private final PageSliderIndicator dots = new PageSliderIndicator();
    private final Text header = boldLabel("Twelve stages", WHITE, 20);
    private final PageFlipper flipper = new PageFlipper();
    /** The drawer's entries, one for each tab. */
    private final Text[] entries = new Text[TABS.length];
    private TabList tabs;

    @Override
    public ComponentContainer build() {
        ComponentContainer page = page("Scrolling", "Swipe, scroll, and open the drawer");
        addMenuButton(page);
        addTabs(page);
        addSlider(page, List.of(article(), stages(), pictures()));
        addDrawer(page);
        return drawer;
    }

    @Override
    public void stop() {
        flipper.stopFlipping();
    }

    // Slider, tabs and drawer. --------------------------------------------------------------------

    private void addSlider(ComponentContainer page, List<Component> pages) {
        ComponentContainer card = card(page, "", MARGIN, BELOW_TABS, FULL_WIDTH, SLIDER_HEIGHT);
        place(card, slider, 0, 0, FULL_WIDTH, SLIDER_HEIGHT).setProvider(new PageSliderProvider() {
            @Override
            public int getCount() {
                return pages.size();
            }

            @Override
            public Component createPage(int position) {
                return pages.get(position);
            }
        });
        place(page, dots, MARGIN, BOTTOM - DOTS_HEIGHT + 4, FULL_WIDTH, DOTS_HEIGHT);
        dots.setItems(dot(8, WHITE), dot(22, VIOLET), vp(6));
        dots.setPageSlider(slider);
    }

    private static Element dot(int width, int color) {
        Element dot = rounded(4, color);
        dot.setBounds(0, 0, vp(width), vp(8));
        return dot;
    }

    private void addTabs(ComponentContainer page) {
        tabs = tabBar(page);
        for (String name : TABS) {
            tabs.addTab(name);
        }
        tabs.selectTab(0);
        tabs.setSelectionHandler((position, previous) -> slider.setCurrentPage(position, true));
        slider.setPageChangedListener(position -> {
            tabs.selectTab(position);
            if (position == TABS.length - 1) {
                flipper.startFlipping(FLIP_MS);
            } else {
                flipper.stopFlipping();
            }
        });
    }

    private void addMenuButton(ComponentContainer page) {
        VectorElement lines = new VectorElement(24, 24, vp(24), vp(24));
        lines.addPath("M7.5 8.5h9M7.5 12h9M7.5 15.5h9", 0, VIOLET, 1.2f);
        place(page, menuButton, MARGIN + FULL_WIDTH - 40, 38, 40, 40).setForeground(lines);
        menuButton.setClickedListener(self -> {
            drawer.openSmoothly();
            // The button gets the focus back when the drawer closes, because it has the focus here.
            page.setFocusBlocked(true);
            entries[0].requestFocus();
        });
    }

    private void addDrawer(ComponentContainer page) {
        ComponentContainer panel = new ComponentContainer();
        panel.setBackground(rounded(0, INK));
        place(panel, boldLabel("Contents", WHITE, 24), 24, 40, DRAWER_WIDTH - 48, 36);
        for (int i = 0; i < TABS.length; ++i) {
            int position = i;
            place(panel, tile(COLORS[i]), 24, TOP + 52 * i + 10, 24, 24);
            entries[i] = place(panel, label(TABS[i], WHITE, 15), 12, TOP + 52 * i, DRAWER_WIDTH - 24, 44);
            entries[i].setPadding(vp(50), 0, 0, 0);
            Keys.addContrastBorder(entries[i], 10);
            entries[i].setClickedListener(self -> {
                tabs.selectTab(position);
                drawer.closeSmoothly();
            });
        }
        drawer.setSlideListener(new SlideDrawer.SlideListener() {
            @Override
            public void onOpened(int direction) {
                page.setFocusBlocked(true);  // a finger may have opened it
            }

            @Override
            public void onClosed(int direction) {
                page.setFocusBlocked(false);
            }
        });
        drawer.addComponent(page, new SlideDrawer.LayoutConfig(MATCH_PARENT, MATCH_PARENT));
        drawer.addComponent(panel,
                new SlideDrawer.LayoutConfig(vp(DRAWER_WIDTH), MATCH_PARENT).direction(SlideDrawer.START));
    }

    // The slider's pages. -------------------------------------------------------------------------

    private static DirectionalLayout.LayoutConfig lineConfig(int height, int above, int below) {
        return new DirectionalLayout.LayoutConfig(MATCH_PARENT, height)
                .margins(vp(INSET), vp(above), vp(INSET), vp(below));
    }

    private static DirectionalLayout addColumn(ScrollView view) {
        DirectionalLayout column = new DirectionalLayout();
        column.setPadding(0, 0, 0, vp(INSET));
        view.addComponent(column, new StackLayout.LayoutConfig(MATCH_PARENT, MATCH_CONTENT));
        return column;
    }

    private static void scrollByKeys(ScrollView view) {
        Keys.roundFocusBorder(view, RADIUS);
        Keys.stepWithArrows(view, Key.UP, Key.DOWN, step -> view.smoothScrollBy(0, step * vp(KEY_SCROLL)));
    }

    private static Component article() {
        ScrollView view = new ScrollView();
        view.setReboundEffect(true);
        view.setAxisYScrollBarEnabled(true);
        view.setScrollbarThickness(vp(4));
        view.setScrollbarRadius(vp(2));
        view.setScrollbarColor(VIOLET);
        view.setScrollbarBackgroundColor(0);
        scrollByKeys(view);
        DirectionalLayout column = addColumn(view);
        column.addComponent(showing(new PixelMapElement(Landscape.picture(vp(FULL_WIDTH), vp(BANNER_HEIGHT)))),
                new DirectionalLayout.LayoutConfig(MATCH_PARENT, vp(BANNER_HEIGHT)));
        for (int i = 0; i < ARTICLE.length; i += 2) {
            column.addComponent(boldLabel(ARTICLE[i], INK, 17), lineConfig(MATCH_CONTENT, INSET, 6));
            Text paragraph = label(ARTICLE[i + 1], MUTED, 13);
            paragraph.setMultipleLine(true);
            paragraph.setLineSpacing(0, 1.25f);
            column.addComponent(paragraph, lineConfig(MATCH_CONTENT, 0, 0));
        }
        return view;
    }

    private Component stages() {
        NestedScrollView view = new NestedScrollView();
        scrollByKeys(view);
        DirectionalLayout column = addColumn(view);
        for (int i = 0; i < STAGES.length; ++i) {
            ComponentContainer row = new ComponentContainer();
            Text number = place(row, boldLabel("" + (i + 1), WHITE, 14), 0, 0, 40, 40);
            number.setBackground(rounded(8, COLORS[i % COLORS.length]));
            number.setTextAlignment(Text.ALIGN_CENTER);
            place(row, label(STAGES[i], INK, 14), 54, 0, 200, 40);
            column.addComponent(row, lineConfig(vp(40), 14, 0));
        }
        header.setBackground(rounded(0, VIOLET));
        header.setTextAlignment(Text.ALIGN_CENTER);
        header.setMinHeight(vp(COLLAPSED_HEIGHT));
        NestedScrollCoordinator coordinator = new NestedScrollCoordinator();
        coordinator.addComponent(header, new DirectionalLayout.LayoutConfig(MATCH_PARENT, vp(BANNER_HEIGHT)));
        coordinator.addComponent(view, new DirectionalLayout.LayoutConfig(MATCH_PARENT, MATCH_PARENT));
        return coordinator;
    }

    private Component pictures() {
        for (Picture picture : PICTURES) {
            Component frame = showing(rounded(0, picture.sky));
            draw(frame, canvas -> paint(canvas, picture));
            flipper.addComponent(frame, new StackLayout.LayoutConfig(vp(FULL_WIDTH), vp(SLIDER_HEIGHT)));
        }
        flipper.setAnimations(new AnimatorProperty().moveFromY(vp(SLIDER_HEIGHT)).moveToY(0),
                new AnimatorProperty().moveToY(-vp(SLIDER_HEIGHT)));
        flipper.setClickedListener(self -> flipper.showNext());
        Keys.addContrastBorder(flipper, RADIUS);
        return flipper;
    }

    private static void paint(Canvas canvas, Picture picture) {
        canvas.drawCircle(230, 190, 44, fill(DAWN));
        Path hills = polyline(
                0, 400, 90, 290, 170, 390, 240, 330, FULL_WIDTH, 420, FULL_WIDTH, SLIDER_HEIGHT, 0, SLIDER_HEIGHT);
        canvas.drawPath(hills, fill(picture.hills));
        canvas.drawText(picture.name, 24, SLIDER_HEIGHT - 52, bold(letters(WHITE, 24)));
        canvas.drawText("Tap for the next picture", 24, SLIDER_HEIGHT - 30, letters(WHITE, 12));
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    public void play(Script script) {
        // No text reaches this point. It is white unless a picture or the header covers it.
        Spot top = script.pixelIn(slider, 8, 20);
        Spot middle = script.center(slider);
        // Each part begins where the one before it ends.
        playArticle(script, top, middle);
        playStages(script, top, middle);
        playPictures(script, top, middle);
        playDrawer(script, top, middle);
        playDrawerByKeys(script);
    }

    private void playArticle(Script script, Spot top, Spot middle) {
        script.press(middle);
        script.moveTo(middle.plus(0, 120));
        script.expectPixel("the article is pulled beyond its start", top, WHITE);
        script.release();
        script.tick(SETTLE_MS);
        script.expectOtherPixel("it springs back", top, WHITE);
        script.fling(middle.plus(0, 150), middle.plus(0, -150));
        script.tick(3 * SETTLE_MS);
        script.expectPixel("a fling carries the picture away", top, WHITE);
    }

    private void playStages(Script script, Spot top, Spot middle) {
        script.fling(middle.plus(120, 0), middle.plus(-120, 0));
        script.tick(SETTLE_MS);
        script.expectPixel("a swipe shows the header", top.plus(0, 100), VIOLET);
        script.expectPixel("the dot follows", script.center(dots).plus(8, 0), VIOLET);
        script.expectPixel("and the tab", script.center(tabs).plus(0, TAB_HEIGHT / 2f - 1), VIOLET);
        script.drag(middle.plus(0, 250), middle);
        script.tick(SETTLE_MS);
        script.expectPixel("the header collapses", top.plus(0, COLLAPSED_HEIGHT), WHITE);
        script.expectPixel("to a bar", top, VIOLET);
    }

    private void playPictures(Script script, Spot top, Spot middle) {
        script.tap(script.center(tabs).plus(100, 0));
        script.tick(SETTLE_MS);
        script.expectPixel("a tab turns to the pictures", top, PICTURES[0].sky);
        script.tap(middle);
        script.tick(SETTLE_MS);
        script.expectPixel("a tap flips", top, PICTURES[1].sky);
        script.tick(FLIP_MS - SETTLE_MS);
        script.expectPixel("and so does the timer", top, PICTURES[2].sky);
    }

    private void playDrawer(Script script, Spot top, Spot middle) {
        Spot edge = script.pixelAt(8, 400);
        script.tap(menuButton);
        script.tick(SETTLE_MS);
        script.expectPixel("the drawer has come in", edge, INK);
        script.tap(entries[0]);
        script.tick(2 * SETTLE_MS);
        script.expectOtherPixel("its entry closes it", edge, INK);
        script.expect("and turns to the article", () -> slider.getCurrentPage() == 0);
        script.fling(middle.plus(0, -150), middle.plus(0, 150));
        script.tick(3 * SETTLE_MS);
        script.expectOtherPixel("which is flung back to its picture", top, WHITE);
    }

    private void playDrawerByKeys(Script script) {
        script.key(Key.TAB);  // ends touch mode, in which the button can't take the focus
        script.ask(menuButton::requestFocus);
        script.key(Key.ENTER);
        script.tick(SETTLE_MS);
        script.key(Key.RIGHT);
        script.expect("no arrow leaves the open drawer", entries[0]::isFocused);
        script.key(Key.TAB);
        script.key(Key.TAB);
        script.expect("Tab reaches the last entry", entries[2]::isFocused);
        script.key(Key.TAB);
        script.expect("and begins again", entries[0]::isFocused);
        script.key(Key.ENTER);
        script.tick(2 * SETTLE_MS);
        script.expect("the menu has the focus again", menuButton::isFocused);
    }
}
