/*
 * Turns records of assets into the form fields and query strings that requests carry.
 */
#include "app/net/records/asset_data.h"

#include <algorithm>

#include "engine/io/culture.h"

namespace app {

std::string AssetFormDate() {
    const std::string usual = engine::Host::Current().device.UserCulture().datePattern;
    // The first character that is no d, M or y is the user's separator. With "dd.MM.yyyy" the date
    // 2024/03/05 becomes 2024.03.05: the year stays in front, and the colons of the time are
    // untouched.
    const size_t separator = usual.find_first_not_of("dMy");
    std::string date = engine::WriteDate(engine::LocalTime(), "yyyy/MM/dd hh:mm:ss");
    if (separator != std::string::npos) std::replace(date.begin(), date.end(), '/', usual[separator]);
    return date;
}

engine::Http::Fields AssetData::GetDataForm() const {
    return {{"name", name}, {"file", file}, {"date", AssetFormDate()}, {"type", type}};
}

engine::Http::Fields FileFormAssetData::GetDataForm() const {
    return {{"productID", productID}, {"price", price}, {"promotionPrice", promotionPrice},
            {"file", file},           {"type", type},   {"name", name}};
}

AssetDataQuery AssetDataQuery::AllOf(const std::string& type) {
    AssetDataQuery query;
    query.type = type;
    query.limit = query.offset = "0";
    return query;
}

std::string AssetDataQuery::GetQuery() const {
    // Empty members are left out, but "0" counts as given: AllOf("render") makes
    // "?shared=0&typeFilter=render&limit=0&offset=0".
    std::string query = "?";
    if (!shared.empty()) query += "shared=" + shared;
    if (!type.empty()) query += "&typeFilter=" + type;
    if (!limit.empty()) query += "&limit=" + limit;
    if (!offset.empty()) query += "&offset=" + offset;
    if (!authorFilter.empty()) query += "&authorFilter=" + authorFilter;
    return query;
}

}  // namespace app
