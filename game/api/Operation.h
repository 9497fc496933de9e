/// What the server can be asked, a line of data each: the path, the names of the arguments, who reads the reply, and
/// how the request behaves. Such a line is called like a function, the callback last:
///
///     Operation<int, int> LevelUpCount{"/player/levelUpCount", {"itemId", "count"}, PlayerRes::LevelUp};
///     LevelUpCount(player->itemId, 3, [](int errorCode, const Json& reply) { … });
#pragma once

#include "game/api/HttpRequest.h"

namespace VX::Http {

/// Copies a reply into the records.
using Parser = void(const Json& reply);

/// What goes along with the arguments. Each adds something to those before it: version, language and platform, the
/// session, and the number by which the server knows a repeat.
enum class Common { Nothing, Basics, Session, Sequence };

struct Target {
    const char* path;
    Parser* parser = nullptr;
    int flags = Usual;
    Common common = Common::Sequence;

    void Post(Form fields, HttpResponseCallback callback) const;
};

/// The possessions of each quarter, four fields.
struct Possessions : std::vector<int> {
    using vector::vector;
    Possessions(const vector& counts) : vector(counts) {}
};

void AddField(Form& form, const std::string& name, int number);
void AddField(Form& form, const std::string& name, bool on);
void AddField(Form& form, const std::string& name, const std::string& text);
void AddField(Form& form, const std::string& name, const std::vector<int>& numbers);
void AddField(Form& form, const std::string& name, const Possessions& possessions);

template <class... Arguments>
class Operation {
public:
    using Names = std::array<const char*, sizeof...(Arguments)>;

    constexpr Operation(const char* path, Names names, Parser* parser = nullptr, int flags = Usual,
                        Common common = Common::Sequence)
        : target{path, parser, flags, common}, names(names) {}
    constexpr Operation(const char* path, Parser* parser = nullptr, int flags = Usual,
                        Common common = Common::Sequence) requires(sizeof...(Arguments) == 0)
        : target{path, parser, flags, common}, names{} {}

    void operator()(const Arguments&... arguments, HttpResponseCallback callback = {}) const {
        Form fields;
        [[maybe_unused]] size_t place = 0;
        (AddField(fields, names[place++], arguments), ...);
        target.Post(std::move(fields), std::move(callback));
    }

private:
    Target target;
    Names names;
};

}  // namespace VX::Http
