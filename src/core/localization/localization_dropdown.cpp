/*
 * Fills the dropdown with the name each language gives itself, selects the saved one and saves
 * what the player picks. An option's number is its position in `languages`, which the subscription
 * holds as a copy, so both must keep the same order.
 */
#include "core/localization/localization_dropdown.h"

#include "core/localization/localization.h"
#include "engine/controls/dropdown.h"

void LocalizationDropdown::OnAwake() {
    Weak<Dropdown> dropdown = Owner().Get<Dropdown>();
    std::vector<Ref<LocalizationSourceConfig>> languages = Localization::Current().Languages();
    dropdown->options.clear();
    for (size_t i = 0; i < languages.size(); i++) {
        const std::string* name = languages[i]->Find("{language.name}");
        // A table without a name still gets an option, or the later numbers would shift.
        dropdown->options.push_back(name ? *name : "---");
        if (languages[i] == Localization::Current().SavedLanguage().Value()) dropdown->value = int(i);
    }
    untilDestroyed += dropdown->OnChange().Subscribe(
        [languages](int chosen) { Localization::Current().SetSavedLanguage(languages[chosen]); });
}
