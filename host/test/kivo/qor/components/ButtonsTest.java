package kivo.qor.components;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Test;

public class ButtonsTest {
    private static final int RED = 0x80FF0000;
    private static final int GREEN = 0xFF00FF00;
    private static final int BLUE = 0xFF123456;

    private final List<Object> events = new ArrayList<>();

    /** Returns the horizontal and the vertical padding, the width and the height of the thumb. */
    private static List<Integer> thumbOf(Switch button) {
        long handle = button.getHandle();
        return List.of(button.nativeGetThumbHorizontalPadding(handle),
                button.nativeGetThumbVerticalPadding(handle), button.nativeGetThumbWidth(handle),
                button.nativeGetThumbHeight(handle));
    }

    private static List<AbsButton> makeAllButtons() {
        return List.of(new Checkbox(), new RadioButton(), new ToggleButton(), new Switch());
    }

    @Test
    public void textColorsOfBothStatesReadBack() throws Exception {
        onUiThread(() -> {
            for (AbsButton button : makeAllButtons()) {
                button.setTextColors(RED, BLUE);
                assertEquals(RED, button.nativeGetTextColorOn(button.getHandle()));
                assertEquals(BLUE, button.nativeGetTextColorOff(button.getHandle()));
            }
        });
    }

    @Test
    public void nativeTextColorIsOnlyForThePresentState() throws Exception {
        onUiThread(() -> {
            for (AbsButton button : makeAllButtons()) {
                button.setTextColors(RED, BLUE);
                button.nativeSetTextColor(button.getHandle(), GREEN);
                button.nativeToggle(button.getHandle());
                assertEquals(RED, button.nativeGetTextColor(button.getHandle()));
            }
        });
    }

    @Test
    public void textColorIsForBothStates() throws Exception {
        onUiThread(() -> {
            for (AbsButton button : makeAllButtons()) {
                button.setTextColors(RED, BLUE);
                button.setChecked(true);
                button.setTextColor(GREEN);
                button.setChecked(false);
                assertEquals(GREEN, button.nativeGetTextColor(button.getHandle()));
            }
        });
    }

    @Test
    public void checkedStateListenerIsCalledForEachChange() throws Exception {
        onUiThread(() -> {
            for (AbsButton button : makeAllButtons()) {
                events.clear();
                button.setCheckedStateChangedListener((source, on) -> events.addAll(List.of(source, on)));

                button.nativeToggle(button.getHandle());
                button.setChecked(true);  // changes nothing
                button.setChecked(false);

                assertFalse(button.isChecked());
                assertEquals(List.of(button, true, button, false), events);
            }
        });
    }

    @Test
    public void removedCheckedStateListenerIsNotCalled() throws Exception {
        onUiThread(() -> {
            for (AbsButton button : makeAllButtons()) {
                events.clear();
                button.setCheckedStateChangedListener((source, on) -> events.add(on));
                button.setChecked(true);
                button.nativeSetCheckedListener(button.getHandle(), null);

                button.setChecked(false);

                assertFalse(button.isChecked());
                assertEquals(List.of(true), events);
            }
        });
    }

    @Test
    public void switchTextsReadBackAndNullIsEmpty() throws Exception {
        onUiThread(() -> {
            Switch button = new Switch();
            button.setTexts("in", "out");
            button.nativeSetSwitchTextOn(button.getHandle(), null);
            assertEquals("", button.nativeGetSwitchTextOn(button.getHandle()));
            assertEquals("out", button.nativeGetSwitchTextOff(button.getHandle()));
        });
    }

    @Test
    public void toggleButtonShowsTheTextOfItsState() throws Exception {
        onUiThread(() -> {
            ToggleButton toggle = new ToggleButton();
            toggle.setTexts("yes", "no");
            assertEquals("yes", toggle.nativeGetToggleButtonTextOn(toggle.getHandle()));
            assertEquals("no", toggle.nativeGetToggleButtonTextOff(toggle.getHandle()));
            assertEquals("no", toggle.getText());
        });
    }

    @Test
    public void thumbSizeIsUsedOnlyWithoutAnElement() throws Exception {
        onUiThread(() -> {
            Switch button = new Switch();
            button.setThumbPadding(1, 2);
            button.nativeSetThumbSize(button.getHandle(), 3, 4);
            ShapeElement thumb = new ShapeElement();
            thumb.setBounds(0, 0, 5, 6);

            button.setButtonElement(thumb);
            assertEquals(List.of(1, 2, 5, 6), thumbOf(button));

            button.setButtonElement(null);
            button.setTrackElement(null);  // does not matter for the thumb
            assertEquals(List.of(1, 2, 3, 4), thumbOf(button));
        });
    }

    /** Returns a container with a plain button and two radio buttons. It records in `events` what it reports. */
    private RadioContainer makeRadioContainer() {
        RadioContainer group = new RadioContainer();
        List.of(new Button(), new RadioButton(), new RadioButton()).forEach(group::addComponent);
        group.setMarkChangedListener((source, index) -> events.add(source == group ? index : source));
        return group;
    }

    @Test
    public void radioContainerReportsEachMarkedIndex() throws Exception {
        onUiThread(() -> {
            RadioContainer group = makeRadioContainer();
            RadioButton last = (RadioButton) group.getComponentAt(2);
            last.setId(77);  // is not reported in place of the index

            group.mark(1);
            last.setChecked(true);
            group.mark(-2);  // changes nothing
            assertEquals(2, group.getMarkedIndex());
            group.mark(RadioContainer.NONE);
            assertEquals(RadioContainer.NONE, group.getMarkedIndex());

            assertEquals(List.of(1, 2, RadioContainer.NONE), events);
        });
    }

    @Test
    public void radioContainerWithoutItsListenerReportsNothing() throws Exception {
        onUiThread(() -> {
            RadioContainer group = makeRadioContainer();
            group.mark(1);
            group.nativeSetRadioContainerCallback(group.getHandle(), null);

            group.mark(2);
            group.nativeRadioContainerClear(group.getHandle());

            assertFalse(((RadioButton) group.getComponentAt(2)).isChecked());
            assertEquals(List.of(1), events);
        });
    }

    @Test
    public void handleZeroDoesNothing() throws Exception {
        onUiThread(() -> {
            ZeroHandles.of(AbsButton.class).on(new Checkbox()).assertAllAreSilent();
            for (Component host : List.of(
                         new Checkbox(), new ToggleButton(), new Switch(), new RadioContainer())) {
                ZeroHandles.of(host.getClass()).on(host).assertAllAreSilent();
            }
        });
    }
}
