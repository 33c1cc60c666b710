package kivo.qor.components.events;

import kivo.multimodalinput.event.KeyEvent;

/**
 * A key event, as the engine passes it to key listeners. The action is 0 when the key goes down,
 * and 1 when it goes up. The other fields have the names of the methods of {@link KeyEvent}, and so
 * implement them.
 */
public record KeyEventImpl(int action, int getKeyCode, long getKeyDownDuration, int getSourceDevice,
        String getDeviceId, int getInputDeviceId, long getOccurredTime) implements KeyEvent {
    @Override
    public boolean isKeyDown() {
        return action == 0;
    }
}
