namespace RibbonRoom;

/// <summary>The balance feature, which names the player's group, and the game-wide way to the balance in force.</summary>
public class BalanceConfig
{
    private const int UnknownGroup = 26;

    public bool IsDefault;
    public string? Group;

    /// <summary>Gathered from the features of its parts by <see cref="BalanceHandler"/>, never delivered with this record.</summary>
    [JsonIgnore]
    public BalanceValues BalanceValues = null!;

    /// <summary>The balance in force; the built-in one until the features are activated.</summary>
    public static BalanceValues GetActiveBalanceValues() => GetActiveBalanceConfig().BalanceValues;

    public static BalanceConfig GetActiveBalanceConfig() => BalanceHandler.ActiveBalanceConfig ?? BalanceHandler.BuiltInBalanceConfig;

    public static int GetBalanceGroup() => GetBalanceGroup(GetActiveBalanceConfig().Group);

    /// <summary>"A" is 0 and "Z" is 25.</summary>
    public static int GetBalanceGroup(string? group) => group is [>= 'A' and <= 'Z'] ? group[0] - 'A' : UnknownGroup;

    /// <summary>From which player level and task an item may appear in a bubble; (-1, -1) when it never does.</summary>
    public static (int MinLevelForBubble, int MinTaskForBubble) GetBubbleRequirements(
        int setId,
        int level,
        out BalanceBubbleConfigModel.BalanceBubbleItemModel bubbleItem
    )
    {
        var balance = GetActiveBalanceValues();
        var itemSets = balance.BalanceItemSetConfig.BalanceSetList;
        var bubbleGroups = balance.BalanceBubbleConfig.BubbleGroupList;
        var itemSet = itemSets.Find(set => set.SetID == ItemChainManager.GetSetIDFromArchivedID(setId))
            ?? itemSets.Find(set => set.SetID == ItemChainManager.GetDefaultSetIDFromArchivedID(setId));
        var bubbleGroup = bubbleGroups.Find(group => group.GroupID == itemSet?.BubbleGroupId);
        var configuredItem = bubbleGroup?.BubbleItemList.Find(item => item.Level == level);
        bubbleItem = configuredItem ?? bubbleGroups.FirstOrDefault()?.BubbleItemList.FirstOrDefault() ?? new();
        return configuredItem is null ? (-1, -1) : (itemSet!.MinLevelForBubble, itemSet.MinTaskForBubble);
    }

    /// <summary>The form in which the two large tables are delivered.</summary>
    public class CompressedConfig
    {
        public bool ApplyRollout;

        /// <summary>Base64 of the deflated JSON; empty for the table built into the game.</summary>
        public string CompressedString = "";
    }
}
