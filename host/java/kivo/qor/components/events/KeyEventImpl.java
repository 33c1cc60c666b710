package kivo.qor.components.events;

import kivo.multimodalinput.event.KeyEvent;

/** Actions: 0 down, 1 up. */
public record KeyEventImpl(int action, int getKeyCode, long getKeyDownDuration, int getSourceDevice,
        String getDeviceId, int getInputDeviceId, long getOccurredTime) implements KeyEvent {
    @Override
    public boolean isKeyDown() {
        return action == 0;
    }
}
