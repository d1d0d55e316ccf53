namespace RibbonRoom;

/// <summary>Asks for a newer version of the game. A forced update never lets the start go on.</summary>
public sealed class UpdateRequiredPopup
    : SplashDialog,
        IEventReceiver<SplashScreenEvent.SupportPopupOpened>,
        IEventReceiver<SplashScreenEvent.SupportPopupClosed>
{
    private const string ScreenName = "force_update";
    private const long ShortestReportedMs = 500;

    public Node CloseButton = null!;
    public Node CancelParent = null!;

    private bool _isForceUpdate = true;
    private bool _gaveWayToSupport;
    private long _openedAt;

    public void Initialize(bool isForceUpdate, string? descID)
    {
        _isForceUpdate = isForceUpdate;
        CloseButton.SetActive(!isForceUpdate);
        CancelParent.SetActive(!isForceUpdate);
        var description = Localizer.Instance.GetLocalizedStringSkipTester(Localizer.GetDefaultTable(), "key_update_desc_" + descID);
        DescriptionText.Text = string.IsNullOrWhiteSpace(description) ? Localizer.Text("key_update_desc_0") : description;
        OpenPopup();
    }

    public void UpdateClicked() => Device.OpenAddress(BuildConfig.Instance.MarketUrl);

    public override void CloseClicked()
    {
        if (_isForceUpdate)
            return;
        ClosePopup();
        ContinueStart();
    }

    public void OnEvent(SplashScreenEvent.SupportPopupOpened e)
    {
        _gaveWayToSupport = IsShown;
        if (IsShown)
            ClosePopup();
    }

    public void OnEvent(SplashScreenEvent.SupportPopupClosed e)
    {
        if (_gaveWayToSupport)
            OpenPopup();
    }

    private void OpenPopup()
    {
        Show();
        _openedAt = DateUtils.CurrentMillisecond();
        EventBus<ReportEvent.ScreenStatus>.Raise(new() { Name = ScreenName });
    }

    private void ClosePopup()
    {
        Hide();
        var duration = Math.Max(ShortestReportedMs, DateUtils.CurrentMillisecond() - _openedAt);
        EventBus<ReportEvent.ScreenStatus>.Raise(
            new()
            {
                IsDismiss = true,
                Name = ScreenName,
                Duration = duration,
            }
        );
    }
}
