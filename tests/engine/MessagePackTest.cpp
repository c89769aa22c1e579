/*
 * Encodes JSON values as MessagePack and decodes them again, expecting equal values with the keys
 * in their old order, and refuses malformed bytes with an exception.
 */
#include "engine/data/MessagePack.h"

#include <boost/json/parse.hpp>
#include <gtest/gtest.h>

#include <stdexcept>

TEST(MessagePack, KeepsValuesAndTheirOrder) {
    // Some numbers sit at a limit of the format: -33 and 128 are the first that don't fit into a
    // single byte.
    Value value = boost::json::parse(
        R"({"z": [1, -2, -33, 128, -70000, 4000000000, 18446744073709551615, 9223372036854775807, 1.5, null, true, "ä"], "a": {}, "a text longer than 31 bytes, to be sure": "0123456789012345678901234567890123456789",
                                         "m": [[], {"x": {"y": 1}}]})");
    EXPECT_EQ(decodeMessagePack(encodeMessagePack(value)), value);
    EXPECT_EQ(decodeMessagePack(encodeMessagePack(value)).as_object().begin()->key(), "z");
    EXPECT_EQ(decodeMessagePack("\x07"), 7);
    // The length is given because the bytes contain zeros, where a plain C string would end.
    EXPECT_EQ(decodeMessagePack({"\xca\x3f\xc0\x00\x00", 5}), 1.5); // in single precision
}

TEST(MessagePack, RefusesWhatIsMalformed) {
    for (std::string_view bad : {"", "\x92\x01", "\x81\x01\x02", "\xc1", "\x01\x02", "\xdd\xff\xff\xff\xff"})
        EXPECT_THROW(decodeMessagePack(bad), std::invalid_argument);
}
