// Sanitizer builds only: driver modules stay loaded, so that leak reports can name them.
extern "C" int dlclose(void*) {
  return 0;
}
