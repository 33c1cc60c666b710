package kivo.multimodalinput.event;

/** A key that goes down, is held or goes up. */
public interface KeyEvent extends DeviceEvent {
    /** Returns true when the key goes down and while it is held, false when it goes up. */
    boolean isKeyDown();
    /** Returns the code of the key. Compare it with that of a {@link kivo.qor.desktop.Key}: `Key.ENTER.code()`. */
    int getKeyCode();
    /** Returns how long the key has been down, in milliseconds: 0 when it goes down, more while it is held. */
    long getKeyDownDuration();
}
