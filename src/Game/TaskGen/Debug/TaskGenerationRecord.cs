namespace RibbonRoom;

/// <summary>An item and its price in gems.</summary>
public readonly record struct ItemGemPrice(int SetId, int Level, float GemPrice);

/// <summary>Describes how one task was generated, for testers: the request, the candidates and the result.</summary>
public class TaskGenerationRecord
{
    public string GenerationReason = "";
    public string TaskSource = "";
    public float MinTargetGemPrice;
    public float MaxTargetGemPrice;
    public int CustomGemPriceTarget;
    public int CurrentEnergyMultiplier;

    /// <summary>
    /// If no suitable task is found, the allowed price range is widened step by step. This is the fraction by which it grows in each step.
    /// The task debugger shows it as "TCV" (task content control value).
    /// </summary>
    public float PriceRangeWideningPerStep;

    /// <summary>True if the task's price is outside the price range that was requested originally.</summary>
    public bool IsPriceOutsideTargetRange;
    public int PriceRangeWideningSteps;
    public float MinWidenedGemPrice;
    public float MaxWidenedGemPrice;

    /// <summary>Why one of the attempts found no combination of items in the price range. Null if every attempt found one.</summary>
    public string? NoCombinationReason;
    public List<int> AvailableItemSetIds = [];
    public List<int> SelectedItemSetIds = [];
    public List<int> ItemCountBag = [];
    public List<int> ItemSetBag = [];
    public int ConfigLevelOfItemCountBag;
    public List<ItemGemPrice> FullGemPrices = [];
    public List<ItemGemPrice> RemainingGemPrices = [];
    public List<ItemGemPrice> OwnedItems = [];
    public List<TaskItemCombination> CandidateCombinations = [];

    /// <summary>
    /// The combinations that the last attempt rejected, because they were too cheap, too expensive, or equal to another task.
    /// </summary>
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
