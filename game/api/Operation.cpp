/*
 * Turns a called operation into an HTTP post. The `AddField` overloads write its arguments into
 * the form as text, then `Target::Post` adds the common fields and passes on the parser and the
 * caller's callback as a pair.
 */
#include "game/api/Operation.h"

#include "game/api/NetworkManager.h"

namespace VX::Http {

void Target::Post(Form fields, HttpResponseCallback callback) const {
    HttpResponseCallback read;
    if (parser) {
        // Copies the parser and flags instead of holding `this`, since the target may be a local,
        // as in `LeagueEventGame::EndGame`. Codes up to 0 count as success.
        read = [parser = parser, flags = flags](int errorCode, const Json& data) {
            if (errorCode <= 0) return parser(data);
            if (flags & emptyIfRefused) parser({});
        };
    }
    if (common != Common::Nothing) {
        // Relies on the order of `Common`: Basics passes false and false, Session true and false,
        // Sequence true and true.
        fields = HttpRequest::MakePostData(std::move(fields), common >= Common::Session, common == Common::Sequence);
    }
    HttpRequest::sendHttpPostRequest(NetworkManager::_addrGameServer + NetworkManager::PROTOCOL_PREFIX + path,
                                     std::move(fields), {std::move(read), std::move(callback)}, flags);
}

void AddField(Form& form, const std::string& name, int number) { form.Set(name, std::to_string(number)); }
void AddField(Form& form, const std::string& name, bool on) { form.Set(name, on ? "1" : "0"); }
void AddField(Form& form, const std::string& name, const std::string& text) { form.Set(name, text); }

void AddField(Form& form, const std::string& name, const std::vector<int>& numbers) {
    std::string list;
    // 3 and 5 become "3,5"; an empty list is still sent, as "".
    for (int number : numbers) list += (list.empty() ? "" : ",") + std::to_string(number);
    form.Set(name, list);
}

void AddField(Form& form, const std::string& name, const Possessions& possessions) {
    for (size_t quarter = 1; quarter <= 4; quarter++) {
        // Quarters beyond the end of a shorter list are sent as 0, so there are four fields in any
        // case.
        AddField(form, name + std::to_string(quarter), quarter <= possessions.size() ? possessions[quarter - 1] : 0);
    }
}

}  // namespace VX::Http
