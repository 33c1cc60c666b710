package kivo.multimodalinput.event;

/** Input that names the device it came from. */
public interface DeviceEvent extends MultimodalEvent {
    /** Returns the kind of device: 1 for a keyboard, 2 for a mouse, 5 for a crown. */
    int getSourceDevice();
    /** Returns a name for the device, such as "keyboard". */
    String getDeviceId();
    /** Returns the number of the device, by which several of a kind can be told apart. */
    int getInputDeviceId();
    /** Returns the time of the input by a clock of the host's, in milliseconds, or 0 if that is not known. */
    long getOccurredTime();
}
