namespace RibbonRoom;

/// <summary>Grants rewards. All features use these methods.</summary>
public static class RewardGranter
{
    /// <summary>Adds a reward of any kind to the save and reports it. Use the result to show the reward to the player.</summary>
    /// <param name="reason">The reported reason for the reward.</param>
    /// <param name="board">The event board that the reward belongs to. It receives its own items and its own energy.</param>
    public static GrantedRewards GrantReward(this IReward? reward, string reason, ActiveBoardWeek? board = null) =>
        new[] { reward }.GrantReward(reason, board);

    /// <inheritdoc cref="GrantReward(IReward?, string, ActiveBoardWeek?)"/>
    public static GrantedRewards GrantReward(this IEnumerable<IReward?> rewards, string reason, ActiveBoardWeek? board = null)
    {
        List<RewardEntry> granted =
        [
            .. rewards
                .GetValidRewards(board?.BoardData)
                .ReplaceChestsWithContents()
                .Select(reward => reward.CopyWithRandomAmount())
                .Where(reward => reward.Amount > 0),
        ];
        granted.ForEach(reward => GrantSingleReward(reward, reason, board));
        EventBusRaiser.SavePlayerData();
        return new(granted);
    }

    private static void GrantItem(RewardEntry item, string reason, ActiveBoardWeek? board)
    {
        if (item.IsItemOfBoard(board?.BoardData))
        {
            board!.EventEntity.AddWonItem(board.BoardData, item.Id, item.Level, reason, item.Amount);
            return;
        }
        var feature = RewardExtensions.FindFeatureThatStoresItem(item.Id);
        if (feature == null)
        {
            CurrentGame.Player!.User.AddWonItem(item.Id, item.Level, reason, item.Amount);
            return;
        }
        for (int i = 0; i < item.Amount; i++)
            feature.AddPurchasedItem(item.Id, item.Level, reason);
    }

    private static void GrantSingleReward(RewardEntry entry, string reason, ActiveBoardWeek? board)
    {
        var player = CurrentGame.Player!;
        switch (entry.Kind)
        {
            case GameRewardType.Item:
                GrantItem(entry, reason, board);
                break;
            case GameRewardType.Collectable when entry.IsEnergyOfBoard(board?.BoardData):
                Wallet.Add(CollectableType.Energy, entry.Amount, reason, board!.EventEntity);
                break;
            case GameRewardType.Collectable:
                Wallet.Add((CollectableType)entry.Id, entry.Amount, reason);
                break;
            case GameRewardType.Booster:
                player.User.ChangeBoosterCount(entry.Id, entry.Amount, reason);
                break;
            case GameRewardType.UnlimitedEnergy:
                player.ExtendUnlimitedEnergy(entry.Amount * 1000L);
                break;
        }
    }
}
