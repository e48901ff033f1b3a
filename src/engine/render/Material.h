#pragma once

#include "render/Shader.h"

// A shader with values for it. Materials are shared: changing one changes all things that are drawn with it.
class Material : public AssetBase {
public:
    Asset<Shader> shader;
    ShaderValues values;

    Material() = default;
    explicit Material(Asset<Shader> drawnBy) : shader(std::move(drawnBy)) {}

    // {"shader": "Quorb/Blanket", "values": {"_Alpha": 1}}
    static std::shared_ptr<Material> read(const Json& json, std::string_view name, AssetSource* assets);
};
