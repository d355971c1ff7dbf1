#pragma once
#include <mutex>

namespace service {

// A mutex that its threads take by turns. One that always has work would else hardly let the others in.
class Turns {
public:
    void lock() {
        std::scoped_lock first(next);
        current.lock();
    }
    void unlock() { current.unlock(); }

private:
    std::mutex next, current;
};

}
