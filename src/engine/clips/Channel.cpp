#include "clips/Channel.h"

std::optional<Channel> Channel::find(SceneObject& object, std::string_view member) {
    Channel channel;
    channel.m_object = object;

    std::string_view name = member;
    if (name.size() > 2 && name[name.size() - 2] == '.')
        if (const std::size_t axis = std::string_view("xyzw").find(name.back()); axis != name.npos) {
            channel.m_axis = static_cast<int>(axis);
            name.remove_suffix(2);
        }

    static constexpr std::pair<std::string_view, Kind> ofObjects[] = {{"at", Kind::at}, {"turn", Kind::turn},
        {"scale", Kind::scale}, {"active", Kind::active}, {"rect.at", Kind::rectAt},
        {"rect.size", Kind::rectSize}};
    for (const auto& [known, kind] : ofObjects)
        if (name == known) {
            channel.m_kind = kind;
            return channel;
        }

    const std::size_t dot = std::min(name.find('.'), name.size());
    for (const auto& component : object.components()) {
        if (component->type().name != name.substr(0, dot)) continue;
        const MemberPlace place =
            component->type().find(*component, name.substr(std::min(dot + 1, name.size())));
        const auto take = [&]<class T>(Kind kind, const T* at) {
            if (at) {
                channel.m_kind = kind;
                channel.m_member = place.at;
            }
        };
        take(Kind::flag, place.as<bool>());
        take(Kind::whole, place.as<int>());
        take(Kind::number, place.as<float>());
        take(Kind::two, place.as<glm::vec2>());
        take(Kind::three, place.as<glm::vec3>());
        take(Kind::colour, place.as<Colour>());
        if (!place.rest.empty()) {  // as in "values._Alpha", a value for the shader
            channel.m_member = place.as<ShaderValues>();
            channel.m_kind = Kind::shader;
            channel.m_shaderValue = place.rest;
        }
        if (!channel.m_member) return std::nullopt;
        channel.m_component = component.get();
        return channel;
    }
    return std::nullopt;
}

bool Channel::steps() const {
    return m_kind == Kind::active || m_kind == Kind::flag || m_kind == Kind::whole;
}

glm::vec4 Channel::read() const {
    const glm::vec4 whole = readWhole();
    return m_axis < 0 ? whole : glm::vec4(whole[m_axis]);
}

void Channel::write(const glm::vec4& value) const {
    if (m_axis < 0) return writeWhole(value);
    glm::vec4 whole = readWhole();
    whole[m_axis] = value.x;
    writeWhole(whole);
}

glm::vec4 Channel::readWhole() const {
    const SceneObject* object = m_object.get();
    if (!object || (m_member && !m_component)) return glm::vec4(0);
    switch (m_kind) {
    case Kind::at: return {object->localPosition(), 0};
    case Kind::turn: return {object->localRotation() == m_turned ? m_angles : object->localAngles(), 0};
    case Kind::scale: return {object->localScale(), 0};
    case Kind::active: return glm::vec4(object->activeSelf() ? 1.f : 0.f);
    case Kind::rectAt: return {object->anchoredPosition(), 0, 0};
    case Kind::rectSize: return {object->sizeDelta(), 0, 0};
    case Kind::flag: return glm::vec4(*static_cast<bool*>(m_member) ? 1.f : 0.f);
    case Kind::whole: return glm::vec4(static_cast<float>(*static_cast<int*>(m_member)));
    case Kind::number: return glm::vec4(*static_cast<float*>(m_member));
    case Kind::two: return {*static_cast<glm::vec2*>(m_member), 0, 0};
    case Kind::three: return {*static_cast<glm::vec3*>(m_member), 0};
    case Kind::colour: {
        const auto& colour = *static_cast<Colour*>(m_member);
        return {colour.r, colour.g, colour.b, colour.a};
    }
    case Kind::shader: {
        const ShaderValue* value = static_cast<ShaderValues*>(m_member)->find(*m_shaderValue);
        const auto* numbers = value ? std::get_if<glm::vec4>(value) : nullptr;
        return numbers ? *numbers : glm::vec4(0);
    }
    }
    return glm::vec4(0);
}

void Channel::writeWhole(const glm::vec4& value) const {
    SceneObject* object = m_object.get();
    if (!object || (m_member && !m_component)) return;
    switch (m_kind) {
    case Kind::at: return object->setLocalPosition(value);
    case Kind::turn:
        if (glm::vec3(value) == m_angles && object->localRotation() == m_turned) return;
        object->setLocalAngles(value);
        m_turned = object->localRotation();
        m_angles = value;
        return;
    case Kind::scale: return object->setLocalScale(value);
    case Kind::active:
        if (object->activeSelf() != (value.x != 0)) object->setActive(value.x != 0);
        return;
    case Kind::rectAt: return object->setAnchoredPosition(value);
    case Kind::rectSize: return object->setSizeDelta(value);
    case Kind::flag: *static_cast<bool*>(m_member) = value.x != 0; return;
    case Kind::whole: *static_cast<int*>(m_member) = static_cast<int>(value.x); return;
    case Kind::number: *static_cast<float*>(m_member) = value.x; return;
    case Kind::two: *static_cast<glm::vec2*>(m_member) = value; return;
    case Kind::three: *static_cast<glm::vec3*>(m_member) = value; return;
    case Kind::colour: *static_cast<Colour*>(m_member) = {value.r, value.g, value.b, value.a}; return;
    case Kind::shader: static_cast<ShaderValues*>(m_member)->set(*m_shaderValue, value); return;
    }
}
