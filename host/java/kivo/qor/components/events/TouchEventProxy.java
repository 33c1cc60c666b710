package kivo.qor.components.events;

import kivo.multimodalinput.event.MouseEvent;
import kivo.multimodalinput.event.TouchEvent;

/** A touch that the engine has made of a mouse event, or without any to end it: then that is null. */
public record TouchEventProxy(MouseEvent mouse) implements TouchEvent {}
