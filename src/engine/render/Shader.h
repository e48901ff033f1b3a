#pragma once

#include "render/Gl.h"
#include "render/ShaderValues.h"

#include <array>

// How triangles are coloured. A shader is a text file "shaders/<name>.glsl" with one function:
//
//     uniform float _Alpha; // = 1
//     each float _Darkness;
//     vec4 shade() { return tinted(texture(_MainTex, uv)) * _Alpha * (1.0 - _Darkness); }
//
// The function may read `uv`, `uv2`, `normal`, `colour`, the world's `position`, and `_MainTex`, the picture.
// Its result must already be multiplied by alpha; a result with alpha 0 adds light. The value behind "// ="
// is used where nobody sets another one.
//
// An `each` value may differ from sprite to sprite within one draw call. These values take the place of
// `normal` and `uv2`, so there is room for five numbers. A shader that reads no picture has room for two
// more, in place of `uv`.
//
// With "#define MULTIPLIES" the result is multiplied by the colours behind it, as with coloured glass.
//
// A shader that also moves what it draws has two parts:
//
//     #ifdef VERTEX
//     vec3 moved(vec3 position) { return position + vec3(0.0, _Bounce, 0.0); }
//     #else
//     vec4 shade() { ... }
//     #endif
class Shader : public AssetBase {
public:
    // Returns the same shader for all calls with this name. When its file is missing or broken, the reason is
    // logged, and things with this shader are drawn in pink.
    static std::shared_ptr<Shader> load(std::string_view name);
    Shader(std::string name, std::string_view text);
    ~Shader() override;
    Shader(const Shader&) = delete;
    Shader& operator=(const Shader&) = delete;

    enum class Kind { number, vector2, vector3, vector4, matrix, texture };
    struct Value {
        ValueName name;
        Kind kind;
        glm::vec4 standard{0, 0, 0, 0};
        GLint location = -1;
    };
    [[nodiscard]] const std::vector<Value>& values() const { return m_values; }  // one for a whole draw call
    [[nodiscard]] const std::vector<Value>& eachValues() const { return m_each; }  // one for each sprite
    static constexpr int eachRoom = 7;
    [[nodiscard]] bool multiplies() const { return m_multiplies; }

    // Makes this the current shader; compiles it the first time.
    void use();
    [[nodiscard]] GLint worldToScreen() const { return m_worldToScreen; }

private:
    void readValues();
    void compile();
    bool build(const std::string& text);

    std::string m_name, m_text;
    std::vector<Value> m_values, m_each;
    bool m_multiplies;
    GLuint m_program = 0;
    GLint m_worldToScreen = -1;
    unsigned m_context = ~0u;  // the context for which it was compiled
};
