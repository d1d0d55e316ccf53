namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>A level-up whose popup the player has not seen yet.</summary>
    public struct PendingLevelUp
    {
        public LevelUpReward? TempLevelUpReward;
        public int ExtraXp;
        public List<LevelUpItemReward>? RegularRewardsGained;
        public LevelTableRow? NewLevelData;
        public bool Set;
        public bool PrePopup;

        /// <summary>Makes the popup of this level-up open when the player is idle.</summary>
        public void RequestPopup() => PrePopup = true;
    }

    /// <summary>The player's progress in the calendar of daily rewards.</summary>
    public class DailyRewardEntity
    {
        private const int DaysPerWeek = 7;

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
            EventBusRaiser.SavePlayerData();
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

    /// <summary>The latest days that the player has already played, so that they don't start again after the clock was set back.</summary>
    public class PlayedDaysEntity
    {
        public long Midnight;
        public long CheckInSecond;
        public long TimedTask;
    }

    /// <summary>The rewarded ads that were watched today.</summary>
    public class WatchedAdCountsEntity
    {
        public int EnergyRefillAdCount;
        public int SpawnerRechargeAdCount;
        public int BubblePopAdCount;

        /// <summary>The number of the game's own ad clips that the player has seen. It determines the next clip.</summary>
        public int ClipsSeen;

        public void ResetAdCounts() => EnergyRefillAdCount = SpawnerRechargeAdCount = BubblePopAdCount = 0;

        public void CountEnergyRefillAd() => IncreaseAndSaveAdCount(ref EnergyRefillAdCount, nameof(EnergyRefillAdCount));

        public void CountSpawnerRechargeAd() => IncreaseAndSaveAdCount(ref SpawnerRechargeAdCount, nameof(SpawnerRechargeAdCount));

        public void CountBubblePopAd() => IncreaseAndSaveAdCount(ref BubblePopAdCount, nameof(BubblePopAdCount));

        private static void IncreaseAndSaveAdCount(ref int counter, string counterName)
        {
            counter++;
            LogManager.Log($"{counterName}: {counter}");
            EventBusRaiser.SavePlayerData();
        }
    }

    /// <summary>The player's balance group, as it was saved last.</summary>
    public class SavedBalanceGroupEntity
    {
        public int SavedGroup;
        public int IsDefault;
        public bool RolloutUser;
        public bool RolloutUserXpFixed;

        public SavedBalanceGroupEntity() { }

        public SavedBalanceGroupEntity(bool set)
        {
            SavedGroup = BalanceConfig.GetBalanceTestGroupNumber();
            LogManager.LogAlways($"BalanceRollout Entity created with group: {SavedGroup}");
        }
    }

    /// <summary>The level that the player had when a certain version of the game was started for the first time.</summary>
    public class PlayerLevelAtFirstStartOfVersion(int versionNumber, int level)
    {
        public int VersionNumber = versionNumber;
        public int Level = level;

        public PlayerLevelAtFirstStartOfVersion()
            : this(0, 0) { }
    }
}

/// <summary>A period in which taps cost no energy.</summary>
public class UnlimitedEnergyEntity : IExpiring
{
    public bool Active;

    /// <summary>
    /// The start time in Unix milliseconds. While the countdown is paused, it is 0 or negative, and its absolute value is the time before
    /// the pause.
    /// </summary>
    public long StartedTimeStampMs;

    /// <summary>The total length of the period in milliseconds.</summary>
    public long Duration;

    public ClockMeasuredAbsence? DoubtfulTime { get; set; }

    internal long EndsAtMs => StartedTimeStampMs + Duration;

    long IExpiring.EndsAtMs
    {
        get => Active && !IsPaused() ? EndsAtMs : 0;
        set => StartedTimeStampMs = value - Duration;
    }

    public bool IsPaused() => StartedTimeStampMs <= 0;

    /// <summary>Pauses or resumes the countdown. Returns true if anything has changed.</summary>
    public bool TrySetPaused(bool isPaused)
    {
        if (!Active || isPaused == IsPaused())
            return false;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        StartedTimeStampMs = isPaused ? Math.Min(0, StartedTimeStampMs - now) : StartedTimeStampMs + now;
        return true;
    }
}
