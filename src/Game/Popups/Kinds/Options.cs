/*
 * Opens the settings and the popups for legal texts, save progress, account deletion and language.
 * Each method gives ShowNow a callback without a condition, so nothing here prevents a second
 * copy. Configuration and board data are read when the callback runs.
 */
namespace VevazAzovaz.Popups;

// The settings, and the small print and the choice of a language that open from them.
public static partial class PopupManager
{
    /// <summary>
    /// The board data handed over is the main board's, whatever isMeta says.
    /// </summary>
    public static void ShowSettingsPopup(bool isMeta) =>
        ShowNow(() =>
            Factory.Show<SettingsPopup>(true, popup => popup.Initialize(BoardEntity, MasterController.Instance.MainBoardData, isMeta))
        );

    /// <summary>
    /// The empty initializer is there because this popup has nothing to be given.
    /// </summary>
    public static void ShowTermsPrivacyPopup() => ShowNow(() => Factory.Show<TermsPrivacyPopup>(true, _ => { }));

    /// <summary>
    /// Shares its popup class with the privacy policy; the two differ only in the address and the
    /// two text keys.
    /// </summary>
    public static void ShowTermsOfServices() =>
        ShowNow(() =>
            Factory.Show<WebViewPopup>(true, popup =>
                popup.Initialize(DezovGameConfig.Instance.TermsOfServiceUrl, "key_terms_of_service", "key_terms_text")
            )
        );

    public static void ShowPrivacyPolicy() =>
        ShowNow(() =>
            Factory.Show<WebViewPopup>(true, popup =>
                popup.Initialize(DezovGameConfig.Instance.PrivacyPolicyUrl, "key_privacy_policy", "key_privacy_text")
            )
        );

    public static void ShowSaveLoadProgress() => ShowNow(() => Factory.Show<SaveLoadProgressPopup>(true, popup => popup.Initialize()));

    public static void ShowDeleteAccountPopup() => ShowNow(() => Factory.Show<DeleteAccountPopup>(true, _ => { }));

    public static void ShowChooseLanguage() => ShowNow(() => Factory.Show<ChooseLanguagePopup>(true, popup => popup.Initialize()));

    /// <summary>
    /// The code is only handed to the warning; the language is not changed here.
    /// </summary>
    public static void ShowChooseLanguageWarning(string languageCode) =>
        ShowNow(() => Factory.Show<ChooseLanguageWarningPopup>(true, popup => popup.Initialize(languageCode)));
}
