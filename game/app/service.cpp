/*
 * Keeps the functions that unset services, runs them last in, first out, and raises the errors for
 * a service set twice or a null reference.
 */
#include "game/app/service.h"
#include "engine/core/log.h"

namespace app {

// A static inside a function is made at its first use, so code that registers during static
// initialization finds the list ready.
static std::vector<void (*)()>& Registrations() {
    static std::vector<void (*)()> all;
    return all;
}

void Service::Occupied(const std::type_info& by) {
    Raise(ErrorKind::InvalidOperation, "An instance of this service class has already been set! " + TypeName(by));
}
void Service::TellOfReplacement(const std::type_info& type) { Log("Has set service: {} unset it", TypeName(type)); }
void Service::Remember(void (*unset)()) { Registrations().push_back(unset); }
void Service::ResetAll() {
    while (!Registrations().empty()) {
        auto unset = Registrations().back();
        // Taken off before the call, so an unset that registers another leaves the list
        // consistent, and the loop runs until none is left.
        Registrations().pop_back();
        unset();
    }
}

void NotNullReference::Check(const RefCore& reference, const char* referenceName) {
    if (!reference) Raise(ErrorKind::NullReference, std::string(referenceName) + " is null");
}

}
