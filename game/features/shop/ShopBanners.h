#pragma once
#include "game/model/ShopProduct.h"

// How a page of the shop fills its rows: one large picture or two small ones, and closed places, so that no page looks
// empty.
using IProductPtr = std::shared_ptr<const IProduct>;
using IProductList = std::vector<IProductPtr>;

struct BannerRow {
    int column = 1;     // how many fit
    IProductList cells; // null: a closed place
};
using BannerRows = std::vector<BannerRow>;

BannerRows featuredRows(const IProductList& products);
BannerRows heroRows(const IProductList& products);
BannerRows packageRows(IProductList products, std::string_view firstProduct);

// Both kinds as one list by their order, those for money first among equals
IProductList inShopOrder(const ShopPaymentProductList& payments, const ShopProductList& products,
                         bool hiddenToo = false);
