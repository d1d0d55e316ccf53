// Options for items on the board, in the inventory and in the rewards area.
public sealed partial class DebugOptions
{
    private const string ActiveTaskItemGroup = "06-SpawnActiveTaskItem",
        BoardGroup = "08-Board",
        RewardsAreaGroup = "11 - Rewards Area";

    /// <summary>The number of the task; 0 for all open tasks.</summary>
    [Option(ActiveTaskItemGroup)]
    public int TaskNo { get; set; }

    [Option(RewardsAreaGroup)]
    public int ItemSet { get; set; }

    [Option(RewardsAreaGroup)]
    public int ItemLevel { get; set; }

    [Option(RewardsAreaGroup)]
    public int SpawnItemCount { get; set; } = 1;

    [Option(ActiveTaskItemGroup)]
    public void SpawnActiveTaskItem() => BoardCheats.SpawnActiveTaskItem(TaskNo);

    [Option(BoardGroup)]
    public void PrintBoardData() => SaveCheats.PrintRecord();

    [Option(BoardGroup)]
    public void LoadLocalBoardData() => SaveCheats.ReplacePlayerSave(SaveCheats.ReadTestPlayerSave());

    [Option(BoardGroup)]
    public void LoadVeskBoardData() => SaveCheats.ReplacePlayerSave(SaveCheats.ReadRemotePlayerSave());

    [Option(BoardGroup)]
    public void ClearBoard() => BoardCheats.ClearBoard();

    [Option(BoardGroup)]
    public void ClearBoardWithoutSpawners() => BoardCheats.ClearBoard(spawners: false);

    [Option(BoardGroup)]
    public void ClearSelectedItem() => BoardCheats.ClearSelectedItem();

    [Option(RewardsAreaGroup)]
    public void ResetRewardsArea() => PlayerCheats.ResetRewardsArea();

    [Option(RewardsAreaGroup)]
    public void SpawnAllItems() => BoardCheats.SpawnAllItems();

    [Option(RewardsAreaGroup)]
    public void SpawnAllSpawners() => BoardCheats.SpawnAllSpawners();

    [Option(RewardsAreaGroup)]
    public void SpawnAllChest() => BoardCheats.SpawnAllChest();

    [Option(RewardsAreaGroup)]
    public void SpawnSet()
    {
        if (ItemSet < 1)
            throw new CheatRefusedException("item level or set is invalid");
        BoardCheats.SpawnSet(ItemSet, SpawnItemCount);
    }

    [Option(RewardsAreaGroup)]
    public void SpawnBubbleItem()
    {
        if (ItemLevel < 1 || ItemSet < 1)
            throw new CheatRefusedException("bubble item level or set is invalid");
        Repeat(SpawnItemCount, () => BoardCheats.SpawnBubbleItem(ItemSet, ItemLevel));
    }

    [Option(RewardsAreaGroup)]
    public void SpawnItem()
    {
        if (ItemLevel < 1 || ItemSet < 1)
            throw new CheatRefusedException("item level or set is invalid");
        Repeat(SpawnItemCount, () => BoardCheats.SpawnExactItem(new ItemInfo(ItemSet, ItemLevel).ToSavedItemInfo()));
    }

    [Option("18 - BubbleLogic")]
    public void SpawnBubbleItemWithLogic() => BoardCheats.SpawnBubbleForTask();

    [Option("61 - Inventory")]
    public void ResetInventory() => BoardCheats.EmptyBag();
}
