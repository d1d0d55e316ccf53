namespace RibbonRoom;

/// <summary>The one call by which a feature pays.</summary>
public static class RewardGranter
{
    /// <summary>Pays a reward of any kind into the record, saves and reports it. The payment that comes back shows it to the player.</summary>
    /// <param name="trigger">What paid it, as reports name it.</param>
    /// <param name="board">An event's board, which keeps the items that it knows, and whose own energy is paid.</param>
    public static GrantedRewards Pay(this IReward? reward, string trigger, ActiveBoardWeek? board = null) => new[] { reward }.Pay(trigger, board);

    /// <inheritdoc cref="Pay(IReward?, string, ActiveBoardWeek?)"/>
    public static GrantedRewards Pay(this IEnumerable<IReward?> rewards, string trigger, ActiveBoardWeek? board = null)
    {
        List<RewardEntry> paid = [.. rewards.Read(board?.Data).Unpack().Select(prize => prize.Draw()).Where(prize => prize.Amount > 0)];
        paid.ForEach(prize => Grant(prize, trigger, board));
        EventBusRaiser.SaveBoard();
        return new(paid);
    }

    private static void Grant(RewardEntry prize, string trigger, ActiveBoardWeek? board)
    {
        var player = CurrentGame.Player!;
        switch (prize.Kind)
        {
            case GameRewardType.Item when prize.IsItemOf(board?.Data):
                board!.Turn.Win(board.Data, prize.Id, prize.Level, trigger, prize.Amount);
                break;
            case GameRewardType.Item when RewardDataExtension.FeatureClaiming(prize.Id) is { } feature:
                for (int i = 0; i < prize.Amount; i++)
                    feature.AddPurchaseRewardItemToEntity(prize.Id, prize.Level, trigger);
                break;
            case GameRewardType.Item:
                player.User.Win(prize.Id, prize.Level, trigger, prize.Amount);
                break;
            case GameRewardType.Collectable when prize.IsEnergyOf(board?.Data):
                Wallet.Gain(CollectableType.Energy, prize.Amount, trigger, board!.Turn);
                break;
            case GameRewardType.Collectable:
                Wallet.Gain((CollectableType)prize.Id, prize.Amount, trigger);
                break;
            case GameRewardType.Booster:
                player.User.ChangeBooster(prize.Id, prize.Amount, trigger);
                break;
            case GameRewardType.UnlimitedEnergy:
                player.AddUnlimitedEnergyDuration(prize.Amount * 1000L);
                break;
        }
    }
}
