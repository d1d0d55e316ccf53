namespace RibbonRoom;

// What the board asks the active step.
public abstract partial class TutorialStepBase
{
    /// <summary>True if a dragged item always returns to its cell, because the player should tap an item.</summary>
    public bool MustReturnToOwnCell { get; init; }

    /// <summary>False if the player can only drop items that merge or charge a machine.</summary>
    public virtual bool CanDropWithoutMerge => true;

    /// <summary>False if the player should merge the items that could also charge a machine.</summary>
    public bool CanChargeMachines { get; init; } = true;

    /// <summary>False if a spawner that gives the tutorial's items must stay on its cell.</summary>
    public virtual bool CanSwapWithTutorialSpawner => true;

    /// <summary>False if a dragged item returns to its cell instead of being sold.</summary>
    public virtual bool CanSellItems => true;

    /// <summary>False if a dragged item returns to its cell instead of being stored in the inventory.</summary>
    public bool CanStoreItems { get; init; } = true;

    /// <summary>
    /// The number of the items listed for the tutorial after which a spawner stops until the step ends. It includes the items that the
    /// spawner gave in earlier steps.
    /// </summary>
    public virtual int MaxTutorialItemCount => int.MaxValue;

    /// <summary>True if a tap on a spawner costs no energy.</summary>
    public bool HasFreeSpawns { get; init; }

    /// <summary>True if the countdowns of bubbles start again instead of ending.</summary>
    public virtual bool KeepsBubbles => false;

    /// <summary>What happens to the hint animations of spawners.</summary>
    public SpawnerHintsDuringStep SpawnerHints { get; init; }

    /// <summary>True if the cells of the first board look like one area.</summary>
    public virtual bool HidesGapsBetweenCells => false;

    /// <summary>True if items that arrive on the board appear above the dim background.</summary>
    public bool HighlightsNewItems { get; init; } = true;

    /// <summary>If not 0, the step only highlights new items of this set.</summary>
    public int HighlightedItemSetId { get; init; }

    public bool IsNewItemHighlighted(ItemEntity item) =>
        HighlightsNewItems && (HighlightedItemSetId == 0 || HighlightedItemSetId == item.SetID);

    /// <summary>
    /// True if an item from a spawner completes the step before it flies to its cell. If another step follows, the input is then blocked
    /// until the item has landed.
    /// </summary>
    public bool EndsBeforeSpawnedItemFlies { get; init; }

    /// <summary>True if the task strip does not scroll to new cards.</summary>
    public bool KeepsTaskStripPosition { get; init; }

    /// <summary>False if no short task may appear.</summary>
    public bool AllowsShortTasks { get; init; } = true;

    /// <summary>True if the arrival of any item on the board completes the step.</summary>
    public virtual bool IsCompletedByNewItem() => false;
}

/// <summary>What a tutorial step does with the hint animations of spawners.</summary>
public enum SpawnerHintsDuringStep
{
    Shown,

    /// <summary>Running animations continue, but no new ones start.</summary>
    NotStarted,
    Hidden,
}
