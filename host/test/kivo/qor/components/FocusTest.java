package kivo.qor.components;

import static kivo.qor.components.Component.MATCH_PARENT;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.Collections;
import java.util.HashSet;
import java.util.List;
import java.util.Set;
import java.util.function.Consumer;
import java.util.function.IntFunction;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.components.listcomponent.Provider;
import kivo.qor.desktop.Hand;
import kivo.qor.desktop.Key;
import org.junit.Before;
import org.junit.Test;

/** Uses an application with keys alone. */
public class FocusTest {
    private static final int ROW = 50;  // the height of each component
    private static final Hand hand = new Hand(300, 400, /*scale=*/1);

    /** A provider of buttons, one for each name. */
    private static final class Rows extends Provider<ComponentOwner> {
        final List<String> names = new ArrayList<>();

        @Override
        public int getItemNumber() {
            return names.size();
        }

        @Override
        protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
            Button row = new Button();
            row.setLayoutConfig(new ListComponent.ListLayoutConfig(MATCH_PARENT, ROW));
            return new ComponentOwner(row);
        }

        @Override
        protected void onBindComponentOwner(ComponentOwner owner, int position) {
            ((Button) owner.getComponent()).setText(names.get(position));
        }
    }

    private final List<String> clicks = new ArrayList<>();
    private StackLayout window;
    private DirectionalLayout page;
    private DirectionalLayout dialog;

    @Before
    public void showPage() {
        hand.screen.show(() -> {
            window = new StackLayout();
            page = new DirectionalLayout();
            window.addComponent(page, new StackLayout.LayoutConfig(MATCH_PARENT, MATCH_PARENT));
            return window;
        });
        hand.rest();
    }

    private void inOneTask(Runnable task) {
        hand.screen.ask(() -> {
            task.run();
            return null;
        });
    }

    /** Lets time pass until nothing moves. A text cursor blinks for ever, so there is a limit. */
    private void rest() {
        hand.rest(1500);
    }

    private <T extends Component> T add(ComponentContainer to, T component) {
        component.setSize(MATCH_PARENT, ROW);
        to.addComponent(component);
        return component;
    }

    private Button addButton(ComponentContainer to, String name) {
        Button button = add(to, new Button());
        button.setText(name);
        button.setClickedListener(self -> clicks.add(name));
        return button;
    }

    /** Adds a field with the text "abcdef" and gives it the focus. Later changes of its focus are recorded. */
    private TextField addFocusedField(List<Boolean> focusChanges) {
        TextField field = hand.screen.ask(() -> add(page, new TextField()));
        inOneTask(() -> field.setText("abcdef"));
        rest();
        press(Key.TAB);
        inOneTask(() -> field.setFocusChangedListener((self, focused) -> focusChanges.add(focused)));
        return field;
    }

    private void openDialog() {
        page.setFocusBlocked(true);
        dialog = new DirectionalLayout();
        addButton(dialog, "OK");
        window.addComponent(dialog, new StackLayout.LayoutConfig(200, ROW));
    }

    private void closeDialog() {
        page.setFocusBlocked(false);
        window.removeComponent(dialog);
    }

    /** Presses the key, and returns the text of the component that has the focus then. */
    private String press(Key key) {
        hand.key(key);
        rest();
        return getFocused();
    }

    /** Presses Tab until the component with this text has the focus. */
    private void tabTo(String text) {
        for (int i = 0; i < 5 && !text.equals(getFocused()); ++i) {
            press(Key.TAB);
        }
        assertEquals(text, getFocused());
    }

    /** Returns the text of the component with the focus, or null. */
    private String getFocused() {
        return hand.screen.ask(() -> window.findFocus() instanceof Text text ? text.getText() : null);
    }

    /** Fills the page with a list of three rows. */
    private Rows showList() {
        Rows rows = new Rows();
        rows.names.addAll(List.of("a", "b", "c"));
        inOneTask(() -> {
            ListComponent list = new ListComponent();
            list.setListLayoutManager(new ListLinearLayoutManager());
            list.setProvider(rows);
            page.addComponent(list, new DirectionalLayout.LayoutConfig(MATCH_PARENT, MATCH_PARENT));
        });
        rest();
        return rows;
    }

    /** Changes the list while a dialog covers it, and checks which row has the focus after that. Before, it was "b". */
    private void assertFocusAfterDialog(String expected, Consumer<Rows> change) {
        Rows rows = showList();
        // The dialog closes in the task after the change, or when the change has been shown.
        for (boolean showsChangeFirst : new boolean[] {false, true}) {
            inOneTask(() -> {  // the second dialog covers the same list, with its first rows again
                rows.names.clear();
                rows.names.addAll(List.of("a", "b", "c"));
                rows.notifyDataChanged();
                page.clearFocus();
            });
            rest();
            tabTo("b");

            inOneTask(this::openDialog);
            rest();
            assertEquals("OK", press(Key.TAB));

            inOneTask(() -> change.accept(rows));
            if (showsChangeFirst) {
                rest();
            }
            inOneTask(this::closeDialog);
            rest();

            assertEquals(expected, getFocused());
        }
    }

    @Test
    public void closedDialogReturnsTheFocusToItsRow() {
        assertFocusAfterDialog("b", rows -> {});
    }

    @Test
    public void closedDialogReturnsTheFocusToAChangedRow() {
        assertFocusAfterDialog("B", rows -> {
            rows.names.set(1, "B");
            rows.notifyItemChanged(1);
        });
    }

    @Test
    public void closedDialogPassesTheFocusOfARemovedRowToTheNext() {
        assertFocusAfterDialog("c", rows -> {
            rows.names.remove(1);
            rows.notifyItemRemoved(1);
        });
    }

    @Test
    public void closedDialogReturnsTheFocusToARowThatHasMovedDown() {
        assertFocusAfterDialog("b", rows -> {
            rows.names.add(0, "new");
            rows.notifyItemInserted(0);
        });
    }

    @Test
    public void returningPagePassesTheFocusOfARemovedRowToTheNext() {
        Rows rows = showList();
        tabTo("b");
        Component focused = hand.screen.ask(window::findFocus);

        inOneTask(() -> window.removeComponent(page));
        rest();
        inOneTask(() -> {
            rows.names.remove("b");
            rows.notifyItemRemoved(1);
            window.addComponent(page, new StackLayout.LayoutConfig(MATCH_PARENT, MATCH_PARENT));
            focused.requestFocus();
        });
        rest();
        assertEquals("c", getFocused());
    }

    @Test
    public void enterClicksNothingUnderADialogOpenedByAClick() {
        inOneTask(() -> {
            Button save = addButton(page, "Save");
            save.setClickedListener(self -> {
                clicks.add("Save");
                save.setEnabled(false);
                openDialog();
                save.setEnabled(true);  // must not bring the focus back under the dialog
            });
        });
        rest();
        assertEquals("Save", press(Key.TAB));

        press(Key.ENTER);
        press(Key.ENTER);

        // The second Enter has not clicked the button under the dialog.
        assertEquals(List.of("Save"), clicks);
        assertEquals("OK", press(Key.TAB));

        inOneTask(this::closeDialog);
        rest();
        assertEquals("Save", getFocused());
    }

    @Test
    public void formEnabledAgainInTheSameTaskKeepsItsFocusAndSelection() {
        List<Boolean> focusChanges = new ArrayList<>();
        TextField field = addFocusedField(focusChanges);

        inOneTask(() -> {
            field.setSelection(1, 3);
            page.setEnabled(false);
            page.setEnabled(true);
        });
        rest();
        press(Key.BACKSPACE);
        // The key has deleted the selection, "bc".
        assertEquals("adef", hand.screen.ask(field::getText));
        assertEquals(List.of(), focusChanges);
    }

    @Test
    public void formEnabledAgainAfterAFrameGetsTheFocusBack() {
        List<Boolean> focusChanges = new ArrayList<>();
        addFocusedField(focusChanges);

        inOneTask(() -> page.setEnabled(false));
        rest();
        assertEquals(null, getFocused());
        inOneTask(() -> page.setEnabled(true));
        rest();
        assertEquals("abcdef", getFocused());
        assertEquals(List.of(false, true), focusChanges);
    }

    @Test
    public void controlRegainsTheFocusAfterItsWork() {
        // Work that a click on the control begins. Until it ends, the control can't have the focus.
        record Work(String name, Consumer<Component> begin, Consumer<Component> end) {}
        Component.ClickedListener clicked = self -> clicks.add("again");
        for (Work work : new Work[] {
            new Work("disabled", self -> self.setEnabled(false), self -> self.setEnabled(true)),
            new Work("hidden", self -> self.setVisibility(Component.HIDDEN),
                    self -> self.setVisibility(Component.VISIBLE)),
            new Work("without a listener", self -> self.setClickedListener(null),
                    self -> self.setClickedListener(clicked)),
        }) {
            Component[] card = {null};
            inOneTask(() -> {
                page.removeAllComponents();
                card[0] = add(page, new Text());
                ((Text) card[0]).setText(work.name);
                card[0].setClickedListener(work.begin::accept);
            });
            rest();
            assertEquals(work.name, press(Key.TAB));

            press(Key.ENTER);  // begins the work
            inOneTask(() -> {
                work.end.accept(card[0]);
                card[0].setClickedListener(clicked);
            });
            rest();

            press(Key.ENTER);
            assertEquals(work.name, List.of("again"), clicks);
            clicks.clear();
        }
    }

    @Test
    public void layoutFindsNoFocusInAFieldThatGaveItUp() {
        Set<Component> found = new HashSet<>();
        inOneTask(() -> {
            TextField field = add(page, new TextField());
            field.setFocusChangedListener((self, focused) -> self.clearFocus());
            field.requestFocus();
            page.setLayoutRefreshedListener(self -> found.add(page.findFocus()));
        });
        rest();
        assertEquals(Collections.singleton(null), found);
    }

    @Test
    public void arrowsTurnPagesOfText() {
        PageSlider slider = hand.screen.ask(() -> add(page, new PageSlider()));
        inOneTask(() -> slider.setProvider(new PageSliderProvider() {
            @Override
            public int getCount() {
                return 2;
            }

            @Override
            public Component createPage(int position) {
                return new Text();
            }
        }));
        rest();
        press(Key.TAB);

        press(Key.RIGHT);
        assertEquals(1, (int) hand.screen.ask(slider::getCurrentPage));
        press(Key.LEFT);
        assertEquals(0, (int) hand.screen.ask(slider::getCurrentPage));
    }

    /** Returns a provider of these components, which are never used again for another item. */
    private static BaseItemProvider provide(int count, IntFunction<Component> maker) {
        return new BaseItemProvider() {
            @Override
            public int getCount() {
                return count;
            }

            @Override
            public Component getComponent(int position, Component old, ListContainer list) {
                return maker.apply(position);
            }
        };
    }

    /** Makes a list of 20 buttons that goes on sideways. */
    private static ListContainer makeList(int row, int itemWidth) {
        ListContainer items = new ListContainer();
        items.setOrientation(ListContainer.HORIZONTAL);
        items.setItemProvider(provide(20, item -> makeItem(row + "." + item, itemWidth)));
        items.setFocusable(false);
        items.setLayoutConfig(new DirectionalLayout.LayoutConfig(MATCH_PARENT, ROW));
        return items;
    }

    /** Makes a row with a name and a list beside it. */
    private static Component makeStrip(int row, int itemWidth) {
        DirectionalLayout strip = new DirectionalLayout(DirectionalLayout.HORIZONTAL);
        strip.addComponent(makeItem("name " + row, 50));
        strip.addComponent(makeList(row, itemWidth), new DirectionalLayout.LayoutConfig(250, MATCH_PARENT));
        strip.setFocusable(false);
        strip.setLayoutConfig(new DirectionalLayout.LayoutConfig(MATCH_PARENT, ROW));
        return strip;
    }

    private static Button makeItem(String name, int width) {
        Button item = new Button();
        item.setText(name);
        item.setClickedListener(self -> {});
        item.setLayoutConfig(new DirectionalLayout.LayoutConfig(width, MATCH_PARENT));
        return item;
    }

    /** Returns where the component with the focus begins and ends on the x axis. */
    private int[] getFocusedSpan() {
        return hand.screen.ask(() -> {
            int left = window.findFocus().getLocationOnScreen()[0];
            return new int[] {left, left + window.findFocus().getWidth()};
        });
    }

    /** Makes a row of buttons side by side. */
    private static DirectionalLayout makeButtons(int row, int... widths) {
        DirectionalLayout buttons = new DirectionalLayout(DirectionalLayout.HORIZONTAL);
        for (int i = 0; i < widths.length; ++i) {
            buttons.addComponent(makeItem(row + "." + i, widths[i]));
        }
        buttons.setFocusable(false);
        buttons.setLayoutConfig(new DirectionalLayout.LayoutConfig(MATCH_PARENT, ROW));
        return buttons;
    }

    /** Shows a list of these rows, and presses Right this often from the first button. Returns the list. */
    private ListContainer showRows(int count, int timesRight, IntFunction<Component> maker) {
        ListContainer rows = hand.screen.ask(ListContainer::new);
        inOneTask(() -> {
            rows.setItemProvider(provide(count, maker));
            page.addComponent(rows, new DirectionalLayout.LayoutConfig(300, 4 * ROW));
        });
        rest();
        while (getFocused() == null) {
            press(Key.TAB);  // past the row itself, if that can be clicked
        }
        for (int i = 0; i < timesRight; ++i) {
            press(Key.RIGHT);
        }
        return rows;
    }

    @Test
    public void arrowLeadsToWhatLiesBelowInRowsOfLists() {
        showRows(30, /*timesRight=*/9, row -> makeStrip(row, row % 2 == 0 ? 50 : 100));
        // The last one in view lies at 250 to 300. The other lists still show their first items.
        assertEquals("0.8", getFocused());
        for (int row = 1; row < 25; ++row) {
            int[] above = getFocusedSpan();
            String item = press(Key.DOWN);
            int[] below = getFocusedSpan();
            assertTrue(item, item.startsWith(row + ".") && below[0] < above[1] && above[0] < below[1]);
        }
    }

    @Test
    public void arrowLeadsStraightIntoScrolledList() {
        showRows(2, /*timesRight=*/9, row -> row == 0 ? makeList(row, 50) : makeButtons(row, 250, 50));
        assertEquals("1.1", press(Key.DOWN));
        assertEquals("0.9", press(Key.UP));
    }

    @Test
    public void arrowLeadsStraightUpFromEnlargedRow() {
        ListContainer rows = showRows(5, /*timesRight=*/1,
                row -> row == 0 ? makeButtons(row, 50, 250) : makeList(row, 50));
        inOneTask(() -> rows.setCentralScrollMode(1.1f));
        rest();
        assertEquals("1.1", press(Key.DOWN));
        assertEquals("1.2", press(Key.RIGHT));
        assertEquals("0.1", press(Key.UP));
    }

    @Test
    public void arrowLeadsToNearEndOfShorterRow() {
        showRows(2, /*timesRight=*/5, row -> row == 0 ? makeStrip(row, 50) : makeButtons(row, 50, 50));
        assertEquals("1.1", press(Key.DOWN));
    }

    @Test
    public void arrowLeadsFromButtonToNearEndOfShorterRow() {
        showRows(2, /*timesRight=*/0, row -> {
            DirectionalLayout buttons = makeButtons(row, row == 0 ? new int[] {50} : new int[] {50, 50, 50});
            if (row == 0) {
                // It reaches a little into the row below, because its text is in line with the button's.
                buttons.addComponent(new TextField(), 0);
                buttons.getComponentAt(0).setSize(50, MATCH_PARENT);
            }
            return buttons;
        });
        tabTo("1.2");
        assertEquals("0.0", press(Key.UP));
    }

    @Test
    public void arrowLeadsFromWholeRowToFirstButton() {
        showRows(2, /*timesRight=*/0, row -> {
            DirectionalLayout buttons = makeButtons(row, 50, 50);
            buttons.setAlignment(Alignment.VERTICAL_CENTER);
            buttons.getComponentAt(0).setHeight(ROW / 2);
            return row == 0 ? makeItem("whole", MATCH_PARENT) : buttons;
        });
        assertEquals("1.0", press(Key.DOWN));
    }

    @Test
    public void arrowLeadsFromListToWholeRowThatCanBeClicked() {
        showRows(2, /*timesRight=*/1, row -> {
            Component strip = makeStrip(row, 50);
            strip.setFocusable(row == 1);
            return strip;
        });
        assertEquals("0.0", getFocused());
        assertEquals(null, press(Key.DOWN));
    }

    @Test
    public void arrowLeadsFromListToListInRowsThatCanBeClicked() {
        showRows(3, /*timesRight=*/5, row -> {
            Component item = row < 2 ? makeStrip(row, row == 0 ? 50 : 250) : makeButtons(row, 300);
            item.setFocusable(true);
            return item;
        });
        assertEquals("0.4", getFocused());
        assertEquals("1.0", press(Key.DOWN));
        assertEquals(null, press(Key.DOWN));  // the whole row
    }

    @Test
    public void focusedButtonMayGoWhenArrowAsksForNextRow() {
        List<DirectionalLayout> rows = new ArrayList<>();
        inOneTask(() -> {
            ListContainer list = new ListContainer();
            list.setItemProvider(provide(30, position -> {
                for (DirectionalLayout row : rows) {
                    if (row.findFocus() != null) {
                        row.removeComponent(row.findFocus());
                    }
                }
                rows.add(new DirectionalLayout(DirectionalLayout.HORIZONTAL));
                rows.get(rows.size() - 1).addComponent(makeItem("item " + position, 50));
                rows.get(rows.size() - 1).setFocusable(false);
                return rows.get(rows.size() - 1);
            }));
            page.addComponent(list, new DirectionalLayout.LayoutConfig(MATCH_PARENT, 4 * ROW));
        });
        rest();
        for (int i = 0; i < 30; ++i) {
            press(Key.DOWN);
        }
        assertEquals("item 29", getFocused());
    }
}
