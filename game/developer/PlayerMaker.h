/// A tool for making players: it shows any player in any dress and with any clip, and everything about his looks can be
/// changed. `./play --scene PlayerMaker`
#pragma once

#include "game/core/HoldRepeat.h"
#include "game/people/PlayerFigure.h"
#include "game/records/PlayerStat.h"

/// A value with a button for less and one for more. Held down, the buttons go on.
class Knob : public Component {
public:
    std::function<void(int by)> turned;
    Ref<Text> txtName, txtValue;

    void Less() { Turn(-1); }
    void More() { Turn(1); }
    void Stop() { repeat.End(); }

private:
    void Turn(int by);

    HoldRepeat repeat;

    NAMES(Knob, txtName, txtValue, Less, More, Stop)
};

class PlayerMaker : public Component {
    /// A value and its choices, by number or by name. After the last one comes the first.
    struct Setting {
        const char* name;
        int* value;
        int first, count;
        std::vector<std::string> words = {};
    };

    void Started() override;
    void Frame() override;
    void LateFrame() override;
    std::vector<Setting> Settings();
    void Change(const Setting& setting, int by);
    void InitPlayer();

    int playerId = 1, emblem = 1, dress = 0, pickupIndex = 0, clip = 0, turn = 0, view = 0;
    PlayerStat looks;  // those of the table, with all changes made here
    std::vector<std::string> clips;

    Ref<PlayerFigure> figure;
    std::vector<Ref<Knob>> knobs;

    NAMES(PlayerMaker, figure, knobs)
};
