/*
 * Shows the player's profile and lets them switch sound, music and reminders. Initialize takes the
 * player's SettingsEntity, and the three switch handlers flip a flag directly in it, so Initialize
 * has to run before any of them. Each flip ends in OptionChanged, which asks for a save, redraws
 * the switches and plays the click. The other handlers lead on to further popups, the support
 * mail, the clipboard or the purchases.
 */
namespace RibbonRoom;

/// <summary>The player's profile and options: sound, music, reminders, language and the way to support.</summary>
public sealed class SettingsPopup : BasePopup
{
    private const int TitlePressesForDiagnosis = 10;

    public AvatarButtonController AvatarButtonController = null!;
    public UserNameInputFieldController UserNameInputFieldController = null!;
    public Label UserIDText = null!;
    public Node SoundIconDisabled = null!;
    public Node MusicIconDisabled = null!;
    public Node RemindersDisabled = null!;
    public Picture SoundSwitch = null!;
    public Picture MusicSwitch = null!;
    public Picture ReminderSwitch = null!;
    public Label CurrentLanguageText = null!;
    public Label VersionText = null!;
    public Node RestorePurchasesObject = null!;
    public Node Rows = null!;

    private SettingsEntity _settings = null!;
    private int _titlePresses;

    public override string GetName() => "settings";

    public void Initialize()
    {
        // Needs a loaded player: the settings, the avatar and the testers' output come from this
        // entity.
        var player = CurrentGame.Player!;
        _settings = player.Settings;
        AvatarButtonController.InitializeWithoutLevel(player, CurrentGame.MainBoard);
        UserNameInputFieldController.Initialize();
        UserIDText.Text = MasterController.GetDeviceUniqueIdentifier();
        CurrentLanguageText.Text = Localizer.LanguageName(Localizer.Instance.GetCurrentLocale());
        VersionText.Text = Localizer.Text("key_settings_version", $"{App.Version} ({BuildConfig.Instance.BuildNumber})");
        RestorePurchasesObject.SetActive(IAPController.TakesPayments);
        ShowOptions();
        FitTo(Rows);
        if (ConfigClient.IsTester())
            PrintForTesters(player);
    }

    public void OnSoundClick()
    {
        _settings.IsSoundMuted = !_settings.IsSoundMuted;
        OptionChanged();
    }

    public void OnMusicClick()
    {
        _settings.IsMusicMuted = !_settings.IsMusicMuted;
        // The flag has been flipped by now, so the new state is passed on. When there is no Sound,
        // only the setting changes.
        CurrentGame.Sound?.SwitchMusic(_settings.IsMusicMuted);
        OptionChanged();
    }

    public void OnReminderClick()
    {
        _settings.IsNotificationDisabled = !_settings.IsNotificationDisabled;
        OptionChanged();
    }

    public void OnCopyClick()
    {
        Device.Clipboard = UserIDText.Text;
        LogManager.Log("Copied to clipboard: " + UserIDText.Text);
        MasterController.Instance.CommonFactoryService.WarningTextFactory.Throw(
            UserIDText.Node.WorldPosition - new Vector2(0.25f, 0.5f),
            Localizer.Text("key_copied")
        );
    }

    public void OnLanguageClick() => PopupManager.Open<ChooseLanguagePopup>(popup => popup.Initialize());

    public void OnTermsPrivacyClick() => PopupManager.Open<TermsPrivacyPopup>();

    public void OnSupportClick() => SupportMail.Open(withSave: false);

    public void OnRestorePurchaseClick()
    {
        // A player who already has NoAds triggers no restore request, but the popup closes in both
        // cases.
        if (!CurrentGame.Player!.User.NoAds)
            IAPController.Instance?.RestorePurchases();
        Close();
    }

    /// <summary>Support tells a player of this gesture when it needs to see their game.</summary>
    public void OnTitleClick()
    {
        // The count goes up before the test and does not start again at zero, so the mail opens on
        // the 10th, 20th and 30th press and so on while this popup lives. Presses 1 to 9 do
        // nothing visible, and they need not be quick.
        if (++_titlePresses % TitlePressesForDiagnosis == 0)
            SupportMail.Open();
    }

    private static void PrintForTesters(BoardEntity boardEntity)
    {
        // The pattern fails for null as well as for an empty text, so both are logged as "auto".
        LogManager.Log("Quality Level: " + (Settings.Get("Drawing") is { Length: > 0 } drawing ? drawing : "auto"));
        LogManager.Log("Device ID: " + MasterController.GetDeviceUniqueIdentifier());
        LogManager.Log("ADID: " + ConfigClient.AnalyticsEntity?.IdentifierEntity.ADID);
        LogManager.Log("ShopEntity: " + JsonUtils.ForceSerializeToJson(boardEntity.GetShopEntity()));
        RemoteFeatures.PrintAttributesAndFeatures();
    }

    // The click comes last, so switching the sound on is heard and switching it off is not.
    private void OptionChanged()
    {
        EventBusRaiser.SaveBoard();
        ShowOptions();
        SoundRaiser.RaiseButtonPress();
    }

    /// <summary>
    /// All three flags are negative: true means off. A muted sound, for example, gets the sprite
    /// "switch-off" and a visible disabled icon. Redrawing from the entity keeps the switch and its
    /// icon in step with the stored value.
    /// </summary>
    private void ShowOptions()
    {
        Show(SoundSwitch, SoundIconDisabled, _settings.IsSoundMuted);
        Show(MusicSwitch, MusicIconDisabled, _settings.IsMusicMuted);
        Show(ReminderSwitch, RemindersDisabled, _settings.IsNotificationDisabled);

        static void Show(Picture toggle, Node disabledIcon, bool isOff)
        {
            toggle.Sprite = Sprite.Get(isOff ? "switch-off" : "switch-on");
            disabledIcon.SetActive(isOff);
        }
    }
}
