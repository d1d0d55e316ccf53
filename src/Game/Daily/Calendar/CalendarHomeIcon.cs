namespace RibbonRoom;

/// <summary>The calendar's icon at home: it asks for a tap while something waits, and else counts down to the next gift.</summary>
public sealed class CalendarHomeIcon : BaseHomeIconOuter, IEventReceiver<MetaEvent.DayChanged>
{
    public CountdownText Countdown = null!;

    private bool? _isShownAsDue;

    private static DailyCalendarHandler Calendar => CurrentGame.Features!.DailyCalendarHandler;

    public void Initialize()
    {
        _isShownAsDue = null;
        if (!Calendar.IsEnabled || CurrentGame.PlayerLevel < Calendar.BalanceCalendarConfig.ShowLevel)
        {
            DisableButtonComponent();
            return;
        }

        Calendar.Prepare();
        EnableButtonComponent();
        UpdateTick();
    }

    /// <summary>What was not taken yesterday is offered again.</summary>
    public void OnEvent(MetaEvent.DayChanged e) => _isShownAsDue = null;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
    }

    protected override void UpdateTick()
    {
        if (!IsButtonComponentEnabled())
            return;
        if (!Calendar.IsEnabled)
        {
            SetShown(false);
            return;
        }

        bool isDue = Calendar.IsDue;
        if (!isDue)
            Countdown.Show(Calendar.MillisecondsToNextDay);
        if (_isShownAsDue == isDue)
            return;
        _isShownAsDue = isDue;
        ArrangeClaim(isDue, GetClaimText());
        ShowExclamationMark(isDue);
    }
}
