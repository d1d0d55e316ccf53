namespace RibbonRoom;

/// <summary>An item and one of its prices.</summary>
public readonly record struct ItemGemPrice(int SetId, int Level, float GemPrice);

/// <summary>What one generation was asked for, what it weighed and what it chose.</summary>
public class TaskGenerationRecord
{
    public string GenerationReason = "";
    public string TaskSource = "";
    public float TargetGemMin;
    public float TargetGemMax;
    public int CustomGemTarget;
    public int CurrentEnergyMultiplier;

    /// <summary>The task content control value, "TCV": the share by which each step widens the range.</summary>
    public float RangeWideningShare;

    /// <summary>The task's price lies outside the range that was asked for.</summary>
    public bool IsPriceOutsideTargetRange;
    public int RangeWideningSteps;
    public float FinalGemMin;
    public float FinalGemMax;

    /// <summary>Why a pick of sets had nothing inside the range; null if that never happened.</summary>
    public string? NoCandidateReason;
    public List<int> AvailableItemSetIds = [];
    public List<int> SelectedItemSetIds = [];
    public List<int> ItemCountBag = [];
    public List<int> ItemSetBag = [];
    public int ItemCountBagLevelBucket;
    public List<ItemGemPrice> FullGemPrices = [];
    public List<ItemGemPrice> RemainingGemPrices = [];
    public List<ItemGemPrice> HeldItems = [];
    public List<TaskCombination> Candidates = [];

    /// <summary>Combinations of the last pick that were too cheap, too dear or asked for already.</summary>
    public List<TaskCombination> RejectedCandidates = [];

    /// <summary>The task's price is not within the range that was allowed in the end.</summary>
    public bool IsPriceOutsideFinalRange;

    /// <summary>The task counts on an item that another open task wants as well.</summary>
    public bool UsesItemsNeededByOtherTasks;

    /// <summary>Null for a generation that failed or fell back on its last resort.</summary>
    public BoardTaskItem? FinalTask;
}
