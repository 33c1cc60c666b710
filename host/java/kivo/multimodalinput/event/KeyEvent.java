package kivo.multimodalinput.event;

public interface KeyEvent extends DeviceEvent {
    boolean isKeyDown();
    /** `code()` of a {@link kivo.qor.desktop.Key}. */
    int getKeyCode();
    long getKeyDownDuration();
}
