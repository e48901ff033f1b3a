// For the build with sanitizers. Graphics drivers keep some memory to the end, and are unloaded before the search for
// leaks, which then can't tell whose it was. So they stay loaded, and what is theirs is left out.

extern "C" {

int dlclose(void*) { return 0; }

const char* __lsan_default_suppressions() {
    return "leak:_dri.so\nleak:libEGL\nleak:libGLX\nleak:libgallium\nleak:libLLVM\n";
}

}  // extern "C"
