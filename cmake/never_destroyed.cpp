// A part of each library. What it has made for the whole process, in a static variable, is never
// destroyed: threads may still use it while the process ends.

extern "C" [[gnu::visibility("hidden")]] int __cxa_atexit(void (*)(void*), void*, void*) noexcept {
    return 0;
}
