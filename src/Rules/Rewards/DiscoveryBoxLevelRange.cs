namespace RibbonRoom;

/// <summary>The player levels between two discovery boxes, and the box at their end.</summary>
public sealed record DiscoveryBoxLevelRange(int FirstPlayerLevel, int PlayerLevelThatEarnsBox, ItemInfo BoxItem)
{
    public static LevelRewardsConfig.DiscoveryBoxesConfig BoxesConfig => CurrentGame.Balance.LevelRewardsConfig.DiscoveryBoxConfig;

    public int LevelCount => PlayerLevelThatEarnsBox - FirstPlayerLevel;

    /// <summary>Returns the level range that a player of this level is in, or null after the last box.</summary>
    public static DiscoveryBoxLevelRange? FindRangeOfPlayerLevel(int playerLevel)
    {
        var boxes = BoxesConfig.BoxConfigsAvailableToPlayer;
        var nextIndex = boxes.FindIndex(box => box.RewardLevel > playerLevel);
        if (nextIndex < 0)
            return null;
        var nextBox = boxes[nextIndex];
        var startLevel = nextIndex == 0 ? BoxesConfig.StartLevel : boxes[nextIndex - 1].RewardLevel;
        return new(startLevel, nextBox.RewardLevel, new(nextBox.ItemSetID, nextBox.ItemLevel));
    }

    /// <summary>
    /// Returns the range that contains the previous player level. If the given level grants a box, this is the range that ends with that
    /// box.
    /// </summary>
    public static DiscoveryBoxLevelRange? FindRangeOfPreviousPlayerLevel(int playerLevel) => FindRangeOfPlayerLevel(playerLevel - 1);

    /// <summary>Returns the first spawner or machine that the player can create from the items in the box.</summary>
    public BoardItemData? FindSpawnerUnlockedByBox()
    {
        var box = CurrentGame.MainBoardData.GetItemData(BoxItem.SetID, 1);
        if (box is not PerishableSpawnerBoardItem { Config.SpawnedItems: [var firstItem, ..] })
            return null;
        var chainSetId = ItemKeyConverter.ParseItemInfo(firstItem.SetIDLevel).SetID;
        return CurrentGame
            .MainBoardData.FindItems(chainSetId)
            ?.Find(item => item.CanSpawnItems() || item is ChargeableBoardItem or MachineBoardItem);
    }
}
