namespace RibbonRoom;

/// <summary>The one call by which a feature pays.</summary>
public static class RewardGranter
{
    /// <summary>Pays a reward of any kind into the record, saves and reports it. The payment that comes back shows it to the player.</summary>
    /// <param name="reason">What paid it, as reports name it.</param>
    /// <param name="board">An event's board, which keeps the items that it knows, and whose own energy is paid.</param>
    public static GrantedRewards GrantReward(this IReward? reward, string reason, ActiveBoardWeek? board = null) =>
        new[] { reward }.GrantReward(reason, board);

    /// <inheritdoc cref="GrantReward(IReward?, string, ActiveBoardWeek?)"/>
    public static GrantedRewards GrantReward(this IEnumerable<IReward?> rewards, string reason, ActiveBoardWeek? board = null)
    {
        List<RewardEntry> paid =
        [
            .. rewards
                .GetValidEntries(board?.BoardData)
                .UnpackChests()
                .Select(prize => prize.CopyWithPickedAmount())
                .Where(prize => prize.Amount > 0),
        ];
        paid.ForEach(prize => GrantEntry(prize, reason, board));
        EventBusRaiser.SaveBoard();
        return new(paid);
    }

    private static void GrantItem(RewardEntry item, string reason, ActiveBoardWeek? board)
    {
        if (item.IsItemOfBoard(board?.BoardData))
        {
            board!.EventEntity.AddWonItem(board.BoardData, item.Id, item.Level, reason, item.Amount);
            return;
        }
        var feature = RewardExtensions.FindFeatureThatKeepsItem(item.Id);
        if (feature == null)
        {
            CurrentGame.Player!.User.AddWonItem(item.Id, item.Level, reason, item.Amount);
            return;
        }
        for (int i = 0; i < item.Amount; i++)
            feature.StorePurchasedItem(item.Id, item.Level, reason);
    }

    private static void GrantEntry(RewardEntry entry, string reason, ActiveBoardWeek? board)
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
                player.AddUnlimitedEnergyDuration(entry.Amount * 1000L);
                break;
        }
    }
}
