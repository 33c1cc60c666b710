package kivo.qor.components.flex.core;

import kivo.qor.components.flex.MeasureRequest;

/** The width, or the height, that a parent offers to its content. The engine creates it. */
public record MeasureRequestImpl(int spec) implements MeasureRequest {
    /** Called by the engine. For `spec`, see {@link MeasureRequest#spec}. */
    public static MeasureRequestImpl of(int spec) {
        return new MeasureRequestImpl(spec);
    }
}
