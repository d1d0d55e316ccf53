namespace RibbonRoom;

using Status = DraggableItem.InteractionStatus;

/// <summary>A step about one item of the board, which alone can be tapped.</summary>
public class ItemStep(Func<ItemController?> findItem) : TutorialStepBase
{
    /// <summary>Another item that the step is for, shown but not to be touched.</summary>
    public Func<ItemController?>? FindRelatedItem { get; init; }

    protected ItemController? TargetItem => findItem();

    public override void ShowGuide()
    {
        if (TargetItem is not { } item)
            return;
        Tutorial.RestrictInputToItems(Status.TUTORIAL_CLICKABLE, item);
        ItemController?[] shownItems = [item, FindRelatedItem?.Invoke()];
        Tutorial.RaiseAboveDimBackground(shownItems.OfType<ItemController>().Select(shownItem => shownItem.GetPosition()));
        ShowPointer(item);
        Guide.ShowText(Config);
    }

    protected virtual void ShowPointer(ItemController item)
    {
        if (Config.DismissWithBackgroundClick)
            Guide.ShowArrow(item.Node, fromAbove: false);
        else
            Guide.ShowTap(item.Node);
    }

    protected override bool HasTarget() => TargetItem != null;
}

/// <summary>Taps an item to select it.</summary>
public class SelectItemStep(Func<ItemController?> findItem) : ItemStep(findItem)
{
    public virtual bool IsItemSelected() => TargetItem is { } item && Board.SelectedPosition?.Item == item;
}

/// <summary>Taps the first bubble, whose info panel then says that the step is over.</summary>
public sealed class BubbleStep() : ItemStep(() => Board.Items.FirstOrDefault(item => item.Entity.IsBubbled))
{
    public override void ShowGuide()
    {
        base.ShowGuide();
        // A second tap on it would be a double tap, which collects or spawns.
        Tutorial.RestrictInputToItems(Status.CLICKABLE, TargetItem);
    }

    protected override void ShowPointer(ItemController item) => Guide.ShowArrow(item.Node, fromAbove: true);
}

/// <summary>Has a spawner give one item.</summary>
public sealed class SpawnerStep(Func<ItemController?> findItem) : ItemStep(findItem)
{
    /// <summary>The lessons in which a tap costs no energy.</summary>
    public static ReadOnlySpan<TutorialStepId> StepsWithFreeSpawning =>
        [
            TutorialStepId.SewingThread,
            TutorialStepId.SewingBead,
            TutorialStepId.SewingLastPiece,
            TutorialStepId.UseSewingMachine,
            TutorialStepId.GetToken,
            TutorialStepId.UseVendingMachine,
        ];

    /// <summary>The spawner is selected for the player, so that one tap is enough.</summary>
    public bool SelectsSpawnerOnOpen { get; init; }

    /// <summary>The spawner gives the items that the balance lists for its lesson.</summary>
    public bool SpawnsTutorialItems { get; init; }

    public override void OnOpened()
    {
        var spawner = TargetItem!;
        // Without a list it would never give anything again.
        if (SpawnsTutorialItems && spawner.Data is BoardItemSpawnerData { Config.TutorialItems.Count: > 0 })
            spawner.Entity.ActivateTutorialState();
        if (SelectsSpawnerOnOpen)
            Board.Select(spawner.GetPosition());
    }

    public override bool IsCompletedBySpawn() => true;

    protected override void ShowPointer(ItemController item)
    {
        if (SelectsSpawnerOnOpen)
            Guide.ShowTap(item.Node);
        else
            Guide.ShowDoubleTap(item.Node);
    }

    protected override bool HasTarget() => TargetItem?.CanSpawnNow(isFree: StepsWithFreeSpawning.Contains(Id)) == true;
}

/// <summary>Collects the first energy, gem or coin that lies on the board.</summary>
public sealed class CollectableStep()
    : ItemStep(() => Board.Items.FirstOrDefault(item => IsTutorialCollectable(item.Entity.SetID) && !item.Entity.IsInactiveItem()))
{
    public static bool IsTutorialCollectable(int setID) =>
        setID == Board.BoardData.EnergySetID || setID == Board.BoardData.GemSetID || setID == Board.BoardData.CoinSetID;

    protected override void ShowPointer(ItemController item) => Guide.ShowDoubleTap(item.Node);
}

/// <summary>A step that never opens: an idle player is shown the box, and opening it counts as learned.</summary>
public sealed class BoxHintStep(Func<int, bool> isBoxSet) : TutorialStepBase
{
    /// <summary>Whether the hand comes for every such box, not only for the first.</summary>
    public bool RepeatsForEveryBox { get; init; }

    public bool IsBoxOfStep(ItemController item) => item.Entity.Level == 1 && isBoxSet(item.Entity.SetID);

    /// <summary>The box to point at.</summary>
    public ItemController? FindBox()
    {
        if (!RepeatsForEveryBox && !IsUnlockedAndNotCompleted())
            return null;
        foreach (var position in Board.Positions)
            if (position.Item is { } item && IsBoxOfStep(item))
                return item;
        return null;
    }

    public override void ShowGuide() { }

    protected override bool HasTarget() => false;
}

/// <summary>A step that is only a popup, about the first spawner that works by itself.</summary>
public sealed class AutoSpawnerStep : TutorialStepBase
{
    private const int MaxCompletedTaskNo = 251;

    public bool IsReadyToOpen(ItemController item)
    {
        if (IsMarkedCompleted())
            return false;
        if (TutorialStepFactory.UsesVariantItems)
            return BoardEntity.User.Level >= 10 && IsItemOfKind(item.Data, new(ItemSetIDs.Camera, 6));
        return BoardEntity.User.Level >= 13
            && IsItemOfKind(item.Data, new(ItemSetIDs.CoffeeMachine, 6))
            && !BoardEntity.BoardTask.IsTaskCompleted(MaxCompletedTaskNo);
    }

    public override void ShowGuide() => AutoSpawnerInfoPopup.OpenTutorialAfterDelay().FireAndForget();

    protected override bool HasTarget() => false;
}
