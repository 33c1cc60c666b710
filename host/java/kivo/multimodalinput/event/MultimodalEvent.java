package kivo.multimodalinput.event;

/** Input of any kind. */
public interface MultimodalEvent {}
