package kivo.qor.components.flex.core;

import kivo.qor.components.Component;
import kivo.qor.components.flex.FlexItem;

/** A child of a FlexLayout, as the engine passes it to a {@link kivo.qor.components.flex.FlexContainer}. */
public record FlexItemImpl(Component component) implements FlexItem {
    /** Called by the engine. */
    public static FlexItemImpl wrap(Component component) {
        return new FlexItemImpl(component);
    }
}
