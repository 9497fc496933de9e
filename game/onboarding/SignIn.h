/// Links a club to the user's account with a sign-in provider, so that he finds it again on another device. It is
/// offered in the title, when he begins, and later in the settings.
#pragma once

#include "engine/canvas/Element.h"
#include "game/api/HttpRequest.h"

class Title;

/// A service with which the user signs in. Each platform brings its own. Where there is none, as on a PC, its button is
/// hidden.
class SignInProvider {
public:
    virtual ~SignInProvider() = default;
    /// Lets the user sign in. The club server knows him by the token, which is empty when he has given up or failed.
    virtual void SignIn(std::function<void(const std::string& token)> done) = 0;
    virtual void SignOut() {}
};

class SignIn : public Component {
public:
    enum Way { Facebook, Google, Apple };
    static inline std::array<std::shared_ptr<SignInProvider>, 3> providers;
    /// This device's club is linked to that provider.
    static bool IsTied(Way way);

    void OnClickFacebookLogin() { Begin(Facebook); }
    void OnClickGoogleLogin() { Begin(Google); }
    void OnClickAppleLogin() { Begin(Apple); }

    std::function<void()> successCallback;  // after this club has been linked

    void Created() override;

private:
    void Begin(Way way);
    void Start();
    void OnCheck(bool hasClub);
    // What the user may decide on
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
