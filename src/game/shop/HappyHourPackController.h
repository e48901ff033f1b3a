#pragma once

#include "content/BankPrice.h"
#include "scene/ComponentType.h"

// On a card of the shop: shows the extra gold while the happy hour lasts, else the ribbon that its product asks for.
class HappyHourPackController : public Component {
public:
    void SetBankProduct(BankPrice product);
    RECORD(HappyHourPackController, EnableOnActive, DisableOnActive, RegularGoldText, IncreasedGoldText,
        IncreasePercentText)

protected:
    void frame() override;

private:
    void setActivity();

    std::vector<Ref<SceneObject>> EnableOnActive, DisableOnActive;
    Ref<SceneObject> RegularGoldText, IncreasedGoldText, IncreasePercentText;
    BankPrice m_bankProduct;
    bool m_happyHour = false;
};
