package kivo.multimodalinput.event;

/** A turn of the crown. */
public interface RotationEvent extends DeviceEvent {
    /** Returns how far the crown has turned. -1 scrolls down as far as one step of the mouse wheel. */
    float getRotationValue();
}
