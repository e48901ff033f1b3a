#pragma once

#include <exception>
#include <string>
#include <typeinfo>

// The readable name of a type, for messages.
std::string typeName(const std::type_info& type);

// Logs the exception that is being handled. `what` names the callback that threw it, `where` is the
// callback's class.
void logFault(const char* what, const std::type_info* where);

// Runs somebody else's callback. An exception ends that callback alone, and is logged.
template <class Call>
bool guarded(const char* what, const std::type_info* where, Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        logFault(what, where);
        return false;
    }
}
