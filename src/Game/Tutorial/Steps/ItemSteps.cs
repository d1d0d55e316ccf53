namespace RibbonRoom;

/// <summary>A step about one item of the board. Only this item can be tapped.</summary>
public class BoardItemTutorialStep(Func<ItemController?> findItem) : TutorialStepBase
{
    /// <summary>Another item that is shown above the dim background, but cannot be touched.</summary>
    public Func<ItemController?>? FindOtherItemToHighlight { get; init; }

    protected ItemController? TargetItem => findItem();

    public override void ShowInstructions()
    {
        if (TargetItem is not { } item)
            return;
        InputRestrictions.AllowOnlyItems(AllowedItemInput.Use, item);
        ItemController?[] shownItems = [item, FindOtherItemToHighlight?.Invoke()];
        Highlights.Add(shownItems.OfType<ItemController>().Select(shownItem => shownItem.GetBoardPosition()));
        ShowHandOrArrow(item);
        Overlay.ShowText(Config);
    }

    protected virtual void ShowHandOrArrow(ItemController item)
    {
        if (Config.DismissWithBackgroundClick)
            Overlay.ShowArrow(item.Node, fromAbove: false);
        else
            Overlay.ShowTapGesture(item.Node);
    }

    protected override bool HasTargetOnScreen() => TargetItem != null;
}

/// <summary>The player taps an item to select it.</summary>
public class SelectItemTutorialStep(Func<ItemController?> findItem) : BoardItemTutorialStep(findItem)
{
    public virtual bool IsItemSelected() => TargetItem is { } item && Board.Selection.SelectedPosition?.Item == item;
}

/// <summary>The player taps the first bubble.</summary>
public sealed class BubbleTutorialStep() : BoardItemTutorialStep(() => Board.Items.FirstOrDefault(item => item.Entity.IsBubbled))
{
    public override bool WaitsForIdlePlayer => true;

    public override bool KeepsBubbles => true;

    public override void ShowInstructions()
    {
        base.ShowInstructions();
        // Allows only single taps. A double tap would collect the item, or make a spawner give one.
        InputRestrictions.AllowOnlyItems(AllowedItemInput.Select, TargetItem);
    }

    protected override void ShowHandOrArrow(ItemController item) => Overlay.ShowArrow(item.Node, fromAbove: true);
}

/// <summary>The player taps a spawner to get one item.</summary>
public sealed class SpawnerTutorialStep(Func<ItemController?> findItem) : BoardItemTutorialStep(findItem)
{
    /// <summary>True if the step selects the spawner, so that one tap is enough.</summary>
    public bool SelectsSpawnerWhenStepOpens { get; init; }

    /// <summary>True if the spawner gives the items that its config lists for the tutorial.</summary>
    public bool SpawnsTutorialItems { get; init; }

    /// <summary>True if any new item completes the step, for example one from the rewards area.</summary>
    public bool EndsWithAnyNewItem { get; init; } = true;

    public override void OnOpened()
    {
        var spawner = TargetItem!;
        // Without a list of tutorial items, a spawner in tutorial state would never give an item again.
        if (SpawnsTutorialItems && spawner.Data is RechargingSpawnerBoardItem { Config.TutorialItems.Count: > 0 })
            spawner.Entity.StartSpawningTutorialItems();
        if (SelectsSpawnerWhenStepOpens)
            Board.Selection.SelectPosition(spawner.GetBoardPosition());
    }

    public override bool IsCompletedBySpawn() => true;

    /// <summary>A step whose next step is already completed only ends with an item from its own spawner.</summary>
    public override bool IsCompletedByNewItem() => EndsWithAnyNewItem && (NextSteps is not [var next, ..] || Tutorials.IsStepPending(next));

    protected override void ShowHandOrArrow(ItemController item)
    {
        if (SelectsSpawnerWhenStepOpens)
            Overlay.ShowTapGesture(item.Node);
        else
            Overlay.ShowDoubleTapGesture(item.Node);
    }

    protected override bool HasTargetOnScreen() => TargetItem?.SpawnerTaps.CanSpawnNow(isFree: HasFreeSpawns) == true;
}

/// <summary>The player collects the first energy, gem or coin on the board.</summary>
public sealed class CollectCurrencyItemTutorialStep()
    : BoardItemTutorialStep(() =>
        Board.Items.FirstOrDefault(item => IsEnergyGemOrCoin(item.Entity.SetID) && !item.Entity.IsInJellyOrBubbleOrBox())
    )
{
    public static bool IsEnergyGemOrCoin(int itemSetId) =>
        itemSetId == Board.BoardData.EnergySetID || itemSetId == Board.BoardData.GemSetID || itemSetId == Board.BoardData.CoinSetID;

    protected override void ShowHandOrArrow(ItemController item) => Overlay.ShowDoubleTapGesture(item.Node);
}

/// <summary>A step that never opens: a hint points at the box, and opening the box completes the step.</summary>
public sealed class BoxHintTutorialStep(Func<int, bool> isBoxSet) : TutorialStepBase
{
    /// <summary>True if the hint appears for every such box, not only for the first.</summary>
    public bool RepeatsHintForEveryBox { get; init; }

    public bool IsBoxForThisHint(ItemController item) => item.Entity.Level == 1 && isBoxSet(item.Entity.SetID);

    /// <summary>Returns the box to point at, or null.</summary>
    public ItemController? FindBoxForHint()
    {
        if (!RepeatsHintForEveryBox && !IsUnlockedAndNotCompleted())
            return null;
        foreach (var position in Board.Grid.Positions)
            if (position.Item is { } item && IsBoxForThisHint(item))
                return item;
        return null;
    }

    public override void ShowInstructions() { }

    protected override bool HasTargetOnScreen() => false;
}

/// <summary>A step that consists only of a popup about the first auto spawner.</summary>
public sealed class AutoSpawnerTutorialStep : TutorialStepBase
{
    private const int LastTaskNumberForCoffeeMachineTutorial = 251,
        MinPlayerLevelForCameraSpawner = 10,
        MinPlayerLevelForCoffeeMachine = 13;

    public bool TryOpenPopupForAnyItem() => Board.Items.Any(TryOpenPopup);

    /// <summary>Opens the popup if the item is the first auto spawner. The popup marks this step as completed when it appears.</summary>
    public bool TryOpenPopup(ItemController item)
    {
        if (!IsFirstAutoSpawner(item) || Tutorial.Topics.IsPostponed(this))
            return false;
        Tutorial.Topics.SaveLastShown(MainStepOfTutorialTopic);
        ShowInstructions();
        return true;
    }

    private bool IsFirstAutoSpawner(ItemController item)
    {
        if (IsMarkedCompleted())
            return false;
        if (TutorialStepFactory.UsesVariantItemSets)
            return PlayerSave.User.Level >= MinPlayerLevelForCameraSpawner && IsItemOfKind(item.Data, new(ItemSetIDs.Camera, 6));
        return PlayerSave.User.Level >= MinPlayerLevelForCoffeeMachine
            && IsItemOfKind(item.Data, new(ItemSetIDs.CoffeeMachine, 6))
            && !PlayerSave.BoardTask.IsTaskCompleted(LastTaskNumberForCoffeeMachineTutorial);
    }

    public override void ShowInstructions() => AutoSpawnerInfoPopup.OpenTutorialAfterDelay().FireAndForget();

    protected override bool HasTargetOnScreen() => false;
}
