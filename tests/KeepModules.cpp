// Linked into every test program: libraries stay loaded to the end, so that the leak checker knows whose memory it
// finds and leaks.supp can name the graphics driver.
extern "C" int dlclose(void*) {
    return 0;
}
