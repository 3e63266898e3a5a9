/*
 * Turns the JSON of a document definition into the bytes of a small PDF. The definition's texts
 * are gathered into one flat list of lines, each run of fifty becomes a page, and the objects are
 * then written one after another with a table of their places. An object's number is its position
 * in one vector plus one, so the references depend on the order in which objects are pushed.
 */
#include "headless/pdf.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

namespace headless {

using nlohmann::json;

// Lines are 14 points apart from 800 down, so the fiftieth stands at 800 - 49 * 14 = 114, still on
// the page.
static constexpr int LINES_ON_PAGE = 50;

// The parts of one text are joined without a space between them; numbers and other kinds give
// nothing.
static std::string Joined(const json& text) {
    if (text.is_string()) return text.get<std::string>();
    if (text.is_object()) return text.contains("text") ? Joined(text["text"]) : std::string();
    std::string joined;
    if (text.is_array()) {
        for (const json& part : text) joined += Joined(part);
    }
    return joined;
}

// In the order of the definition: what stands in "content", its tables, columns, stacks and lists.
static void CollectTexts(const json& part, std::vector<std::string>& lines) {
    if (part.is_string()) lines.push_back(part);
    if (part.is_array()) {
        for (const json& one : part) CollectTexts(one, lines);
    }
    if (!part.is_object()) return;
    if (part.contains("text")) lines.push_back(Joined(part["text"]));
    for (const char* inner :
         {"header", "content", "stack", "columns", "ul", "ol", "table", "body", "footer"}) {
        if (part.contains(inner)) CollectTexts(part[inner], lines);
    }
}

// The standard fonts know one byte a letter; what they lack becomes a question mark.
static std::string Encoded(const std::string& text) {
    std::string encoded;
    for (size_t i = 0; i < text.size(); ++i) {
        const auto first = static_cast<unsigned char>(text[i]);
        int letter = first;
        if (first >= 0xC0) {
            // The first byte gives the top bits and each following byte adds six: C3 B1 becomes 3
            // << 6 | 0x31 = 0xF1, an "ñ".
            letter = first & (first >= 0xE0 ? 0x0F : 0x1F);
            while (i + 1 < text.size() && (text[i + 1] & 0xC0) == 0x80)
                letter = letter << 6 | (text[++i] & 0x3F);
        }
        if (letter == 0x20AC) letter = 0x80;  // the euro sign
        // Bare, these would end or alter the PDF string that the line stands in.
        if (letter == '(' || letter == ')' || letter == '\\') encoded += '\\';
        encoded += letter < 0x100 ? static_cast<char>(letter) : '?';
    }
    return encoded;
}

engine::Bytes PlainPdf(const std::string& definition) {
    const json document = json::parse(definition, nullptr, false);
    if (!document.is_object()) return {};
    std::vector<std::string> lines;
    CollectTexts(document, lines);

    // 51 lines need (51 + 49) / 50 = 2 pages; no lines still give one empty page.
    const size_t pages = std::max<size_t>(1, (lines.size() + LINES_ON_PAGE - 1) / LINES_ON_PAGE);
    std::vector<std::string> objects{
        "<</Type/Catalog/Pages 2 0 R>>", "",
        "<</Type/Font/Subtype/Type1/BaseFont/Helvetica/Encoding/WinAnsiEncoding>>"};
    std::string kids;
    for (size_t page = 0; page < pages; ++page) {
        std::string content = "BT /F 10 Tf 14 TL 40 800 Td\n";
        for (size_t i = page * LINES_ON_PAGE; i < std::min(lines.size(), (page + 1) * LINES_ON_PAGE); ++i) {
            content += "(" + Encoded(lines[i]) + ") Tj T*\n";
        }
        content += "ET";
        // With three objects there already, the first page is object 4 and its content object 5.
        kids += fmt::format("{} 0 R ", objects.size() + 1);
        objects.push_back(
            fmt::format("<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents {} 0 R"
                        "/Resources<</Font<</F 3 0 R>>>>>>",
                        objects.size() + 2));
        objects.push_back(fmt::format("<</Length {}>>stream\n{}\nendstream", content.size(), content));
    }
    objects[1] = fmt::format("<</Type/Pages/Kids[{}]/Count {}>>", kids, pages);

    std::string pdf = "%PDF-1.4\n", places;
    for (size_t i = 0; i < objects.size(); ++i) {
        // Measured before the object is added, so it is the place of its first byte. The format
        // wants entries of exactly 20 bytes, hence the padding and the space at the end.
        places += fmt::format("{:010} 00000 n \n", pdf.size());
        pdf += fmt::format("{} 0 obj{}endobj\n", i + 1, objects[i]);
    }
    const size_t table = pdf.size(), count = objects.size() + 1;
    pdf += fmt::format(
        "xref\n0 {}\n0000000000 65535 f \n{}trailer<</Size {}/Root 1 0 R>>\nstartxref\n{}\n%%EOF\n", count,
        places, count, table);
    return {pdf.begin(), pdf.end()};
}

}  // namespace headless
