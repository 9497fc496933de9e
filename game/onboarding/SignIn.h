/// Ties a club to somebody who knows the player, so that he finds it again on another device: when he begins, in the
/// title, and later in the settings.
#pragma once

#include "engine/canvas/Element.h"
#include "game/api/HttpRequest.h"

class Title;

/// Each platform brings its own; a PC has none, and then nobody is offered any.
class SignInProvider {
public:
    virtual ~SignInProvider() = default;
    /// Asks the player. By the token the club server knows him; it is empty when he changed his mind or it didn't work.
    virtual void SignIn(std::function<void(const std::string& token)> done) = 0;
    virtual void SignOut() {}
};

class SignIn : public Component {
public:
    enum Way { Facebook, Google, Apple };
    static inline std::array<std::shared_ptr<SignInProvider>, 3> providers;
    /// This device's club is tied to him there.
    static bool IsTied(Way way);

    void OnClickFacebookLogin() { Begin(Facebook); }
    void OnClickGoogleLogin() { Begin(Google); }
    void OnClickAppleLogin() { Begin(Apple); }

    std::function<void()> successCallback;  // this club is tied now

    void Created() override;

private:
    void Begin(Way way);
    void Start();
    void OnCheck(bool hasClub);
    // What the player may decide on
    void Link();
    void Switch();
    void BeginNew(bool besideOld);
    void GiveUp();

    VX::Http::HttpResponseCallback Then(std::function<void(const Json& data)> next);
    void Ask(const char* question, std::function<void()> yes, std::function<void()> no);
    void Done(std::function<void()> next);
    void Fail();
    void Tell(const std::string& text, std::function<void()> next = {});

    Ref<Object> panelProviders, btnFacebook, btnGoogle, btnApple;
    Ref<Title> title;
    Way way = Facebook;
    std::string token;
    int attempt = 0;

    NAMES(SignIn, panelProviders, btnFacebook, btnGoogle, btnApple, OnClickFacebookLogin, OnClickGoogleLogin,
          OnClickAppleLogin)
};
