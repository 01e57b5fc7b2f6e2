/// What a graphics driver has leaked when it is unloaded is not ours. The leak detector finds no library
/// for it any more and would fail tests that draw.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() {
    return "leak:<unknown module>\n";
}
