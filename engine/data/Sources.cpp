/*
 * Reads a relaxed JSON text in two passes. The first builds the Value and throws if the text is
 * malformed; the second runs the same text through a KeyCheck, which builds nothing and looks for
 * a key repeated within one object. The second is needed because boost's parser quietly lets the
 * later of two equal keys win.
 */
#include "engine/data/Sources.h"

#include <boost/json/basic_parser_impl.hpp>
#include <boost/json/parse.hpp>

#include <set>
#include <stdexcept>
#include <string>
#include <vector>

namespace {
// Both passes must use the same options: under stricter ones the second would stop at the first
// comment and miss the keys behind it.
boost::json::parse_options relaxed() {
    boost::json::parse_options options;
    options.allow_comments = options.allow_trailing_commas = true;
    return options;
}

// Walks over a text that is known to be good, and only looks at its keys.
struct KeyCheck {
    // As an unsigned size -1 is the largest there is, so these set no practical limit.
    constexpr static std::size_t max_array_size = -1, max_object_size = -1, max_string_size = -1, max_key_size = -1;
    using Text = boost::json::string_view;
    using Error = boost::system::error_code;

    // One set for each object still open, so {"a": {"a": 1}} is fine and {"a": 1, "a": 2} is not.
    std::vector<std::set<std::string>> open;
    std::string key, twice;

    bool on_object_begin(Error&) { return open.emplace_back(), true; }
    bool on_object_end(std::size_t, Error&) { return open.pop_back(), true; }
    bool on_key_part(Text part, std::size_t, Error&) { return key += part, true; }
    // The parser may hand over a key in pieces; this is the last of them, and the key must be
    // emptied for the next.
    bool on_key(Text part, std::size_t, Error&) {
        key += part;
        if (!open.back().insert(key).second && twice.empty()) twice = key;
        key.clear();
        return true;
    }
    // The parser demands the remaining handlers too; false from one would stop it.
    bool on_document_begin(Error&) { return true; }
    bool on_document_end(Error&) { return true; }
    bool on_array_begin(Error&) { return true; }
    bool on_array_end(std::size_t, Error&) { return true; }
    bool on_string_part(Text, std::size_t, Error&) { return true; }
    bool on_string(Text, std::size_t, Error&) { return true; }
    bool on_number_part(Text, Error&) { return true; }
    bool on_int64(std::int64_t, Text, Error&) { return true; }
    bool on_uint64(std::uint64_t, Text, Error&) { return true; }
    bool on_double(double, Text, Error&) { return true; }
    bool on_bool(bool, Error&) { return true; }
    bool on_null(Error&) { return true; }
    bool on_comment_part(Text, Error&) { return true; }
    bool on_comment(Text, Error&) { return true; }
};
} // namespace

Value parseSource(std::string_view text) {
    Value value = boost::json::parse(text, {}, relaxed());
    boost::json::basic_parser<KeyCheck> check(relaxed());
    boost::system::error_code error;
    check.write_some(false, text.data(), text.size(), error);
    if (!check.handler().twice.empty()) throw std::runtime_error("\"" + check.handler().twice + "\" is given twice");
    return value;
}
