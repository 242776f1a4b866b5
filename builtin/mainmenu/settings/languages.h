// What each language calls itself.
#pragma once
#include <utility>

namespace mainmenu {

// The codes are values of the setting "language"; pages.cpp makes its labels from these pairs,
// "de" becoming "Deutsch [de]". A code must be spelled as the setting has it, with region or
// script after an underscore, or its label is never found and the bare code is shown. The order
// here doesn't matter, because the labels go into a map sorted by code.
inline constexpr std::pair<const char*, const char*> language_names[] = {
    {"be", "Беларуская"}, {"bg", "Български"}, {"ca", "Català"}, {"cs", "Česky"}, {"cy", "Cymraeg"}, {"da", "Dansk"},
    {"de", "Deutsch"}, {"el", "Ελληνικά"}, {"en", "English"}, {"eo", "Esperanto"}, {"es", "Español"}, {"et", "Eesti"},
    {"eu", "Euskara"}, {"fi", "Suomi"}, {"fil", "Wikang Filipino"}, {"fr", "Français"}, {"gd", "Gàidhlig"},
    {"gl", "Galego"}, {"hu", "Magyar"}, {"id", "Bahasa Indonesia"}, {"it", "Italiano"}, {"ja", "日本語"},
    {"jbo", "Lojban"}, {"kk", "Қазақша"}, {"ko", "한국어"}, {"ky", "Kırgızca / Кыргызча"}, {"lt", "Lietuvių"},
    {"lv", "Latviešu"}, {"mn", "Монгол"}, {"mr", "मराठी"}, {"ms", "Bahasa Melayu"}, {"nb", "Norsk Bokmål"},
    {"nl", "Nederlands"}, {"nn", "Norsk Nynorsk"}, {"oc", "Occitan"}, {"pl", "Polski"}, {"pt", "Português"},
    {"pt_BR", "Português do Brasil"}, {"ro", "Română"}, {"ru", "Русский"}, {"sk", "Slovenčina"}, {"sl", "Slovenščina"},
    {"sr_Cyrl", "Српски"}, {"sr_Latn", "Srpski (Latinica)"}, {"sv", "Svenska"}, {"sw", "Kiswahili"}, {"tr", "Türkçe"},
    {"tt", "Tatarça"}, {"uk", "Українська"}, {"vi", "Tiếng Việt"}, {"zh_CN", "中文 (简体)"}, {"zh_TW", "正體中文 (繁體)"},
};

}  // namespace mainmenu
