package kivo.qor.components.flex.core;

import kivo.qor.components.Component;
import kivo.qor.components.flex.FlexItem;

public record FlexItemImpl(Component component) implements FlexItem {
    /** For the engine. */
    public static FlexItemImpl wrap(Component component) {
        return new FlexItemImpl(component);
    }
}
