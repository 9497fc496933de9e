/// What an Animator or a ClipPlayer can play, `assets/animators/NAME.txt`:
///
///     blend 0.1                        # seconds from one state to the next, for all states below
///     clips players/player guide/      # from assets/baked: a folder of the file, or all clips that are in none
///     start idle                       # played as long as nobody asks for anything else, and after what has ended
///     state idle anywhere              # begins somewhere in its clip, so that no two figures breathe as one
///     state run instep steps 0.85      # goes on with the foot with which the steps before it have ended; after
///                                      # anything else, begins there or half a round later, on the other foot
///     state wave clip greet speed 2 blend 0.3 then idle
///     state mourn clip sob between 0.2 0.5  # only so much of the clip, from 0 to 1, again and again
///     if "Speak 0" idle speak          # goes from one to the other when the flag is on
///     unless "Speak 0" speak idle
///
///     clip PopManager 0.5              # a clip of numbers; `loop` may follow
///       move . x OutCubic 0 1500 0.5 0 # an object at or below this one, its property, the way, then times and values
///       event 0.5 SwitchCall 1         # an operation and its argument
///
/// Each clip is a state of its name, and a trigger of that name leads there from everywhere. An object's properties are
/// x, y, z (from where its arrangement puts it), one of turnx, turny and turnz (degrees), scale, and all numbers that
/// its components list or have operations for, such as SetAlpha. Names with blanks stand in quotes. A baked file,
/// `players/player.clips`, can be played as it is.
#pragma once

#include "engine/animation/ClipData.h"
#include "engine/core/Tween.h"

struct Clip : ClipData {
    /// How one number of an object changes.
    struct Change {
        std::string object, property;
        Ease ease = Ease::InOut;
        std::vector<float> times, values;

        float At(float time) const;
    };
    std::vector<Change> changes;
};

struct Controller {
    struct State {
        std::string name;
        const Clip* clip = nullptr;
        float speed = 1, blend = 0;
        bool anywhere = false, instep = false;
        float steps = -1;           // the part of the clip at which a foot comes down; none: it doesn't matter
        float from = 0, until = 0;  // the part that is played, again and again; 0: the whole clip
        int next = -1;              // the state after the clip's end; none: the clip keeps its last pose
    };
    struct Switch {
        std::string flag;
        bool on;
        int from, to;
    };
    std::vector<State> states;
    std::vector<Switch> switches;
    int start = -1;
    std::vector<std::unique_ptr<Clip>> clips;  // the file's own

    int Find(std::string_view state) const;  // none: -1
    /// Read once and kept. What a file gets wrong is told with its line; the rest can be played.
    static const Controller& Load(const std::string& name);
};
