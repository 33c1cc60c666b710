package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.components.DependentLayout.Rule.*;
import static kivo.qor.preview.Drawing.*;
import static kivo.qor.preview.Kit.*;

import java.util.Arrays;
import kivo.qor.components.AdaptiveBoxLayout;
import kivo.qor.components.Alignment;
import kivo.qor.components.ChildConfig;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DependentLayout;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.DragInfo;
import kivo.qor.components.FlexLayout;
import kivo.qor.components.StackLayout;
import kivo.qor.components.TableLayout;
import kivo.qor.components.TableLayout.CellAlignment;
import kivo.qor.components.TableLayout.Spec;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.flex.WrappingRow;
import kivo.qor.desktop.Key;
import kivo.qor.preview.Script.Spot;

/** Shows a panel of tiles for each layout. A handle changes the width of all panels, and the bar their direction. */
final class LayoutsPage implements Page {
    private static final int[] COLORS = {VIOLET, PINK, AMBER, TEAL};

    private static final int BAR_HEIGHT = 34;
    private static final int PANEL_GAP = 8;
    private static final int PANEL_HEIGHT = 95;
    private static final int HANDLE_WIDTH = 20;
    private static final int WIDEST = FULL_WIDTH - HANDLE_WIDTH;
    private static final int NARROWEST = 220;
    /** By how much an arrow key changes the width, in vp. */
    private static final int STEP = 11;

    // A panel has space for two lines of tiles. Each tile has a margin around it.
    private static final int TILE_MARGIN = 2;
    private static final int TILE_SIZE = 28;
    private static final int TALL_TILE_SIZE = 2 * TILE_SIZE + 2 * TILE_MARGIN;
    private static final int TILES_TOP = 25;

    // Where the script looks for the last tile of a full line, while the panels are at their widest and narrowest.
    private static final int WIDE_END = WIDEST - 22;
    private static final int NARROW_END = NARROWEST - 22;

    private final ComponentContainer page =
            page("Layouts", "Drag the handle. Tap a tile to hide it, its panel to undo");
    private final Component bar = showing(rounded(BAR_HEIGHT / 2f, INK));
    private final DirectionalLayout body = new DirectionalLayout(DirectionalLayout.HORIZONTAL);
    private final DirectionalLayout panels = new DirectionalLayout();
    private final Component handle = new Component();

    private final DirectionalLayout directional =
            new DirectionalLayout(DirectionalLayout.HORIZONTAL);
    private final DependentLayout dependent = new DependentLayout();
    private final StackLayout stack = new StackLayout();
    private final TableLayout table = new TableLayout();
    private final AdaptiveBoxLayout boxes = new AdaptiveBoxLayout();
    private final FlexLayout flex = new FlexLayout(new WrappingRow(vp(2 * TILE_MARGIN)));
    private boolean rightToLeft;

    @Override
    public ComponentContainer build() {
        addBar();
        // The body reaches beyond the panels, so that their shadows are not cut off.
        int top = TOP + BAR_HEIGHT;
        place(page, body, 0, top, FULL_WIDTH + 2 * MARGIN, BOTTOM + MARGIN - top);
        body.addComponent(panels,
                new DirectionalLayout.LayoutConfig(vp(WIDEST + 2 * MARGIN), MATCH_PARENT));
        addHandle();

        addDirectional();
        addDependent();
        addStack();
        addTable();
        addBoxes();
        addFlex();
        return page;
    }

    private void addBar() {
        place(page, bar, MARGIN, TOP, FULL_WIDTH, BAR_HEIGHT);
        Keys.addContrastBorder(bar, BAR_HEIGHT / 2f);
        draw(bar, canvas -> canvas.drawText(
                rightToLeft ? "\u2190  Right to left" : "Left to right  \u2192",
                FULL_WIDTH / 2f, 21.5f, centered(bold(letters(WHITE, 12)))));
        bar.setClickedListener(self -> {
            rightToLeft = !rightToLeft;
            body.setRightToLeft(rightToLeft);
            bar.invalidate();
        });
    }

    private void addHandle() {
        // The handle is beside the panels, over the margin that they have for their shadows, and in the middle of their
        // height.
        body.addComponent(handle, new DirectionalLayout.LayoutConfig(vp(HANDLE_WIDTH + 2), vp(120))
                .marginsRelative(-vp(MARGIN - 1), 0, 0, vp(MARGIN - PANEL_GAP))
                .align(Alignment.VERTICAL_CENTER));
        draw(handle, canvas -> canvas.drawPath(polyline(11, 34, 11, 86), stroke(fill(INK), 7)));
        handle.setDraggedListener(Component.DRAG_HORIZONTAL, new Component.DraggedListener() {
            private float startX;
            private int startWidth;

            /** Returns the x on the screen of a place on the handle, which moves with the finger. */
            private float xOf(float[] local) {
                return handle.getLocationOnScreen()[0] + local[0];
            }

            @Override
            public void onDragDown(Component self, DragInfo info) {
                startX = xOf(info.downPoint().position);
                startWidth = directional.getWidth();
            }

            @Override
            public void onDragUpdate(Component self, DragInfo info) {
                resizePanels(startWidth, Math.round(xOf(info.updatePoint().position) - startX));
            }
        });
        Keys.stepWithArrows(handle, Key.LEFT, Key.RIGHT, step -> resizePanels(directional.getWidth(), step * vp(STEP)));
    }

    /** Resizes the panels for a handle that has moved to the right by `distance` since they had `startWidth`. */
    private void resizePanels(int startWidth, int distance) {
        int wanted = startWidth + (rightToLeft ? -distance : distance);
        int allowed = Math.max(vp(NARROWEST), Math.min(wanted, vp(WIDEST)));
        panels.setSize(allowed + vp(2 * MARGIN), MATCH_PARENT);
    }

    /** Adds the layout as a card. A tap on the card shows its hidden tiles again. */
    private void addPanel(ComponentContainer layout, String title, int tileMargin) {
        int sidePadding = vp(PADDING - tileMargin);
        layout.setPadding(sidePadding, vp(TILES_TOP - tileMargin), sidePadding,
                vp(PANEL_HEIGHT - TILES_TOP - TALL_TILE_SIZE - tileMargin));
        layout.setBackground(new ShapeElement(WHITE));
        raise(layout, 3);
        layout.setFocusedBeforeChildren(true);
        draw(layout, canvas -> at(canvas, 0, -2, () -> heading(canvas, title, MUTED)));
        layout.setClickedListener(self -> {
            for (int i = 0; layout.getComponentAt(i) != null; ++i) {
                layout.getComponentAt(i).setVisibility(Component.VISIBLE);
            }
        });
        panels.addComponent(layout, new DirectionalLayout.LayoutConfig(MATCH_PARENT, vp(PANEL_HEIGHT))
                .margins(vp(MARGIN), vp(PANEL_GAP), vp(MARGIN), 0));
    }

    /** Makes a tile that hides when it is tapped. The colours take turns. */
    private static Component hidingTile(int index) {
        Component tile = tile(COLORS[index % COLORS.length]);
        tile.setClickedListener(self -> {
            Keys.moveFocusOff(self);
            self.setVisibility(Component.HIDDEN);
        });
        return tile;
    }

    /** Adds a panel with a tile for each config. The ids of the tiles count from 1. */
    private void addPanelWithTiles(ComponentContainer layout, String title, ChildConfig<?>... tiles) {
        addPanel(layout, title, TILE_MARGIN);
        for (int i = 0; i < tiles.length; ++i) {
            Component tile = hidingTile(i);
            tile.setId(i + 1);
            layout.addComponent(tile, tiles[i].margins(vp(TILE_MARGIN)));
        }
    }

    private void addDirectional() {
        addPanelWithTiles(directional, "DIRECTIONAL",
                new DirectionalLayout.LayoutConfig(vp(TALL_TILE_SIZE), MATCH_PARENT),
                new DirectionalLayout.LayoutConfig(0, vp(TILE_SIZE)).weight(1),
                new DirectionalLayout.LayoutConfig(0, vp(TILE_SIZE)).weight(2).align(Alignment.CENTER),
                new DirectionalLayout.LayoutConfig(0, vp(TILE_SIZE)).weight(1).align(Alignment.BOTTOM));
    }

    private void addDependent() {
        addPanelWithTiles(dependent, "DEPENDENT",
                new DependentLayout.LayoutConfig(vp(TALL_TILE_SIZE), vp(TALL_TILE_SIZE))
                        .rule(ALIGN_PARENT_START),
                new DependentLayout.LayoutConfig(MATCH_PARENT, vp(TILE_SIZE))
                        .rule(END_OF, 1).rule(START_OF, 3),
                new DependentLayout.LayoutConfig(vp(TILE_SIZE), vp(TILE_SIZE)).rule(ALIGN_PARENT_END),
                new DependentLayout.LayoutConfig(vp(96), vp(TILE_SIZE)).rule(END_OF, 1).rule(BELOW, 2));
    }

    private void addStack() {
        addPanelWithTiles(stack, "STACK", new StackLayout.LayoutConfig(MATCH_PARENT, MATCH_PARENT));
        int[] alignments = {Alignment.UNSET, Alignment.CENTER, Alignment.END | Alignment.BOTTOM};
        for (int i = 0; i < alignments.length; ++i) {
            stack.addComponent(hidingTile(i + 1), new StackLayout.LayoutConfig(vp(56), vp(TILE_SIZE))
                    .align(alignments[i]).margins(vp(8)));
        }
    }

    private void addTable() {
        table.setColumnCount(4);
        addPanelWithTiles(table, "TABLE",
                new TableLayout.LayoutConfig(vp(TALL_TILE_SIZE), 0)
                        .row(Spec.span(2).align(CellAlignment.FILL)),
                cell(2), cell(1), cell(1), cell(1), cell(1));
    }

    private static TableLayout.LayoutConfig cell(int columns) {
        return new TableLayout.LayoutConfig(0, vp(TILE_SIZE)).column(Spec.span(columns).weight(columns));
    }

    private void addBoxes() {
        boxes.addAdaptiveRule(0, vp(250), 3);
        boxes.addAdaptiveRule(vp(250), vp(FULL_WIDTH), 4);
        ChildConfig<?>[] tiles = new ChildConfig<?>[6];
        Arrays.fill(tiles, new AdaptiveBoxLayout.LayoutConfig(MATCH_PARENT, vp(TILE_SIZE)));
        addPanelWithTiles(boxes, "ADAPTIVE BOX", tiles);
    }

    private void addFlex() {
        addPanel(flex, "FLEX", /*tileMargin=*/0);
        int[] widths = {64, 40, 72, 48, 44, 36, 56};
        for (int i = 0; i < widths.length; ++i) {
            place(flex, hidingTile(i), 0, 0, widths[i], TILE_SIZE);
        }
    }

    /** Returns the pixel x vp from the left edge of the panel, in the middle of line 0 or 1 of its tiles. */
    private static Spot pixelIn(Script script, Component panel, float x, int line) {
        return script.pixelIn(panel, x, TILES_TOP + TILE_SIZE / 2f + line * (TILE_SIZE + 2 * TILE_MARGIN));
    }

    @Override
    public void play(Script script) {
        expectWidePanels(script);
        Spot grip = script.center(handle);
        script.drag(grip, grip.plus(-120, 0));  // further than the panels can shrink
        expectNarrowPanels(script);
        playHiding(script);
        playRightToLeft(script);
    }

    private void expectWidePanels(Script script) {
        script.expectPixel("weights fill the row", pixelIn(script, directional, WIDE_END, 1), TEAL);
        script.expectPixel("a tile is tied to the end", pixelIn(script, dependent, WIDE_END, 0), AMBER);
        script.expectPixel("a tile is in the middle of the stack", script.pixelIn(stack, WIDEST / 2f, 55), AMBER);
        script.expectPixel("a tile spans two rows", pixelIn(script, table, 20, 1), VIOLET);
        script.expectPixel("the fifth box begins a row", pixelIn(script, boxes, 20, 1), VIOLET);
        script.expectPixel("the sixth item wraps", pixelIn(script, flex, 20, 1), PINK);
    }

    private void expectNarrowPanels(Script script) {
        script.tickUntilPixel("the row has shrunk",
                pixelIn(script, directional, NARROW_END, 1), TEAL);
        script.expectOtherPixel("the row ends with its panel",
                pixelIn(script, directional, NARROWEST + 10, 1), TEAL);
        script.expectPixel("the tile at the end has moved",
                pixelIn(script, dependent, NARROW_END, 0), AMBER);
        script.expectPixel("the tile in the middle has moved too", script.pixelIn(stack, NARROWEST / 2f, 55), AMBER);
        script.expectPixel("the columns have shrunk", pixelIn(script, table, NARROW_END, 0), AMBER);
        script.expectPixel("the fourth box begins a row", pixelIn(script, boxes, 20, 1), TEAL);
        script.expectPixel("the fourth item wraps", pixelIn(script, flex, 20, 1), TEAL);
    }

    private void playHiding(Script script) {
        for (Component panel : new Component[] {directional, flex}) {
            Spot first = pixelIn(script, panel, 20, 0);
            script.tap(first);
            script.tickUntilPixel("the next tile takes the place of a hidden one", first, PINK);
            script.tap(script.pixelIn(panel, 150, 10));
            script.tickUntilPixel("a tap on the panel brings it back", first, VIOLET);
        }
    }

    private void playRightToLeft(Script script) {
        // Here and at the end, `pixelAt` counts from the corner of the screen: `pixelIn` would follow the panel.
        script.tap(bar);
        script.tickUntilPixel("the panels are on the right",
                script.pixelAt(MARGIN + FULL_WIDTH - 20, TOP + BAR_HEIGHT + PANEL_GAP + 40), VIOLET);
        for (Component panel : new Component[] {dependent, table, flex}) {
            script.expectPixel("the first tile is on the right",
                    pixelIn(script, panel, NARROW_END, 0), VIOLET);
        }
        script.expectPixel("the stack starts on the right", pixelIn(script, stack, 190, 0), PINK);
        Spot grip = script.center(handle);
        script.drag(grip, grip.plus(-120, 0));
        script.tickUntilPixel("the panels grow to the left",
                script.pixelAt(MARGIN + HANDLE_WIDTH + 22, TOP + BAR_HEIGHT + PANEL_GAP + 71), TEAL);
    }
}
