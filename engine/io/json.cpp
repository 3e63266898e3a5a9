/*
 * Turns JSON text into documents and back, and looks up members without throwing for absent ones.
 * ParseJson lets the library's parser call DocumentBuilder for each value; the builder writes it
 * to the current place and keeps a stack of the objects and arrays still open. Returning false
 * from one of these calls stops the parser, and the builder's error then says why.
 */
#include "engine/io/json.h"

#include <algorithm>

#include "engine/io/json_view.h"

namespace engine {

namespace {

// Builds a document without looking for earlier members of the same name, which would take the square of the
// time on an object with very many of them.
class DocumentBuilder : public nlohmann::json_sax<Json> {
public:
    Json document;
    std::string error;

    bool null() override { return Put(nullptr); }
    bool boolean(bool value) override { return Put(value); }
    bool number_integer(number_integer_t value) override { return Put(value); }
    bool number_unsigned(number_unsigned_t value) override { return Put(value); }
    bool number_float(number_float_t value, const string_t&) override { return Put(value); }
    bool string(string_t& value) override { return Put(std::move(value)); }
    bool binary(binary_t& value) override { return Put(std::move(value)); }
    bool start_object(size_t) override { return Open(Json::object()); }
    bool start_array(size_t) override { return Open(Json::array()); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    bool key(string_t& name) override {
        // The member is added as null and its value follows with the next call, through place. Of
        // two members with the same name both stay, and a search finds the first.
        auto& members = open.back()->get_ref<Json::object_t&>();
        members.emplace_back(std::move(name), nullptr);
        place = &members.back().second;
        return true;
    }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& problem) override {
        error = problem.what();
        // Without that phrase find gives npos, and the minimum leaves the message whole.
        error.resize(std::min(error.find("; last read:"), error.size()));  // that may be a secret
        return false;
    }

private:
    bool Put(Json value) {
        if (!open.empty() && open.back()->is_array()) {
            auto& items = open.back()->get_ref<Json::array_t&>();
            place = &items.emplace_back();
        }
        *place = std::move(value);
        return true;
    }
    bool Open(Json value) {
        if (open.size() == MAX_JSON_DEPTH) {
            error = "the JSON text nests too deeply";
            return false;
        }
        // Put leaves place at the new container itself, which is what goes on the stack.
        Put(std::move(value));
        open.push_back(place);
        return true;
    }
    bool Close() {
        open.pop_back();
        return true;
    }

    // The pointers stay valid because only the innermost container grows; those around it get
    // nothing new until it is closed.
    std::vector<Json*> open;  // the objects and arrays around the next value
    Json* place = &document;  // where it goes, unless that is an array
};

}  // namespace

Result<Json> ParseJson(std::string_view text) {
    DocumentBuilder builder;
    if (!Json::sax_parse(text.begin(), text.end(), &builder))
        return Result<Json>::Failed(std::move(builder.error));
    return {std::move(builder.document), {}};
}

const Json& Member(const Json& document, std::string_view name) {
    // Static, because the caller gets a reference to it. Other results point into the document and
    // live no longer than it does.
    static const Json NONE;
    const auto member = document.find(name);
    return member == document.end() ? NONE : *member;
}

std::string ToText(const Json& document, int indent) {
    // Broken UTF-8 is replaced in the output; by default dump would throw.
    return document.dump(indent, ' ', false, Json::error_handler_t::replace);
}

}  // namespace engine
