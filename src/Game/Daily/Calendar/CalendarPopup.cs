/*
 * Builds and refreshes the calendar view from the state that DailyCalendar holds. Initialize must
 * run first: it repairs the save, then creates the chests and fills the day cells. After that,
 * UpdateEveryFrame compares the shown claimable day with the current one and refills the cells
 * when they differ. The claiming code calls the same update methods after each step.
 */
namespace RibbonRoom;

/// <summary>The calendar, with this week's seven gifts below the track of chests.</summary>
public sealed partial class CalendarPopup : BasePopup
{
    private const int NoClaimableDayIndex = -1;

    public List<CalendarDayCell> DayCells = [];
    public Label ClaimedDayCountText = null!;
    public ProgressBar ProgressBar = null!;
    public Node ChestRow = null!;
    public Node ClaimTodayHint = null!;
    public CountdownText NextGiftCountdown = null!;

    /// <summary>
    /// In the order of ChestsOfCurrentRound, so an index means the same chest in both. A new round
    /// needs CreateChestRow to restore this.
    /// </summary>
    private readonly List<CalendarChestView> _chestViews = [];

    /// <summary>The day that is shown as claimable, or <see cref="NoClaimableDayIndex"/>.</summary>
    private int _shownClaimableDayIndex;

    private static DailyCalendar Calendar => CurrentGame.Features!.DailyCalendar;

    private static int ClaimableDayIndex => Calendar.IsTodaysGiftClaimable ? Calendar.CurrentDayIndex : NoClaimableDayIndex;

    /// <summary>
    /// Capped at the round's length, so the bar can't overrun. With 30 check-ins, 28 of them in
    /// earlier rounds, this is 2.
    /// </summary>
    private static int CheckInsInCurrentChestRound =>
        Math.Min(Calendar.CalendarSave.TotalProgress - Calendar.CheckInsInEarlierChestRounds, Calendar.DaysPerChestRound);

    public override bool CanContainUnlimitedEnergyReward => true;

    public override string GetNameForAnalytics() => "calendar";

    public override bool HasDimBackground() => true;

    public void Initialize()
    {
        Calendar.RepairAndInitializeSave();
        // Call Initialize once per popup, as each call subscribes the handler again.
        DayCells.ForEach(cell => cell.DayClicked += OnDayClicked);
        CreateChestRow();
        UpdateDayCells();
    }

    /// <summary>Updates the week if midnight passes while the popup is open.</summary>
    protected override void UpdateEveryFrame()
    {
        if (_isClaimingReward)
            return;
        if (_shownClaimableDayIndex != ClaimableDayIndex)
            UpdateDayCells();
        if (_shownClaimableDayIndex < 0)
            NextGiftCountdown.ShowTimeLeft(Calendar.MsUntilNextDay);
    }

    private void CreateChestRow()
    {
        ChestRow.DestroyChildren();
        _chestViews.Clear();
        foreach (var (index, chest) in Calendar.ChestsOfCurrentRound.Index())
        {
            var chestView = ViewFactory.Create<CalendarChestView>(nameof(CalendarChestView), ChestRow);
            chestView.SetPositionOnTrack((float)chest.RequiredDays / Calendar.DaysPerChestRound);
            // Each pass of the loop has its own index, so every button keeps the number of its
            // chest.
            chestView.Button.Clicked += () => OnChestClicked(index);
            _chestViews.Add(chestView);
        }
        ProgressBar.Initialize(Calendar.DaysPerChestRound, CheckInsInCurrentChestRound);
        UpdateChestRow();
    }

    private void UpdateDayCells()
    {
        int today = Calendar.CurrentDayIndex;
        // Rounds down to the first day of the week: for day index 16 and seven days, 16 - 2 = 14,
        // so the cells show 14 to 20. The reward list must reach that far.
        int weekStart = today - today % DailyCalendar.DaysInWeek;
        foreach (var (place, cell) in DayCells.Index())
        {
            int day = weekStart + place;
            cell.Initialize(Calendar.GetDailyRewards()[day], GetDayStatus(day, today));
        }

        ShowClaimableDay(ClaimableDayIndex);
    }

    /// <summary>
    /// Judges by position alone: days before the current index count as claimed. Only the current
    /// day depends on whether its gift can be claimed now.
    /// </summary>
    private static CalendarDayStatus GetDayStatus(int day, int today)
    {
        if (day < today)
            return CalendarDayStatus.Claimed;
        if (day > today)
            return CalendarDayStatus.Locked;
        return Calendar.IsTodaysGiftClaimable ? CalendarDayStatus.Claimable : CalendarDayStatus.Waiting;
    }

    private void ShowClaimableDay(int dayIndex)
    {
        _shownClaimableDayIndex = dayIndex;
        ClaimTodayHint.SetActive(dayIndex >= 0);
        NextGiftCountdown.Node.SetActive(dayIndex < 0);
        // Set at once, because UpdateEveryFrame doesn't refresh the countdown during a claim.
        NextGiftCountdown.ShowTimeLeft(Calendar.MsUntilNextDay);
    }

    /// <summary>
    /// Updates the chests and the number of claimed days. If the chests require a streak, only the days in the current round of chests are
    /// counted.
    /// </summary>
    private void UpdateChestRow()
    {
        bool isStreak = Calendar.CalendarConfig.UseVolatileProgress;
        ClaimedDayCountText.Text = $"{GetClaimedDayCount(isStreak)}";
        // A chest that requires 7 days, after 28 check-ins in earlier rounds, is labeled 35, or 7
        // for a streak.
        int daysBeforeRound = isStreak ? 0 : Calendar.CheckInsInEarlierChestRounds;
        foreach (var (index, chestView) in _chestViews.Index())
        {
            int day = daysBeforeRound + Calendar.ChestsOfCurrentRound[index].RequiredDays;
            chestView.UpdateChest(
                CalendarRewardPopupOpener.GetChestSkin(index),
                day,
                Calendar.IsChestReached(index),
                Calendar.IsChestClaimed(index)
            );
        }
    }

    /// <summary>Returns the number of days with a claimed gift. Today is counted even if its gift is not claimed yet.</summary>
    private static int GetClaimedDayCount(bool onlyCurrentStreak)
    {
        int claimedDays = onlyCurrentStreak ? CheckInsInCurrentChestRound : Calendar.CalendarSave.TotalProgress;
        if (!Calendar.IsTodaysGiftClaimable)
            return claimedDays;
        // The remainder makes a full round start over: in a round of 28 days, 5 becomes 6, but 28
        // becomes 1.
        return onlyCurrentStreak ? claimedDays % Calendar.DaysPerChestRound + 1 : claimedDays + 1;
    }
}
