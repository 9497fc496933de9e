/// What the lobby tells its tabs and the play tab its pages. They stand above, and no more of them is known here.
#pragma once

/// One of the lobby's tabs, once it is made.
class LobbyTab {
public:
    virtual ~LobbyTab() = default;
    /// The red dots inside.
    virtual void UpdateAlarm() = 0;
    /// A match stands still behind whatever is open now, see Loop::Hold.
    virtual bool MatchWaits() const { return false; }
    /// Its button is tapped while it is shown.
    virtual void ShowFirstPage() {}
    /// Another tab is chosen.
    virtual void DestroyExposeScroll() {}
    /// The game goes on after it has stood still, and boosts may have begun or ended meanwhile.
    virtual void InitSpeedUp() {}
};

/// The shop's, to which whoever is short of anything is led.
class ShopTab : public LobbyTab {
public:
    /// There is a pack of that VX::Data::RewardType. Otherwise the chip shop sells it one by one.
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
    /// The club's colours, players or tactics have changed.
    virtual void UpdateStar() {}
};
