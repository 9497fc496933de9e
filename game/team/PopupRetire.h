/// Takes leave of players whose contracts are over.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/api/Operation.h"
#include "game/core/PopUpController.h"
#include "game/people/PlayerCard.h"

/// Says goodbye to a star: he retires for gems, or starts anew for dollars. After enough games he goes as a legend.
class PopupRetirePanel_3_5 : public Component {
public:
    void Init(std::shared_ptr<VX::Data::Player> player);
    void OnRetire();
    void OnReset();

private:
    void Leave(const VX::Http::Operation<int, std::string>& request, int reward, const Ref<Button>& pressed);
    void SetButtons(bool on);

    std::shared_ptr<VX::Data::Player> player;
    bool bLegend = false;
    Ref<PlayerCard> card;
    Ref<Object> legend;
    Ref<Text> txtRewardRetire, txtRewardReset;
    Ref<Button> btnRetire, btnReset;

    NAMES(PopupRetirePanel_3_5, card, legend, txtRewardRetire, txtRewardReset, btnRetire, btnReset, OnRetire, OnReset)
};

class RetirePlayerCard : public Component {
public:
    void Show(const std::shared_ptr<VX::Data::Player>& player);

private:
    Ref<PlayerCard> card;
    Ref<Text> txtReward;

    NAMES(RetirePlayerCard, card, txtReward)
};

/// Says goodbye to all others together, for dollars.
class PopupRetirePanel_1_2 : public Component {
public:
    void Init(const VX::Data::Rows<VX::Data::Player>& players);
    void OnReward();

private:
    std::vector<Ref<RetirePlayerCard>> retireList;
    Ref<Scroll> scrollView;
    Ref<Text> txtReward;
    Ref<Button> btnRetire;

    NAMES(PopupRetirePanel_1_2, retireList, scrollView, txtReward, btnRetire, OnReward)
};

class PopupRetire : public PopUpController {
public:
    void Open_35(const std::shared_ptr<VX::Data::Player>& star);
    void Open_12(const VX::Data::Rows<VX::Data::Player>& players);
    /// The players have left: the reward flies from the button, and others may play now.
    void End(int reward, const Button& pressed);
    void OnClose() override;

private:
    void Open(bool star);
    void Hidden() override { ending.Kill(); }  // the next player may be shown here at once

    Tween ending;
    Ref<Text> txtGrade;  // how many stars they have
    Ref<PopupRetirePanel_3_5> panel_3_5;
    Ref<PopupRetirePanel_1_2> panel_1_2;

    NAMES(PopupRetire, txtGrade, panel_3_5, panel_1_2)
};
