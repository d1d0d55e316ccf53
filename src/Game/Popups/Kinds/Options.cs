namespace VevazAzovaz.Popups;

// The settings, and the choice of a language that opens from them.
public static partial class PopupManager
{
    public static void ShowSettingsPopup(bool isMeta) => ShowNow(PopupType.Settings,
        () => Factory.Show<SettingsPopup>(true, popup => popup.Initialize(BoardEntity, MasterController.Instance.MainBoardData, isMeta)));

    public static void ShowChooseLanguage() =>
        ShowNow(PopupType.ChooseLanguage, () => Factory.Show<ChooseLanguagePopup>(true, popup => popup.Initialize()));

    public static void ShowChooseLanguageWarning(string languageCode) => ShowNow(PopupType.ChooseLanguageWarning,
        () => Factory.Show<ChooseLanguageWarningPopup>(true, popup => popup.Initialize(languageCode)));
}
