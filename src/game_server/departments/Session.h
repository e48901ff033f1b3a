#pragma once

#include "departments/Department.h"

// Answers the questions of a game at its start: the time, the country, and whether its documents have
// changed. Also takes its reports.
class Session : public Department {
public:
    explicit Session(GameServer& server);
};
