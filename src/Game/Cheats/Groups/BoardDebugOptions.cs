public sealed partial class DebugOptions
{
    /// <summary>
    /// Options that share one of these texts belong to the same menu group.
    /// </summary>
    private const string ActiveTaskItemMenuGroup = "06-SpawnActiveTaskItem",
        BoardMenuGroup = "08-Board",
        RewardsAreaMenuGroup = "11 - Rewards Area";

    /// <summary>The number of the task whose items are added; 0 for all open tasks.</summary>
    [Option(ActiveTaskItemMenuGroup)]
    public int TaskNo { get; set; }

    /// <summary>
    /// Starts at 0, which SpawnSet, SpawnBubbleItem and SpawnItem refuse, so a tester must enter a
    /// set first.
    /// </summary>
    [Option(RewardsAreaMenuGroup)]
    public int ItemSet { get; set; }

    /// <summary>
    /// Also starts at 0 and must be at least 1 for single items and bubbles. SpawnSet ignores it,
    /// because it adds all levels.
    /// </summary>
    [Option(RewardsAreaMenuGroup)]
    public int ItemLevel { get; set; }

    [Option(RewardsAreaMenuGroup)]
    public int SpawnItemCount { get; set; } = 1;

    /// <summary>
    /// An untouched TaskNo is 0, so this adds the items for all open tasks.
    /// </summary>
    [Option(ActiveTaskItemMenuGroup)]
    public void SpawnActiveTaskItem() => BoardCheats.SpawnActiveTaskItem(TaskNo);

    [Option(BoardMenuGroup)]
    public void PrintBoardData() => SaveCheats.PrintRecord();

    /// <summary>
    /// Replaces the player's save with the test save, not just the board.
    /// </summary>
    [Option(BoardMenuGroup)]
    public void LoadLocalBoardData() => SaveCheats.ReplacePlayerSave(SaveCheats.ReadTestPlayerSave());

    [Option(BoardMenuGroup)]
    public void LoadVeskBoardData() => SaveCheats.ReplacePlayerSave(SaveCheats.ReadPlayerSaveFromRemoteConfig());

    /// <summary>
    /// Removes spawners too, through the default value of the cheat's parameter.
    /// </summary>
    [Option(BoardMenuGroup)]
    public void ClearBoard() => BoardCheats.ClearBoard();

    [Option(BoardMenuGroup)]
    public void ClearBoardWithoutSpawners() => BoardCheats.ClearBoard(spawners: false);

    [Option(BoardMenuGroup)]
    public void ClearSelectedItem() => BoardCheats.ClearSelectedItem();

    [Option(RewardsAreaMenuGroup)]
    public void ResetRewardsArea() => PlayerCheats.ResetRewardsArea();

    [Option(RewardsAreaMenuGroup)]
    public void SpawnAllItems() => BoardCheats.SpawnAllItems();

    [Option(RewardsAreaMenuGroup)]
    public void SpawnAllSpawners() => BoardCheats.SpawnAllSpawners();

    [Option(RewardsAreaMenuGroup)]
    public void SpawnAllChest() => BoardCheats.SpawnAllChest();

    [Option(RewardsAreaMenuGroup)]
    public void SpawnSet()
    {
        // Catches a set that was never entered; a positive but unknown set is refused by the cheat
        // itself.
        if (ItemSet < 1)
            throw new CheatRefusedException("item level or set is invalid");
        BoardCheats.SpawnSet(ItemSet, SpawnItemCount);
    }

    [Option(RewardsAreaMenuGroup)]
    public void SpawnBubbleItem()
    {
        if (ItemLevel < 1 || ItemSet < 1)
            throw new CheatRefusedException("bubble item level or set is invalid");
        // The cheat makes one bubble for each call, so the count is applied here.
        RunRepeatedly(SpawnItemCount, () => BoardCheats.SpawnBubbleItem(ItemSet, ItemLevel));
    }

    [Option(RewardsAreaMenuGroup)]
    public void SpawnItem()
    {
        if (ItemLevel < 1 || ItemSet < 1)
            throw new CheatRefusedException("item level or set is invalid");
        // Calls SpawnExactItem once for each item, so the cell check for the whole count in
        // BoardCheats.SpawnItem does not run here.
        RunRepeatedly(SpawnItemCount, () => BoardCheats.SpawnExactItem(new ItemInfo(ItemSet, ItemLevel).ToSavedItem()));
    }

    /// <summary>
    /// Ignores ItemSet and ItemLevel, because the cheat derives both from a goal of an open task.
    /// </summary>
    [Option("18 - BubbleLogic")]
    public void SpawnBubbleItemWithLogic() => BoardCheats.SpawnBubbleForTask();

    /// <summary>
    /// Clears only the inventory; the board and the won items stay.
    /// </summary>
    [Option("61 - Inventory")]
    public void ResetInventory() => BoardCheats.EmptyBag();
}
