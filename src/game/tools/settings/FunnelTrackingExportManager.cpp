/*
 * Exports the counters of a typed version to a CSV file. A press builds a Funnel from the version,
 * then Read fetches its nodes one after another, each answer starting the next request. After the
 * last node ExportDataToExcel writes the file. Once loading has begun, success and the handled
 * failures finish in End, which shows the outcome and enables the button again.
 */
#include <filesystem>

#include "engine/records/Files.h"
#include "engine/views/Views.h"
#include "game/tools/operator/Form.h"
#include "game/tools/settings/Funnel.h"
#include "services/Services.h"

namespace game {

// Writes the funnel of a version into a file of the working folder.
class FunnelTrackingExportManager : public Component {
public:
    Ref<Button> ExportButton;
    Ref<Text> StatusText;
    Ref<TextField> VersionInput;

    void ExportButtonOnClick() {
        // emplace drops the Funnel of an earlier export, so old counts don't mix with the new
        // ones. A bad version throws in the constructor, and its message becomes the status.
        StatusText->text = Form::MistakeOf([this] { funnel.emplace(VersionInput->text); });
        if (!StatusText->text.empty()) return;
        // The pending answers work on the one `funnel`, which another press would replace under
        // them, so the button stays off until End.
        ExportButton->interactable = false;
        StatusText->text = "Loading from firebase";
        Read(0);
    }

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(ExportButton, StatusText, VersionInput);
        CALLS(ExportButtonOnClick);
    }

private:
    void Read(std::size_t platform) {
        const auto take = [this, platform](const services::Answer& answer, const services::Snapshot& counters) {
            if (!answer) return End("Fail to load");
            funnel->Add(platform, counters);
            // With two nodes, platform 0 leads to Read(1), and platform 1 leads to the export.
            if (platform + 1 < funnel->Nodes().size()) Read(platform + 1);
            else ExportDataToExcel();
        };
        services::Get().database->Read(funnel->Nodes()[platform], {this, take});
    }

    void ExportDataToExcel() {
        try {
            Files::Write(std::filesystem::absolute(funnel->FileName()), funnel->Csv());
            End("Output finished");
        } catch (const std::runtime_error& error) {
            End(error.what());
        }
    }

    void End(const std::string& status) {
        StatusText->text = status;
        ExportButton->interactable = true;
    }

    std::optional<Funnel> funnel;
};
REGISTER(FunnelTrackingExportManager);

}  // namespace game
