namespace RibbonRoom;

/// <summary>The levels that lead from one discovery box to the next.</summary>
public sealed record DiscoveryStage(int StartLevel, int BoxLevel, ItemInfo Box)
{
    public static BalanceLevelRewardConfigModel.DiscoveryBoxConfigModel Config =>
        CurrentGame.Balance.BalanceLevelRewardConfig.DiscoveryBoxConfig;

    public int LevelCount => BoxLevel - StartLevel;

    /// <summary>The stage whose box is still ahead of a player of that level; none after the last box.</summary>
    public static DiscoveryStage? FindStageAfterLevel(int level)
    {
        var boxes = Config.AvailableDiscoveryRewards;
        var next = boxes.FindIndex(box => box.RewardLevel > level);
        if (next < 0)
            return null;
        var box = boxes[next];
        return new(next == 0 ? Config.StartLevel : boxes[next - 1].RewardLevel, box.RewardLevel, new(box.ItemSetID, box.ItemLevel));
    }

    /// <summary>The stage that this level advances or completes.</summary>
    public static DiscoveryStage? FindStageReachedByLevel(int level) => FindStageAfterLevel(level - 1);

    /// <summary>The first working machine of the chain that the box begins.</summary>
    public BoardItemData? FindUnlockedSpawner() =>
        CurrentGame.MainBoardData.GetExactItemData(Box.SetID, 1) is BoardItemPerishableSpawner { Config.SpawnedItems: [var first, ..] }
            ? CurrentGame
                .MainBoardData.FindItems(ItemKeyParser.ParseItemInfo(first.SetIDLevel).SetID)
                ?.Find(item => item.CanSpawn() || item is BoardItemChargeable or BoardItemProgressive)
            : null;
}
