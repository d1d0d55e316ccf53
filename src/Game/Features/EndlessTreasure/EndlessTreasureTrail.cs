namespace RibbonRoom;

/// <summary>
/// One of the two layouts of the trail: three single steps, and then blocks that start with a paid step. The last block repeats forever.
/// </summary>
public sealed record EndlessTreasureTrail(IReadOnlyList<RewardBundleData> Steps, int StepsPerRepeatedBlock)
{
    public const string FreePackageID = "FREE";

    private const int StepCountBeforeRepeatedBlocks = 3,
        StepsPerStandardBlock = 3,
        StepsPerFashionBlock = 6;

    /// <param name="begun">The saved steps, if the player has already started the trail.</param>
    public static EndlessTreasureTrail CreateStandard(EndlessTreasureConfig config, List<RewardBundleData>? begun = null) =>
        Create(begun ?? config.EndlessOfferDataList, StepsPerStandardBlock);

    /// <inheritdoc cref="CreateStandard"/>
    public static EndlessTreasureTrail CreateFashion(EndlessTreasureConfig config, List<RewardBundleData>? begun = null) =>
        Create(begun ?? config.FashionOfferDataList, StepsPerFashionBlock);

    /// <summary>True if all steps that would repeat are free. Such a trail ends with its last step.</summary>
    public bool AreRepeatedStepsFree(bool startsOver) =>
        (startsOver ? Steps : Steps.TakeLast(StepsPerRepeatedBlock)).All(step => step.ProductId == FreePackageID);

    /// <summary>Returns the steps with their packages. The next paid step sells the package that follows the last bought one.</summary>
    /// <param name="packages">The packages of the trail, the most expensive last.</param>
    /// <param name="history">All purchases, the latest last.</param>
    public List<RewardBundleData> GetStepsOfferedToPlayer(int index, IReadOnlyList<int> packages, IEnumerable<int> history)
    {
        int boughtPackageId = FindLastBoughtPackageId(packages, history);
        int boughtStepIndex = FindStepIndexOfPackage(boughtPackageId);
        bool hasBoughtStep = boughtPackageId != 0 && boughtStepIndex >= 0;
        if (!hasBoughtStep)
            return [.. Steps];

        int currentBlockStart = GetStartOfCurrentOrFirstBlock(index);
        List<RewardBundleData> trail = [.. Steps.Take(currentBlockStart)];
        bool isInsideBoughtBlock = index > currentBlockStart;
        if (isInsideBoughtBlock)
        {
            var boughtBlock = Steps.Skip(boughtStepIndex).Take(StepsPerRepeatedBlock);
            trail.AddRange(boughtBlock);
        }
        trail.AddRange(GetStepsAfterLastBoughtPackage(packages, boughtPackageId));
        var lastBlock = Steps.TakeLast(StepsPerRepeatedBlock);
        while (trail.Count < Steps.Count)
            trail.AddRange(lastBlock);
        return trail;
    }

    private int GetStartOfCurrentOrFirstBlock(int stepIndex)
    {
        bool isBeforeFirstBlock = stepIndex < StepCountBeforeRepeatedBlocks;
        return isBeforeFirstBlock ? StepCountBeforeRepeatedBlocks : stepIndex - GetStepIndexInBlock(stepIndex);
    }

    private IEnumerable<RewardBundleData> GetStepsAfterLastBoughtPackage(IReadOnlyList<int> packages, int lastBought)
    {
        var dearerPackages = packages.SkipWhile(id => id != lastBought).Skip(1);
        int nextPackageIndex = dearerPackages.Select(FindStepIndexOfPackage).FirstOrDefault(stepIndex => stepIndex >= 0, -1);
        return nextPackageIndex < 0 ? [] : Steps.Skip(nextPackageIndex);
    }

    /// <summary>Returns the index of the next step. After the most expensive package, the last block repeats.</summary>
    public int GetNextStepIndex(int index, IReadOnlyList<int> packages, IEnumerable<int> history, bool startsOver)
    {
        int nextIndex = index + 1;
        if (AreRepeatedStepsFree(startsOver))
            return nextIndex;
        if (startsOver)
            return nextIndex % Steps.Count;
        bool isNextStepInBlock = nextIndex >= StepCountBeforeRepeatedBlocks;
        bool mustRepeatLastBlock = isNextStepInBlock && FindLastBoughtPackageId(packages, history) == packages[^1];
        if (!mustRepeatLastBlock)
            return nextIndex;
        int lastBlockStart = Steps.Count - StepsPerRepeatedBlock;
        return lastBlockStart + GetStepIndexInBlock(nextIndex);
    }

    /// <summary>Returns the step at an index, which may be beyond the end of the list.</summary>
    public RewardBundleData GetStepAt(IReadOnlyList<RewardBundleData> trail, int place, bool startsOver)
    {
        while (place >= trail.Count)
            place -= startsOver ? trail.Count : StepsPerRepeatedBlock;
        return trail[place];
    }

    private static EndlessTreasureTrail Create(List<RewardBundleData>? steps, int block) =>
        new(steps ?? [], Math.Min(block, steps?.Count ?? 0));

    private static int FindLastBoughtPackageId(IReadOnlyList<int> packages, IEnumerable<int> history) =>
        history.LastOrDefault(packages.Contains);

    private int GetStepIndexInBlock(int index) => (index - StepCountBeforeRepeatedBlocks) % StepsPerRepeatedBlock;

    private int FindStepIndexOfPackage(int package)
    {
        for (int index = 0; index < Steps.Count; index++)
            if (Steps[index].ProductId == $"{package}")
                return index;
        return -1;
    }
}
