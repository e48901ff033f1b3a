#pragma once

class AssetBase;
class AssetSource;
class Component;
class ComponentTypes;
class Placed;
class Scene;
class SceneObject;
class Template;
struct ComponentType;
