namespace RibbonRoom;

/// <summary>An item and one of its prices.</summary>
public readonly record struct ItemGemInfo(int SetId, int Level, float GemValue);

/// <summary>What one generation was asked for, what it weighed and what it chose.</summary>
public class TaskGenerationRecord
{
    public string TriggerType = "";
    public string TaskSource = "";
    public float TargetGemMin;
    public float TargetGemMax;
    public int CustomGemListTarget;
    public int CurrentEnergyMultiplier;

    /// <summary>The task content control value, "TCV": the share by which each step widens the range.</summary>
    public float ControlValue;

    /// <summary>The task's price lies outside the range that was asked for.</summary>
    public bool TcvWasApplied;
    public int TcvIterationsUsed;
    public float FinalGemMin;
    public float FinalGemMax;

    /// <summary>Why a pick of sets had nothing inside the range; null if that never happened.</summary>
    public string? RangeMissReason;
    public List<int> AvailableItemSets = [];
    public List<int> SelectedSets = [];
    public List<int> ItemCountBagState = [];
    public List<int> ItemSetBagState = [];
    public int ItemCountBagLevelBucket;
    public List<ItemGemInfo> NominalGemValues = [];
    public List<ItemGemInfo> RealGemValues = [];
    public List<ItemGemInfo> ActualItemsUsed = [];
    public List<TaskCombination> Candidates = [];

    /// <summary>Combinations of the last pick that were too cheap, too dear or asked for already.</summary>
    public List<TaskCombination> RefusedCandidates = [];

    /// <summary>The task's price is not within the range that was allowed in the end.</summary>
    public bool RealGemIndexConflictDetected;

    /// <summary>The task counts on an item that another open task wants as well.</summary>
    public bool PotentialRemainedItemConflict;

    /// <summary>Null for a generation that failed or fell back on its last resort.</summary>
    public BoardTaskItem? FinalTask;
}
