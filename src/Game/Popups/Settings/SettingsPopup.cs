/*
 * Connects the rows of the settings popup to the player's saved settings. Initialize must run
 * first, as it fetches the settings object that the click handlers change. Each switch handler
 * flips one flag and ends in OnSettingChanged, which requests a save and redraws the switches. The
 * other handlers open further popups, start a support mail, copy the user ID or restore purchases.
 */
namespace RibbonRoom;

/// <summary>The player's profile and settings: sound, music, reminders, language and support.</summary>
public sealed class SettingsPopup : BasePopup
{
    private const int TitleClicksThatOpenSupportMail = 10;

    public AvatarButtonController AvatarButtonController = null!;
    public NicknameField NicknameField = null!;
    public Label UserIDText = null!;
    public Node SoundOffIcon = null!;
    public Node MusicOffIcon = null!;
    public Node ReminderOffIcon = null!;
    public Picture SoundSwitch = null!;
    public Picture MusicSwitch = null!;
    public Picture ReminderSwitch = null!;
    public Label CurrentLanguageText = null!;
    public Label VersionText = null!;
    public Node RestorePurchasesRow = null!;
    public Node RowList = null!;

    private SettingsEntity _settings = null!;
    private int _titleClickCount;

    public override string GetNameForAnalytics() => "settings";

    public void Initialize()
    {
        var player = CurrentGame.Player!;
        // Has to be set before UpdateSwitches below, which reads the flags from it.
        _settings = player.Settings;
        AvatarButtonController.InitializePortraitOnly(player, CurrentGame.MainBoardData);
        NicknameField.Initialize();
        UserIDText.Text = Installation.DeviceId;
        CurrentLanguageText.Text = Localizer.GetLanguageName(Localizer.Instance.GetCurrentLanguageCode());
        VersionText.Text = Localizer.GetText("key_settings_version", $"{App.Version} ({BuildConfig.Instance.BuildNumber})");
        RestorePurchasesRow.SetActive(IAPController.CanTakePayments);
        UpdateSwitches();
        // Follows the line that shows or hides the restore row, so that the height is fitted to
        // the rows that are really visible.
        ShrinkPopupHeightToFitList(RowList);
        if (Installation.IsTester())
            LogDiagnosticsForTesters(player);
    }

    public void OnSoundClicked()
    {
        _settings.IsSoundMuted = !_settings.IsSoundMuted;
        OnSettingChanged();
    }

    public void OnMusicClicked()
    {
        _settings.IsMusicMuted = !_settings.IsMusicMuted;
        // The flag alone does not reach music that is already playing, so the controller is told
        // as well. If there is no controller, the choice is still stored.
        CurrentGame.SoundController?.SetMusicMuted(_settings.IsMusicMuted);
        OnSettingChanged();
    }

    public void OnReminderClicked()
    {
        // Like the two mute flags, this one is negative: true means that reminders are off.
        _settings.IsNotificationDisabled = !_settings.IsNotificationDisabled;
        OnSettingChanged();
    }

    public void OnCopyUserIdClicked()
    {
        Device.Clipboard = UserIDText.Text;
        LogManager.Log("Copied to clipboard: " + UserIDText.Text);
        CurrentGame.WarningTexts.Show(UserIDText.Node.WorldPosition - new Vector2(0.25f, 0.5f), Localizer.GetText("key_copied"));
    }

    public void OnLanguageClicked() => PopupManager.Open<ChooseLanguagePopup>(popup => popup.Initialize());

    public void OnTermsPrivacyClicked() => PopupManager.Open<TermsPrivacyPopup>();

    public void OnSupportClicked() => SupportMail.OpenMailProgram(withSave: false);

    public void OnRestorePurchasesClicked()
    {
        // A player who already has NoAds triggers no restore, but the popup closes in either case.
        if (!CurrentGame.Player!.User.NoAds)
            IAPController.Instance?.RestorePurchases();
        Close();
    }

    /// <summary>After several clicks on the title, opens a mail to support with the player's save attached.</summary>
    public void OnTitleClicked()
    {
        _titleClickCount++;
        // The count goes up before this test and is not reset while the popup lives, so the mail
        // opens at clicks 10, 20, 30 and so on. A new popup starts again from 0.
        if (_titleClickCount % TitleClicksThatOpenSupportMail == 0)
            SupportMail.OpenMailProgram();
    }

    private static void LogDiagnosticsForTesters(PlayerSave playerSave)
    {
        // The pattern rejects both null and an empty text, so either is logged as "auto".
        LogManager.Log("Quality Level: " + (AppSettings.Get("Drawing") is { Length: > 0 } drawing ? drawing : "auto"));
        LogManager.Log("Device ID: " + Installation.DeviceId);
        LogManager.Log("ADID: " + Installation.SavedData?.IdentifierEntity.ADID);
        LogManager.Log("ShopEntity: " + JsonUtils.SerializeWithRetries(playerSave.GetShopEntity()));
        RemoteConfigLog.LogAttributesAndFeatures();
    }

    // The click sound is played after the change, so that it is silent if the player has just turned the sound off.
    private void OnSettingChanged()
    {
        // Callers must have changed the flag before this point, because the switches are redrawn
        // from the settings and not from the click.
        EventRaiser.RequestPlayerDataSave();
        UpdateSwitches();
        SoundEffects.PlaySoundOfButtonPress();
    }

    /// <summary>
    /// Redraws all three switches from the flags, so it serves both the first display and every
    /// later change, and no handler has to know which picture belongs to it.
    /// </summary>
    private void UpdateSwitches()
    {
        UpdateSwitch(SoundSwitch, SoundOffIcon, _settings.IsSoundMuted);
        UpdateSwitch(MusicSwitch, MusicOffIcon, _settings.IsMusicMuted);
        UpdateSwitch(ReminderSwitch, ReminderOffIcon, _settings.IsNotificationDisabled);

        static void UpdateSwitch(Picture switchPicture, Node offIcon, bool isOff)
        {
            switchPicture.Sprite = Sprite.Get(isOff ? "switch-off" : "switch-on");
            offIcon.SetActive(isOff);
        }
    }
}
