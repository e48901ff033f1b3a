#pragma once

#include "support/departments/Department.h"

// Answers what a game asks at its start: the time, where it is, whether its documents have changed.
// Takes its reports as well.
class Session : public Department {
public:
    explicit Session(GameServer& server);
};
