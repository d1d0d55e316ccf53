namespace RibbonRoom;

/// <summary>
/// The conditions for a new task: its price in gems, the tasks that it must not repeat, and the items that it can require.
/// </summary>
internal sealed record TaskGenerationRequest(
    float MinGemPrice,
    float MaxGemPrice,
    float PriceRangeWideningPerStep,
    List<CustomerTask> ActiveTasks,
    CustomerTask? JustCompletedTask,
    int EnergyMultiplier
)
{
    /// <summary>The highest item level that the player can make, for each item set.</summary>
    public OrderedDictionary<int, int> MaxLevelsByItemSetId { get; set; } = [];

    /// <summary>The player's items that no open task needs.</summary>
    public List<ItemInfo> UnneededOwnedItems { get; set; } = [];

    public (float Min, float Max) GetWidenedGemPriceRange(int wideningStep) =>
        (
            Math.Max(0, MinGemPrice * (float)Math.Pow(1 - PriceRangeWideningPerStep, wideningStep)),
            MaxGemPrice * (float)Math.Pow(1 + PriceRangeWideningPerStep, wideningStep)
        );
}
