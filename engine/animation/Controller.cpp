/*
 * Turns the text of a controller into states, switches and clips, and keeps the result for as long
 * as the program runs. Reader takes one line at a time, each under its own Guarded with path and
 * number, and Line chooses by the first word what to do with the rest. States are looked up by
 * name while reading and linked by index, so a state must stand above the lines that mention it.
 * Finish comes last and fills in what follows a clip that ends.
 */
#include "engine/animation/Controller.h"

#include <iomanip>

#include "engine/core/Log.h"
#include "engine/services/Files.h"

namespace {

// States point into these lists, so a list must not change once it is filled. A file that fails to
// load leaves an empty list, and later calls return that without trying again.
const std::vector<Clip>& BakedClips(const std::string& file) {
    static std::map<std::string, std::vector<Clip>> known;
    auto [at, added] = known.try_emplace(file);
    if (added)
        for (ClipData& data : ClipData::Load(Resources::Path("baked/" + file)))
            at->second.push_back({std::move(data), {}});
    return at->second;
}

// std::quoted takes a name with blanks in quotes as well as a bare word.
template <class Value>
Value Next(std::istream& words) {
    Value value;
    if constexpr (std::is_same_v<Value, std::string>)
        words >> std::quoted(value);
    else
        words >> value;
    if (!words) throw std::runtime_error("something is missing or no number");
    return value;
}
// Skips blanks first, so that blanks at the end of a line don't count as another word.
bool More(std::istream& words) { return !(words >> std::ws).eof(); }

Ease EaseNamed(const std::string& name) {
    static const std::map<std::string, Ease> eases = {{"Linear", Ease::Linear},
                                                      {"In", Ease::In},
                                                      {"Out", Ease::Out},
                                                      {"InOut", Ease::InOut},
                                                      {"OutCubic", Ease::OutCubic},
                                                      {"InCubic", Ease::InCubic},
                                                      {"InOutCubic", Ease::InOutCubic},
                                                      {"InOutCircular", Ease::InOutCircular},
                                                      {"Soft", Ease::Soft},
                                                      {"Lively", Ease::Lively}};
    auto found = eases.find(name);
    if (found == eases.end()) throw std::runtime_error("there is no ease " + name);
    return found->second;
}

class Reader {
public:
    explicit Reader(Controller& made) : made(made) {}

    void Read(const std::string& path, const std::string& text) {
        std::istringstream lines(text);
        int number = 0;
        for (std::string line; std::getline(lines, line);) {
            number++;
            // A # cuts the line off even within quotes.
            std::istringstream words(line.substr(0, line.find('#')));
            if (!More(words)) continue;
            Guarded([&] { Line(words); }, path, ":", number);
        }
    }

    /// A clip that ends without keeping its pose leads back to the start.
    void Finish() {
        // Waits for the last line, since `start` may stand below the states. Each state has a clip
        // by now: State refuses one without, and Add is given one by both its callers.
        for (Controller::State& state : made.states)
            if (state.next < 0 && !state.clip->loop && !state.clip->hold) state.next = made.start;
    }

    void AddBaked(const std::string& file, const std::string& folder) {
        // With the folder "guide/", the clip "guide/wave" becomes the state "wave". A name without
        // a slash yields an empty folder, because npos + 1 is 0, and so fits when no folder is
        // given.
        for (const Clip& clip : BakedClips(file))
            if (clip.name.substr(0, clip.name.find('/') + 1) == folder) Add(clip.name.substr(folder.size()), &clip);
    }

private:
    void Line(std::istream& words) {
        std::string what = Next<std::string>(words);
        if (what == "clips") {
            std::string file = Next<std::string>(words) + ".clips";
            AddBaked(file, More(words) ? Next<std::string>(words) : "");
        } else if (what == "start") {
            made.start = Known(Next<std::string>(words));
        } else if (what == "blend") {
            blend = Next<float>(words);
        } else if (what == "state") {
            State(words);
        } else if (what == "if" || what == "unless") {
            std::string flag = Next<std::string>(words);
            int from = Known(Next<std::string>(words)), to = Known(Next<std::string>(words));
            made.switches.push_back({flag, what == "if", from, to});
        } else if (what == "clip") {
            // States keep pointers to clips, and the unique_ptr holds each in its place while the
            // list grows. As `clip` is set before the line is read to its end, moves below a
            // faulty line don't land in the clip before.
            clip = made.clips.emplace_back(std::make_unique<Clip>()).get();
            clip->name = Next<std::string>(words);
            clip->length = Next<float>(words);
            if (More(words) && !(clip->loop = Next<std::string>(words) == "loop"))
                throw std::runtime_error("only \"loop\" may follow");
            // A clip of numbers that doesn't loop keeps its last values, so Finish gives it no way
            // back to the start.
            clip->hold = !clip->loop;
            Add(clip->name, clip);
        } else if (clip && what == "move") {
            Change(words);
        } else if (clip && what == "event") {
            // Braces read their parts from left to right, which puts the time before the name;
            // parentheses wouldn't promise that.
            ClipData::Event event{Next<float>(words), Next<std::string>(words), 0};
            if (More(words)) event.argument = Next<float>(words);
            clip->events.push_back(event);
            // Playback goes through the events only forwards and needs them sorted. Events at the
            // same moment keep the order of the file.
            std::stable_sort(clip->events.begin(), clip->events.end(),
                             [](auto& a, auto& b) { return a.time < b.time; });
        } else {
            throw std::runtime_error("there is no \"" + what + "\" here");
        }
        // The line has taken effect by now: "blend 0.2 0.3" sets 0.2 and is then reported.
        if (More(words)) throw std::runtime_error("there is something left at the end");
    }

    void State(std::istream& words) {
        std::string name = Next<std::string>(words);
        int at = made.Find(name);
        // Works on a copy that is stored only when the whole line has been read, so a faulty line
        // changes nothing. A state that exists already, such as a baked clip's, keeps what the
        // line doesn't mention.
        Controller::State state = at < 0 ? Controller::State{.name = name, .blend = blend} : made.states[size_t(at)];
        while (More(words)) {
            std::string what = Next<std::string>(words);
            if (what == "clip") {
                // Takes only the clip of the other state, not its speed or blend.
                state.clip = made.states[size_t(Known(Next<std::string>(words)))].clip;
            } else if (what == "speed") {
                state.speed = Next<float>(words);
            } else if (what == "blend") {
                state.blend = Next<float>(words);
            } else if (what == "steps") {
                state.steps = Next<float>(words);
            } else if (what == "between") {
                state.from = Next<float>(words);
                state.until = Next<float>(words);
            } else if (what == "anywhere") {
                state.anywhere = true;
            } else if (what == "instep") {
                state.instep = true;
            } else if (what == "then") {
                state.next = Known(Next<std::string>(words));
            } else {
                throw std::runtime_error("a state has no \"" + what + "\"");
            }
        }
        if (!state.clip) throw std::runtime_error("the state " + name + " has no clip");
        // Replacing in place keeps the indices that switches and other states already hold.
        at < 0 ? made.states.push_back(state) : void(made.states[size_t(at)] = state);
    }

    void Change(std::istream& words) {
        Clip::Change change{Next<std::string>(words), Next<std::string>(words), Ease::InOut, {}, {}};
        // The ease may be left out, and a letter tells it from the first time. More has skipped
        // the blanks, so peek sees the start of the word.
        if (More(words) && std::isalpha(words.peek())) change.ease = EaseNamed(Next<std::string>(words));
        // Reads at least one pair, because At needs a first and a last value. "0 1500 0.5 0" gives
        // the times 0 and 0.5 with the values 1500 and 0.
        do {
            change.times.push_back(Next<float>(words));
            change.values.push_back(Next<float>(words));
        } while (More(words));
        if (!std::is_sorted(change.times.begin(), change.times.end())) throw std::runtime_error("times go back");
        clip->changes.push_back(std::move(change));
    }

    void Add(const std::string& name, const Clip* of) {
        // A name that is there already isn't replaced: Find goes on returning the earlier state.
        made.states.push_back({.name = name, .clip = of, .blend = blend});
    }
    int Known(const std::string& name) const {
        int at = made.Find(name);
        if (at < 0) throw std::runtime_error("there is no state " + name);
        return at;
    }

    Controller& made;
    Clip* clip = nullptr;  // the one whose lines are being read
    float blend = 0;
};

}  // namespace

float Clip::Change::At(float time) const {
    auto next = size_t(std::upper_bound(times.begin(), times.end(), time) - times.begin());
    if (next == 0) return values.front();
    if (next == times.size()) return values.back();
    float part = (time - times[next - 1]) / (times[next] - times[next - 1]);
    // From 1500 at 0 to 0 at 0.5, a time of 0.25 gives a part of 0.5; the ease bends this part,
    // not the value.
    return values[next - 1] + (values[next] - values[next - 1]) * Eased(ease, part);
}

int Controller::Find(std::string_view name) const {
    for (size_t i = 0; i < states.size(); i++)
        if (states[i].name == name) return int(i);
    return -1;
}

const Controller& Controller::Load(const std::string& name) {
    static std::map<std::string, Controller> known;
    // A map never moves its entries, so callers may keep the reference and states the pointers to
    // their clips.
    auto [at, added] = known.try_emplace(name);
    Controller& made = at->second;
    if (!added) return made;
    Reader reader(made);
    if (name.ends_with(".clips")) {
        // Only the clips outside of folders are taken, and as no line names a start, it stays -1.
        Guarded([&] { reader.AddBaked(name, ""); }, name);
    } else {
        std::string path = "animators/" + name + ".txt";
        reader.Read(path, Resources::Read(path));
    }
    reader.Finish();
    return made;
}
