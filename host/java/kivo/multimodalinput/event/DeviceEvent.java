package kivo.multimodalinput.event;

/** Input that tells the engine where it came from. */
public interface DeviceEvent extends MultimodalEvent {
    /** 1 keyboard, 2 mouse, 5 crown. */
    int getSourceDevice();
    String getDeviceId();
    int getInputDeviceId();
    long getOccurredTime();
}
