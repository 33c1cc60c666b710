package kivo.multimodalinput.event;

public interface KeyEvent extends DeviceEvent {
    boolean isKeyDown();
    int getKeyCode();
    long getKeyDownDuration();
}
