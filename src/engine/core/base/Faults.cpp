/*
 * Turns the exception being handled into one line of the error log, with the callback and, if
 * known, its class by readable name.
 */
#include "base/Faults.h"

#include "base/Log.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

std::string typeName(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    return name ? name.get() : type.name();
}

void logFault(const char* what, const std::type_info* where) {
    const std::string place = where ? fmt::format("{} of {}", what, typeName(*where)) : what;
    try {
        // Throws the current exception again to learn its type; outside a catch block this would
        // end the program.
        throw;
    } catch (const std::exception& fault) {
        logError("{} failed: {}", place, fault.what());
    } catch (...) {
        logError("{} failed with something that is no exception", place);
    }
}
