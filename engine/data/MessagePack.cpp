/*
 * Turns MessagePack bytes into a Value and back. For decoding, nlohmann's reader walks the bytes
 * and calls a Builder, which lays finished values on a boost value_stack and counts how many
 * belong to each map or list still open; the end of one folds that many into a single value.
 * Encoding is left to MessagePackWriter.
 */
#include "engine/data/MessagePack.h"

#include "engine/data/MessagePackWriter.h"

#include <boost/json/value_stack.hpp>
#include <nlohmann/json.hpp>

#include <cstdint>
#include <stdexcept>
#include <utility>
#include <vector>

namespace {
using Json = nlohmann::json;

// Puts what the reader comes upon straight into a Value.
class Builder final : public nlohmann::json_sax<Json> {
public:
    // The stack must be reset before it takes its first value.
    Builder() { _values.reset(); }
    Value take() { return _values.release(); }

    bool null() override { return push(nullptr); }
    bool boolean(bool value) override { return push(value); }
    bool number_integer(number_integer_t value) override { return push(value); }
    // The reader reports 5 as unsigned. What fits becomes an int64, the kind that fromValue asks
    // for when it reads an enumeration without listed names; numbers above INT64_MAX stay
    // unsigned.
    bool number_unsigned(number_unsigned_t value) override {
        return value <= INT64_MAX ? push(static_cast<std::int64_t>(value)) : push(value);
    }
    bool number_float(number_float_t value, const string_t&) override { return push(value); }
    bool string(string_t& value) override {
        _values.push_string(value);
        return counted();
    }
    bool binary(binary_t& value) override {
        _values.push_string({reinterpret_cast<const char*>(value.data()), value.size()});
        return counted();
    }
    bool start_object(std::size_t) override { return start(); }
    bool key(string_t& name) override {
        // Not counted: push_object wants the number of pairs, and the value that follows counts
        // for both halves.
        _values.push_key(name);
        return true;
    }
    bool end_object() override {
        _values.push_object(end());
        return counted();
    }
    bool start_array(std::size_t) override { return start(); }
    bool end_array() override {
        _values.push_array(end());
        return counted();
    }
    // Throwing ends the reading at once, so decodeMessagePack needn't look at what sax_parse
    // returns.
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& error) override {
        throw std::invalid_argument(error.what());
    }

private:
    template <class T> bool push(T value) {
        // double has to come before the test for signed types, which is true of it too.
        if constexpr (std::is_same_v<T, bool>)
            _values.push_bool(value);
        else if constexpr (std::is_same_v<T, std::nullptr_t>)
            _values.push_null();
        else if constexpr (std::is_same_v<T, double>)
            _values.push_double(value);
        else if constexpr (std::is_signed_v<T>)
            _values.push_int64(value);
        else
            _values.push_uint64(value);
        return counted();
    }
    bool start() {
        constexpr std::size_t deepest = 200; // far more than any reply or snapshot; the reader calls itself for each
        if (_counts.size() >= deepest) throw std::invalid_argument("it is nested too deeply");
        _counts.push_back(0);
        return true;
    }
    // For [1, [2, 3]] the inner list ends with 2, then counted() raises the outer count from 1 to
    // 2.
    std::size_t end() {
        auto count = _counts.back();
        _counts.pop_back();
        return count;
    }
    bool counted() {
        if (!_counts.empty()) ++_counts.back();
        return true;
    }

    boost::json::value_stack _values;
    std::vector<std::size_t> _counts; // of each map and list still open
};
} // namespace

Value decodeMessagePack(std::string_view bytes) {
    Builder builder;
    Json::sax_parse(bytes.begin(), bytes.end(), &builder, Json::input_format_t::msgpack);
    return builder.take();
}

std::string encodeMessagePack(const Value& value) {
    MessagePackWriter writer;
    writer.write(value);
    return std::move(writer.bytes);
}
