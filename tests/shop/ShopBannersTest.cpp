/*
 * Checks how lists of shop products become rows of banners and in which order the products stand.
 * Short strings describe both ends: digits go through products() into featuredRows, heroRows or
 * packageRows, and drawn() turns the rows back into text that a case can compare.
 */
#include "game/features/shop/ShopBanners.h"

#include <boost/json/serialize.hpp>
#include <gtest/gtest.h>

namespace {
// The column travels as JSON text within extra, not as a nested object.
IProductPtr product(const std::string& id, int column, int order = 0, bool hidden = false) {
    return std::make_shared<ShopProduct>(
        Dict{{"shop_product_id", id},
             {"type", 8},
             {"popup_type", 1},
             {"order", order},
             {"hidden", hidden ? 1 : 0},
             {"extra", boost::json::serialize(Dict{{"banner", Dict{{"asset_key", "picture"}, {"column", column}}}})}});
}
IProductList products(std::string_view columns) { // "112": two large ones and a small one
    // Ids follow the position: the list's length before each push gives a, b, c, so "112" makes a
    // and b with column 1 and c with column 2.
    IProductList list;
    for (char column : columns)
        list.push_back(product(std::string(1, static_cast<char>('a' + list.size())), column - '0'));
    return list;
}
// A row in brackets: the products' ids, and a dot for a closed place; large ones in capitals
std::string drawn(const BannerRows& rows) {
    std::string text;
    for (auto& row : rows) {
        // Angle brackets mark a row whose column is 1, square ones any other.
        text += row.column == 1 ? '<' : '[';
        for (auto& cell : row.cells) text += cell ? cell->product_ID : ".";
        text += row.column == 1 ? '>' : ']';
    }
    return text;
}
} // namespace

TEST(ShopBanners, EachPageFillsItsRowsInItsOwnWay) {
    // 11222 shows the difference: featured ends in two rows of one cell, [e][.], heroes in [e.],
    // and packages in [e.] with one more closed row.
    struct Case {
        const char *products, *featured, *hero, *package;
    } cases[] = {
        {"", "<.><.>[..]", "<.><.>[..][..]", "[..][..][..][..]"},
        {"1", "<a><.>[..]", "<a><.>", "<a>[..][..][..][.]"},
        {"11", "<a><b>[..]", "<a>[..][..]<b>", "<a><b>[..][..][..]"},
        {"1111", "<a><b><c><d>", "<a>[..][..]<b><c><d>", "<a><b><c><d>[..][..]"},
        {"222", "[ab][c][..][.]", "[ab][c.][..][..]", "[ab][c.][..][..]"},
        {"2222222", "[ab][cd][ef][g]", "[ab][cd][ef][g.]", "[ab][cd][ef][g.]"},
        {"222222222", "[ab][cd][ef][gh][i]", "[ab][cd][ef][gh][i]", "[ab][cd][ef][gh][i]"},
        {"11222", "<a><b>[cd][e][.]", "<a><b>[cd][e.]", "<a><b>[cd][e.][..]"},
        {"1122222", "<a><b>[cd][ef][g][.]", "<a><b>[cd][ef][g.]", "<a><b>[cd][ef][g.]"},
        {"1222", "<a><.>[bc][d][.]", "<a><.>[bc][d.]", "<a>[bc][d.][..][.]"},
    };
    for (auto& c : cases) {
        EXPECT_EQ(drawn(featuredRows(products(c.products))), c.featured) << c.products;
        EXPECT_EQ(drawn(heroRows(products(c.products))), c.hero) << c.products;
        EXPECT_EQ(drawn(packageRows(products(c.products), "none")), c.package) << c.products;
    }
    // The named product leaves its place among the small ones and gets a first row of its own,
    // before the large one.
    EXPECT_EQ(drawn(packageRows(products("122"), "c")), "[c]<a>[b.][..][..]") << "a new player's gift comes first";
}

TEST(ShopBanners, ProductsStandInTheirOrderAndThoseForMoneyComeFirst) {
    auto payment = std::make_shared<ShopPaymentProduct>();
    payment->product_ID = "money";
    payment->order = 2;
    auto shop = [](const char* id, int order, bool hidden = false) {
        return std::static_pointer_cast<const ShopProduct>(product(id, 1, order, hidden));
    };
    std::string ids;
    // Both money and same have order 2, so the payment wins the tie; no would lead with its 0 if
    // it weren't hidden.
    for (auto& each : inShopOrder({payment}, {shop("late", 3), shop("same", 2), shop("early", 1), shop("no", 0, true)}))
        ids += each->product_ID + " ";
    EXPECT_EQ(ids, "early money same late ");
}
