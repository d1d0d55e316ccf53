/*
 * Shows the update prompt during startup and decides whether the game may go on. Initialize sets
 * the mode and the text and then opens the dialog; only an optional update can be closed, which
 * continues the startup. While the support popup is open, this dialog steps aside and comes back
 * afterwards. Each opening and closing goes through OpenPopup and ClosePopup, so analytics also
 * counts the detour to support.
 */
namespace RibbonRoom;

/// <summary>Asks the player to install a newer version. If the update is required, the game does not start.</summary>
public sealed class UpdateRequiredPopup
    : SplashDialog,
        IEventReceiver<SplashScreenEvents.SupportPopupOpened>,
        IEventReceiver<SplashScreenEvents.SupportPopupClosed>
{
    private const string NameForAnalytics = "force_update";
    private const long MinReportedOpenDurationMs = 500;

    public Node CloseButton = null!;
    public Node CancelButtonParent = null!;

    private bool _isUpdateForced = true;
    private bool _isHiddenForSupport;
    private long _openedAtMs;

    public void Initialize(bool isUpdateForced, string? descriptionKeySuffix)
    {
        _isUpdateForced = isUpdateForced;
        CloseButton.SetActive(!isUpdateForced);
        CancelButtonParent.SetActive(!isUpdateForced);
        var description = Localizer.Instance.GetLocalizedStringOrEmpty(
            Localizer.GetDefaultTextTableName(),
            "key_update_desc_" + descriptionKeySuffix
        );
        // A null suffix looks up the bare prefix "key_update_desc_". Whenever the lookup gives
        // only blank text, the general description with suffix 0 is shown.
        DescriptionText.Text = string.IsNullOrWhiteSpace(description) ? Localizer.GetText("key_update_desc_0") : description;
        OpenPopup();
    }

    public void OnUpdateClicked() => Device.OpenUrl(BuildConfig.Instance.MarketUrl);

    public override void OnCloseClicked()
    {
        // Hiding the buttons is not the only guard: a close call that arrives another way must not
        // start the game either.
        if (_isUpdateForced)
            return;
        ClosePopup();
        ContinueStartup();
    }

    public void OnEvent(SplashScreenEvents.SupportPopupOpened e)
    {
        // Read before ClosePopup hides the dialog. Otherwise OnEvent for the closed support popup
        // would not know that it has to reopen this one.
        _isHiddenForSupport = IsShown;
        if (IsShown)
            ClosePopup();
    }

    public void OnEvent(SplashScreenEvents.SupportPopupClosed e)
    {
        if (_isHiddenForSupport)
            OpenPopup();
    }

    private void OpenPopup()
    {
        Show();
        _openedAtMs = DateUtils.GetCurrentUnixMilliseconds();
        EventBus<AnalyticsEvents.PopupOpenedOrClosed>.Raise(new() { PopupName = NameForAnalytics });
    }

    private void ClosePopup()
    {
        Hide();
        // Short or negative durations, such as after the clock was set back, are reported as 500
        // ms: 120 becomes 500, while 2000 stays.
        var duration = Math.Max(MinReportedOpenDurationMs, DateUtils.GetCurrentUnixMilliseconds() - _openedAtMs);
        EventBus<AnalyticsEvents.PopupOpenedOrClosed>.Raise(
            new()
            {
                IsClosed = true,
                PopupName = NameForAnalytics,
                OpenDurationMs = duration,
            }
        );
    }
}
