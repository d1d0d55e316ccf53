/*
 * Pays furniture for energy used by spawners and for finished board tasks, and works out what
 * left-over pieces are worth. Both kinds of gain follow one order: pieces go into the active
 * rewards, the currency event is sent, the board is saved, and only then is the player told. The
 * amounts and odds come from the configuration, while the energy counter lives in the saved
 * record.
 */
namespace RibbonRoom;

// Where the furniture comes from.
public sealed partial class MiniBoardProgressionHandler
{
    public override void OnEnergyConsumed(EnergyConsumeResult energyConsumeResult)
    {
        // Energy that no spawner used must not count towards drops.
        if (!extraConfig.UseSpawnerForItemGet || !IsActive || !energyConsumeResult.SpawnerUsedEnergy)
            return;
        var record = MiniBoardProgressionExtraEntity;
        // Spend works on the record's own counter through the reference; a local copy would lose
        // the progress between calls.
        var drops = extraConfig.SpawnerItemProbabilityList.Spend(
            energyConsumeResult.EnergyConsumeAmount,
            ref record.SpawnerEnergyConsumeAmount
        );
        if (drops < 1)
            return;
        for (var i = 0; i < drops; i++)
        {
            var kind = GetSpawnerConsumeItemReward();
            record.AddToActiveRewards(kind);
            SendFeatureCurrencyGetEvent(CalculatePowerValue(kind.Level), "energy_spend");
        }
        // Saved once for all drops, and before the icon shows them, so the display never runs
        // ahead of the record.
        SaveBoard();
        TellOfRewards(flying: drops);
        (StripIcon as MiniBoardIcon)?.ShowDrop(drops, energyConsumeResult.Place);
    }

    public override bool ArePointsPaidByTasks => extraConfig.UseTasksForItemGet;

    /// <summary>
    /// Must count pieces, not their power, because the task handler below treats the promise as a
    /// number of pieces.
    /// </summary>
    public override int GetBoardTaskEventPoint(int boardTaskCoinReward) =>
        GetTaskItemRewards(boardTaskCoinReward).Sum(reward => reward.Quantity);

    public override void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem)
    {
        if (!KeepsPromises || !extraConfig.UseTasksForItemGet)
            return;
        // A task without a promise for this event pays nothing, even if its coins match a row now.
        if (boardTaskItem.FeatureExtraTaskInfo?.TryGetTaskInfoItemPoint(ID, out var promised) != true || promised < 1)
            return;
        var gained = boardTaskItem.BoardTaskType switch
        {
            BoardTaskType.Special => [],
            BoardTaskType.TimeLimited => [(Kind: new ItemInfo(extraConfig.MainItemSetID, 1), Quantity: promised)],
            _ => GetTaskItemRewards(boardTaskItem.CoinReward)
                .ConvertAll(reward => (Kind: StringUtils.ParseSetIDAndLevelItemInfo(reward.SetIDLevel), reward.Quantity)),
        };
        // The promise is older than the configuration.
        if (gained.Count == 0 && boardTaskItem.BoardTaskType != BoardTaskType.Special)
            return;
        // The quantities come from the rows, so they can differ from the promise if the
        // configuration changed after the task was given.
        foreach (var (kind, quantity) in gained)
            MiniBoardEntity.AddToActiveRewards(kind, quantity);
        SendFeatureCurrencyGetEvent(gained.Sum(gain => CalculatePowerValue(gain.Kind.Level) * gain.Quantity), "item_task");
        SaveBoard();
        TellOfRewards(flying: promised);
    }

    /// <summary>Every left-over piece is worth its coins; the sum is rounded up.</summary>
    protected override GameCollectableReward? GetCurrencyConversionCollectableReward() =>
        Exchange(MiniBoardEntity.ActiveRewards.Select(reward => reward.Kind()));

    private GameCollectableReward? Exchange(IEnumerable<ItemInfo> pieces)
    {
        // Rows are matched by the piece's text form, so that must equal ItemSetIDLevel exactly. A
        // piece without a row adds 0.
        var worth = pieces.Sum(piece => extraConfig.ConversionDataList.Find(row => row.ItemSetIDLevel == $"{piece}")?.Multiplier ?? 0);
        var currency = extraConfig.ConversionDataList.Find(row => row.CollectableType != 0)?.CollectableType ?? 0;
        // Rounding happens once, after summing: three pieces worth 0.4 each make 1.2 and pay 2,
        // not 3. No worth or no currency gives null instead of an empty reward.
        return worth > 0 && currency > 0 ? new() { Id = currency, Quantity = (int)Math.Ceiling(worth) } : null;
    }

    /// <summary>
    /// The list belongs to the configuration, so callers may only read it.
    /// </summary>
    private List<MiniBoardItemReward> GetTaskItemRewards(int taskCoin) =>
        extraConfig.TaskRewardConfigList.Find(row => row.MinAmount <= taskCoin && taskCoin <= row.MaxAmount)?.ItemRewardList ?? [];

    /// <summary>Shares that don't reach the roll give the first entry.</summary>
    private ItemInfo GetSpawnerConsumeItemReward()
    {
        var (roll, sum, table) = (Math.Max(float.Epsilon, Rng.Value), 0f, extraConfig.SpawnRewardProbabilityList);
        // The sum grows inside the search, so each entry owns the stretch after the one before it:
        // with shares 0.2 and 0.7, a roll of 0.2 takes the first and 0.25 the second.
        var drawn = table.Find(entry => roll <= (sum += entry.Probability)) ?? table.FirstOrDefault();
        // An empty table still gives a level 1 piece of the main set.
        return drawn == null ? new(extraConfig.MainItemSetID, 1) : StringUtils.ParseSetIDAndLevelItemInfo(drawn.SetIDLevel);
    }
}
