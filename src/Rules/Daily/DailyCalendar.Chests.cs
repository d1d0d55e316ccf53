namespace RibbonRoom;

// The chests that the player reaches after several check-ins, in rounds.
public sealed partial class DailyCalendar
{
    /// <summary>The chests, in the order in which they are reached.</summary>
    public List<CheckInCalendarConfig.CalendarChestConfig> ChestsOfCurrentRound =>
        CalendarSave.ChestEntity.Chests is { Count: > 0 } savedChests ? savedChests : ChestsOfNextRound;

    /// <summary>The number of check-ins in a round of chests.</summary>
    public int DaysPerChestRound => ChestsOfCurrentRound[^1].RequiredDays;

    /// <summary>The number of check-ins before the current round of chests.</summary>
    public int CheckInsInEarlierChestRounds => CalendarSave.ChestEntity.Start ?? DaysPerChestRound * CalendarSave.ChestEntity.Week;

    private List<CheckInCalendarConfig.CalendarChestConfig> ChestsOfNextRound => [.. CalendarConfig.ChestConfigList.Order()];

    private int GetCheckInsRequiredForClaimedChests()
    {
        var claimedChests = ChestsOfCurrentRound.Where((_, index) => IsChestClaimed(index));
        return CheckInsInEarlierChestRounds + (claimedChests.LastOrDefault()?.RequiredDays ?? 0);
    }

    public bool IsChestClaimed(int chestIndex) => CalendarSave.ChestEntity.ClaimedChests.Contains(chestIndex);

    public bool IsChestReached(int chestIndex) =>
        CalendarSave.TotalProgress >= CheckInsInEarlierChestRounds + ChestsOfCurrentRound[chestIndex].RequiredDays;

    /// <summary>Returns the first chest that is reached and not claimed, or -1.</summary>
    public int GetClaimableChestIndex()
    {
        for (int index = 0; index < ChestsOfCurrentRound.Count; index++)
            if (IsChestReached(index) && !IsChestClaimed(index))
                return index;
        return -1;
    }

    private bool TryStartNextChestRound()
    {
        var track = CalendarSave.ChestEntity;
        if (!Enumerable.Range(0, ChestsOfCurrentRound.Count).All(IsChestClaimed))
            return false;
        LoadChestsFromConfig(CheckInsInEarlierChestRounds + DaysPerChestRound);
        track.ClaimedChests = [];
        track.Week++;
        return true;
    }

    /// <summary>
    /// Saves the chests of the current config for a round, so that the round keeps them even if the config changes. The chests of the
    /// built-in config are not saved.
    /// </summary>
    private void LoadChestsFromConfig(int checkInsInEarlierRounds)
    {
        var chests = RemoteFeatures.CheckInCalendar.IsUsingBuiltInFallback ? null : ChestsOfNextRound;
        CalendarSave.ChestEntity.Start = checkInsInEarlierRounds;
        CalendarSave.ChestEntity.Chests = chests;
    }
}
