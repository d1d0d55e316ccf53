/*
 * Turns play on the main board into pieces for the doll's house: energy spent on spawners is
 * rolled into drops, and finished tasks pay the pieces configured for their coins. Either way the
 * pieces enter the reward bubble first, then the gain is reported, the board saved and the player
 * notified. The exchange of pieces for currency also lives here, and CompleteRoom uses it for
 * furniture left in a room.
 */
namespace RibbonRoom;

// Where the furniture comes from.
public sealed partial class MiniBoardProgressionHandler
{
    public override void OnSpawnerTapped(SpawnerTap tap)
    {
        if (!extraConfig.UseSpawnerForItemGet || !IsActive || !tap.HasSpentEnergy)
            return;
        var record = MiniBoardProgressionExtraEntity;
        // The energy counter is a field of the saved record and is passed by reference, so what
        // RollDrops leaves in it is there for the next tap.
        var drops = extraConfig.SpawnerItemProbabilityList.RollDrops(tap.EnergyCost, ref record.SpawnerEnergyConsumeAmount);
        if (drops < 1)
            return;
        for (var i = 0; i < drops; i++)
        {
            // Each drop is rolled on its own, so one tap can give different pieces.
            var kind = PickSpawnerDrop();
            record.AddToRewardBubble(kind);
            ReportGainedPoints(GetFirstLevelPieceCount(kind.Level), "energy_spend");
        }
        SaveBoard();
        NotifyOfWaitingRewards(flyingCount: drops);
        (TaskStripIcon as MiniBoardIcon)?.ShowSpawnerDrop(drops, tap.SpawnerCoordinate);
    }

    public override bool GrantsPointsForTasks => extraConfig.UseTasksForItemGet;

    /// <summary>
    /// Counts pieces whatever their level: two of level 1 and one of level 3 make 3.
    /// </summary>
    public override int GetPointsOfTask(int boardTaskCoinReward) => GetTaskItemRewards(boardTaskCoinReward).Sum(reward => reward.Quantity);

    public override void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem)
    {
        if (!AcceptsTaskPoints || !extraConfig.UseTasksForItemGet)
            return;
        if (boardTaskItem.FeatureExtraTaskInfo?.TryGetPoints(ID, out var promised) != true || promised < 1)
            return;
        // Special tasks add no piece here, yet still go on to the save and the notice. Timed tasks
        // give the promised number of level 1 pieces. Others look up their coins again in the
        // current configuration.
        var gained = boardTaskItem.BoardTaskType switch
        {
            BoardTaskType.Special => [],
            BoardTaskType.TimeLimited => [(Kind: new ItemInfo(extraConfig.MainItemSetID, 1), Quantity: promised)],
            _ => GetTaskItemRewards(boardTaskItem.CoinReward)
                .ConvertAll(reward => (Kind: ItemKeyParser.ParseItemInfo(reward.SetIDLevel), reward.Quantity)),
        };
        // The promise is older than the configuration.
        if (gained.Count == 0 && boardTaskItem.BoardTaskType != BoardTaskType.Special)
            return;
        foreach (var (kind, quantity) in gained)
            MiniBoardEntity.AddToRewardBubble(kind, quantity);
        // Unlike the promise, the report weighs each piece by its level.
        ReportGainedPoints(gained.Sum(gain => GetFirstLevelPieceCount(gain.Kind.Level) * gain.Quantity), "item_task");
        SaveBoard();
        NotifyOfWaitingRewards(flyingCount: promised);
    }

    /// <summary>Every left-over piece is worth its coins; the sum is rounded up.</summary>
    protected override GameCollectableReward? GetRemainingItemsReward() =>
        GetExchangeReward(MiniBoardEntity.ActiveRewards.Select(reward => reward.ToItemInfo()));

    private GameCollectableReward? GetExchangeReward(IEnumerable<ItemInfo> pieces)
    {
        var worth = pieces.Sum(piece => extraConfig.ConversionDataList.Find(row => row.ItemSetIDLevel == $"{piece}")?.Multiplier ?? 0);
        // One currency pays for the whole sum: that of the first row that names one.
        var currency = extraConfig.ConversionDataList.Find(row => row.CollectableType != 0)?.CollectableType ?? 0;
        return worth > 0 && currency > 0 ? new() { Id = currency, Quantity = (int)Math.Ceiling(worth) } : null;
    }

    /// <summary>
    /// Both bounds are inclusive and the first matching row wins. Coins outside every row give an
    /// empty list.
    /// </summary>
    private List<MiniBoardItemReward> GetTaskItemRewards(int taskCoin) =>
        extraConfig.TaskRewardConfigList.Find(row => row.MinAmount <= taskCoin && taskCoin <= row.MaxAmount)?.ItemRewardList ?? [];

    /// <summary>Shares that don't reach the roll give the first entry.</summary>
    private ItemInfo PickSpawnerDrop()
    {
        // The roll is kept above zero so that a leading entry with a share of 0 can't be drawn.
        // With shares 0.5 and 0.3, a roll of 0.6 passes the first and stops at the second, where
        // the sum is 0.8; a roll of 0.9 falls back to the first.
        var (roll, sum, table) = (Math.Max(float.Epsilon, Rng.NextFloat), 0f, extraConfig.SpawnRewardProbabilityList);
        var drawn = table.Find(entry => roll <= (sum += entry.Probability)) ?? table.FirstOrDefault();
        return drawn == null ? new(extraConfig.MainItemSetID, 1) : ItemKeyParser.ParseItemInfo(drawn.SetIDLevel);
    }
}
