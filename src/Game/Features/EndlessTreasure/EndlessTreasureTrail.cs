namespace RibbonRoom;

/// <summary>
/// One of the two layouts of the trail: three single steps, and then blocks that start with a paid step. The last block repeats forever.
/// </summary>
public sealed record EndlessTreasureTrail(IReadOnlyList<RewardBundleData> Steps, int StepsPerBlock)
{
    public const string FreeStepProductId = "FREE";

    private const int StepCountBeforeFirstBlock = 3,
        StepsPerBlockInStandardTrail = 3,
        StepsPerBlockInFashionTrail = 6;

    /// <param name="savedSteps">The saved steps, if the player has already started the trail.</param>
    public static EndlessTreasureTrail CreateStandardTrail(EndlessTreasureConfig config, List<RewardBundleData>? savedSteps = null) =>
        Create(savedSteps ?? config.EndlessOfferDataList, StepsPerBlockInStandardTrail);

    /// <inheritdoc cref="CreateStandardTrail"/>
    public static EndlessTreasureTrail CreateFashionTrail(EndlessTreasureConfig config, List<RewardBundleData>? savedSteps = null) =>
        Create(savedSteps ?? config.FashionOfferDataList, StepsPerBlockInFashionTrail);

    /// <summary>True if the trail does not repeat, because all steps that would repeat are free.</summary>
    public bool EndsAfterLastStep(bool repeatsWholeTrail)
    {
        var stepsToRepeat = repeatsWholeTrail ? Steps : Steps.TakeLast(StepsPerBlock);
        return stepsToRepeat.All(step => step.ProductId == FreeStepProductId);
    }

    /// <summary>Returns the steps with their packages. The next paid step sells the package that follows the last bought one.</summary>
    /// <param name="packageIds">The packages of the trail, the most expensive last.</param>
    /// <param name="boughtPackageIds">All purchases, the latest last.</param>
    public List<RewardBundleData> GetStepsOfferedToPlayer(
        int currentStepIndex,
        IReadOnlyList<int> packageIds,
        IEnumerable<int> boughtPackageIds
    )
    {
        int lastBoughtPackageId = FindLastBoughtPackageId(packageIds, boughtPackageIds);
        int lastBoughtStepIndex = FindStepIndexOfPackage(lastBoughtPackageId);
        bool hasBoughtStep = lastBoughtPackageId != 0 && lastBoughtStepIndex >= 0;
        if (!hasBoughtStep)
            return [.. Steps];

        int paidStepIndexOfCurrentBlock = GetBlockStartIndex(currentStepIndex);
        List<RewardBundleData> trail = [.. Steps.Take(paidStepIndexOfCurrentBlock)];
        bool isPastPaidStepOfCurrentBlock = currentStepIndex > paidStepIndexOfCurrentBlock;
        if (isPastPaidStepOfCurrentBlock)
        {
            var lastBoughtBlock = Steps.Skip(lastBoughtStepIndex).Take(StepsPerBlock);
            trail.AddRange(lastBoughtBlock);
        }
        trail.AddRange(GetStepsAfterLastBoughtPackage(packageIds, lastBoughtPackageId));
        var lastBlock = Steps.TakeLast(StepsPerBlock);
        while (trail.Count < Steps.Count)
            trail.AddRange(lastBlock);
        return trail;
    }

    private int GetBlockStartIndex(int stepIndex)
    {
        bool isBeforeFirstBlock = stepIndex < StepCountBeforeFirstBlock;
        return isBeforeFirstBlock ? StepCountBeforeFirstBlock : stepIndex - GetStepIndexInBlock(stepIndex);
    }

    private IEnumerable<RewardBundleData> GetStepsAfterLastBoughtPackage(IReadOnlyList<int> packageIds, int lastBoughtPackageId)
    {
        var dearerPackages = packageIds.SkipWhile(id => id != lastBoughtPackageId).Skip(1);
        int nextPaidStepIndex = dearerPackages.Select(FindStepIndexOfPackage).FirstOrDefault(stepIndex => stepIndex >= 0, -1);
        return nextPaidStepIndex < 0 ? [] : Steps.Skip(nextPaidStepIndex);
    }

    /// <summary>Returns the index of the next step. After the most expensive package, the last block repeats.</summary>
    public int GetNextStepIndex(
        int currentStepIndex,
        IReadOnlyList<int> packageIds,
        IEnumerable<int> boughtPackageIds,
        bool repeatsWholeTrail
    )
    {
        int nextIndex = currentStepIndex + 1;
        if (EndsAfterLastStep(repeatsWholeTrail))
            return nextIndex;
        if (repeatsWholeTrail)
            return nextIndex % Steps.Count;
        bool isNextStepInBlock = nextIndex >= StepCountBeforeFirstBlock;
        bool mustRepeatLastBlock = isNextStepInBlock && FindLastBoughtPackageId(packageIds, boughtPackageIds) == packageIds[^1];
        if (!mustRepeatLastBlock)
            return nextIndex;
        int lastBlockStart = Steps.Count - StepsPerBlock;
        return lastBlockStart + GetStepIndexInBlock(nextIndex);
    }

    /// <summary>Returns the step at an index, which may be beyond the end of the list.</summary>
    public RewardBundleData GetStepAt(IReadOnlyList<RewardBundleData> offeredSteps, int stepIndex, bool repeatsWholeTrail)
    {
        while (stepIndex >= offeredSteps.Count)
            stepIndex -= repeatsWholeTrail ? offeredSteps.Count : StepsPerBlock;
        return offeredSteps[stepIndex];
    }

    private static EndlessTreasureTrail Create(List<RewardBundleData>? steps, int stepsPerBlock) =>
        new(steps ?? [], Math.Min(stepsPerBlock, steps?.Count ?? 0));

    private static int FindLastBoughtPackageId(IReadOnlyList<int> packageIds, IEnumerable<int> boughtPackageIds) =>
        boughtPackageIds.LastOrDefault(packageIds.Contains);

    private int GetStepIndexInBlock(int index) => (index - StepCountBeforeFirstBlock) % StepsPerBlock;

    private int FindStepIndexOfPackage(int packageId)
    {
        for (int index = 0; index < Steps.Count; index++)
            if (Steps[index].ProductId == $"{packageId}")
                return index;
        return -1;
    }
}
