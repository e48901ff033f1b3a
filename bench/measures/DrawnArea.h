#pragma once

// How often each pixel of the screen is drawn, on average: a phone's limit is its fill, not its
// processor. While one of these lives, nothing is drawn; triangles are only measured.
class DrawnArea {
public:
    DrawnArea();
    ~DrawnArea();
    DrawnArea(const DrawnArea&) = delete;
    DrawnArea& operator=(const DrawnArea&) = delete;

    void forget();  // before the frame that is to be measured
    [[nodiscard]] double layers() const;
    [[nodiscard]] int calls() const;
};
