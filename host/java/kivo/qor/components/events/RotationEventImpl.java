package kivo.qor.components.events;

import kivo.multimodalinput.event.RotationEvent;

/**
 * A turn of the crown, as the engine passes it to rotation listeners. The fields have the names of
 * the methods of {@link RotationEvent}, and so implement them.
 */
public record RotationEventImpl(float getRotationValue, int getSourceDevice, String getDeviceId,
        int getInputDeviceId, long getOccurredTime) implements RotationEvent {}
