#pragma once
#include <string>

// What this device proves itself by before a service. Whoever runs a server learns the secret that it is shown, and
// could use it elsewhere, so each address is shown one of its own.
//
// The file "device.key" has the secret that the service inside the game knows, and the first server that was met. The
// file "device.server" names that one, and has in its second line what all other secrets are made from.
namespace engine::device_key {

bool HasMetAServer();
void Meet(const std::string& address);
std::string SecretFor(const std::string& address);  // "" is the service inside; others only once a server has been met

}
