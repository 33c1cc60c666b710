package kivo.qor.components.flex;

import kivo.qor.components.Component;

/** A child of a flex layout. */
public interface FlexItem {
    Component component();
}
