// The graphics driver keeps a little memory until the process ends. It is found from the driver's own data, as long as
// the driver isn't thrown out before the search for leaks.
extern "C" int dlclose(void*) { return 0; }
