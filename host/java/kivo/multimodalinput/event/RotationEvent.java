package kivo.multimodalinput.event;

/** A turn of the crown. */
public interface RotationEvent extends DeviceEvent {
    float getRotationValue();
}
