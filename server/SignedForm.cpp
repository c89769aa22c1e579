/*
 * Turns a request's body into named fields, whether it comes as one encoded form or in parts, and
 * checks the signature that was sent among them. The order of the fields has to survive both
 * steps, as the signature is computed over what remains once it is taken out.
 */
#include "server/SignedForm.h"

#include "game/core/AddressText.h"
#include "game/core/ObjectExtensions.h"
#include "game/net/RequestEnvelope.h"

#include <httplib.h>

#include <algorithm>

Dict readForm(const httplib::Request& request, const httplib::ContentReader& content) {
    std::vector<std::pair<std::string, std::string>> fields;
    std::string form;
    auto receive = [](std::string& into) {
        return [&into](const char* bytes, std::size_t size) {
            // 16 MiB for the whole form, or for each part. Returning false ends the reading.
            constexpr std::size_t largest = 16 << 20;
            return into.size() + size <= largest && (into.append(bytes, size), true);
        };
    };
    if (request.is_multipart_form_data()) // long ones come in parts
        content([&](auto& part) { return fields.emplace_back(part.name, ""), true; },
                [&](const char* bytes, std::size_t size) { return receive(fields.back().second)(bytes, size); });
    else
        content(receive(form));
    // Has to come before unescaping, or a plus sent as %2B would become a space too.
    std::ranges::replace(form, '+', ' ');
    for (std::string_view rest = form; !rest.empty();) {
        auto field = rest.substr(0, rest.find('&'));
        rest.remove_prefix(std::min(field.size() + 1, rest.size()));
        auto name = field.substr(0, field.find('='));
        // A field without "=" gets an empty value: for "b" the minimum is 1, the end of the field.
        fields.emplace_back(unescaped(name), unescaped(field.substr(std::min(name.size() + 1, field.size()))));
    }
    Dict read;
    for (auto& [name, value] : fields) read[name] = value;
    return read;
}

bool isSigned(const Dict& form, const Secrets& secrets) {
    auto* signature = form.if_contains("zz");
    auto* time = form.if_contains("ts");
    if (!signature || !time) return false;
    try {
        Dict envelope = form;
        // A plain erase may move the last field into the gap and so change the order.
        envelope.stable_erase(envelope.find("zz"));
        envelope["ts"] = ObjectExtensions::ToInt64(*time);
        return requestSignature(envelope, secrets) == signature->as_string();
    } catch (const std::exception&) {
        return false;
    }
}
