namespace RibbonRoom;

/// <summary>
/// The conditions for a new task: its price in gems, the tasks that it must not repeat, and the items that it can require.
/// </summary>
/// <param name="Reason">Why the task is generated. It is saved in the task.</param>
/// <param name="JustCompletedTask">
/// The task that was completed just now. Its items are still on the board, and the new task must not require the same ones.
/// </param>
internal sealed record TaskGenerationRequest(
    float MinGemPrice,
    float MaxGemPrice,
    float PriceRangeWideningPerStep,
    string Reason,
    List<CustomerTask> ActiveTasks,
    CustomerTask? JustCompletedTask
)
{
    /// <summary>The item sets that only intro tasks can require now.</summary>
    public List<int> ItemSetIdsBeingIntroduced { get; init; } = [];

    public int EnergyMultiplier { get; } = CurrentGame.EnergyMultiplier.Entity?.Multiplier ?? 1;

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
