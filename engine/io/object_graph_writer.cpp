/*
 * Turns a graph of described records into a byte stream. Work goes through a queue that starts
 * with the root: writing a record or list stores references and queues what they lead to, until
 * nothing is left. Libraries, records, lists and texts draw ids from one counter, so the order of
 * calls decides the bytes. The first object of a class describes it and later ones point back to
 * that object. The graph must stay alive and unchanged meanwhile, since the queue and the tables
 * hold bare pointers and views into it.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cstring>
#include <deque>
#include <iterator>
#include <numeric>
#include <stdexcept>

#include "engine/io/object_graph.h"
#include "engine/io/object_graph_stream.h"

namespace engine {

namespace {

constexpr std::string_view SYSTEM_LIBRARY =
    "mscorlib, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";

// Records and lists are referred to and follow one after another, so that no graph nests deeply. Only texts,
// numbers and records held by value stand in place; such records have negative ids.
class GraphWriter {
public:
    explicit GraphWriter(std::string_view library) : library(library) {}

    Bytes WriteRoot(RecordPointer root) {
        // The root takes id 1 and the application's library 2, before anything else can draw a
        // number.
        const int32_t rootId = IdOf(root);
        LibraryId(library);
        while (!pending.empty()) {
            // Copied, because the entry is gone after the pop, and writing it adds others to the
            // same queue.
            const Pending one = pending.front();
            pending.pop_front();
            one.write ? (this->*one.write)(one.id, *one.list, one.value)
                      : WriteRecord(one.id, *one.record, one.value);
        }
        Put(GraphRecord::End);

        // The libraries come before the classes in them, and only now are they known.
        EndBlock();
        // Setting the finished blocks aside lets the header and libraries start a block of their
        // own, which then goes in front. Only the owners of the blocks move, not their bytes.
        std::vector<Block> objects = std::exchange(blocks, {});
        Put(GraphRecord::Header);
        Put(rootId);
        Put(int32_t{-1});
        Put(int32_t{1});
        Put(int32_t{0});
        for (const auto& [name, id] : libraries) {
            Put(GraphRecord::Library);
            Put(id);
            PutText(name);
        }
        EndBlock();
        std::move(objects.begin(), objects.end(), std::back_inserter(blocks));

        Bytes file;
        file.reserve(std::accumulate(blocks.begin(), blocks.end(), size_t{0},
                                     [](size_t sum, const Block& block) { return sum + block.size; }));
        for (const Block& block : blocks)
            file.insert(file.end(), block.bytes.get(), block.bytes.get() + block.size);
        return file;
    }

private:
    using WriteItems = void (GraphWriter::*)(int32_t, const ValueType&, const void*);
    // Either `record` is set, or `list` and `write` are; the loop in WriteRoot tells them apart by
    // `write`.
    struct Pending {  // a record, or a list and how to write it
        int32_t id;
        const void* value;
        const RecordClass* record;
        const ValueType* list;
        WriteItems write;
    };

    // A null type marks a run of plain bytes, and only there does the size count.
    struct Step {  // of writing a record: a member, or so many bytes of numbers
        const ValueType* type;
        size_t offset, size;
    };
    struct Class {
        // The id of the object that carried the description. Ids are unique, so an object that
        // finds its own id here is the first of its class and must write the description.
        int32_t describedBy;
        std::vector<Step> steps;  // none for lists and enumerations
    };

    // What the stream says about the type of a member or an item.
    struct StoredType {
        GraphType kind;
        std::string name;
        GraphPrimitive primitive{};
        std::string_view library = {};  // of a class
    };

    // The table keeps a view of the name, so names must outlive the writer. A new library draws
    // from the common counter, even in the middle of a class description.
    int32_t LibraryId(std::string_view name) {
        for (const auto& [known, id] : libraries) {
            if (known == name) return id;
        }
        libraries.emplace_back(name, nextId);
        return nextId++;
    }

    // Classes that aren't of the application's library name theirs, as in "Vector2, System.Numerics, …".
    StoredType ClassNamed(std::string_view name) const {
        // Only the first comma splits, as the library's own name has more of them; the 2 skips the
        // comma and the space. A name without one belongs to the library given to the writer.
        const size_t comma = name.find(", ");
        if (comma == std::string_view::npos) return {GraphType::Class, std::string(name), {}, library};
        return {GraphType::Class, std::string(name.substr(0, comma)), {}, name.substr(comma + 2)};
    }

    int32_t IdOf(RecordPointer pointer) {
        if (pointer.isShared) {
            // A shared record is queued once and later pointers get the same id, which also ends
            // cycles. One that isn't shared skips the table and is queued at each call.
            const auto [known, isNew] = idOf.try_emplace(pointer.record, nextId);
            if (!isNew) return known->second;
        }
        pending.push_back({nextId, pointer.record, pointer.type, nullptr, nullptr});
        return nextId++;
    }

    void WriteRecord(int32_t id, const RecordClass& type, const void* record) {
        Class& known = BeginObject(id, &type);
        if (known.describedBy == id) {
            Describe(type);
            known.steps = StepsFor(type);
        }
        // Writing a value may add classes to the table while these steps are in use. That works
        // because an unordered_map leaves its elements in place when it grows.
        for (const Step& step : known.steps) {
            const void* value = static_cast<const char*>(record) + step.offset;
            step.type ? Write(*step.type, value) : PutBytes(value, step.size);
        }
    }

    // Numbers that lie side by side are copied together.
    static std::vector<Step> StepsFor(const RecordClass& type) {
        std::vector<Step> steps;
        for (const RecordField& field : type.AllFields()) {
            if (field.use == FieldUse::Property) continue;
            // Relies on the number kinds coming first in ValueKind, up to Double.
            const bool isNumber = field.type->kind <= ValueKind::Double;
            // A run goes on only if the field starts where the last one ended, so padding or any
            // other member breaks it. Two floats at offsets 0 and 4 become one step of 8 bytes.
            const bool goesOn = isNumber && !steps.empty() && !steps.back().type &&
                                steps.back().offset + steps.back().size == field.offset;
            if (!goesOn) steps.push_back({isNumber ? nullptr : field.type, field.offset, 0});
            steps.back().size += field.type->size;
        }
        return steps;
    }

    void Describe(const RecordClass& type) {
        std::vector<const RecordField*> fields;
        std::vector<StoredType> types;
        for (const RecordField& field : type.AllFields()) {
            // StepsFor skips the same fields and follows the same order; if the two differed,
            // values would no longer match the members described here.
            if (field.use == FieldUse::Property) continue;
            fields.push_back(&field);
            types.push_back(StoredTypeOf(*field.type));
        }
        const StoredType own = ClassNamed(type.Name());
        PutText(own.name);
        Put(static_cast<int32_t>(fields.size()));
        for (const RecordField* field : fields) PutText(field->name);
        PutTypes(types);
        Put(LibraryId(own.library));
    }

    // The first object of a class has to describe it.
    Class& BeginObject(int32_t id, const void* type, GraphRecord kind = GraphRecord::ClassWithTypes) {
        // Classes are told apart by the address of their description, so each must be passed in as
        // the same object every time.
        const auto [known, isNew] = classes.try_emplace(type, Class{id, {}});
        Put(isNew ? kind : GraphRecord::ClassWithId);
        Put(id);
        if (!isNew) Put(known->second.describedBy);
        return known->second;
    }

    void Write(const ValueType& type, const void* value) {
        switch (type.kind) {
            case ValueKind::Text:
                return WriteText(*static_cast<const OptionalText*>(value));
            case ValueKind::Enum:
                return WriteEnumeration(type, value);
            case ValueKind::Record:
                // The record is written on the spot, in the middle of its owner. The minus applies
                // to the number drawn: with the counter at 4 the id is -4 and the next one 5.
                return WriteRecord(-nextId++, type.record(), value);
            case ValueKind::Reference:
                if (!type.target(value).record) return Put(GraphRecord::Null);
                Put(GraphRecord::Reference);
                return Put(IdOf(type.target(value)));
            case ValueKind::Optional:
                // A null record stands for an empty optional, which works only for elements that
                // are stored as records. StoredTypeOf refuses optional numbers for that reason.
                if (!type.count(value)) return Put(GraphRecord::Null);
                return Write(*type.element, type.item(const_cast<void*>(value), 0));
            case ValueKind::List:
                Put(GraphRecord::Reference);
                // An array is queued directly, while a list is queued as an object that in turn
                // queues its array.
                return Put(type.isArray ? Later(&GraphWriter::WriteArray, type, value)
                                        : Later(&GraphWriter::WriteList, type, value));
            default:
                // Numbers reach this as items of arrays, since WriteRecord copies those among the
                // members itself. Kinds without a form don't get here: describing the class or
                // array that holds them throws first.
                PutNumber(value, type.size);
        }
    }

    int32_t Later(WriteItems write, const ValueType& type, const void* value) {
        pending.push_back({nextId, value, nullptr, &type, write});
        return nextId++;
    }

    void WriteText(const OptionalText& text) {
        if (text.IsAbsent()) return Put(GraphRecord::Null);
        // The key is a view into the text of the record. The counter moves on only if the text is
        // new, so a repeated one uses up no id.
        const auto [known, isNew] = idOfText.try_emplace(text, nextId);
        Put(isNew ? GraphRecord::Text : GraphRecord::Reference);
        Put(known->second);
        if (!isNew) return;
        ++nextId;
        PutText(text);
    }

    void WriteEnumeration(const ValueType& type, const void* value) {
        const int32_t id = -nextId++;
        // An enumeration is stored as an object with a single 32-bit member, in place like a
        // record held by value.
        if (BeginObject(id, &type).describedBy == id) {
            PutText(StoredTypeOf(type).name);
            Put(int32_t{1});
            PutText("value__");
            PutTypes({StoredTypeOf(TypeOf<int32_t>())});
            Put(LibraryId(library));
        }
        PutNumber(value, type.size);
    }

    void WriteList(int32_t id, const ValueType& type, const void* list) {
        if (BeginObject(id, &type, GraphRecord::SystemClassWithTypes).describedBy == id) {
            PutText(StoredTypeOf(type).name);
            Put(int32_t{3});
            for (const char* member : {"_items", "_size", "_version"}) PutText(member);
            const StoredType whole = StoredTypeOf(TypeOf<int32_t>());
            // No library follows, unlike for other classes, because this kind of record has no
            // field for one.
            PutTypes({ArrayOf(StoredTypeOf(*type.element)), whole, whole});
        }
        Put(GraphRecord::Reference);
        // The array gets its id here but is written later, from the same list, so its length
        // agrees with the count below.
        Put(Later(&GraphWriter::WriteArray, type, list));
        Put(static_cast<int32_t>(type.count(list)));
        Put(int32_t{0});
    }

    void WriteArray(int32_t id, const ValueType& type, const void* list) {
        const auto count = static_cast<int32_t>(type.count(list));
        const StoredType item = StoredTypeOf(*type.element);
        // Numbers and texts have array records that imply the item type. Other items need the
        // general form, which spells the type out and holds for lists and arrays as items too.
        if (item.kind == GraphType::Primitive) {
            Put(GraphRecord::PrimitiveArray);
            Put(id);
            Put(count);
            Put(item.primitive);
        } else if (item.kind == GraphType::Text) {
            Put(GraphRecord::TextArray);
            Put(id);
            Put(count);
        } else {
            Put(GraphRecord::Array);
            Put(id);
            Put(uint8_t{0});  // without lower bounds
            Put(int32_t{1});  // dimension
            Put(count);
            PutTypes({item});
        }
        // Numbers go in bare, and each other item as a record of its own, with null records for
        // absent texts and empty references.
        for (int32_t i = 0; i < count; ++i) Write(*type.element, type.item(const_cast<void*>(list), i));
    }

    StoredType StoredTypeOf(const ValueType& type) const {
        switch (type.kind) {
            case ValueKind::Bool:
                return {GraphType::Primitive, "System.Boolean", GraphPrimitive::Bool};
            case ValueKind::Int:
                return {GraphType::Primitive, "System.Int32", GraphPrimitive::Int};
            case ValueKind::Long:
                return {GraphType::Primitive, "System.Int64", GraphPrimitive::Long};
            case ValueKind::Float:
                return {GraphType::Primitive, "System.Single", GraphPrimitive::Float};
            case ValueKind::Double:
                return {GraphType::Primitive, "System.Double", GraphPrimitive::Double};
            case ValueKind::Text:
                return {GraphType::Text, "System.String"};
            case ValueKind::Enum:
                if (type.name) return ClassNamed(type.name);
                break;
            case ValueKind::Record:
            case ValueKind::Reference:
                return ClassNamed(type.record().Name());
            case ValueKind::Optional:
                // An optional has the type of its element, as nullness shows only in the value. A
                // number is stored bare and leaves no room for a null, so it goes on to the error.
                if (StoredType stored = StoredTypeOf(*type.element); stored.kind != GraphType::Primitive)
                    return stored;
                break;
            case ValueKind::List: {
                const StoredType item = StoredTypeOf(*type.element);
                if (type.isArray) return ArrayOf(item);
                // The item's library is part of the list's name, as in List`1[[Home.Wall,
                // Zelmora]]; items that aren't classes with a library count as the system's.
                const std::string_view origin = item.kind == GraphType::Class ? item.library : SYSTEM_LIBRARY;
                return {GraphType::SystemClass,
                        fmt::format("System.Collections.Generic.List`1[[{}, {}]]", item.name, origin)};
            }
            default:
                break;
        }
        throw std::logic_error(
            "a record holds what object graphs have no form for: a map, JSON, an optional number "
            "or an enumeration without a name");
    }

    // An array of a class keeps the kind and library of the class, and only the name tells them
    // apart. The primitive stays set, because PutTypes writes it for arrays of numbers too.
    static StoredType ArrayOf(StoredType item) {
        item.name += "[]";
        if (item.kind == GraphType::Primitive) item.kind = GraphType::PrimitiveArray;
        if (item.kind == GraphType::Text) item.kind = GraphType::TextArray;
        return item;
    }

    void PutTypes(const std::vector<StoredType>& types) {
        // Two passes, because the format has the kinds of all members together before the first
        // detail.
        for (const StoredType& type : types) Put(type.kind);
        for (const StoredType& type : types) {
            if (type.primitive != GraphPrimitive{}) Put(type.primitive);
            if (type.kind == GraphType::SystemClass || type.kind == GraphType::Class) PutText(type.name);
            if (type.kind == GraphType::Class) Put(LibraryId(type.library));
        }
    }

    template <class Number>
    void Put(Number number) {
        std::memcpy(Take(sizeof(number)), &number, sizeof(number));
    }

    // Copying takes one step where the compiler knows the size.
    void PutNumber(const void* number, size_t size) {
        size == 4 ? void(std::memcpy(Take(4), number, 4)) : PutBytes(number, size);
    }

    // The length comes first, seven bits a byte, lowest first.
    void PutText(std::string_view text) {
        size_t length = text.size();
        // The cast drops the higher bits, and the set top bit says that more follows. A length of
        // 300 becomes 172 and 2, since 300 is 2 * 128 + 44 and 44 + 128 is 172.
        for (; length >= 128; length >>= 7) Put(static_cast<uint8_t>(length | 128));
        Put(static_cast<uint8_t>(length));
        PutBytes(text.data(), text.size());
    }

    void PutBytes(const void* bytes, size_t count) { std::memcpy(Take(count), bytes, count); }

    // The place of the next bytes.
    uint8_t* Take(size_t count) {
        // A piece is never split: if it doesn't fit, the rest of the block stays unused, and one
        // larger than BLOCK_SIZE gets a block of its own size. Callers must fill all they take, as
        // new blocks aren't zeroed.
        if (static_cast<size_t>(end - next) < count) BeginBlock(std::max(count, BLOCK_SIZE));
        return std::exchange(next, next + count);
    }

    void BeginBlock(size_t size) {
        EndBlock();
        next = blocks.emplace_back(Block{std::unique_ptr<uint8_t[]>(new uint8_t[size])}).bytes.get();
        end = next + size;
    }
    void EndBlock() {
        // Records how much of the last block was used, which is all that WriteRoot copies. It
        // needs `next` to point into that block, so it must run once per block, before another is
        // added.
        if (!blocks.empty()) blocks.back().size = static_cast<size_t>(next - blocks.back().bytes.get());
        next = end = nullptr;
    }

    struct Block {
        std::unique_ptr<uint8_t[]> bytes;
        size_t size = 0;
    };
    static constexpr size_t BLOCK_SIZE = 1 << 16;
    std::vector<Block> blocks;                // so that nothing is moved as the file grows
    uint8_t *next = nullptr, *end = nullptr;  // of the last one
    const std::string_view library;
    std::vector<std::pair<std::string_view, int32_t>> libraries;
    int32_t nextId = 1;
    std::deque<Pending> pending;
    std::unordered_map<const void*, int32_t> idOf;           // of records that several may refer to
    std::unordered_map<std::string_view, int32_t> idOfText;  // equal texts are stored once
    std::unordered_map<const void*, Class> classes;
};

}  // namespace

Bytes WriteGraphOf(const ValueType& reference, const void* root, std::string_view library) {
    // `root` points to the reference and not to the record; an empty reference is refused before
    // anything is written.
    const RecordPointer pointer = reference.target(root);
    if (!pointer.record) throw std::logic_error("an object graph needs a root");
    return GraphWriter(library).WriteRoot(pointer);
}

}  // namespace engine
