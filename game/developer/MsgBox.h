/// The question of the stage game's screens and of the test menu. It is separate from the lobby's popups: it has no
/// dark backdrop, and the back key doesn't close it. A screen can hold several.
#pragma once

#include "engine/core/Tween.h"
#include "game/core/ScreenParts.h"

class MsgBox : public Component {
public:
    void Show();
    void Show(const std::string& msg, std::function<void()> yes, std::function<void()> no);
    void Show(const std::string& title, const std::string& msg, std::function<void()> yes, std::function<void()> no);
    /// An empty label or a size of 0 leaves the present one.
    void Show(const std::string& msg, float fSize, const std::string& tYes, const std::string& tNo,
              std::function<void()> yes, std::function<void()> no);
    void SetCallback(std::function<void()> callback) { onYes = std::move(callback); }

    /// Game time goes on at once, and `yes` is called when the box has closed.
    void OnYes();
    /// `no` is called first, since it may let game time go on.
    void OnNo();
    void OnClose(std::function<void()> callback) { CloseAnimation(std::move(callback)); }

private:
    void ShowAnimation();
    void CloseAnimation(std::function<void()> callback);

    Ref<Object> panel;  // the box with its shade
    std::function<void()> onYes, onNo;
    Maybe<Text> text, textTitle, textYes, textNo;
    Maybe<Element> box;
    Tween motion;  // in real time, so that it also closes while the game stands still

    NAMES(MsgBox, panel, text, textTitle, box, textYes, textNo, OnYes, OnNo)
};
