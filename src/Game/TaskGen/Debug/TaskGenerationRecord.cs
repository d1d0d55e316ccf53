namespace RibbonRoom;

/// <summary>An item and its price in gems.</summary>
public readonly record struct ItemGemPrice(int SetId, int Level, float GemPrice);

/// <summary>Describes how one task was generated, for testers: the request, the candidates and the result.</summary>
public class TaskGenerationRecord
{
    public string GenerationReason = "";
    public string ReportedTaskSource = "";
    public float MinTargetGemPrice;
    public float MaxTargetGemPrice;
    public int TargetGemPriceFromCustomList;
    public int CurrentEnergyMultiplier;

    /// <summary>
    /// The fraction by which the price range grows in each step if no suitable task is found. The task debugger shows it as "TCV" (task
    /// content control value).
    /// </summary>
    public float PriceRangeWideningPerStep;

    public bool WasPriceRangeWideningNeeded;
    public int PriceRangeWideningStepCount;
    public float MinGemPriceAfterWidening;
    public float MaxGemPriceAfterWidening;

    /// <summary>Why one of the attempts found no combination of items in the price range. Null if every attempt found one.</summary>
    public string? ReasonForNoItemCombination;
    public List<int> AvailableItemSetIds = [];
    public List<int> SelectedItemSetIds = [];
    public List<int> ItemCountsLeftInRandomBag = [];
    public List<int> ItemSetIdsLeftInRandomBag = [];
    public int PlayerLevelOfItemCountBag;
    public List<ItemGemPrice> FullGemPrices = [];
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
