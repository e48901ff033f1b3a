#pragma once

#include "GameStage.h"
#include "departments/BackOffice.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

// Games whose reports arrive at a back office.
class Reported : public testing::Test {
protected:
    GameStageOptions with(GameStageOptions game = {}) {
        game.servers["backOffice"] = server.department<BackOffice>()->url();
        game.keys = {{"backOffice", BackOffice::token()}, {"backOfficeSalt", BackOffice::salt}};
        game.online = true;
        return game;
    }
    [[nodiscard]] std::vector<Json> events() { return server.department<BackOffice>()->events(); }
    // All records as lines to read, in the order in which they came.
    [[nodiscard]] std::string story() {
        std::string lines;
        for (const Json& event : events()) lines += BackOffice::line(event) + "\n";
        return lines;
    }
    // Waits for the one record with all these fields; throws if none or several have come.
    Json told(GameStage& stage, const Json& wanted) {
        std::vector<Json> found;
        for (int second = 0; second < 10 && found.empty(); ++second) {
            stage.driver.wait(1);
            for (const Json& event : events())
                if (says(event, wanted)) found.push_back(event);
        }
        if (found.size() != 1)
            throw std::runtime_error(fmt::format("{} times {}\n{}", found.size(), wanted.dump(), story()));
        return found.front();
    }
    static bool says(const Json& event, const Json& wanted) {
        for (const auto& [field, value] : wanted.items())
            if (!event.contains(field) || event[field] != value) return false;
        return true;
    }

    GameServer server;
};
