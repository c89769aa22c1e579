/*
 * Builds the requests that list products and the one that buys them for credit, coins or items.
 * The listing functions differ in the sections they ask for and share catalogue, which reads both
 * kinds of product from the reply. Buying also names the records that the reply should bring
 * along, and its reader applies them to the account before handing over reward and products.
 */
#include "game/purchases/ShopRequests.h"

#include "game/net/ActionName.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

namespace {
// The keys in sections say what is wanted, and the reply is read under the same names: "sp" for
// shop products, "pp" for those sold for money.
Request<ProductLists> catalogue(ActionName name, const Dict& sections, bool showLoading = true) {
    return {name,
            {{"i", serialize(sections)}},
            [](const Dict& reply) {
                auto& info = objectAt(reply, "i");
                return ProductLists{productsOf<ShopProduct>(listAt(info, "sp")),
                                    productsOf<ShopPaymentProduct>(listAt(info, "pp"))};
            },
            showLoading};
}
} // namespace

Request<BoughtProduct> ActionBuyProduct(const ShopProduct& product, int quantity, ProductSection section) {
    // "us" is always asked for, "ui" just when the price includes items.
    Dict sections{{"us", List()}};
    if (product.requirementDict.contains("item")) sections["ui"] = List();
    // A kind wins over the featured flag if both are set. With neither, no products are asked for.
    if (section.type != ShopProductType::None)
        sections["sp"] = Dict{{"type", static_cast<int>(section.type)}};
    else if (section.featured)
        sections["sp"] = Dict{{"f", 1}};
    Dict fields{{"c", "b"},
                {"a", "b"},
                {"p", ObjectExtensions::ToInt(Value(product.product_ID))},
                {"q", quantity},
                {"i", serialize(sections)}};
    return {ActionName::ACTION_BUY_PRODUCT, std::move(fields), [](const Dict& reply) {
                // A reply without a reward gives an empty one, so a successful purchase still
                // counts as bought.
                BoughtProduct bought{
                    ResponseParserHelper::updateReward(reply).value_or(ResponseParserHelper::GivenReward()), {}};
                auto& info = objectAt(reply, "i");
                ResponseParserHelper::update(info);
                auto& products = listAt(info, "sp");
                // Stays unset for an empty list, so a caller can tell that there is nothing to
                // replace its products with.
                if (!products.empty()) bought.products = productsOf<ShopProduct>(products);
                return bought;
            }};
}

Request<ProductLists> ActionGetShopProductList(ShopProductType type) {
    return catalogue(ActionName::ACTION_GET_SHOP_PRODUCT, {{"sp", Dict{{"type", static_cast<int>(type)}}}});
}
// Asks for both kinds in one request, so a shop page can be filled from a single reply.
Request<ProductLists> ActionGetShopProductList(ShopProductType type, PaymentStore store, PaymentProductType paymentType,
                                               bool showLoading) {
    return catalogue(ActionName::ACTION_GET_SHOP_PRODUCT,
                     {{"sp", Dict{{"y", static_cast<int>(type)}}},
                      {"pp", Dict{{"s", static_cast<int>(store)}, {"y", static_cast<int>(paymentType)}}}},
                     showLoading);
}
Request<ProductLists> ActionFeaturedProductList(PaymentStore store) {
    return catalogue(ActionName::ACTION_GET_FEATURED_PRODUCT,
                     {{"pp", Dict{{"s", static_cast<int>(store)}, {"f", 1}}}, {"sp", Dict{{"f", 1}}}});
}
