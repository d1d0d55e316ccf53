namespace RibbonRoom;

/// <summary>The player's progress in the calendar of daily rewards.</summary>
public class DailyRewardEntity
{
    private const int DaysPerWeek = 7;

    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long CurrentStartTimeSecond;
    public int TotalProgress;
    public int VolatileProgress;
    public bool CheckedInToday;
    public bool UpdatedForBalanceChanges;
    public DailyChestEntity ChestEntity = null!;

    public DailyRewardEntity() { }

    public DailyRewardEntity(bool set) => (ChestEntity, UpdatedForBalanceChanges) = (new DailyChestEntity(set), true);

    public void CheckInToday()
    {
        // Stores the local clock time without its UTC offset, so that a new day starts at midnight in the player's time zone.
        var now = DateTimeOffset.FromUnixTimeMilliseconds(DateUtils.GetCurrentUnixMilliseconds());
        CurrentStartTimeSecond = now.ToUnixTimeSeconds() + (long)Device.TimeZone.GetUtcOffset(now).TotalSeconds;
        TotalProgress++;
        VolatileProgress++;
        CheckedInToday = true;
        EventRaiser.RequestPlayerDataSave();
    }

    public (int DayIndex, int FirstDayIndexOfWeek, int WeekIndex) GetCalendarDayAndWeekIndexes(int calendarDayCount)
    {
        int days = CurrentGame.Balance.CheckInCalendarConfig?.UseVolatileProgress == true ? VolatileProgress : TotalProgress;
        int completedWeeks = days / DaysPerWeek;
        int calendarWeekCount = calendarDayCount / DaysPerWeek;
        int weekIndex = calendarWeekCount > 0 ? completedWeeks % calendarWeekCount : completedWeeks;
        int firstDayIndexOfWeek = weekIndex * DaysPerWeek;
        return (firstDayIndexOfWeek + days % DaysPerWeek, firstDayIndexOfWeek, weekIndex);
    }

    public class DailyChestEntity
    {
        public int Week;
        public List<int> ClaimedChests = null!;

        /// <summary>The chests of the current round, in the order in which they are reached.</summary>
        public List<CheckInCalendarConfig.CalendarChestConfig>? Chests;

        /// <summary>The player's total number of check-ins when this round of chests began.</summary>
        public int? Start;

        public DailyChestEntity() { }

        public DailyChestEntity(bool set) => ClaimedChests = [];
    }
}
