namespace RibbonRoom;

// Grants furniture for spent energy and completed tasks, and exchanges the remaining furniture for coins.
public sealed partial class MiniBoardProgressionHandler
{
    public List<int> ItemSetIdsOfSpawnersWithCountedTaps => extraConfig.SpawnerList;

    public void OnSpawnerTapped(SpawnerTap tap)
    {
        if (!extraConfig.UseSpawnerForItemGet || !IsActive || !tap.HasSpentEnergy)
            return;
        var savedBoard = SavedProgress;
        var drops = extraConfig.SpawnerItemProbabilityList.RollDropCount(tap.EnergyCost, ref savedBoard.SpawnerEnergyConsumeAmount);
        if (drops < 1)
            return;
        for (var i = 0; i < drops; i++)
        {
            var kind = PickSpawnerDrop();
            savedBoard.AddItemsToRewardBubble(kind);
            ReportGainedPoints(MergeRules.CountLevelOneItems(kind.Level), "energy_spend");
        }
        SavePlayerData();
        NotifyRewardBubbleItemsChanged(flyingItemCount: drops);
        EventBus<RecurringEvent.EventItemsDroppedBySpawner>.Raise(new(ID, drops, tap.SpawnerCoordinate));
    }

    public bool GrantsPointsForTasks => extraConfig.UseTasksForItemGet;

    /// <summary>Returns how many of the event's items a task grants, depending on its coin reward.</summary>
    public int GetEventPointsOfTask(int coinReward) => GetItemRewardsForTaskCoins(coinReward).Sum(reward => reward.Quantity);

    /// <param name="points">The number of items on the task's card.</param>
    public void OnTaskWithPointsCompleted(CustomerTask task, int points)
    {
        if (points < 1 || !extraConfig.UseTasksForItemGet)
            return;
        var grantedItems = GetItemsGrantedByTask(task, itemCountOnTaskCard: points);
        // The number of items is saved with the task, but the items are taken from the config, which may have changed since then.
        var isRewardMissingInConfig = grantedItems.Count == 0;
        if (isRewardMissingInConfig)
            return;
        foreach (var (kind, quantity) in grantedItems)
            SavedProgress.AddItemsToRewardBubble(kind, quantity);
        ReportGainedPoints(grantedItems.Sum(item => MergeRules.CountLevelOneItems(item.Kind.Level) * item.Quantity), "item_task");
        SavePlayerData();
        NotifyRewardBubbleItemsChanged(flyingItemCount: points);
    }

    private List<(ItemInfo Kind, int Quantity)> GetItemsGrantedByTask(CustomerTask task, int itemCountOnTaskCard)
    {
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            return [(new(extraConfig.MainItemSetID, 1), itemCountOnTaskCard)];
        return GetItemRewardsForTaskCoins(task.CoinReward)
            .ConvertAll(reward => (ItemKeyConverter.ParseItemInfo(reward.SetIDLevel), reward.Quantity));
    }

    /// <summary>Returns the coins for all furniture that is left in the reward bubble. The sum is rounded up.</summary>
    private ConfiguredCurrencyReward? GetCurrencyValueOfItemsInRewardBubble() =>
        GetCurrencyForItems(SavedProgress.ActiveRewards.Select(reward => reward.ToItemInfo()));

    private ConfiguredCurrencyReward? GetCurrencyForItems(IEnumerable<ItemInfo> items)
    {
        var value = items.Sum(GetExchangeValue);
        var currency = extraConfig.ConversionDataList.Find(row => row.CollectableType != 0)?.CollectableType ?? 0;
        return value > 0 && currency > 0 ? new() { Id = currency, Quantity = (int)Math.Ceiling(value) } : null;
    }

    private float GetExchangeValue(ItemInfo item) =>
        extraConfig.ConversionDataList.Find(row => row.ItemSetIDLevel == $"{item}")?.Multiplier ?? 0;

    private List<MiniBoardItemReward> GetItemRewardsForTaskCoins(int taskCoinReward) =>
        extraConfig.TaskRewardConfigList.Find(row => row.MinAmount <= taskCoinReward && taskCoinReward <= row.MaxAmount)?.ItemRewardList
        ?? [];

    /// <summary>
    /// Picks an item by its probability. If the probabilities add up to less than the random number, the first item is used.
    /// </summary>
    private ItemInfo PickSpawnerDrop()
    {
        var entries = extraConfig.SpawnRewardProbabilityList;
        var roll = Rng.NextFloat;
        var probabilitySum = 0f;
        foreach (var entry in entries)
        {
            probabilitySum += entry.Probability;
            var canBePicked = entry.Probability > 0;
            if (canBePicked && roll <= probabilitySum)
                return ItemKeyConverter.ParseItemInfo(entry.SetIDLevel);
        }
        return entries.Count == 0 ? new(extraConfig.MainItemSetID, 1) : ItemKeyConverter.ParseItemInfo(entries[0].SetIDLevel);
    }
}
