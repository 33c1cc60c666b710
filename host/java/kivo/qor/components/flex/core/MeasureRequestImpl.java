package kivo.qor.components.flex.core;

import kivo.qor.components.flex.MeasureRequest;

public record MeasureRequestImpl(int spec) implements MeasureRequest {
    /** For the engine. */
    public static MeasureRequestImpl of(int spec) {
        return new MeasureRequestImpl(spec);
    }
}
