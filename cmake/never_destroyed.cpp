// Linked into each library. Compiled code registers the destructors of static objects with
// __cxa_atexit. This definition ignores them, so that the static objects of the library are never
// destroyed: threads may still use them while the process ends.

extern "C" [[gnu::visibility("hidden")]] int __cxa_atexit(void (*)(void*), void*, void*) noexcept {
    return 0;
}
