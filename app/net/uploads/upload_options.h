// A button with which designers upload files into a collection of the catalogue.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "app/ui/files/file_browser.h"
#include "engine/io/optional_text.h"
#include "engine/time/event.h"
#include "engine/ui/build.h"

namespace app {

class UploadOptions : public engine::Component {
public:
    std::string typeOfFile;            // the collection, such as "objects"
    std::vector<std::string> endings;  // of the names of what belongs there
    engine::Event<> onStartUpload, onFinishUpload;
    engine::Event<> onUploaded;  // everything has arrived, and each record has its files

    static UploadOptions& Make(engine::SceneObject& column, const std::string& typeOfFile,
                               std::vector<std::string> endings);

    void UploadFiles(const std::string& nameOfBucket);

private:
    using Files = std::vector<FileData>;

    std::string WithPlainEnding(const std::string& name) const;  // empty when it is none of this step's
    void NameAsInCatalogue(FileData& file, const engine::OptionalText& present) const;
    void ImportFile(const std::string& nameOfBucket, const Files* fileLoaded);
    engine::Routine CheckAndUpload(Files files, std::string nameOfBucket);
    void AskToOverwrite(const std::string& nameOfBucket, const Files& listFileLoaded);
    void AcceptOptionUpload(const Files& listFileLoaded, const std::string& nameOfBucket);
    void CloseModelerSuccessPopup();
    engine::Routine fileDataUpload(Files listFileLoaded, std::string nameOfBucket);
    void Note(const FileData& uploaded);
    std::string Missing() const;
    void End();
    static void Tell(const std::string& title, const std::string& message);

    std::set<std::string> arrived, expected;  // names of files
    engine::Ref<engine::Button> uploadObjectButton;
    engine::Ref<engine::Label> uploadObjectButtonText;
};

}  // namespace app
