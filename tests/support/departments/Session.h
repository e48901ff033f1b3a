#pragma once

#include "support/departments/Department.h"

// What a game asks at its start: the time, where it is, what goes on these days; and it takes reports.
class Session : public Department {
public:
    explicit Session(GameServer& server);
};
