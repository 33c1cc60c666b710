package kivo.multimodalinput.event;

/** A gesture that a camera or a sensor has noticed. */
public record BodyLanguageEvent(long time, int gesture, double[] values)
        implements MultimodalEvent {}
