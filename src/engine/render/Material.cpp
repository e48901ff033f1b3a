#include "render/Material.h"

namespace {

struct MaterialSettings {
    std::string shader = "sprite";
    ShaderValues values;
    RECORD(MaterialSettings, shader, values)
};

}  // namespace

std::shared_ptr<Material> Material::read(const Json& json, std::string_view name, AssetSource* assets) {
    const TemplateContext context(assets, nullptr);
    auto settings = recordFrom<MaterialSettings>(json, name, {.context = &context});
    auto material = std::make_shared<Material>(Shader::load(settings.shader));
    material->values = std::move(settings.values);
    material->setKey(std::string(name));
    return material;
}
