namespace RibbonRoom;

/// <summary>The calendar: this week's seven gifts, under the track of chests.</summary>
public sealed partial class CalendarPopup : BasePopup
{
    public List<CalendarRewardCell> CalendarRewardCells = [];
    public Label TotalDaysText = null!;
    public ProgressBar ProgressBar = null!;
    public Node ChestTrack = null!;
    public Node TodayHint = null!;
    public CountdownText NextGiftCountdown = null!;

    private readonly List<CalendarProgressChest> _chests = [];

    /// <summary>The day that is shown as claimable, or -1.</summary>
    private int _offeredDay;

    private static DailyCalendarHandler Calendar => CurrentGame.Features!.DailyCalendarHandler;

    private static int OfferedDay => Calendar.IsDayClaimable ? Calendar.CurrentDayIndex : -1;

    private static int CycleProgress => Math.Min(Calendar.Record.TotalProgress - Calendar.CycleStart, Calendar.CycleLength);

    public override bool GrantsUnlimitedEnergy => true;

    public override string GetName() => "calendar";

    public override bool UseBackground() => true;

    public void Initialize()
    {
        Calendar.Prepare();
        CalendarRewardCells.ForEach(cell => cell.Clicked += ClaimDay);
        LayTrack();
        ShowWeek();
    }

    /// <summary>Midnight may pass while the popup is open.</summary>
    protected override void UpdateTick()
    {
        if (_isClaiming)
            return;
        if (_offeredDay != OfferedDay)
            ShowWeek();
        if (_offeredDay < 0)
            NextGiftCountdown.Show(Calendar.MillisecondsToNextDay);
    }

    private void LayTrack()
    {
        ChestTrack.DestroyChildren();
        _chests.Clear();
        foreach (var (index, chest) in Calendar.Chests.Index())
        {
            var slot = Views.Create<CalendarProgressChest>(nameof(CalendarProgressChest), ChestTrack);
            slot.Place((float)chest.RequiredDays / Calendar.CycleLength);
            slot.Button.Clicked += () => ChestClicked(index);
            _chests.Add(slot);
        }
        ProgressBar.Initialize(Calendar.CycleLength, CycleProgress);
        ShowTrack();
    }

    private void ShowWeek()
    {
        int today = Calendar.CurrentDayIndex,
            weekStart = today - today % DailyCalendarHandler.DaysInWeek;
        var todayStatus = Calendar.IsDayClaimable ? CalendarDayStatus.Claimable : CalendarDayStatus.Waiting;
        foreach (var (place, cell) in CalendarRewardCells.Index())
        {
            int day = weekStart + place;
            var status =
                day < today ? CalendarDayStatus.Claimed
                : day > today ? CalendarDayStatus.Locked
                : todayStatus;
            cell.Initialize(Calendar.GetDailyRewardDataList()[day], status);
        }

        Offer(OfferedDay);
    }

    private void Offer(int day)
    {
        _offeredDay = day;
        TodayHint.SetActive(day >= 0);
        NextGiftCountdown.Node.SetActive(day < 0);
        NextGiftCountdown.Show(Calendar.MillisecondsToNextDay);
    }

    /// <summary>A streak's days are counted anew with every round of chests; other days run on.</summary>
    private void ShowTrack()
    {
        bool isStreak = Calendar.BalanceCalendarConfig.UseVolatileProgress;
        int days = isStreak ? CycleProgress : Calendar.Record.TotalProgress;
        // The leaf is that of today, whether or not its gift has been taken.
        if (Calendar.IsDayClaimable)
            days = (isStreak ? days % Calendar.CycleLength : days) + 1;
        TotalDaysText.Text = $"{days}";
        foreach (var (index, slot) in _chests.Index())
        {
            int day = Calendar.Chests[index].RequiredDays + (isStreak ? 0 : Calendar.CycleStart);
            slot.Show(CalendarShows.SkinOf(index), day, Calendar.IsChestReached(index), Calendar.IsChestCollected(index));
        }
    }
}
