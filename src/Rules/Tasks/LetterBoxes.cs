namespace RibbonRoom;

/// <summary>
/// Letter boxes, which the player merges into the spawner for the first special task. The first one lies under a cloud of the board. The
/// rewards of the first level-ups contain the others, until the task is completed.
/// </summary>
public static class LetterBoxes
{
    private const int FirstSpecialTaskId = 1;
    private const int LetterBoxCellIndex = 50;
    private const int LetterBoxUnlockPlayerLevel = 2;

    private static readonly Coordinate LetterBoxCoordinate = new(6, 2);

    /// <summary>
    /// The level-up rewards to which a letter box was added, by the original reward in the level table. They are remembered, because the
    /// player can merge or receive letter boxes while the level-up is being shown.
    /// </summary>
    private static readonly PerGame<Dictionary<LevelUpReward, LevelUpReward>> RewardsWithLetterBox = new(static () => []);

    /// <summary>True if the player merges the spawner of this special task from letter boxes, instead of getting it at once.</summary>
    public static bool DoLetterBoxesMergeIntoSpawnerOfTask(int specialTaskId) => specialTaskId <= FirstSpecialTaskId;

    public static void AddFirstLetterBoxToBoard(PlayerSave player)
    {
        if (IsFirstSpecialTaskActive(player) && player.User.Level <= 1 && player.Positions.Count > LetterBoxCellIndex)
            player.Positions[LetterBoxCellIndex].Cell = new BoardCellEntity(
                unlockLevel: LetterBoxUnlockPlayerLevel,
                boardIndex: LetterBoxCoordinate,
                lockedItemLevel: 1,
                lockedItemSetID: ItemSetIDs.LetterBox,
                isItemLocked: true,
                isItemBoxed: false
            );
    }

    /// <summary>Returns the reward with the letter box that the player still needs, or the same reward if no letter box is due.</summary>
    public static LevelUpReward AddNextLetterBox(LevelUpReward originalReward, int playerLevel, PlayerSave player)
    {
        var isBoardBuilt = player.IsInitialized;
        if (!isBoardBuilt || !IsFirstSpecialTaskActive(player))
            return originalReward;
        if (RewardsWithLetterBox.Value.TryGetValue(originalReward, out var existingReward))
            return existingReward;
        int reachableItemLevel = (int)MathF.Floor(GetLevelIfAllItemsWereMerged(ItemSetIDs.LetterBox, player));
        int itemLevel = GetItemLevelOfNextLetterBox(reachableItemLevel, playerLevel);
        if (itemLevel < 0)
            return originalReward;
        LevelUpItemReward letterBox = new()
        {
            ItemSet = ItemSetIDs.LetterBox,
            ItemLevel = itemLevel,
            Amount = 1,
        };
        return RewardsWithLetterBox.Value[originalReward] = originalReward.CopyWithExtraItem(letterBox);
    }

    /// <summary>
    /// Returns the item level of the letter box that this level-up grants, or -1 for none. <paramref name="reachableItemLevel"/> is the
    /// level that the player would reach by merging all letter boxes.
    /// </summary>
    public static int GetItemLevelOfNextLetterBox(int reachableItemLevel, int playerLevel) =>
        (reachableItemLevel, playerLevel) switch
        {
            (0, >= 2) => Math.Min(playerLevel, 4),
            (1, 1) => 1,
            (2, 2) => 2,
            (3, 4) => 3,
            _ => -1,
        };

    /// <summary>
    /// Returns the item level that the player would reach by merging all items of a set. If some items would be left over, the result is
    /// not a whole number.
    /// </summary>
    public static float GetLevelIfAllItemsWereMerged(int itemSetId, ISavedBoard board)
    {
        var levelsOnBoardAndUnderClouds = board
            .Positions.Where(saved => saved.Item?.SetID == itemSetId || saved.Cell.LockedItemSetID == itemSetId)
            .Select(saved => saved.Item?.Level ?? saved.Cell.LockedItemLevel);
        var levelsInRewards = board.RewardsAreaItems.Where(reward => reward.SetID == itemSetId).Select(reward => reward.Level);
        var levelsInInventory = board.Inventory.InventoryItems.Where(item => item.SetID == itemSetId).Select(item => item.Level);
        var mergePoints = levelsOnBoardAndUnderClouds.Concat(levelsInRewards).Concat(levelsInInventory).Sum(level => MathF.Pow(2, level));
        return mergePoints == 0 ? 0 : MathF.Log2(mergePoints);
    }

    private static bool IsFirstSpecialTaskActive(PlayerSave player) =>
        player.BoardTask.SpecialTaskEntity?.ActiveTaskID == FirstSpecialTaskId;
}
