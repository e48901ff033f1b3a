#include "measures/DrawnArea.h"

#include "render/Gl.h"
#include "render/Mesh.h"

#include <glm/gtc/type_ptr.hpp>

#include <cmath>
#include <vector>

// The functions in the table of GL functions can't capture anything, so what they note lies here.
namespace {

struct Seen {
    const Vertex* vertices = nullptr;
    const std::uint32_t* indices = nullptr;
    glm::mat4 worldToClip{1};
    // Whether `worldToClip` has been set for the next call of DrawElements. Only the first matrix that is set
    // before a call is `worldToClip`; further ones are other values.
    bool placeIsKnown = false;
    glm::vec2 screen{1}, low{0}, high{1};
    double area = 0;
    int calls = 0;
} seen;

using Corners = std::vector<glm::vec2>;

// Cuts a shape at an upright or level line, and keeps the part on one side.
void cut(Corners& shape, int axis, float at, float side) {
    Corners left;
    for (std::size_t i = 0; i < shape.size(); ++i) {
        const glm::vec2 from = shape[i], to = shape[(i + 1) % shape.size()];
        const float a = (from[axis] - at) * side, b = (to[axis] - at) * side;
        if (a >= 0) left.push_back(from);
        if ((a >= 0) != (b >= 0)) left.push_back(glm::mix(from, to, a / (a - b)));
    }
    shape = std::move(left);
}

double areaOf(const Corners& shape) {
    double twice = 0;
    for (std::size_t i = 0; i < shape.size(); ++i) {
        const glm::vec2 a = shape[i], b = shape[(i + 1) % shape.size()];
        twice += double{a.x} * b.y - double{b.x} * a.y;
    }
    return std::abs(twice) / 2;
}

void measure(std::size_t first, int count) {
    for (int i = 0; i < count; i += 3) {
        Corners triangle;
        for (int corner = 0; corner < 3; ++corner) {
            const Vertex& vertex = seen.vertices[seen.indices[first + static_cast<std::size_t>(i + corner)]];
            const glm::vec4 clip = seen.worldToClip * glm::vec4(vertex.position, 1);
            triangle.push_back((glm::vec2(clip) / clip.w + 1.f) * 0.5f * seen.screen);
        }
        for (int axis = 0; axis < 2; ++axis) {
            cut(triangle, axis, seen.low[axis], 1);
            cut(triangle, axis, seen.high[axis], -1);
        }
        seen.area += areaOf(triangle);
    }
}

}  // namespace

DrawnArea::DrawnArea() {
    unloadGl();
    gl.Viewport = [](GLint, GLint, GLsizei width, GLsizei height) { seen.screen = {width, height}; };
    gl.Scissor = [](GLint x, GLint y, GLsizei width, GLsizei height) {
        seen.low = {x, y};
        seen.high = seen.low + glm::vec2(width, height);
    };
    gl.BufferData = [](GLenum kind, GLsizeiptr, const void* data, GLenum) {
        if (kind == GL_ARRAY_BUFFER)
            seen.vertices = static_cast<const Vertex*>(data);
        else
            seen.indices = static_cast<const std::uint32_t*>(data);
    };
    gl.UniformMatrix4fv = [](GLint, GLsizei, GLboolean, const GLfloat* matrix) {
        if (!std::exchange(seen.placeIsKnown, true)) seen.worldToClip = glm::make_mat4(matrix);
    };
    gl.DrawElements = [](GLenum, GLsizei count, GLenum, const void* offset) {
        measure(reinterpret_cast<std::uintptr_t>(offset) / sizeof(std::uint32_t), count);
        seen.placeIsKnown = false;
        ++seen.calls;
    };
    forget();
}

DrawnArea::~DrawnArea() { unloadGl(); }

void DrawnArea::forget() { seen.area = seen.calls = 0; }
double DrawnArea::layers() const { return seen.area / (double{seen.screen.x} * seen.screen.y); }
int DrawnArea::calls() const { return seen.calls; }
