#pragma once

#include "Feature.h"

// Counts the runs of the program, and notes when the player was first here.
class Registration : public Service {
public:
    explicit Registration(Program&) {}

    [[nodiscard]] bool isNew() const { return m_isNew; }  // the player was first here in this run

private:
    void begin(Heart& game) override;
    bool m_counted = false, m_isNew = false;
};
