namespace RibbonRoom;

/// <summary>Grants rewards. All features use these methods.</summary>
public static class RewardGranter
{
    /// <summary>Adds a reward of any kind to the save and reports it. Use the result to show the reward to the player.</summary>
    /// <param name="boardWeek">The event that the reward belongs to, if any. Items and energy of this event go to its board.</param>
    /// <param name="player">The save that receives the reward. Null for the current save.</param>
    public static GrantedRewards GrantReward(
        this IReward? reward,
        string reason,
        ActiveBoardWeek? boardWeek = null,
        PlayerSave? player = null
    ) => new[] { reward }.GrantReward(reason, boardWeek, player);

    /// <inheritdoc cref="GrantReward(IReward?, string, ActiveBoardWeek?, PlayerSave?)"/>
    public static GrantedRewards GrantReward(
        this IEnumerable<IReward?> rewards,
        string reason,
        ActiveBoardWeek? boardWeek = null,
        PlayerSave? player = null
    )
    {
        List<RewardEntry> granted =
        [
            .. rewards
                .GetValidRewards(boardWeek?.BoardData)
                .ReplaceChestsWithContents()
                .Select(reward => reward.CopyWithRandomAmount())
                .Where(reward => reward.Amount > 0),
        ];
        granted.ForEach(reward => GrantSingleReward(reward, reason, boardWeek, player ?? CurrentGame.Player!));
        EventRaiser.RequestPlayerDataSave();
        return new(granted);
    }

    private static void GrantItem(RewardEntry item, string reason, ActiveBoardWeek? boardWeek, PlayerSave player)
    {
        if (item.IsItemOfBoard(boardWeek?.BoardData))
        {
            boardWeek!.EventEntity.AddWonItem(boardWeek.BoardData, item.Id, item.ItemLevel, reason, item.Amount);
            return;
        }
        var feature = RewardExtensions.FindFeatureThatStoresItem(item.Id);
        if (feature == null)
        {
            player.User.AddWonItem(item.Id, item.ItemLevel, reason, item.Amount);
            return;
        }
        for (int i = 0; i < item.Amount; i++)
            feature.SavePurchasedItem(item.Id, item.ItemLevel, reason);
    }

    private static void GrantSingleReward(RewardEntry reward, string reason, ActiveBoardWeek? boardWeek, PlayerSave player)
    {
        switch (reward.Kind)
        {
            case RewardKind.Item:
                GrantItem(reward, reason, boardWeek, player);
                break;
            case RewardKind.Collectable when reward.IsEnergyOfBoard(boardWeek?.BoardData):
                player.Wallet.Add(CollectableType.Energy, reward.Amount, reason, boardWeek!.EventEntity);
                break;
            case RewardKind.Collectable:
                player.Wallet.Add((CollectableType)reward.Id, reward.Amount, reason);
                break;
            case RewardKind.Booster:
                player.User.ChangeBoosterCount(reward.Id, reward.Amount, reason);
                break;
            case RewardKind.UnlimitedEnergy:
                player.ExtendUnlimitedEnergy(reward.Amount * 1000L);
                break;
        }
    }
}
