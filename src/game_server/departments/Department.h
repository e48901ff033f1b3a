#pragma once

#include "GameServer.h"

// One part of what the game server knows. It says in its constructor which requests it answers and what it
// keeps, and has a row in departments.cpp:
//
//     Lanterns::Lanterns(GameServer& server) : m_server(server) {
//         server.keep("lanterns", m_given);
//         server.on("RequestLantern", [this](GameServer::Player& player, const Json& request) {
//             return give(player, request);
//         });
//     }
//
// Whatever changes with time is reckoned from `server.utcMilliseconds()` when somebody asks: the clock may
// have been pushed on by days. Other departments are reached by `server.department<Players>()->...`.
class Department {
public:
    Department() = default;
    Department(const Department&) = delete;
    Department& operator=(const Department&) = delete;
    virtual ~Department() = default;
};

using Departments = std::map<std::type_index, std::unique_ptr<Department>>;
Departments allDepartments(GameServer& server);
