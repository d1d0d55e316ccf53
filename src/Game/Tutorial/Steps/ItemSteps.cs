namespace RibbonRoom;

using Status = DraggableItem.InteractionStatus;

/// <summary>A step about one item of the board, which alone can be tapped.</summary>
public class ItemStep(Func<ItemController?> findItem) : TutorialStepBase
{
    /// <summary>Another item that the step is for, shown but not to be touched.</summary>
    public Func<ItemController?>? Beside { get; init; }

    protected ItemController? Item => findItem();

    public override void Arrange()
    {
        if (Item is not { } item)
            return;
        Tutorial.ArrangeClickableStatus(Status.TUTORIAL_CLICKABLE, item);
        Tutorial.SetSortingLayersForward(new[] { item, Beside?.Invoke() }.OfType<ItemController>().Select(shown => shown.GetPosition()));
        Point(item);
        Guide.ActivateTutorialText(Config);
    }

    protected virtual void Point(ItemController item)
    {
        if (Config.DismissWithBackgroundClick)
            Guide.StartArrowAnimation(item.Node, fromAbove: false);
        else
            Guide.StartHandTapAnimation(item.Node);
    }

    protected override bool HasTarget() => Item != null;
}

/// <summary>Taps an item to select it.</summary>
public class SelectionStep(Func<ItemController?> findItem) : ItemStep(findItem)
{
    public virtual bool IsDone() => Item is { } item && Board.SelectedPosition?.Item == item;
}

/// <summary>Taps the first bubble, whose info panel then says that the step is over.</summary>
public sealed class BubbleStep() : ItemStep(() => Board.Items.FirstOrDefault(item => item.Entity.IsBubbled))
{
    public override void Arrange()
    {
        base.Arrange();
        // A second tap on it would be a double tap, which collects or spawns.
        Tutorial.ArrangeClickableStatus(Status.CLICKABLE, Item);
    }

    protected override void Point(ItemController item) => Guide.StartArrowAnimation(item.Node, fromAbove: true);
}

/// <summary>Has a spawner give one item.</summary>
public sealed class SpawnerStep(Func<ItemController?> findItem) : ItemStep(findItem)
{
    /// <summary>The lessons in which a tap costs no energy.</summary>
    public static ReadOnlySpan<TutorialIndex> FreeSteps =>
        [
            TutorialIndex.SewingThread,
            TutorialIndex.SewingBead,
            TutorialIndex.SewingLastPiece,
            TutorialIndex.UseSewingMachine,
            TutorialIndex.GetToken,
            TutorialIndex.UseVendingMachine,
        ];

    /// <summary>The spawner is selected for the player, so that one tap is enough.</summary>
    public bool IsPreselected { get; init; }

    /// <summary>The spawner gives the items that the balance lists for its lesson.</summary>
    public bool IsScripted { get; init; }

    public override void StepStarted()
    {
        var spawner = Item!;
        // Without a list it would never give anything again.
        if (IsScripted && spawner.Data is BoardItemSpawnerData { Config.TutorialItems.Count: > 0 })
            spawner.Entity.ActivateTutorialState();
        if (IsPreselected)
            Board.Select(spawner.GetPosition());
    }

    public override bool IsCompletedBySpawn() => true;

    protected override void Point(ItemController item)
    {
        if (IsPreselected)
            Guide.StartHandTapAnimation(item.Node);
        else
            Guide.StartDoubleHandTapAnimation(item.Node);
    }

    protected override bool HasTarget() => Item?.CanSpawnNow(isFree: FreeSteps.Contains(Index)) == true;
}

/// <summary>Collects the first energy, gem or coin that lies on the board.</summary>
public sealed class CollectableStep()
    : ItemStep(() => Board.Items.FirstOrDefault(item => IsTaughtWith(item.Entity.SetID) && !item.Entity.IsInactiveItem()))
{
    public static bool IsTaughtWith(int setID) =>
        setID == Board.BoardData.EnergySetID || setID == Board.BoardData.GemSetID || setID == Board.BoardData.CoinSetID;

    protected override void Point(ItemController item) => Guide.StartDoubleHandTapAnimation(item.Node);
}

/// <summary>A step that never opens: an idle player is shown the box, and opening it counts as learned.</summary>
public sealed class BoxHintStep(Func<int, bool> isBoxSet) : TutorialStepBase
{
    /// <summary>Whether the hand comes for every such box, not only for the first.</summary>
    public bool IsRepeated { get; init; }

    public bool IsAbout(ItemController item) => item.Entity.Level == 1 && isBoxSet(item.Entity.SetID);

    /// <summary>The box to point at.</summary>
    public ItemController? FindBox()
    {
        if (!IsRepeated && !IsNonCompletedAndPreconditionSatisfied())
            return null;
        foreach (var position in Board.Positions)
            if (position.Item is { } item && IsAbout(item))
                return item;
        return null;
    }

    public override void Arrange() { }

    protected override bool HasTarget() => false;
}

/// <summary>A step that is only a popup, about the first spawner that works by itself.</summary>
public sealed class AutoSpawnerStep : TutorialStepBase
{
    private const int LastTaskBeforeCoffeeIsKnown = 251;

    public bool IsReadyToOpen(ItemController item) =>
        !IsCompletedSaved()
        && (
            TutorialStepFactory.UsesVariantItems
                ? BoardEntity.User.Level >= 10 && Is(item.Data, new(ItemSetIDs.Camera, 6))
                : BoardEntity.User.Level >= 13
                    && Is(item.Data, new(ItemSetIDs.CoffeeMachine, 6))
                    && !BoardEntity.BoardTask.IsTaskCompleted(LastTaskBeforeCoffeeIsKnown)
        );

    public override void Arrange() => AutoSpawnerDetailsPopup.Teach().Forget();

    protected override bool HasTarget() => false;
}
