package kivo.multimodalinput.event;

/**
 * A gesture that a camera or a sensor has noticed. The desktop has no service for them, so none arrives.
 *
 * @param time when it happened, by the service's clock
 * @param gesture the number of the gesture
 * @param values the values of the sensor
 */
public record BodyLanguageEvent(long time, int gesture, double[] values)
        implements MultimodalEvent {}
