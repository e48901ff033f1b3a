#pragma once

#include "device/CrashReports.h"
#include "files/Files.h"
#include "time/Routine.h"
#include "web/Web.h"

#include <functional>
#include <string>

class Worker;

// The parts of the program that the checks for newer content need.
struct ContentServices {
    Web& web;
    Routines& routines;
    const Clock& clock;
    CrashReports& crashes;
    Path shipped;  // content that came with the program; only read
    Path writable;
    std::string server;  // address of the content server; empty: there is none, and what is installed stays
    std::function<bool()> online;
    // Calls `again` once, a day from now, if the program still runs then. Another call with the same `job`
    // replaces the earlier one. The whiteboard's entry `key` holds the time at which `again` is due.
    std::function<void(int job, const std::string& key, std::function<void()> again)> callInADay;
    Worker* worker = nullptr;  // reads pictures
};

// The address with a query that no cache has seen before.
std::string URLAntiCacheRandomizer(const std::string& url);

int versionFrom(const std::optional<std::string>& text);  // -1 where there is no whole number
