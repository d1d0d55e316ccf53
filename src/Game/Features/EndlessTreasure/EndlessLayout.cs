namespace RibbonRoom;

/// <summary>
/// One of the two ways the trail is laid: steps in blocks, the last of which repeats for ever. Three steps open it; each block begins
/// with its paid step.
/// </summary>
public sealed record EndlessLayout(IReadOnlyList<EndlessTreasureOfferData> Steps, int Block)
{
    public const string FreePackageID = "FREE";

    private const int Opening = 3,
        StandardBlock = 3,
        FashionBlock = 6;

    /// <param name="begun">The steps of a trail on which the player is already.</param>
    public static EndlessLayout Standard(BalanceEndlessConfigModel config, List<EndlessTreasureOfferData>? begun = null) =>
        Lay(begun ?? config.EndlessOfferDataList, StandardBlock);

    /// <inheritdoc cref="Standard"/>
    public static EndlessLayout Fashion(BalanceEndlessConfigModel config, List<EndlessTreasureOfferData>? begun = null) =>
        Lay(begun ?? config.FashionOfferDataList, FashionBlock);

    /// <summary>Nothing on the part that would repeat has a price. Such a trail ends with its last step.</summary>
    public bool IsFreeForEver(bool startsOver) => (startsOver ? Steps : Steps.TakeLast(Block)).All(step => step.ProductId == FreePackageID);

    /// <summary>The steps as the player meets them: after what she once bought, the paid ones go on where they had stopped.</summary>
    /// <param name="packages">The trail's packages, the dearest last.</param>
    /// <param name="history">All purchases, the latest last.</param>
    public List<EndlessTreasureOfferData> GetEndlessOfferDataList(int index, IReadOnlyList<int> packages, IEnumerable<int> history)
    {
        int last = LastBought(packages, history),
            top = packages.LastOrDefault(id => PlaceOf(id) >= 0);
        if (last == 0 || PlaceOf(last) < 0)
            return [.. Steps];

        int passed = index < Opening ? Opening : index - IntoBlock(index);
        List<EndlessTreasureOfferData> trail = [.. Steps.Take(passed)];
        if (passed < index)
            trail.AddRange(Steps.Skip(PlaceOf(last)).Take(Block));
        if (last != top)
            trail.AddRange(Steps.Skip(PlaceOf(packages.SkipWhile(id => id != last).Skip(1).First(id => PlaceOf(id) >= 0))));
        while (trail.Count < Steps.Count)
            trail.AddRange(Steps.TakeLast(Block));
        return trail;
    }

    /// <summary>The step after this one. With the dearest package bought, the player walks round in the last block.</summary>
    public int Advance(int index, IReadOnlyList<int> packages, IEnumerable<int> history, bool startsOver)
    {
        index++;
        if (IsFreeForEver(startsOver))
            return index;
        if (startsOver)
            return index % Steps.Count;
        return index >= Opening && LastBought(packages, history) == packages[^1] ? Steps.Count - Block + IntoBlock(index) : index;
    }

    /// <summary>What stands at a place that may lie beyond the end.</summary>
    public EndlessTreasureOfferData StepAt(IReadOnlyList<EndlessTreasureOfferData> trail, int place, bool startsOver)
    {
        while (place >= trail.Count)
            place -= startsOver ? trail.Count : Block;
        return trail[place];
    }

    private static EndlessLayout Lay(List<EndlessTreasureOfferData>? steps, int block) =>
        new(steps ?? [], Math.Min(block, steps?.Count ?? 0));

    private static int LastBought(IReadOnlyList<int> packages, IEnumerable<int> history) => history.LastOrDefault(packages.Contains);

    private int IntoBlock(int index) => (index - Opening) % Block;

    private int PlaceOf(int package) => Steps.Index().FirstOrDefault(step => step.Item.ProductId == $"{package}", (-1, null!)).Index;
}
