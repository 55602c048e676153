// Linked into every program that is built with the sanitizers.

// What is turned off reads sizes that glibc no longer writes: now and then the search for leaks died of them.
extern "C" const char* __asan_default_options() { return "handle_abort=1:intercept_tls_get_addr=0"; }
extern "C" const char* __ubsan_default_options() { return "halt_on_error=1:print_stacktrace=1"; }

// What graphics drivers and the sound server's client keep until the end is not ours to free.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libEGL\nleak:libGL\nleak:libglapi\nleak:_dri.so\nleak:libLLVM\nleak:libSDL2\nleak:libX11\n"
           "leak:libwayland\nleak:libdbus\nleak:libpulse\n";
}

// Libraries stay loaded, so that reports at the end can name them.
extern "C" int dlclose(void*) { return 0; }
