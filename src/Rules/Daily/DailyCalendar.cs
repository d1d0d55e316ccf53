namespace RibbonRoom;

/// <summary>The rules of the calendar: a gift for each local day with a check-in, and chests after several days.</summary>
public sealed partial class DailyCalendar
{
    public const int DaysInWeek = 7;

    public CheckInCalendarConfig CalendarConfig => CurrentGame.Balance.CheckInCalendarConfig;

    public List<DailyRewardData> GetDailyRewards() => CalendarConfig.DailyRewardDataList;

    public DailyRewardEntity CalendarSave => CurrentGame.Player!.User.DailyReward;

    public bool IsEnabled =>
        !RemoteFeatures.CheckInCalendarSwitch.Value.Disabled
        && GetDailyRewards().Count >= DaysInWeek
        && CalendarConfig.ChestConfigList.Count > 0;

    /// <summary>True if there is a calendar, and the player has reached its level.</summary>
    public bool IsAvailable => IsEnabled && CurrentGame.PlayerLevel >= CalendarConfig.ShowLevel;

    public bool IsTodaysGiftClaimable => CalendarSave.TotalProgress == 0 || MsUntilNextDay <= 0;

    public bool IsAnyRewardClaimable => IsTodaysGiftClaimable || GetClaimableChestIndex() >= 0;

    /// <summary>The time until the day after the last check-in starts. Setting the clock back does not shorten it.</summary>
    public long MsUntilNextDay =>
        DateUtils.ToUnixMilliseconds(DateUtils.FromUnixSeconds(CalendarSave.CurrentStartTimeSecond).Date.AddDays(1)) - LocalNowMs;

    /// <summary>The index of the next gift in <see cref="GetDailyRewards"/>.</summary>
    public int CurrentDayIndex => CalendarSave.GetCalendarDayAndWeekIndexes(GetDailyRewards().Count).DayIndex;

    private static long LocalNowMs => DateUtils.ToUnixMilliseconds(DateUtils.GetLocalNow());

    /// <summary>Ends the streak, unless the player has checked in on the previous day.</summary>
    public void OnNewDay(int daysMissed)
    {
        if (daysMissed > 0 || !CalendarSave.CheckedInToday)
            CalendarSave.VolatileProgress = 0;
        CalendarSave.CheckedInToday = false;
    }

    /// <summary>Initializes a new save, and raises a number of check-ins that is too low for the claimed chests.</summary>
    public void RepairAndInitializeSave()
    {
        bool hasNoSavedChests = CalendarSave.ChestEntity.Chests == null;
        // Until the first check-in of a round, its saved chests are replaced by those of the current config.
        bool hasNoCheckInThisRound = CalendarSave.TotalProgress <= CheckInsInEarlierChestRounds;
        if (hasNoSavedChests || hasNoCheckInThisRound)
            LoadChestsFromConfig(CheckInsInEarlierChestRounds);
        bool isNewSave = CalendarSave is { CurrentStartTimeSecond: 0, TotalProgress: 0 };
        if (isNewSave)
            CalendarSave.CurrentStartTimeSecond = LocalNowMs / 1000;
        int checkInsForClaimedChests = GetCheckInsRequiredForClaimedChests();
        bool isProgressTooLow = CalendarSave.TotalProgress < checkInsForClaimedChests;
        if (isProgressTooLow)
            CalendarSave.TotalProgress = checkInsForClaimedChests;
        // If the config now contains fewer chests, all chests of the round may already be claimed, and the next round starts.
        bool isNewRound = TryStartNextChestRound();
        if (hasNoSavedChests || isNewSave || isProgressTooLow || isNewRound)
            EventRaiser.RequestPlayerDataSave();
    }
}
