#pragma once

#include "content/BankPrice.h"
#include "scene/ComponentType.h"

// Sits on a card of the shop. It shows the extra gold while the happy hour lasts, and otherwise the
// ribbon that the product asks for.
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
