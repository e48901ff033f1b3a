#pragma once

#include "support/departments/Department.h"

// Counts what was bought, so that it is granted once.
class Purchases : public Department {
public:
    explicit Purchases(GameServer& server);

private:
    std::vector<std::string> m_granted;
};
