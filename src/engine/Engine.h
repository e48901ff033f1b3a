#pragma once

#include "device/CrashReports.h"
#include "device/Device.h"
#include "scene/Scene.h"

class Input;
class Painter;
class Presses;
class Sounds;
class Web;
class Window;
class Worker;
struct Picture;

// Everything that a program on this layer has once, and the order in which a frame runs through it.
//
// On a screen the machine's clock drives it. Off screen nobody waits: whoever holds the engine says
// how long each frame is, and a whole evening goes by as fast as the machine can.
class Engine {
public:
    struct Options {
        Settings settings;
        Path writable;  // where the program keeps its files
        Path shipped;   // where the files lie that came with the program
        std::string title, appVersion;
        bool offScreen = false;
        Device::OpenLink openLink = {};  // stands in for the device's own way of opening links
    };
    explicit Engine(const Options& options);  // throws std::runtime_error when there is nothing to draw on
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;
    ~Engine();

    void run();  // until it is closed, by the player or by close()
    void close() { m_closed = true; }
    [[nodiscard]] bool closed() const { return m_closed; }
    std::function<bool()> mayClose;  // asked when somebody closes the window; none: it always may
    // Asked while another window has the keys, since the machine may be needed there: whether a few
    // frames a second are enough. None: they never are.
    std::function<bool()> mayRest;
    void frame(Seconds length);  // off screen
    void setFrameRate(int framesPerSecond) { m_frameRate = framesPerSecond; }
    [[nodiscard]] Picture picture();  // what is to be seen now

    const Settings settings;
    const Path writable, shipped;
    Clock clock;
    Tweens tweens;
    Routines routines{clock};
    Device device;
    LocalCrashReports crashes;

private:
    struct Outlets;  // parts whose headers few need
    const std::unique_ptr<Outlets> m_outlets;

public:
    Web& web;
    Worker& worker;
    Window& window;
    Sounds& sounds;
    Painter& painter;
    Scene scene{clock, tweens, routines};
    Input& input;
    Presses& presses;

private:
    bool takeEvents();  // whether there were any
    [[nodiscard]] bool rests() const;
    void fitScreen();
    void work();  // what a frame does once the clock has moved

    bool m_closed = false;
    bool m_paused = false;
    int m_frameRate = 60;
};
