#include "render/Shader.h"

#include "base/Log.h"
#include "files/Files.h"

#include <algorithm>
#include <sstream>

namespace {

// This text is put before each shader file. The attributes have the same numbers as in Painter.
constexpr std::string_view before = R"(
precision highp float;
precision highp int;
#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec2 vertexUv;
layout(location = 3) in vec2 vertexUv2;
layout(location = 4) in vec4 vertexColour;
#define passed out
#else
#define passed in
layout(location = 0) out vec4 result;
#endif
uniform mat4 _WorldToScreen;
uniform sampler2D _MainTex;
passed vec3 position;
passed vec3 normal;
passed vec2 uv;
passed vec2 uv2;
passed vec4 colour;
#ifndef VERTEX
vec4 tinted(vec4 point) { return point * vec4(colour.rgb * colour.a, colour.a); }
#endif
)";

constexpr std::string_view after = R"(
#ifdef VERTEX
void main() {
    position = vertexPosition;
    normal = vertexNormal;
    uv = vertexUv;
    uv2 = vertexUv2;
    colour = vertexColour;
#ifdef MOVES
    position = moved(position);
#endif
    gl_Position = _WorldToScreen * vec4(position, 1.0);
}
#else
void main() { result = shade(); }
#endif
)";

constexpr std::string_view pink =
    "vec4 shade() { return vec4(1.0, 0.0, 0.8, 1.0) * texture(_MainTex, uv).a; }\n";

constexpr std::pair<std::string_view, Shader::Kind> kinds[] = {{"float", Shader::Kind::number},
    {"vec2", Shader::Kind::vector2}, {"vec3", Shader::Kind::vector3}, {"vec4", Shader::Kind::vector4},
    {"mat4", Shader::Kind::matrix}, {"sampler2D", Shader::Kind::texture}};

// The parts of a vertex that carry the `each` values.
constexpr std::string_view eachPlaces[] = {
    "normal.x", "normal.y", "normal.z", "uv2.x", "uv2.y", "uv.x", "uv.y"};
static_assert(std::size(eachPlaces) == Shader::eachRoom);

// Compiles one part of a shader. Returns the reason if it fails.
std::string compileStage(GLuint shader, std::string_view text) {
    const char* start = text.data();
    const auto length = static_cast<GLint>(text.size());
    gl.ShaderSource(shader, 1, &start, &length);
    gl.CompileShader(shader);
    GLint good = GL_TRUE;
    gl.GetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return {};
    char reason[2000] = "";
    gl.GetShaderInfoLog(shader, sizeof reason, nullptr, reason);
    return *reason ? reason : "the driver gives no reason";
}

// A file may end with the line `#include "other.glsl"`.
std::optional<std::string> readWithIncluded(const std::string& file) {
    constexpr std::string_view include = "#include \"";
    std::optional<std::string> text = readResource(file);
    const std::size_t line = text ? text->rfind(include) : std::string::npos;
    if (line == std::string::npos) return text;
    const std::size_t name = line + include.size();
    const std::optional<std::string> other =
        readResource("shaders/" + text->substr(name, text->find('"', name) - name));
    return other ? text->substr(0, line) + *other : other;
}

}  // namespace

std::shared_ptr<Shader> Shader::load(std::string_view name) {
    // They stay until the program ends. There are few, and the painter may draw its last picture once more.
    static std::map<std::string, std::shared_ptr<Shader>, std::less<>> loaded;
    if (const auto found = loaded.find(name); found != loaded.end()) return found->second;
    const std::string file = fmt::format("shaders/{}.glsl", name);
    const std::optional<std::string> text = readWithIncluded(file);
    if (!text) logError("{}: there is no such shader; what uses it is drawn in pink", file);
    auto shader = std::make_shared<Shader>(file, text ? *text : pink);
    shader->setKey(std::string(name));
    loaded[shader->key()] = shader;
    return shader;
}

Shader::Shader(std::string name, std::string_view text)
    : m_name(std::move(name)), m_text(text), m_multiplies(text.find("#define MULTIPLIES") != text.npos) {
    readValues();
}

Shader::~Shader() {
    if (m_program && m_context == gl.context) gl.DeleteProgram(m_program);
}

// Finds the lines that begin with "uniform" or "each". Names of `each` values are then replaced by their
// places in the vertex.
void Shader::readValues() {
    std::istringstream lines(m_text);
    std::string line, result;
    std::size_t used = 0;
    while (std::getline(lines, line)) {
        std::istringstream words(line);
        std::string word, type, name;
        words >> word >> type >> name;
        const auto kind = std::ranges::find(kinds, type, &std::pair<std::string_view, Kind>::first);
        if ((word == "uniform" || word == "each") && name.ends_with(';') && kind != std::end(kinds)) {
            name.pop_back();
            Value value{name, kind->second};
            if (const std::size_t standard = line.find("// ="); standard != line.npos) {
                std::istringstream numbers(line.substr(standard + 4));
                for (int i = 0; i < 4 && numbers >> value.standard[i];) ++i;
            }
            if (word == "uniform") {
                m_values.push_back(value);
            } else {
                const std::size_t count = static_cast<std::size_t>(value.kind) + 1;
                if (count > 4 || used + count > eachRoom) {
                    logError("{}: there is no room for the `each` value '{}'; they have {} numbers together",
                        m_name, name, eachRoom);
                    line.clear();
                } else {
                    std::string places;
                    for (std::size_t i = 0; i < count; ++i)
                        places.append(i ? ", " : "").append(eachPlaces[used + i]);
                    line = fmt::format("#define {} {}({})", name, type, places);
                    used += count;
                    m_each.push_back(value);
                }
            }
        }
        result.append(line).append("\n");
    }
    m_text = std::move(result);
}

bool Shader::build(const std::string& text) {
    m_program = gl.CreateProgram();
    std::string reason;
    const auto add = [&](GLenum stage, std::string_view define, std::string_view file) {
        const GLuint shader = gl.CreateShader(stage);
        reason = compileStage(
            shader, fmt::format("#version 300 es\n{}{}#line 1\n{}{}", define, before, file, after));
        gl.AttachShader(m_program, shader);
        gl.DeleteShader(shader);
        return reason.empty();
    };
    const bool moves = text.find("#ifdef VERTEX") != text.npos;
    const char* vertexDefines = moves ? "#define VERTEX\n#define MOVES" : "#define VERTEX";
    if (add(GL_FRAGMENT_SHADER, "", text) && add(GL_VERTEX_SHADER, vertexDefines, moves ? text : "\n")) {
        gl.LinkProgram(m_program);
        GLint good = GL_TRUE;
        gl.GetProgramiv(m_program, GL_LINK_STATUS, &good);
        if (good) return true;
        char message[2000] = "";
        gl.GetProgramInfoLog(m_program, sizeof message, nullptr, message);
        reason = message;
    }
    logError("{}: can't be used; what uses it is drawn in pink: {}", m_name, reason);
    gl.DeleteProgram(m_program);
    return false;
}

void Shader::compile() {
    m_context = gl.context;
    if (!build(m_text)) build(std::string(pink));
    gl.UseProgram(m_program);
    m_worldToScreen = gl.GetUniformLocation(m_program, "_WorldToScreen");
    GLint unit = 0;
    gl.Uniform1i(gl.GetUniformLocation(m_program, "_MainTex"), unit);
    for (Value& value : m_values) {
        value.location = gl.GetUniformLocation(m_program, value.name.text().c_str());
        if (value.kind == Kind::texture) gl.Uniform1i(value.location, ++unit);
    }
}

void Shader::use() {
    if (m_context != gl.context) compile();
    gl.UseProgram(m_program);
}
