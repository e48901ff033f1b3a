/*
 * Lets headers name the rendering classes by pointer or reference without their definitions.
 */
#pragma once

class Camera;
class DrawList;
class Material;
class Mesh;
class Painter;
class Renderer;
class Shader;
class ShaderValues;
class Sprite;
class Texture;
class Visuals;
class Window;
