/*
 * Arranges products into rows of one large or two small cells, and fills up with null cells for
 * closed places. Each kind of page has its own least numbers of places, which depend on how many
 * large and small products there are. The lists they start from can be merged and sorted here too.
 */
#include "game/features/shop/ShopBanners.h"

namespace {
void add(BannerRows& rows, int column, IProductPtr product) {
    // A row takes products of one size only: a third small one, or a change of size, opens a new
    // row.
    if (rows.empty() || rows.back().column != column || std::ssize(rows.back().cells) >= column)
        rows.push_back({column, {}});
    rows.back().cells.push_back(std::move(product));
}
void addClosed(BannerRows& rows, int column, int count) {
    // A count of 0 or less adds nothing, so callers may subtract without a check.
    for (int i = 0; i < count; ++i) add(rows, column, nullptr);
}
void append(BannerRows& rows, const BannerRows& more) { // without sharing a row
    rows.insert(rows.end(), more.begin(), more.end());
}
int roundedUp(int count) {
    return count + count % 2;
}
} // namespace

BannerRows featuredRows(const IProductList& products) {
    BannerRows large, small, rows;
    for (auto& product : products)
        if (product->isVisible() && (product->column() == 1 || product->column() == 2))
            add(product->column() == 1 ? large : small, product->column(), product);
    // A large row has one cell, so rows can be counted; small ones have up to two, so their cells
    // are.
    int larges = static_cast<int>(large.size()), smalls = 0;
    for (auto& row : small) smalls += static_cast<int>(row.cells.size());

    // One large and three small products give 2 and 4 places, so one closed place of each size is
    // added. Three small ones alone give 0 and 6, so three closed small ones.
    int leastLarge = 2, leastSmall = 2;
    if (larges == 0 && smalls > 0) leastLarge = 0;
    if (larges == 0 && smalls > 0 && smalls <= 5)
        leastSmall = 6;
    else if (larges >= 4 && smalls == 0)
        leastSmall = 0;
    else if (larges > 0 && smalls >= 3)
        leastSmall = roundedUp(smalls);

    BannerRows closedLarge, closedSmall;
    addClosed(closedLarge, 1, leastLarge - larges);
    addClosed(closedSmall, 2, leastSmall - smalls);
    for (auto* part : {&large, &closedLarge, &small, &closedSmall}) append(rows, *part);
    return rows;
}

BannerRows heroRows(const IProductList& products) {
    // Counted beforehand, so that the loop can tell when the last of a size has been placed.
    int larges = static_cast<int>(std::ranges::count(products, 1, [](auto& product) { return product->column(); }));
    int smalls = static_cast<int>(std::ranges::count(products, 2, [](auto& product) { return product->column(); }));
    int leastLarge = 2, leastSmall = 4;
    if (larges > 0 && smalls >= 5) leastSmall = roundedUp(smalls);
    if (larges == 0 && smalls > 0) {
        leastLarge = 0;
        if (smalls <= 7) leastSmall = 8;
    }
    BannerRows rows;
    // Without products the loop below would add nothing, so the closed places are put in here, two
    // large and four small.
    if (larges + smalls == 0) {
        addClosed(rows, 1, leastLarge);
        addClosed(rows, 2, leastSmall);
        return rows;
    }
    int large = 0, small = 0;
    for (auto& product : products) {
        int column = product->column();
        if (column != 1 && column != 2) continue;
        add(rows, column, product);
        ++(column == 1 ? large : small);
        // Closed places follow the last product of their size. With one large and then three small
        // products, one closed large place comes after the first and one closed small place after
        // the last. Raising the counter to the least keeps them from being added again.
        if (larges > 0 && large == larges && leastLarge > large) {
            addClosed(rows, 1, leastLarge - large);
            large = leastLarge;
        } else if (small == smalls && leastSmall > small) {
            addClosed(rows, 2, leastSmall - small);
            small = leastSmall;
        }
    }
    return rows;
}

BannerRows packageRows(IProductList products, std::string_view firstProduct) {
    auto first = std::ranges::find(products, firstProduct, [](auto& product) { return product->product_ID; });
    // Moves the wanted product to the front and keeps the order of the others: A B C D with C
    // wanted becomes C A B D.
    if (first != products.end()) std::rotate(products.begin(), first, first + 1);
    BannerRows rows;
    for (auto& product : products) add(rows, product->column() == 1 ? 1 : 2, product);
    constexpr int least = 8;
    // Large and small products count alike: three products leave five closed places.
    addClosed(rows, 2, least - static_cast<int>(products.size()));
    return rows;
}

IProductList inShopOrder(const ShopPaymentProductList& payments, const ShopProductList& products, bool hiddenToo) {
    IProductList all(payments.begin(), payments.end());
    all.insert(all.end(), products.begin(), products.end());
    if (!hiddenToo) std::erase_if(all, [](auto& product) { return product->hidden; });
    // The sort must be stable, or products of equal order would lose the sequence in which the two
    // lists were joined.
    std::ranges::stable_sort(all, {}, [](auto& product) { return product->order; });
    return all;
}
