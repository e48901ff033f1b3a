#pragma once

#include "platform/DeepLinks.h"
#include "platform/DeviceNotifications.h"
#include "platform/FacebookManager.h"
#include "platform/HostActivity.h"
#include "platform/RewardedVideos.h"
#include "platform/StorePurchasing.h"

#include <functional>
#include <memory>

// The id by which advertisers know a device. Many devices have none, and players can refuse it.
struct AdvertisingId {
    std::string id;
    bool trackingEnabled = false;
    std::string error = {};
};

// Services that only some devices have: `scene.shared<DeviceServices>()`. A program for such a device puts
// its own services here before the game begins.
struct DeviceServices {
    std::unique_ptr<FacebookManager> facebookManager = std::make_unique<FacebookManager>();
    std::unique_ptr<GoogleManager> googleManager = std::make_unique<NoGoogle>();
    std::unique_ptr<AppleSignInManager> appleSignInManager;  // none but on Apple's devices
    std::unique_ptr<HostActivity> host = std::make_unique<HostActivity>();
    std::unique_ptr<DeepLinks> links = std::make_unique<DeepLinks>();
    std::unique_ptr<StorePurchasing> store = std::make_unique<NoStore>();
    std::unique_ptr<RewardedVideos> videos = std::make_unique<NoVideos>();
    std::unique_ptr<DeviceNotifications> notifications = std::make_unique<NoNotifications>();
    // Asks for the device's advertising id. Calls `answer` once, either now or later.
    std::function<void(std::function<void(const AdvertisingId&)> answer)> requestAdvertisingId =
        [](const auto& answer) { answer({.id = "", .error = "this device has none"}); };

    // Whether there is a place left where the player could sign in.
    [[nodiscard]] bool canLogin() const { return facebookManager->canLogin() || googleManager->canLogin(); }
};
