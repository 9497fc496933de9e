/// What the lobby tells its tabs, and the play tab its pages. The lobby knows no more of them, since their folders
/// stand above its own.
#pragma once

/// One of the lobby's tabs. A tab is made when it is first needed.
class LobbyTab {
public:
    virtual ~LobbyTab() = default;
    /// Updates the red dots inside.
    virtual void UpdateAlarm() = 0;
    /// A match stands still behind whatever is open now, see Loop::Hold.
    virtual bool MatchWaits() const { return false; }
    /// Is called when the tab's button is tapped while the tab is shown.
    virtual void ShowFirstPage() {}
    /// Is called when another tab is chosen.
    virtual void DestroyExposeScroll() {}
    /// Is called when the game goes on after it has stood still, since boosts may have begun or ended meanwhile.
    virtual void InitSpeedUp() {}
};

/// The shop's tab, to which a user is led when he is short of anything.
class ShopTab : public LobbyTab {
public:
    /// The shop offers a pack with that VX::Data::RewardType. Otherwise the chip shop sells such goods one by one.
    virtual bool HasPackOf(int type) const = 0;
    virtual void ShowChipShop() = 0;
    /// Closes all popups and shows that pack, or the chip shop.
    virtual void LeadTo(int type) = 0;
};

/// A page that fills itself anew each time the play tab comes to it. Other pages are only shown.
class TabPage {
public:
    virtual ~TabPage() = default;
    /// Fills and shows it.
    virtual void Init() = 0;
    virtual void UpdateAlarm() {}
    virtual void UpdateGuideMission() {}
    /// Is called when the club's colours, players or tactics have changed.
    virtual void UpdateStar() {}
};
