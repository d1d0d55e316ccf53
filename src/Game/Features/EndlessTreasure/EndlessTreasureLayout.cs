namespace RibbonRoom;

/// <summary>
/// One of the two ways the trail is laid: steps in blocks, the last of which repeats for ever. Three steps open it; each block begins
/// with its paid step.
/// </summary>
public sealed record EndlessTreasureLayout(IReadOnlyList<EndlessTreasureOfferData> Steps, int BlockSize)
{
    public const string FreePackageID = "FREE";

    private const int OpeningStepCount = 3,
        StandardBlockSize = 3,
        FashionBlockSize = 6;

    /// <param name="begun">The steps of a trail on which the player is already.</param>
    public static EndlessTreasureLayout CreateStandard(EndlessTreasureConfig config, List<EndlessTreasureOfferData>? begun = null) =>
        Create(begun ?? config.EndlessOfferDataList, StandardBlockSize);

    /// <inheritdoc cref="CreateStandard"/>
    public static EndlessTreasureLayout CreateFashion(EndlessTreasureConfig config, List<EndlessTreasureOfferData>? begun = null) =>
        Create(begun ?? config.FashionOfferDataList, FashionBlockSize);

    /// <summary>Nothing on the part that would repeat has a price. Such a trail ends with its last step.</summary>
    public bool AreRepeatedStepsFree(bool startsOver) =>
        (startsOver ? Steps : Steps.TakeLast(BlockSize)).All(step => step.ProductId == FreePackageID);

    /// <summary>The steps as the player meets them: after what she once bought, the paid ones go on where they had stopped.</summary>
    /// <param name="packages">The trail's packages, the dearest last.</param>
    /// <param name="history">All purchases, the latest last.</param>
    public List<EndlessTreasureOfferData> GetStepsForPlayer(int index, IReadOnlyList<int> packages, IEnumerable<int> history)
    {
        int lastBought = FindLastBoughtPackage(packages, history);
        int lastBoughtIndex = FindPackageIndex(lastBought);
        if (lastBought == 0 || lastBoughtIndex < 0)
            return [.. Steps];
        int passedCount = index < OpeningStepCount ? OpeningStepCount : index - GetIndexInBlock(index);
        List<EndlessTreasureOfferData> trail = [.. Steps.Take(passedCount)];
        bool isInsideBlock = passedCount < index;
        if (isInsideBlock)
            trail.AddRange(Steps.Skip(lastBoughtIndex).Take(BlockSize));
        var dearerPackages = packages.SkipWhile(id => id != lastBought).Skip(1);
        int nextPackageIndex = dearerPackages.Select(FindPackageIndex).FirstOrDefault(stepIndex => stepIndex >= 0, -1);
        if (nextPackageIndex >= 0)
            trail.AddRange(Steps.Skip(nextPackageIndex));
        while (trail.Count < Steps.Count)
            trail.AddRange(Steps.TakeLast(BlockSize));
        return trail;
    }

    /// <summary>The step after this one. With the dearest package bought, the player walks round in the last block.</summary>
    public int GetNextIndex(int index, IReadOnlyList<int> packages, IEnumerable<int> history, bool startsOver)
    {
        index++;
        if (AreRepeatedStepsFree(startsOver))
            return index;
        if (startsOver)
            return index % Steps.Count;
        bool hasBoughtDearest = index >= OpeningStepCount && FindLastBoughtPackage(packages, history) == packages[^1];
        return hasBoughtDearest ? Steps.Count - BlockSize + GetIndexInBlock(index) : index;
    }

    /// <summary>What stands at a place that may lie beyond the end.</summary>
    public EndlessTreasureOfferData GetStepAt(IReadOnlyList<EndlessTreasureOfferData> trail, int place, bool startsOver)
    {
        while (place >= trail.Count)
            place -= startsOver ? trail.Count : BlockSize;
        return trail[place];
    }

    private static EndlessTreasureLayout Create(List<EndlessTreasureOfferData>? steps, int block) =>
        new(steps ?? [], Math.Min(block, steps?.Count ?? 0));

    private static int FindLastBoughtPackage(IReadOnlyList<int> packages, IEnumerable<int> history) =>
        history.LastOrDefault(packages.Contains);

    private int GetIndexInBlock(int index) => (index - OpeningStepCount) % BlockSize;

    private int FindPackageIndex(int package)
    {
        for (int index = 0; index < Steps.Count; index++)
            if (Steps[index].ProductId == $"{package}")
                return index;
        return -1;
    }
}
