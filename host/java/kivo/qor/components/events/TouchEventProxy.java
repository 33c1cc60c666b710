package kivo.qor.components.events;

import kivo.multimodalinput.event.MouseEvent;
import kivo.multimodalinput.event.TouchEvent;

/** What a touch listener gets for a mouse event or, with null, when the engine itself ends a touch. */
public record TouchEventProxy(MouseEvent mouse) implements TouchEvent {}
