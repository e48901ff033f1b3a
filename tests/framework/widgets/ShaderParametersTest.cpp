#include "widgets/ShaderParameters.h"

#include "engine/ui/Screen.h"
#include "render/Visuals.h"

#include <gtest/gtest.h>

namespace {

class ShaderParametersTest : public testing::Test, protected Screen {
protected:
    ShaderParametersTest() { addShaderParameters(types); }
    glm::vec4 global(const char* name) {
        const ShaderValue* value = scene.shared<Visuals>().values.find(name);
        return value ? std::get<glm::vec4>(*value) : glm::vec4(-1);
    }
};

TEST_F(ShaderParametersTest, AClockBeginsWithItsObjectAndStartsAnewAfterAThousand) {
    frame(5);
    show(R"({"ShaderTime_Core": {}})");
    frame(0);
    EXPECT_EQ(global("_Core_ShaderTime"), glm::vec4(0));
    for (int i = 0; i < 10; ++i) frame(100.5);
    const glm::vec4 time = global("_Core_ShaderTime");
    EXPECT_NEAR(time.x, 100.5, 0.01);
    EXPECT_NEAR(time.w, 5, 0.01);
}

}  // namespace
