/*
 * Parses JSON with an error code instead of exceptions, so malformed text ends up as null, and as
 * an empty object or array in the two functions built on that.
 */
#include "game/core/JsonText.h"

#include <boost/json/parse.hpp>

#include <utility>

Value parseJson(std::string_view text) {
    boost::system::error_code wrong;
    Value value = text.empty() ? Value() : boost::json::parse(text, wrong);
    return wrong ? Value() : value;
}

Dict parseJsonObject(std::string_view text) {
    Value value = parseJson(text);
    return value.is_object() ? std::move(value.get_object()) : Dict();
}

List parseJsonArray(std::string_view text) {
    Value value = parseJson(text);
    return value.is_array() ? std::move(value.get_array()) : List();
}
