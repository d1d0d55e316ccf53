namespace RibbonRoom;

/// <summary>
/// The calendar's home icon. It invites a tap while a reward can be claimed, and otherwise shows the time until the next gift.
/// </summary>
public sealed class CalendarHomeIcon : HomeIconWithHideableContent, IEventReceiver<HomeScreenEvents.DayChanged>
{
    public CountdownText NextGiftCountdown = null!;

    private bool? _isShownAsClaimable;

    private static DailyCalendar Calendar => CurrentGame.Features!.DailyCalendar;

    public void Initialize()
    {
        _isShownAsClaimable = null;
        if (!Calendar.IsAvailable)
        {
            Hide();
            return;
        }

        Calendar.RepairAndInitializeSave();
        Show();
        UpdateEveryFrame();
    }

    /// <summary>Forces an update of the text on a new day. Otherwise, an unclaimed gift would keep yesterday's text.</summary>
    public void OnEvent(HomeScreenEvents.DayChanged e) => _isShownAsClaimable = null;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
    }

    protected override void UpdateEveryFrame()
    {
        if (!IsVisible())
            return;
        if (!Calendar.IsEnabled)
        {
            SetVisible(false);
            return;
        }

        bool isClaimable = Calendar.IsAnyRewardClaimable;
        if (!isClaimable)
            NextGiftCountdown.ShowTimeLeft(Calendar.MsUntilNextDay);
        if (_isShownAsClaimable == isClaimable)
            return;
        _isShownAsClaimable = isClaimable;
        ShowClaimTextOrCountdown(isClaimable, GetClaimText());
        SetExclamationMarkVisible(isClaimable);
    }
}
