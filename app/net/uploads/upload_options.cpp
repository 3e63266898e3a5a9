/*
 * Takes the files that a designer picks, checks them and sends them to one collection of the
 * catalogue. ImportFile refuses the whole selection if one file is at fault; CheckAndUpload then
 * asks which ids exist, settles the names and looks for further faults; fileDataUpload sends the
 * files, after a question if something may be replaced. The button is off from ImportFile until
 * End. `arrived` and `expected` last as long as the button, so several selections can complete a
 * step together. The routines may outlive the button, and so test their Ref after waiting.
 */
#include "app/net/uploads/upload_options.h"

#include <algorithm>
#include <map>
#include <set>

#include "app/catalogue/assets/model_reader.h"
#include "app/catalogue/assets/pvr_image.h"
#include "app/catalogue/data_provider.h"
#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/lower_case.h"
#include "app/net/dependencies_manager.h"
#include "app/net/uploads/product_check.h"
#include "app/net/uploads/record_form.h"
#include "app/net/web_api.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"

namespace app {

using Action = std::function<void()>;

// The endings have to be in lower case, because WithPlainEnding looks for them in a lowered name.
UploadOptions& UploadOptions::Make(engine::SceneObject& column, const std::string& typeOfFile,
                                   std::vector<std::string> endings) {
    engine::build::Piece button =
        engine::build::TextButton(column, Localized("UPL_01", "Seleccionar archivos"),
                                  engine::Theme::Current().Secondary(), "upload-simple");
    auto& options = button.Add<UploadOptions>();
    options.typeOfFile = typeOfFile;
    options.endings = std::move(endings);
    options.uploadObjectButton = button;
    options.uploadObjectButtonText = button;
    options.uploadObjectButton->onClick.Add(&options,
                                            [&options] { options.UploadFiles(options.typeOfFile); });
    return options;
}

void UploadOptions::UploadFiles(const std::string& nameOfBucket) {
    FileBrowserFileFactory::Instance().GetFilesFromFileBrowser(
        [options = engine::Ref(*this), nameOfBucket](const Files* files) {
            if (options) options->ImportFile(nameOfBucket, files);
        });
}

static engine::Result<engine::Json> ReadRecord(const FileData& file) {
    return engine::ParseJson(std::string(file.data.begin(), file.data.end()));
}

// The service takes any file, of which no home could show anything.
static bool IsDamaged(const FileData& file) {
    // Lowered, so that "sofa.OBJ" is read as a model and doesn't pass merely because it isn't
    // empty.
    const std::string name = LowerCase(file.url);
    if (name.ends_with(".obj")) return !ReadModel(file.data);
    if (name.ends_with(".pvr")) return !PVRImage::ToTexture(file.data, false);
    if (name.ends_with(".png")) return !IsPicture(file.data);
    // A record counts as damaged if it can't be parsed; wrong fields are another matter, for
    // WrongFieldsOf. Of the remaining kinds nothing is asked but that they aren't empty.
    return IsRecord(name) ? !ReadRecord(file) : file.data.empty();
}

// Cameras write "PNG" where records say "png". The service stores any file, but no product would ever show
// those with other endings.
std::string UploadOptions::WithPlainEnding(const std::string& name) const {
    // "Sofa.OBJ" becomes "Sofa.obj": the ending is replaced and what stands before it keeps its
    // capitals.
    for (const std::string& ending : endings) {
        if (LowerCase(name).ends_with(ending)) return name.substr(0, name.size() - ending.size()) + ending;
    }
    return "";
}

// Services find files by their exact names. So those that differ only in how their endings are written get
// one name, in their records, too: the one that the catalogue's record has, or else the plain one.
void UploadOptions::NameAsInCatalogue(FileData& file, const engine::OptionalText& present) const {
    const std::string& id = file.assetID;
    // `known` holds the names as the catalogue's record writes them. It is read once, when the
    // lambda is made, and not again for each name.
    const auto rename = [&, known = OwnFilesOf(*engine::ParseJson(present), id)](const std::string& name) {
        const std::string plain = WithPlainEnding(name);
        const bool isOtherText = plain.empty();  // which only begins like a file's name
        if (isOtherText || known.contains(name)) return name;
        // If the catalogue's record says "mesa.PNG", an uploaded "mesa.png" becomes "mesa.PNG" and
        // takes its place. If it names no such file, "mesa.PNG" becomes "mesa.png".
        const auto same = std::find_if(known.begin(), known.end(),
                                       [&](const std::string& one) { return WithPlainEnding(one) == plain; });
        return same == known.end() ? plain : *same;
    };
    if (IsRecord(file.url)) {
        const engine::Json record = *ReadRecord(file), renamed = WithOwnFiles(record, id, rename);
        // The text is written anew just when a name has changed, so that other records are sent
        // byte for byte as they were chosen.
        if (renamed != record) {
            const std::string text = engine::ToText(renamed, 2);
            file.data.assign(text.begin(), text.end());
        }
    }
    // The file goes through the same `rename` as the names in its record, which keeps the two
    // alike.
    file.url = id + "/" + rename(file.Name());
}

void UploadOptions::ImportFile(const std::string& nameOfBucket, const Files* fileLoaded) {
    // Nothing was chosen, so the button stays as it is.
    if (!fileLoaded || fileLoaded->empty()) return;
    std::string foreign, damaged, incomplete, repeated;
    std::map<std::string, std::string> names;  // as they were chosen, by the plain ones
    for (const FileData& file : *fileLoaded) {
        const std::string plain = WithPlainEnding(file.Name());
        // try_emplace keeps the first name: "sofa.obj" and then "sofa.OBJ" have the plain name
        // "sofa.obj" in common, and the second is listed beside the first. Foreign files all share
        // the empty name, which is why they have to be sorted out before `isFirst` counts.
        const auto [first, isFirst] = names.try_emplace(plain, file.Name());
        if (plain.empty()) {
            foreign += "\n" + file.Name();
        } else if (!isFirst) {
            repeated += "\n" + first->second + ", " + file.Name();
        } else if (IsDamaged(file)) {
            damaged += "\n" + file.Name();
        } else if (IsRecord(file.url)) {
            // The record can be read here because IsDamaged has already tried that in the branch
            // above.
            const std::string wrong =
                RecordForm::Of(nameOfBucket).WrongFieldsOf(*ReadRecord(file), file.assetID);
            if (!wrong.empty()) incomplete += "\n" + file.Name() + ": " + wrong;
        }
    }
    // One kind of fault is told at a time, in this order, and each of them ends the attempt before
    // anything is locked or sent.
    if (!foreign.empty()) {
        return Tell(Localized("POP_02", "Error"),
                    Localized("UPL_40", "Este paso no admite estos archivos:") + engine::Literal(foreign));
    }
    if (!repeated.empty()) {
        return Tell(Localized("POP_02", "Error"),
                    Localized("UPL_52", "Estos archivos se llaman igual. Elige solo uno de ellos:") +
                        engine::Literal(repeated));
    }
    if (!damaged.empty()) {
        return Tell(
            Localized("POP_02", "Error"),
            Localized("UPL_38", "Estos archivos están vacíos o dañados. Corrígelos y vuelve a elegirlos:") +
                engine::Literal(damaged));
    }
    if (!incomplete.empty()) {
        return Tell(Localized("POP_02", "Error"),
                    Localized("UPL_43", "En estas fichas faltan campos, o no son como en el ejemplo:") +
                        engine::Literal(incomplete));
    }
    // From here on the button waits for End, so every way out of the routines that leaves the form
    // open has to lead there.
    uploadObjectButton->SetInteractable(false);
    uploadObjectButtonText->SetText(Localized("UPL_19", "Subiendo"));
    onStartUpload.Raise();
    UIEvents::Trigger_KillSideAnyOpenPanel();
    // The routine takes the files by value, since it runs on after this call has returned.
    engine::Routines::Start(CheckAndUpload(*fileLoaded, nameOfBucket));
}

// Whatever would replace what exists has to be asked for: nothing brings it back.
engine::Routine UploadOptions::CheckAndUpload(Files files, std::string nameOfBucket) {
    const engine::Ref options(*this);
    std::map<std::string, engine::OptionalText> present;  // records by their ids
    // Makes one entry for each id, so that a record and its files cause one question to the
    // service and not several.
    for (const FileData& file : files) present[file.assetID];
    bool areNew = true;
    for (auto& [id, record] : present) {
        const engine::Promise<engine::OptionalText> found;
        WebApi::Instance()->SearchByID(nameOfBucket, id,
                                       [found](const engine::OptionalText& text) { found.Resolve(text); });
        co_await found;
        // Has to follow the wait at once: the form may have been closed during it, and `this`
        // would be gone.
        if (!options) co_return;
        record = found.Get();
        // Absent means that nobody knows: better to ask than to replace somebody's work.
        areNew &= !record.IsAbsent() && (record.empty() || record == "[]");
    }
    // Names are settled before FindFault sees the files, so that what is checked is what will be
    // sent.
    for (FileData& file : files) options->NameAsInCatalogue(file, present[file.assetID]);
    const engine::Promise<std::string> fault = FindFault(files, nameOfBucket);
    co_await fault;
    if (!options) co_return;
    if (!fault.Get().empty()) {
        options->End();
        co_return Tell(Localized("POP_02", "Error"), fault.Get());
    }
    // One id that exists is enough to ask about the whole selection, new products included.
    areNew ? options->AcceptOptionUpload(files, nameOfBucket) : options->AskToOverwrite(nameOfBucket, files);
}

// --- What exists ---

void UploadOptions::AskToOverwrite(const std::string& nameOfBucket, const Files& listFileLoaded) {
    const engine::Ref options(*this);
    const Action cancel = [options] {
        if (options) options->CloseModelerSuccessPopup();
    };
    // Holds its own copy of the files, because CheckAndUpload ends while the question is still
    // open.
    const Action overwrite = [options, nameOfBucket, listFileLoaded] {
        UIEvents::Trigger_PopupKill(PopupType::MODELER_OVERWRITE_ALERT);
        if (options) options->AcceptOptionUpload(listFileLoaded, nameOfBucket);
    };
    UIEvents::Trigger_PopupOpen(PopupType::MODELER_OVERWRITE_ALERT, "", "", {cancel, overwrite, cancel});
    // Nothing is under way while people decide, but the button stays off. Whoever listens hears
    // this event again from End, and onStartUpload again if they accept.
    onFinishUpload.Raise();
}

void UploadOptions::CloseModelerSuccessPopup() {
    UIEvents::Trigger_PopupKill(PopupType::MODELER_OVERWRITE_ALERT);
    End();
}

// --- Uploading ---

// The popup may be closed before the last file has gone.
void UploadOptions::AcceptOptionUpload(const Files& listFileLoaded, const std::string& nameOfBucket) {
    engine::Routines::Start(fileDataUpload(listFileLoaded, nameOfBucket));
}

// Records and files are worth nothing without each other.
void UploadOptions::Note(const FileData& uploaded) {
    // When "sofa.obj" arrives, "sofa.json" is expected. When that arrives too, the files that it
    // names are expected as well: if "sofa.obj" is all, nothing is missing. The order of arrival
    // makes no difference.
    const std::string name = uploaded.Name(), record = uploaded.assetID + ".json";
    arrived.insert(name);
    expected.insert(record);
    if (name == record) expected.merge(OwnFilesOf(*ReadRecord(uploaded), uploaded.assetID));
}

std::string UploadOptions::Missing() const {
    std::string missing;
    for (const std::string& name : expected) {
        if (!arrived.contains(name)) missing += "\n" + name;
    }
    return missing;
}

// What this page has fetched may be that of before.
static engine::Promise<> RenewCatalogue() {
    const engine::Promise<> renewed;
    // The old files are forgotten even when nobody is signed in and nothing is fetched anew.
    DataProvider::Instance().ForgetFiles();
    if (Session::m_token.empty()) return engine::Promise<>::Resolved();  // the next sign-in brings all
    DependenciesManager::Instance().DownloadDependencies([renewed] { renewed.Resolve(); });
    return renewed;
}

// Records go last, and only after all their files: customers see nothing by halves.
engine::Routine UploadOptions::fileDataUpload(Files listFileLoaded, std::string nameOfBucket) {
    const engine::Ref options(*this);
    std::string failed, missing;
    std::set<std::string> incomplete;  // records' ids
    bool hasArrived = false;
    // {"sofa.json", "sofa.obj"} becomes {"sofa.obj", "sofa.json"}. Being stable, it leaves files
    // among themselves, and records among themselves, in the order in which they were chosen.
    std::stable_partition(listFileLoaded.begin(), listFileLoaded.end(),
                          [](const FileData& file) { return !IsRecord(file.url); });
    for (const FileData& file : listFileLoaded) {
        if (options) options->onStartUpload.Raise();
        const engine::Promise<bool> sent;
        // A record one of whose files has failed isn't sent, but it is answered like a failure, so
        // that people read its name and choose it again with the file. This relies on the files
        // having gone first.
        if (incomplete.contains(file.assetID) && IsRecord(file.url))
            sent.Resolve(false);
        else
            WebApi::Instance()->UploadBucketAssets(file.url, file.data, nameOfBucket,
                                                   [sent](bool isDone) { sent.Resolve(isDone); });
        co_await sent;
        if (!sent.Get()) {
            failed += "\n" + file.Name();
            incomplete.insert(file.assetID);
        }
        // Sending goes on when the form is closed; just the bookkeeping for the form is left out
        // then.
        hasArrived |= sent.Get();
        if (sent.Get() && options) options->Note(file);
    }
    // Comes before the message, so that whoever reads that the files are there finds the renewed
    // catalogue. If nothing has arrived, there is nothing to renew.
    if (hasArrived) co_await RenewCatalogue();
    if (options) missing = options->Missing();
    if (failed.empty()) {
        std::string message = Localized("UPL_21", "Los archivos se han subido.");
        if (!missing.empty())
            message +=
                " " +
                Localized("UPL_44", "Este paso necesita también estos, si no están ya en el catálogo:") +
                engine::Literal(missing);
        Tell(Localized("UPL_20", "Subido"), message);
    } else {
        Tell(Localized("POP_02", "Error"),
             Localized("UPL_22", "Estos archivos no se han subido. Vuelve a intentarlo:") +
                 engine::Literal(failed));
    }
    // The message above is told even without the form, while all below needs it.
    if (!options) co_return;
    options->End();
    // Waits for both: a selection may arrive in full and still leave a record without its files,
    // and the next one can complete it.
    if (failed.empty() && missing.empty()) options->onUploaded.Raise();
}

// Undoes what ImportFile has done to the button, whether the upload succeeded, failed or was
// cancelled.
void UploadOptions::End() {
    onFinishUpload.Raise();
    uploadObjectButton->SetInteractable(true);
    uploadObjectButtonText->SetText(Localized("UPL_01", "Seleccionar archivos"));
}

void UploadOptions::Tell(const std::string& title, const std::string& message) {
    UIEvents::Trigger_PopupOpen(PopupType::ALERT, title, message, {});
}

}  // namespace app
