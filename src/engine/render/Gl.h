#pragma once

#include <GLES3/gl3.h>

// A table of all functions of OpenGL ES that we call.
//
// At first these functions do nothing. So pictures, materials and whole worlds can be made and drawn without
// a window: in tests of the game's rules, in the content build, and in measures of our own work.
// clang-format off
#define GL_FUNCTIONS(use) \
    use(ActiveTexture) use(AttachShader) use(BindBuffer) use(BindFramebuffer) use(BindRenderbuffer) \
    use(BindTexture) use(BindVertexArray) use(BlendFunc) use(BufferData) use(Clear) use(ClearColor) \
    use(CompileShader) use(CreateProgram) use(CreateShader) use(DeleteBuffers) \
    use(DeleteFramebuffers) use(DeleteProgram) use(DeleteRenderbuffers) use(DeleteShader) \
    use(DeleteTextures) use(DeleteVertexArrays) use(Disable) use(DrawElements) use(Enable) \
    use(EnableVertexAttribArray) use(Finish) use(FramebufferRenderbuffer) use(FramebufferTexture2D) use(GenBuffers) \
    use(GenFramebuffers) use(GenRenderbuffers) use(GenTextures) use(GenVertexArrays) \
    use(GetIntegerv) use(GetProgramInfoLog) use(GetProgramiv) use(GetShaderInfoLog) use(GetShaderiv) \
    use(GetUniformLocation) use(LinkProgram) use(PixelStorei) use(ReadPixels) \
    use(RenderbufferStorage) use(Scissor) use(ShaderSource) use(TexImage2D) use(TexParameteri) \
    use(TexSubImage2D) use(Uniform1f) use(Uniform1i) use(Uniform2fv) use(Uniform3fv) use(Uniform4fv) \
    use(UniformMatrix4fv) use(UseProgram) use(VertexAttribPointer) use(Viewport)
// clang-format on

struct GlTable {
#define GL_MEMBER(name) decltype(&gl##name) name;
    GL_FUNCTIONS(GL_MEMBER)
#undef GL_MEMBER
    unsigned context = 0;  // grows with every load; objects of older contexts no longer exist
};

extern GlTable gl;

// Fills the table from the current context; throws std::runtime_error naming a function that is missing.
void loadGl(void* (*find)(const char* name));
void unloadGl();  // back to functions that do nothing
