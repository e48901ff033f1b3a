#pragma once

#include "content/BankPrice.h"
#include "scene/ComponentType.h"

// On a card of the shop: shows the extra gold while the happy hour lasts, else the ribbon that its product asks for.
class HappyHourPackController : public Component {
public:
    void SetBankProduct(BankPrice product);
    static constexpr auto record() {
        using H = HappyHourPackController;
        return fields(field(&H::EnableOnActive, "EnableOnActive"),
            field(&H::DisableOnActive, "DisableOnActive"), field(&H::RegularGoldText, "RegularGoldText"),
            field(&H::IncreasedGoldText, "IncreasedGoldText"),
            field(&H::IncreasePercentText, "IncreasePercentText"));
    }

protected:
    void frame() override;

private:
    void setActivity();

    std::vector<Ref<SceneObject>> EnableOnActive, DisableOnActive;
    Ref<SceneObject> RegularGoldText, IncreasedGoldText, IncreasePercentText;
    BankPrice m_bankProduct;
    bool m_happyHour = false;
};
