/// What a phone's services offer beside a game: a leaderboard, the pictures of friends, and showing others what is on
/// the screen. Each platform brings its own; on a PC there is only the last one, by mail. No screen asks for them yet:
/// one that does hides its button as long as there is no service.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Routine.h"

class LeaderboardService {
public:
    virtual ~LeaderboardService() = default;
    virtual bool IsAuthenticated() const = 0;
    virtual void Authenticate(std::function<void(bool success)> done) = 0;
    virtual void Report(const std::string& board, int score) = 0;
    virtual void Show() = 0;
};

/// Signs the user in when that is needed. Nothing is reported or shown without a service, or when he refuses.
struct GameCenter {
    static inline std::shared_ptr<LeaderboardService> service;
    static void GameCenterLogin(const std::function<void(bool success)>& callback);
    static void ReportScore(int score);
    static void ShowLeaderboard();
};

class ProfileService {
public:
    virtual ~ProfileService() = default;
    /// Calls back with no picture when there is none, or when it can't be fetched.
    virtual void Get(const std::string& path, std::function<void(const Bitmap* picture)> done) = 0;
};

/// Each picture is fetched once and kept while the game runs.
struct ProfilePicManager {
    static inline std::shared_ptr<ProfileService> service;
    static void GetPic(const std::string& profileId, std::function<void(const Picture* picture)> cb);
    static void GetPic(const std::string& profileId, const Ref<Image>& img);
};

struct SHARE_INFO {
    static inline std::string SUBJECT, TEXT;
    static inline std::string TARGETURL;  // the game's page in a store, where there is one
};

class ClickHandler : public Component {
public:
    void ShareSomething();

private:
    Routine TakeScreenshotAndShare();
    static void AndoridLocalCode();
    static std::filesystem::path MakeSampleScreenShotImage();

    NAMES(ClickHandler, ShareSomething)
};
