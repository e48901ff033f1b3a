#pragma once

#include <exception>
#include <string>
#include <typeinfo>

// The readable name of a type, for messages.
std::string typeName(const std::type_info& type);

// Logs the exception being handled, with the place that it left.
void logFault(const char* what, const std::type_info* where);

// Runs a callback of somebody else's. What it throws ends the callback alone and is logged with its place.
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
