// The graphics driver keeps a little memory until the process ends. It is found from the driver's own data, as long as
// the driver isn't thrown out before the search for leaks.
extern "C" int dlclose(void*) { return 0; }

// Where the driver's threads keep theirs is guessed, and a wrong guess ends the search with a crash: about one run in a
// few hundred.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
