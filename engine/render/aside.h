#pragma once
#include <mutex>

namespace engine {

// Other threads make pictures in video memory, one thread at a time, while one of these lives.
class Aside {
public:
    Aside();
    ~Aside();
    bool IsOpen() const { return isOpen; }  // not every driver allows it

private:
    std::unique_lock<std::mutex> turn;
    bool isOpen;
};

}
