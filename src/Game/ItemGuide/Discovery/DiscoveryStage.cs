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
        var nextIndex = boxes.FindIndex(box => box.RewardLevel > level);
        if (nextIndex < 0)
            return null;
        var nextBox = boxes[nextIndex];
        var startLevel = nextIndex == 0 ? Config.StartLevel : boxes[nextIndex - 1].RewardLevel;
        return new(startLevel, nextBox.RewardLevel, new(nextBox.ItemSetID, nextBox.ItemLevel));
    }

    /// <summary>The stage that this level advances or completes.</summary>
    public static DiscoveryStage? FindStageReachedByLevel(int level) => FindStageAfterLevel(level - 1);

    /// <summary>The first working machine of the chain that the box begins.</summary>
    public BoardItemData? FindUnlockedSpawner()
    {
        var box = CurrentGame.MainBoardData.GetExactItemData(Box.SetID, 1);
        if (box is not BoardItemPerishableSpawner { Config.SpawnedItems: [var firstItem, ..] })
            return null;
        var chainSetId = ItemKeyParser.ParseItemInfo(firstItem.SetIDLevel).SetID;
        return CurrentGame
            .MainBoardData.FindItems(chainSetId)
            ?.Find(item => item.CanSpawn() || item is BoardItemChargeable or BoardItemProgressive);
    }
}
