/*
 * Turns the possession choice to one test play and draws each man's script over the running match.
 * Repeat sets the test flags in GameProperty, and a new play's name arrives through Beginning,
 * which stamps the clock. From that stamp, LateFrame has Follow add up the durations of each
 * script in every frame, so nothing but the stamp, the name and the count of used floor labels is
 * carried along.
 */
#include "game/match/PlayView.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "engine/world/Sprites.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/Player.h"
#include "game/match/PosetionManager.h"

namespace {

constexpr double starts = 0.1;  // scripts, after the set-up
constexpr float aboveFloor = 0.1f;

/// Some actions lead the man to their target, passes only the ball.
enum class Leads { Nowhere, Him, Ball };
// The underlined values serve as exclusive bounds, so this depends on the order of the enum. An
// action without a target draws no line.
Leads Follows(const PlayerAction& action) {
    if (!action.target) return Leads::Nowhere;
    using enum PlayerActionTypes;
    if (action.action > ____PASS____ && action.action < ____MOVE____) return Leads::Ball;
    const bool shoots = action.action > ____SHOOT____ && action.action < ____DUNK____;
    return IsRun(action.action) || IsDribble(action.action) || shoots ? Leads::Him : Leads::Nowhere;
}

}  // namespace

void PlayView::Repeat(const std::string& play) {
    // Checked before anything is set, so an unknown name leaves the test settings as they were.
    if (play != "all" && !PosetionList::Get().Find(play)) throw std::runtime_error("There is no play " + play + ".");
    GameProperty& property = *GameInfo::Property();
    property.useTest = true;
    property.useTestPlayPosetionSequencialy = play == "all";
    if (play != "all") property.testPosetion = play;
}

void PlayView::Beginning::TestUpdatePosetionText(const std::string& name) {
    play = name;
    moment = Clock::now;
}

std::string PlayView::Moment(double time) const {
    return Log::Line(std::fixed, std::setprecision(1), time - beginning.moment);
}

void PlayView::LateFrame() {
    const PosetionManager* match = Find<PosetionManager>();
    const Camera* camera = Camera::Main();
    // Follow uses the main camera without asking again, so this check has to come first.
    if (!match || !camera) return;
    txtPlay->Set(beginning.play + "  " + Moment(Clock::now));

    constexpr Colour attack{1, 0.55f, 0.1f}, defence{0.45f, 0.7f, 1};
    const StagePosetion& stage = match->stagePosetion;
    size_t line = 0;
    marked = 0;
    for (const auto& [team, letter, colour] :
         {std::tuple(&stage.offense, 'A', attack), {&stage.defense, 'D', defence}}) {
        for (size_t n = 0; n < team->size() && line < men.size(); n++, line++) {
            const Player& man = *(*team)[n];
            marks[line]->Set(std::to_string(n + 1));
            marks[line]->SetColour(colour);
            marks[line]->object().SetWorldPosition(camera->ToScreen(man.character->NamePosition->WorldPosition()));
            Follow(man, letter + std::to_string(n + 1), colour, line);
        }
    }
    // Labels that the last frame filled and this one didn't need would otherwise stay on the
    // floor.
    for (size_t n = marked; n < moments.size(); n++) moments[n]->Set("");
}

void PlayView::Follow(const Player& man, const std::string& name, const Colour& colour, size_t line) {
    constexpr float step = 1.5f;     // shorter ones need no moment
    constexpr double glance = 0.05;  // a man who turns his head does something else at the same time
    constexpr size_t letters = 50;   // in the line
    const glm::vec3 above(0, aboveFloor, 0);
    glm::vec3 here = OnFloor(man.object().WorldPosition()) + above;
    // With a stamp of 20.0 and durations of 1.5 and 2, the actions end at 21.6 and 23.6, shown as
    // 1.6 and 3.6.
    double begins = beginning.moment + starts;
    std::string now = name, then;
    for (const PlayerAction& action : man.script.actionList) {
        const double ends = begins + action.duration;
        if (begins > Clock::now && action.duration > glance && then.size() < letters)
            then += Log::Line(then.empty() ? "" : ", ", Moment(begins), ' ', NameOf(action.action));
        else if (begins <= Clock::now && ends > Clock::now)
            now += Log::Line("  ", NameOf(action.action));
        // Finished actions draw nothing but still count in the time. After a pass the next line
        // starts from the same spot, as the man himself hasn't moved.
        if (const Leads leads = ends > Clock::now ? Follows(action) : Leads::Nowhere; leads != Leads::Nowhere) {
            const glm::vec3 there = OnFloor(Player::PlaceOf(*action.target)) + above;
            DebugLine::all.push_back({here, there, leads == Leads::Ball ? Colour{1, 1, 1} : colour});
            if (leads == Leads::Him) {
                if (glm::distance(here, there) > step && marked < moments.size()) {
                    moments[marked]->Set(Moment(ends));
                    moments[marked]->SetColour(colour);
                    moments[marked++]->object().SetWorldPosition(Camera::Main()->ToScreen(there));
                }
                here = there;
            }
        }
        begins = ends;
    }
    men[line]->Set(now);
    men[line]->SetColour(colour);
    // The last entry may overshoot the limit, as its length isn't known beforehand: 45 letters and
    // 10 more make 55, and the cut at the last comma leaves 45.
    next[line]->Set(then.size() < letters ? then : then.substr(0, then.rfind(',')));
}
