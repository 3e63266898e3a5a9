/*
 * Takes a binary object graph apart into values, objects and classes that are linked by number.
 * The constructor checks the header and reads one value after another until the end mark; nested
 * values are read by recursion. References stay plain numbers while reading, since they may point
 * to something further on, and Resolve looks them up afterwards. Every read cuts its bytes off the
 * front of rest, and Fail empties rest, so the first error ends the reading. Texts are views into
 * the caller's bytes, which must outlive the stream.
 */
#include "engine/io/object_graph_stream.h"

#include <algorithm>
#include <bit>

namespace engine {

namespace {

// Writers put only small values in place and refer to everything else.
constexpr int MAX_DEPTH = 100;

// Read copies the stored bytes straight into numbers, and the format stores the lowest byte first.
static_assert(std::endian::native == std::endian::little);

// The private members of a base are stored as "Base+name"; older files have the name alone.
std::string_view WithoutBase(std::string_view name) {
    // "Base+count" gives "count". Without a plus, rfind gives npos, and adding 1 makes it 0, so
    // the whole name stays.
    return name.substr(name.rfind('+') + 1);
}

}  // namespace

GraphValue GraphObject::Member(std::string_view name) const {
    // Arrays have no class and thus no named members.
    if (!type) return {};
    name = WithoutBase(name);
    const auto found = std::find_if(type->members.begin(), type->members.end(),
                                    [&](const GraphMember& member) { return member.name == name; });
    // Values stand in the order of the class's members, so the position of the name is that of the
    // value. If a base and its derived class share a name, the first one counts.
    return found == type->members.end() ? GraphValue() : values[found - type->members.begin()];
}

GraphStream::GraphStream(std::span<const uint8_t> bytes)
    : rest(reinterpret_cast<const char*>(bytes.data()), bytes.size()),
      nullsLeft(std::max<size_t>(rest.size(), 65536)) {
    if (ReadKind<GraphRecord>() != GraphRecord::Header) Fail("no header");
    rootId = Read<int32_t>();
    Read<int32_t>();  // of a message, which a file doesn't have
    if (Read<int32_t>() != 1) Fail("unknown version");
    // The minor version, which makes no difference here.
    Read<int32_t>();
    while (error.empty() && !NextIs(GraphRecord::End)) ReadValue(0);
}

GraphValue GraphStream::Resolve(const GraphValue& value) const {
    const auto* reference = std::get_if<GraphReference>(&value);
    // One step is enough: valueById holds texts, objects and arrays, but no references. An unknown
    // number reads as null.
    if (!reference) return value;
    const auto found = valueById.find(reference->id);
    return found == valueById.end() ? GraphValue() : found->second;
}

GraphValue GraphStream::ReadValue(int depth) {
    if (depth > MAX_DEPTH) Fail("nested too deeply");
    auto kind = ReadKind<GraphRecord>();
    // Libraries may be listed ahead of a value. Their number and name are read only to get past
    // them.
    for (; kind == GraphRecord::Library; kind = ReadKind<GraphRecord>()) {
        Read<int32_t>();
        ReadText();
    }
    switch (kind) {
        case GraphRecord::ClassWithId:
        case GraphRecord::SystemClass:
        case GraphRecord::Class:
        case GraphRecord::SystemClassWithTypes:
        case GraphRecord::ClassWithTypes:
            return ReadObject(kind, depth);
        case GraphRecord::Array:
        case GraphRecord::PrimitiveArray:
        case GraphRecord::ObjectArray:
        case GraphRecord::TextArray:
            return ReadArray(kind, depth);
        case GraphRecord::Text: {
            // Read in a statement of its own, because the order in which a call's arguments are
            // evaluated is not fixed.
            const auto id = Read<int32_t>();
            return Keep(id, ReadText());
        }
        case GraphRecord::TypedPrimitive:
            return ReadPrimitive(ReadKind<GraphPrimitive>());
        case GraphRecord::Reference:
            return GraphReference{Read<int32_t>()};
        case GraphRecord::Null:
            return {};
        default:
            Fail("unknown record");
            return {};
    }
}

GraphValue GraphStream::ReadObject(GraphRecord kind, int depth) {
    const auto id = Read<int32_t>();
    const GraphClass* type = ReadClass(kind);
    if (!type) return {};
    // Later objects name their class by the number of an earlier object that described it. It is
    // entered before the members are read, since one of them may already be of the same class.
    classById[id] = type;
    // Nested values append to objects while this reference is in use, and pointers to its elements
    // are kept, so the container must not move its elements as it grows.
    GraphObject& object = objects.emplace_back();
    object.type = type;
    for (const GraphMember& member : type->members) {
        if (!error.empty()) return {};
        // A member of a known primitive type stands as bare bytes; others begin with a byte for
        // their kind of record.
        object.values.push_back(member.type == GraphType::Primitive ? ReadPrimitive(member.primitive)
                                                                    : ReadValue(depth + 1));
    }
    return Keep(id, &object);
}

const GraphClass* GraphStream::ReadClass(GraphRecord kind) {
    if (kind == GraphRecord::ClassWithId) {
        const auto known = classById.find(Read<int32_t>());
        if (known != classById.end()) return known->second;
        Fail("unknown class");
        return nullptr;
    }
    // The address is returned and kept in classById, so classes must not move its elements either.
    GraphClass& type = classes.emplace_back();
    type.name = ReadText();
    const auto count = Read<uint32_t>();
    // Each member's name takes at least one byte, so a larger count cannot be true. Checked before
    // resize, which would otherwise take memory for up to 4294967295 members.
    if (count > rest.size()) {
        Fail("too many members");
        return nullptr;
    }
    type.members.resize(count);
    for (GraphMember& member : type.members) member.name = WithoutBase(ReadText());
    if (kind == GraphRecord::SystemClassWithTypes || kind == GraphRecord::ClassWithTypes) {
        // The stream lists the types of all members first and then the details of all, so one loop
        // cannot read both.
        for (GraphMember& member : type.members) member.type = ReadKind<GraphType>();
        for (GraphMember& member : type.members) ReadTypeDetails(member);
    }
    // System classes have no such number; reading one there would shift everything that follows.
    if (kind == GraphRecord::Class || kind == GraphRecord::ClassWithTypes) Read<int32_t>();  // its library
    return &type;
}

void GraphStream::ReadTypeDetails(GraphMember& member) {
    switch (member.type) {
        case GraphType::Primitive:
        case GraphType::PrimitiveArray:
            member.primitive = ReadKind<GraphPrimitive>();
            break;
        case GraphType::SystemClass:
            ReadText();
            break;
        case GraphType::Class:
            ReadText();
            Read<int32_t>();
            break;
        case GraphType::Text:
        case GraphType::Object:
        case GraphType::ObjectArray:
        case GraphType::TextArray:
            break;
        default:
            // The length of unknown details is unknown too, so nothing after them could be read
            // correctly.
            Fail("unknown type");
    }
}

GraphValue GraphStream::ReadArray(GraphRecord kind, int depth) {
    const auto id = Read<int32_t>();
    GraphMember item;
    uint64_t count = 1;
    if (kind == GraphRecord::Array) {
        // Kinds 3 to 5 are the array kinds with a lower bound per dimension.
        const bool hasLowerBounds = Read<uint8_t>() >= 3;
        const auto dimensions = Read<uint32_t>();
        if (dimensions == 0 || dimensions > 32) Fail("unknown dimensions");
        for (uint32_t i = 0; i < dimensions && error.empty(); ++i) {
            // Several dimensions become one flat list: 2 by 3 gives 6 items. Held to 32 bits after
            // each step, the next product still fits into 64.
            count = std::min<uint64_t>(count * Read<uint32_t>(), UINT32_MAX);
        }
        // Only read past, four bytes for each dimension; items are counted from 0 here.
        if (hasLowerBounds) ReadBytes(sizeof(int32_t) * uint64_t{dimensions});
        item.type = ReadKind<GraphType>();
        ReadTypeDetails(item);
    } else {
        count = Read<uint32_t>();
        if (kind == GraphRecord::PrimitiveArray) {
            item.type = GraphType::Primitive;
            item.primitive = ReadKind<GraphPrimitive>();
        }
    }
    GraphObject& array = objects.emplace_back();
    // The list grows as items are read, so a large count alone takes no memory.
    ReadItems(array.values, item, count, depth);
    return Keep(id, &array);
}

// Every item takes a byte at least, except in runs of nulls.
void GraphStream::ReadItems(std::vector<GraphValue>& items, const GraphMember& item, uint64_t count,
                            int depth) {
    while (items.size() < count && error.empty()) {
        if (item.type == GraphType::Primitive) {
            items.push_back(ReadPrimitive(item.primitive));
        } else if (NextIs(GraphRecord::Nulls256) || NextIs(GraphRecord::Nulls)) {
            const bool isShort = ReadKind<GraphRecord>() == GraphRecord::Nulls256;
            const uint32_t run = isShort ? Read<uint8_t>() : Read<uint32_t>();
            // A run of nulls costs a few bytes but may fill many items, so it is checked before
            // resize. With 2 of 5 items read, a run may be 3 at most. nullsLeft is shared by all
            // arrays of the stream.
            if (run > count - items.size() || run > nullsLeft) return Fail("too many nulls");
            nullsLeft -= run;
            items.resize(items.size() + run);
        } else {
            items.push_back(ReadValue(depth + 1));
        }
    }
}

GraphValue GraphStream::ReadPrimitive(GraphPrimitive type) {
    switch (type) {
        case GraphPrimitive::Bool:
        case GraphPrimitive::Byte:
            return int64_t{Read<uint8_t>()};
        case GraphPrimitive::Char: {  // in UTF-8
            const auto first = rest.empty() ? 0 : static_cast<uint8_t>(rest[0]);
            // The first byte tells the length: C3 begins a letter of two bytes, E2 one of three.
            // The result is text, not a number.
            return ReadBytes(first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4);
        }
        case GraphPrimitive::Decimal:
            return ReadText();
        case GraphPrimitive::Double:
            return Read<double>();
        case GraphPrimitive::Float:
            return double{Read<float>()};
        case GraphPrimitive::SignedByte:
            return int64_t{Read<int8_t>()};
        case GraphPrimitive::Short:
            return int64_t{Read<int16_t>()};
        case GraphPrimitive::UnsignedShort:
            return int64_t{Read<uint16_t>()};
        case GraphPrimitive::Int:
            return int64_t{Read<int32_t>()};
        case GraphPrimitive::UnsignedInt:
            return int64_t{Read<uint32_t>()};
        case GraphPrimitive::Long:
        case GraphPrimitive::UnsignedLong:
        case GraphPrimitive::TimeSpan:
        case GraphPrimitive::DateTime:
            // The 64 bits are passed on as they are: an unsigned number above the signed range
            // turns negative, and times and dates are not converted.
            return Read<int64_t>();
    }
    Fail("unknown primitive");
    return {};
}

// The length comes first, seven bits a byte, lowest first.
std::string_view GraphStream::ReadText() {
    // 300 is stored as AC 02: the low seven bits of AC are 44, and 2 shifted by 7 adds 256. Five
    // bytes are the most, and a byte below 128 is the last.
    uint64_t length = 0;
    for (int shift = 0; shift < 35; shift += 7) {
        const uint64_t part = Read<uint8_t>();
        length |= (part & 127) << shift;
        if (part < 128) return ReadBytes(length);
    }
    Fail("text without end");
    return {};
}

std::string_view GraphStream::ReadBytes(uint64_t count) {
    // Compared before anything is cut off, so a length larger than the stream gives an empty text
    // and an error.
    if (count > rest.size()) {
        Fail("it ends too early");
        return {};
    }
    const std::string_view bytes = rest.substr(0, count);
    rest.remove_prefix(count);
    return bytes;
}

// Gives 0 when the bytes run out, since nothing is copied then; callers may go on and look at
// error later. Copying byte by byte works at any address, aligned or not.
template <class Number>
Number GraphStream::Read() {
    Number number{};
    const std::string_view bytes = ReadBytes(sizeof(Number));
    std::copy(bytes.begin(), bytes.end(), reinterpret_cast<char*>(&number));
    return number;
}

// Only looks ahead; the byte stays for the read that follows.
bool GraphStream::NextIs(GraphRecord kind) const {
    return !rest.empty() && static_cast<GraphRecord>(rest[0]) == kind;
}

GraphValue GraphStream::Keep(int32_t id, const GraphValue& value) {
    // If a number occurs twice, emplace keeps the first value.
    valueById.emplace(id, value);
    return value;
}

// Nothing is left to read then, which ends every loop.
void GraphStream::Fail(const char* reason) {
    // Later failures mostly follow from the first, so its reason is the one to keep.
    if (error.empty()) error = std::string("Object graph: ") + reason;
    rest = {};
}

}  // namespace engine
