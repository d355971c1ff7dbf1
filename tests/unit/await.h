#pragma once
#include <chrono>
#include <thread>

// Runs frames until something has come that another thread, program or server brings. However busy the machine is, it
// comes in ten minutes or never.
template <class Done, class Frame>
void Await(Done done, Frame frame) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(10);
    while (!done() && std::chrono::steady_clock::now() < end) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        frame();
    }
}
