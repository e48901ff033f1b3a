/*
 * Stands in for the device's notification service and records the calls made to it, so that a test
 * can read what is planned.
 */
#pragma once

#include "platform/DeviceServices.h"
#include "scene/Scene.h"

// A device that can show notifications. It only keeps what it was asked to show.
struct PlannedNotifications : NoNotifications {
    static PlannedNotifications& in(Scene& scene) {
        auto made = std::make_unique<PlannedNotifications>();
        // Taken before the move, which leaves made empty. The scene's services own the device from
        // then on.
        PlannedNotifications& known = *made;
        scene.shared<DeviceServices>().notifications = std::move(made);
        return known;
    }

    std::map<int, std::int64_t> waiting;  // delays by id
    std::map<int, std::string> messages;
    std::string lastTitle;
    int cleared = 0;
    [[nodiscard]] bool available() const override { return true; }
    void schedule(const LocalNotification& notification) override {
        waiting[notification.id] = notification.delay;
        messages[notification.id] = notification.message;
        lastTitle = notification.title;
    }
    void cancel(int id) override { waiting.erase(id); }
    // Notes the id and leaves waiting as it is, unlike cancel.
    void clear(int highestId) override { cleared = highestId; }
};
