namespace RibbonRoom;

/// <summary>The levels between two discovery boxes.</summary>
public sealed record DiscoveryStage(int PlayerLevelAtStart, int PlayerLevelForBox, ItemInfo Box)
{
    public static BalanceLevelRewardConfigModel.DiscoveryBoxConfigModel Config =>
        CurrentGame.Balance.BalanceLevelRewardConfig.DiscoveryBoxConfig;

    public int LevelCount => PlayerLevelForBox - PlayerLevelAtStart;

    /// <summary>Returns the stage that a player of this level is in, or null after the last box.</summary>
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

    /// <summary>
    /// Returns the stage that the player was in before reaching this level. If the level grants a box, this is the stage that the box
    /// completes.
    /// </summary>
    public static DiscoveryStage? FindStageReachedByLevel(int level) => FindStageAfterLevel(level - 1);

    /// <summary>Returns the first spawner or machine of the item chain that the box starts.</summary>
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
