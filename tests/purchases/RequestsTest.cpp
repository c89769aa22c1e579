/*
 * Compares the fields of shop and payment requests with literal JSON, character for character, so
 * a changed order of fields fails as surely as a changed value. The second test reads a product
 * list in which some entries are malformed. Neither needs a server or a World, as the requests are
 * built and parsed but not sent.
 */
#include "game/purchases/PaymentRequests.h"
#include "game/purchases/ShopRequests.h"

#include <boost/json/serialize.hpp>
#include <gtest/gtest.h>

// Their order is signed, so it counts.
TEST(ShopRequests, SendTheirFieldsInOrder) {
    // A product's type may come as a name or as a number, and its requirement is JSON inside a
    // string. This one costs coins and its request wants only us back; the next costs an item and
    // wants ui too.
    ShopProduct stones(
        Dict{{"shop_product_id", 40}, {"type", "Stone"}, {"popup_type", 3}, {"requirement", R"({"coin":5})"}});
    ShopProduct swap(
        Dict{{"shop_product_id", 61}, {"type", 4}, {"popup_type", 2}, {"requirement", R"({"item":{"9003":1}})"}});
    using enum PaymentStore;
    // The wanted sections in i are already text by now, so serializing escapes their quotes a
    // second time, and the expected strings carry backslashes.
    auto text = [](auto request) { return boost::json::serialize(request.fields); };
    std::pair<std::string, std::string> cases[] = {
        {text(ActionBuyProduct(stones)), R"({"c":"b","a":"b","p":40,"q":1,"i":"{\"us\":[]}"})"},
        {text(ActionBuyProduct(swap, 2, {ShopProductType::Hero, true})),
         R"({"c":"b","a":"b","p":61,"q":2,"i":"{\"us\":[],\"ui\":[],\"sp\":{\"type\":7}}"})"},
        {text(ActionBuyProduct(stones, 1, {.featured = true})),
         R"({"c":"b","a":"b","p":40,"q":1,"i":"{\"us\":[],\"sp\":{\"f\":1}}"})"},
        {text(ActionGetShopProductList(ShopProductType::Energy)), R"({"i":"{\"sp\":{\"type\":3}}"})"},
        {text(ActionGetShopProductList(ShopProductType::LevelUpPackage, Google, PaymentProductType::LevelUpPackage)),
         R"({"i":"{\"sp\":{\"y\":9},\"pp\":{\"s\":2,\"y\":4}}"})"},
        {text(ActionFeaturedProductList(Apple)), R"({"i":"{\"pp\":{\"s\":1,\"f\":1},\"sp\":{\"f\":1}}"})"},
        {text(ActionPaymentProductList(PaymentProductType::Credit, Google)), R"({"i":"{\"pp\":{\"y\":1,\"s\":2}}"})"},
        {text(ActionPaymentProductList(PaymentProductType::Credit, Google, true)),
         R"({"i":"{\"pp\":{\"y\":1,\"s\":2,\"f\":1}}"})"},
        {text(ActionPaymentProductList(Google, {"a", "b"})), R"({"i":"{\"pp\":{\"s\":2,\"g\":[\"a\",\"b\"]}}"})"},
        {text(ActionGetPayLoad("7")), R"({"c":"p","a":"p","k":"7"})"},
        {text(ActionRemovePayLoad("x")), R"({"c":"p","a":"d","p":"x"})"},
        {text(ActionVerifyReceipt(Apple, "gem", "r", "s")),
         R"({"c":"p","a":"v","m":1,"p":"gem","r":"r","s":"s","i":"{\"us\":[]}"})"},
    };
    for (auto& [sent, wanted] : cases) EXPECT_EQ(sent, wanted);
}

TEST(ShopRequests, AMalformedProductDoesNotSpoilTheOthers) {
    Dict good{{"shop_product_id", 40}, {"type", 8}, {"popup_type", 1}};
    // The first entry has no id and the second is no object. Both are skipped without an
    // exception, and the third keeps its place in the list, with its number 40 turned into the
    // text "40".
    Dict reply{{"i", Dict{{"sp", List{Dict{{"type", 8}}, "nothing", good}}}}};
    auto products = ActionGetShopProductList(ShopProductType::HeroPackage).parse(reply).shopProducts;
    // An ASSERT, because front() of an empty vector is undefined.
    ASSERT_EQ(products.size(), 1u);
    EXPECT_EQ(products.front()->product_ID, "40");
}
