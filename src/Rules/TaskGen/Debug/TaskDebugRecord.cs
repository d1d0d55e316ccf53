namespace RibbonRoom;

/// <summary>An item and its price in gems.</summary>
public readonly record struct ItemGemPrice(int ItemSetId, int Level, float GemPrice);

/// <summary>Describes how one task was generated, for testers: the request, the candidates and the result.</summary>
public class TaskDebugRecord
{
    public string GenerationReason = "";
    public string TaskSourceForAnalytics = "";
    public float RequestedMinGemPrice;
    public float RequestedMaxGemPrice;
    public int ConfiguredGemPriceOfTask;
    public int CurrentEnergyMultiplier;

    /// <summary>
    /// The fraction by which the price range grows in each step if no suitable task is found. The task debugger shows it as "TCV" (task
    /// content control value).
    /// </summary>
    public float PriceRangeWideningPerStep;

    public bool WasPriceRangeWideningNeeded;
    public int PriceRangeWideningStepCount;
    public float MinGemPriceOfWidenedRange;
    public float MaxGemPriceOfWidenedRange;

    /// <summary>Why one of the attempts found no combination of items in the price range. Null if every attempt found one.</summary>
    public string? ReasonForNoItemCombination;
    public List<int> AvailableItemSetIds = [];
    public List<int> SelectedItemSetIds = [];
    public List<int> ItemCountsLeftInShuffleBag = [];
    public List<int> ItemSetIdsLeftInShuffleBag = [];
    public int ItemCountConfigLevel;
    public List<ItemGemPrice> GemPricesIgnoringOwnedItems = [];
    public List<ItemGemPrice> GemPricesReducedByOwnedItems = [];
    public List<ItemGemPrice> OwnedItemGemPrices = [];
    public List<TaskItemCombination> CandidateCombinations = [];

    /// <summary>The combinations that the last attempt rejected.</summary>
    public List<TaskItemCombination> RejectedCombinations = [];

    /// <summary>True if the task's price is even outside the widened price range.</summary>
    public bool IsPriceOutsideWidenedRange;

    /// <summary>
    /// True if the price was reduced because the player already has a required item, although another open task needs this item too.
    /// </summary>
    public bool UsesItemsNeededByOtherTasks;

    /// <summary>The generated task. Null if the generation failed or used the fallback.</summary>
    public CustomerTask? GeneratedTask;
}
