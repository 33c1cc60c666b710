package kivo.qor.components.events;

import kivo.multimodalinput.event.RotationEvent;

public record RotationEventImpl(float getRotationValue, int getSourceDevice, String getDeviceId,
        int getInputDeviceId, long getOccurredTime) implements RotationEvent {}
