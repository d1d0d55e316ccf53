namespace RibbonRoom;

/// <summary>The rules of the calendar: one gift for each local day with a check-in, and chests along the way.</summary>
public sealed partial class DailyCalendarHandler : IPopupHandler
{
    public const int DaysInWeek = 7;

    public BalanceCalendarConfigModel BalanceCalendarConfig => CurrentGame.Balance.BalanceCalendarConfig;

    public List<DailyRewardData> GetDailyRewardDataList() => BalanceCalendarConfig.DailyRewardDataList;

    /// <summary>In the order in which they are reached.</summary>
    public List<BalanceCalendarConfigModel.BalanceCalendarChestModel> Chests =>
        Record.ChestEntity.Chests is { Count: > 0 } begun ? begun : NextChests;

    public UserEntity.DailyRewardEntity Record => CurrentGame.Player!.User.DailyReward;

    public bool IsEnabled =>
        !RemoteFeatures.CalendarSwitch.Value.Disabled
        && GetDailyRewardDataList().Count >= DaysInWeek
        && BalanceCalendarConfig.ChestConfigList.Count > 0;

    /// <summary>The check-ins after which the chests begin again.</summary>
    public int CycleLength => Chests[^1].RequiredDays;

    /// <summary>The check-ins made before the current round of chests.</summary>
    public int CycleStart => Record.ChestEntity.Start ?? CycleLength * Record.ChestEntity.Week;

    public bool IsDayClaimable => Record.TotalProgress == 0 || MillisecondsToNextDay <= 0;

    /// <summary>A gift or a chest waits for the player.</summary>
    public bool IsDue => IsDayClaimable || GetClaimableChestIndex() >= 0;

    /// <summary>Counted from the last check-in, so a clock set back gains nothing.</summary>
    public long MillisecondsToNextDay =>
        DateUtils.TotalMilliseconds(DateUtils.UnixTimeStampToDateTime(Record.CurrentStartTimeSecond).Date.AddDays(1)) - LocalMillisecond;

    /// <summary>The place in <see cref="GetDailyRewardDataList"/> of the next gift.</summary>
    public int CurrentDayIndex
    {
        get
        {
            int day = 0,
                weekStart = 0,
                week = 0;
            Record.GetProgress(GetDailyRewardDataList().Count, ref day, ref weekStart, ref week);
            return day;
        }
    }

    private List<BalanceCalendarConfigModel.BalanceCalendarChestModel> NextChests => [.. BalanceCalendarConfig.ChestConfigList.Order()];

    private static long LocalMillisecond => DateUtils.TotalMilliseconds(DateUtils.GetDateTimeNow());

    /// <summary>A lesson that begins at home goes before the first gift.</summary>
    private bool IsAfterLessons =>
        Record.TotalProgress > 0
        || !CurrentGame.Features!.GetHandlers<IHomeLessonHandler>()
            .Exists(feature =>
                feature.IsActive
                && !CurrentGame.Player!.IsTutorialStepCompleted(feature.HomeLesson)
                && !TutorialController.Instance.MustWait(feature.HomeLesson)
            );

    public PopupRequest? GetPopup() =>
        IsEnabled && CurrentGame.PlayerLevel >= BalanceCalendarConfig.ShowLevel && IsDue && IsAfterLessons
            ? PopupRequest.For<CalendarPopup>(PopupPriority.Gift, popup => popup.Initialize())
            : null;

    /// <summary>The streak survives only a check-in on the day that has just ended.</summary>
    public void OnNewDay(int daysMissed)
    {
        if (daysMissed > 0 || !Record.CheckedInToday)
            Record.VolatileProgress = 0;
        Record.CheckedInToday = false;
    }

    /// <summary>Stamps a fresh record, and lifts a count that lies behind the chests already taken.</summary>
    public void Prepare()
    {
        var before = (Record.CurrentStartTimeSecond, Record.TotalProgress);
        bool isOldRecord = Record.ChestEntity.Chests == null;
        // Before its first check-in a round takes whatever chests there are.
        if (isOldRecord || Record.TotalProgress <= CycleStart)
            BeginRound(CycleStart);
        if (before == (0, 0))
            Record.CurrentStartTimeSecond = LocalMillisecond / 1000;
        int taken = Chests.Where((_, index) => IsChestCollected(index)).Select(chest => chest.RequiredDays).LastOrDefault();
        Record.TotalProgress = Math.Max(Record.TotalProgress, CycleStart + taken);
        // There may be fewer chests than there were.
        bool isNewRound = StartRoundIfAllAreTaken();
        if (isOldRecord || isNewRound || before != (Record.CurrentStartTimeSecond, Record.TotalProgress))
            EventBusRaiser.SaveBoard();
    }

    public bool IsChestCollected(int index) => Record.ChestEntity.ClaimedChests.Contains(index);

    public bool IsChestReached(int index) => Record.TotalProgress >= CycleStart + Chests[index].RequiredDays;

    /// <summary>The first chest that is reached and not yet taken, or -1.</summary>
    public int GetClaimableChestIndex()
    {
        for (int index = 0; index < Chests.Count; index++)
            if (IsChestReached(index) && !IsChestCollected(index))
                return index;
        return -1;
    }

    private bool StartRoundIfAllAreTaken()
    {
        var track = Record.ChestEntity;
        if (!Enumerable.Range(0, Chests.Count).All(IsChestCollected))
            return false;
        BeginRound(CycleStart + CycleLength);
        (track.ClaimedChests, track.Week) = ([], track.Week + 1);
        return true;
    }

    /// <summary>It keeps its chests, whatever the balance says later. Built-in ones that only stand in are not kept.</summary>
    private void BeginRound(int start) =>
        (Record.ChestEntity.Start, Record.ChestEntity.Chests) = (start, RemoteFeatures.Calendar.IsAwaited ? null : NextChests);
}
