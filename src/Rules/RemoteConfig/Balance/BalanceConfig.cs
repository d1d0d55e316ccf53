namespace RibbonRoom;

/// <summary>The config that assigns the player to a group of players with the same balance values.</summary>
public class BalanceConfig
{
    private const int UnknownBalanceTestGroupNumber = 26;

    public bool IsDefault;
    public string? Group;

    /// <summary>
    /// The balance values that apply to the player. <see cref="BalanceLoader"/> reads them from the individual balance configs.
    /// </summary>
    [JsonIgnore]
    public BalanceValues BalanceValues = null!;

    /// <summary>Returns the active balance values. Before the remote features are activated, these are the built-in values.</summary>
    public static BalanceValues GetActiveBalanceValues() => GetActiveBalanceConfig().BalanceValues;

    public static BalanceConfig GetActiveBalanceConfig() => BalanceLoader.ActiveBalanceConfig ?? BalanceLoader.BuiltInBalanceConfig;

    public static int GetBalanceTestGroupNumber() => GetBalanceTestGroupNumber(GetActiveBalanceConfig().Group);

    /// <summary>Returns the number of a group: 0 for "A" to 25 for "Z".</summary>
    public static int GetBalanceTestGroupNumber(string? group) =>
        group is [>= 'A' and <= 'Z'] ? group[0] - 'A' : UnknownBalanceTestGroupNumber;

    /// <summary>
    /// Returns the minimum levels at which a merge can create a bubble for a task: the level of the merged item, and the level of the item
    /// that the task requires. Returns (-1, -1) if the item never appears in a bubble.
    /// </summary>
    public static (int MinMergedLevel, int MinGoalLevel) GetMinItemLevelsForBubbleAfterMerge(
        int itemSetId,
        int itemLevel,
        out BubblesConfig.BubbleItemConfig bubbleConfig
    )
    {
        var balance = GetActiveBalanceValues();
        var itemSets = balance.ItemSetsConfigOfShownBoard.BalanceSetList;
        var bubbleGroups = balance.BubblesConfigOfShownBoard.BubbleGroupList;
        var itemSet = itemSets.Find(set => set.SetID == ItemChainManager.GetSetIdBeforeArchiving(itemSetId))
            ?? itemSets.Find(set => set.SetID == ItemChainManager.GetSetIdInFirstChainVersion(itemSetId));
        var bubbleGroup = bubbleGroups.Find(group => group.GroupID == itemSet?.BubbleGroupId);
        var configOfItem = bubbleGroup?.BubbleItemList.Find(item => item.Level == itemLevel);
        if (itemSet is null || configOfItem is null)
        {
            var fallbackConfig = bubbleGroups.FirstOrDefault()?.BubbleItemList.FirstOrDefault() ?? new();
            bubbleConfig = fallbackConfig;
            const int never = -1;
            return (never, never);
        }
        bubbleConfig = configOfItem;
        return (itemSet.MinLevelForBubble, itemSet.MinTaskForBubble);
    }

    /// <summary>A table that the config service delivers in compressed form, because it is very large.</summary>
    public class CompressedConfig
    {
        public bool ApplyRollout;

        /// <summary>The deflated JSON in Base64. Empty to use the built-in table.</summary>
        public string CompressedString = "";
    }
}
