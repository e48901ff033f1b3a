#pragma once

#include "render/ParticleSystem.h"
#include "render/SpriteRenderer.h"
#include "scene/Template.h"

// A blanket over a rectangle of cells, made of the nine parts of its picture: corners, edges, middle.
class BlanketBuilder : public Component {
public:
    // Lays the blanket around its object's place, one unit for each cell.
    void Build(int width, int height);
    void Die();  // the blanket is lifted and dissolves

    RECORD(BlanketBuilder, cell_death_particles)

protected:
    void frame() override;

private:
    Asset<Template> cell_death_particles;
    glm::vec2 m_size{1, 1};
    bool m_dying = false;
    float m_alpha = 1;
};
