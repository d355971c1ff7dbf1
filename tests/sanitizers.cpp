#include <cstddef>
#include <cstdint>
#include <sys/mman.h>

// The leak check guesses where a driver's thread-local data lies, and now and then crashes on a wrong guess.
// Memory that is given back to the system has to be fetched again.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0:allocator_release_to_os_interval_ms=-1";
}

// Pictures take new memory again and again; in large pages the system hands it out many times faster.
extern "C" void __sanitizer_malloc_hook(const volatile void* memory, std::size_t size);
extern "C" void __sanitizer_malloc_hook(const volatile void* memory, std::size_t size) {
    constexpr std::uintptr_t page = 2 << 20;
    const auto first = (reinterpret_cast<std::uintptr_t>(memory) + page - 1) / page * page;
    const auto end = reinterpret_cast<std::uintptr_t>(memory) + size;
    if (end >= first + page) madvise(reinterpret_cast<void*>(first), (end - first) / page * page, MADV_HUGEPAGE);
}
