package kivo.qor.components.flex.core;

import kivo.qor.components.flex.MeasureRequest;

/** The offered length, as the engine passes it on. */
public record MeasureRequestImpl(int spec) implements MeasureRequest {
    /** Called by the engine. */
    public static MeasureRequestImpl of(int spec) {
        return new MeasureRequestImpl(spec);
    }
}
