// The leak check guesses where a driver's thread-local data lies, and now and then crashes on a wrong guess.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
