package kivo.qor.components.flex;

import kivo.qor.components.Component;

/** A child of a FlexLayout. */
public interface FlexItem {
    /** {@return the child} */
    Component component();
}
