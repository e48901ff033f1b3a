#pragma once

// Measures how often each pixel of the screen is drawn, on average: this, not the processor, limits a phone.
// While a DrawnArea lives, triangles are only measured, not drawn.
class DrawnArea {
public:
    DrawnArea();
    ~DrawnArea();
    DrawnArea(const DrawnArea&) = delete;
    DrawnArea& operator=(const DrawnArea&) = delete;

    void forget();  // called before the frame that is to be measured
    [[nodiscard]] double layers() const;
    [[nodiscard]] int calls() const;
};
