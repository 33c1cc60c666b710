package kivo.qor.components;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Test;

public class ButtonsTest {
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
    public void buttonsHaveATextColourForEachState() throws Exception {
        onUiThread(() -> {
            for (AbsButton button : makeAllButtons()) {
                long handle = button.getHandle();
                button.setTextColors(0x80FF0000, 0xFF123456);
                assertEquals(0x80FF0000, button.nativeGetTextColorOn(handle));
                assertEquals(0xFF123456, button.nativeGetTextColorOff(handle));

                // The native sets only the colour of the present state.
                button.nativeSetTextColor(handle, 0xFF00FF00);
                button.nativeToggle(handle);
                assertEquals(0x80FF0000, button.nativeGetTextColor(handle));

                // The method sets the colours of both states.
                button.setTextColor(0xFF00FF00);
                button.setChecked(false);
                assertEquals(0xFF00FF00, button.nativeGetTextColor(handle));
            }
        });
    }

    @Test
    public void checkedStateListenerIsCalledForEachChange() throws Exception {
        onUiThread(() -> {
            for (AbsButton button : makeAllButtons()) {
                long handle = button.getHandle();
                events.clear();
                button.setCheckedStateChangedListener((source, on) -> events.addAll(List.of(source, on)));

                button.nativeToggle(handle);
                button.setChecked(true);  // changes nothing
                button.setChecked(false);
                assertFalse(button.isChecked());

                button.nativeSetCheckedListener(handle, null);
                button.setChecked(true);  // is not reported
                assertTrue(button.isChecked());

                assertEquals(List.of(button, true, button, false), events);
            }
        });
    }

    @Test
    public void textsReadBackAndNullIsEmpty() throws Exception {
        onUiThread(() -> {
            Switch button = new Switch();
            button.setTexts("an", "aus");
            button.nativeSetSwitchTextOn(button.getHandle(), null);
            assertEquals("", button.nativeGetSwitchTextOn(button.getHandle()));
            assertEquals("aus", button.nativeGetSwitchTextOff(button.getHandle()));

            ToggleButton toggle = new ToggleButton();
            toggle.setTexts("ja", "nein");
            assertEquals("ja", toggle.nativeGetToggleButtonTextOn(toggle.getHandle()));
            assertEquals("nein", toggle.nativeGetToggleButtonTextOff(toggle.getHandle()));
            assertEquals("nein", toggle.getText());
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

    @Test
    public void radioContainerMarksAndReportsIndexes() throws Exception {
        onUiThread(() -> {
            RadioContainer group = new RadioContainer();
            RadioButton last = new RadioButton();
            last.setId(77);
            List.of(new Button(), new RadioButton(), last).forEach(group::addComponent);
            group.setMarkChangedListener((source, index) -> events.add(source == group ? index : source));

            group.mark(1);
            last.setChecked(true);  // its index is 2, as the plain button counts too
            group.mark(-2);  // changes nothing
            assertEquals(2, group.getMarkedIndex());
            group.mark(RadioContainer.NONE);
            assertEquals(RadioContainer.NONE, group.getMarkedIndex());

            // Without the listener, nothing more is reported.
            group.nativeSetRadioContainerCallback(group.getHandle(), null);
            group.mark(2);
            group.nativeRadioContainerClear(group.getHandle());
            assertFalse(last.isChecked());
            assertEquals(List.of(1, 2, RadioContainer.NONE), events);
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
