#pragma once

#include "sandbox/dictionary/maker/DictionaryMaker.h"

#include <google/protobuf/message.h>

#include <map>
#include <set>
#include <utility>

namespace proto::main {
class DictionaryData;
}

namespace sandbox::dictionary {

class Links;

/// Reads files of records into the tables, in one language, and remembers what each of them names.
class RecordReader {
public:
    RecordReader(
        proto::main::DictionaryData& data, const Links& links, std::string language, std::vector<std::string>& problems)
        : _data(data), _links(links), _language(std::move(language)), _problems(problems) {}

    void read(const Source& source);
    /// Once all files are read: what a record names must exist.
    void checkReferences();

private:
    using Message = google::protobuf::Message;
    using Field = google::protobuf::FieldDescriptor;

    struct Line {
        int number;
        size_t indent;
        std::string text;
    };
    struct Reference {
        std::string place;
        std::string table;
        int64_t id;
    };

    static std::vector<Line> split(const std::string& text);
    void readRecord();
    void readNamed(
        Message& record, const std::string& nameField, const std::string& valueField, const std::string& rest);
    void readFields(Message& message, size_t indent);
    void setField(Message& message, const Field& field, std::string_view value);
    void setInOrder(Message& message, std::string_view values);
    void setNumber(Message& message, const Field& field, std::string_view word);
    void setAmounts(Message& message, const Field& field, std::string_view words);
    void setText(Message& message, const Field& field, std::string_view value);

    const Line& line() const { return _lines[_next - 1]; }
    std::string place() const;
    void fail(const std::string& text);

    proto::main::DictionaryData& _data;
    const Links& _links;
    std::string _language;
    std::vector<std::string>& _problems;

    std::string _file;
    std::vector<Line> _lines;
    size_t _next = 0; ///< The line after the present one.

    std::map<std::string, std::set<int64_t>> _ids; ///< Of each table.
    std::set<std::string> _names;                  ///< Of texts and parameters.
    std::vector<Reference> _references;
};

} // namespace sandbox::dictionary
