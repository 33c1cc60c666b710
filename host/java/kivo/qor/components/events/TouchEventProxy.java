package kivo.qor.components.events;

import kivo.multimodalinput.event.MouseEvent;
import kivo.multimodalinput.event.TouchEvent;

/** A touch that the engine has made from a mouse event. `mouse` is null if the engine itself has ended the touch. */
public record TouchEventProxy(MouseEvent mouse) implements TouchEvent {}
