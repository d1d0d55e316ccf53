namespace RibbonRoom;

/// <summary>The rewards of one calendar day or one special task.</summary>
public class DailyRewardData : IReward
{
    public int ID;

    /// <summary>True if the player can double the day's reward by watching an ad.</summary>
    public bool Rewarded;
    public bool SurpriseBox;
    public List<CollectableReward> Currencies = [];
    public List<BoosterReward> GameplayBoosters = [];
    public DailyRewardUnlimitedEnergy? UnlimitedEnergy;
    public DailyRewardItem? Item;

    public IEnumerable<RewardEntry> GetAllRewards()
    {
        foreach (
            var reward in Enumerable.Concat<IReward>(Currencies ?? [], GameplayBoosters ?? []).SelectMany(part => part.GetAllRewards())
        )
            yield return reward;
        if (UnlimitedEnergy is { } energy)
            yield return RewardEntry.CreateForUnlimitedEnergy(energy.Duration * 60L) with
            {
                SortOrder = energy.Sorting,
            };
        if (Item is { } item)
            yield return RewardEntry.CreateForItem(item.Id, item.Level, item.Quantity) with
            {
                SortOrder = item.Sorting,
            };
        if (SurpriseBox && FindSurpriseBoxForPlayerLevel() is { } box)
            yield return RewardEntry.CreateForItem(box.SetID, 1, 1) with
            {
                SortOrder = int.MaxValue,
            };
    }

    /// <summary>Returns the surprise box for the player's level, or any surprise box if there is no player yet.</summary>
    private static SurpriseBoxBoardItem? FindSurpriseBoxForPlayerLevel()
    {
        var board = CurrentGame.MainBoardData;
        var levels = board.GetPlayerOrEventLevelData();
        var relevantLevels = CurrentGame.Player is { } player ? [levels.GetCurrentLevelRow(player.User)] : levels.LevelItems;
        return relevantLevels
            .SelectMany(level => level.RegularRewards)
            .Select(reward => board.GetItemInCurrentChainVersion(reward.ItemSet, reward.ItemLevel, skipWarning: true))
            .OfType<SurpriseBoxBoardItem>()
            .LastOrDefault();
    }
}

/// <summary>Unlimited energy for a duration in minutes.</summary>
public class DailyRewardUnlimitedEnergy
{
    public int Duration,
        Sorting;
}

public class DailyRewardItem
{
    public int Id,
        Level,
        Quantity = 1,
        Sorting;
}
