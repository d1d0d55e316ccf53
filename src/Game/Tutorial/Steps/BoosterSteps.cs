namespace RibbonRoom;

/// <summary>Presses a booster's button for the first time. It counts only once the booster has been used.</summary>
public sealed class BoosterButtonStep(BoosterType type) : ButtonStep(() => Of(type).Node, GuideKind.ArrowFromAbove)
{
    public static BoosterItemController Of(BoosterType type) =>
        Board.GameplayScaledCanvasView!.BoosterListController.BoosterItemControllers.Find(booster => booster.ID == (int)type)!;

    private ItemController? Item => ((BoosterTargetStep)Tutorial.GetTutorialStep(Index + 1)!).Item;

    /// <summary>The item that was the occasion for the lesson is also the one to use the booster on.</summary>
    public override void Take(object target) => Tutorial.GetTutorialStep(Index + 1)?.Take(target);

    public override void StepStarted()
    {
        var booster = Of(type);
        Board.SellButtonController?.ResetButtons();
        booster.BoosterEntity!.BoosterCount = Math.Max(1, booster.BoosterEntity.BoosterCount);
        booster.ShowAsFree();
    }

    /// <summary>What it is good for is seen with it.</summary>
    protected override IEnumerable<BoardPosition> FindPositions() => Item is { } item ? [item.GetPosition()] : [];

    protected override bool HasTarget() => Item != null;
}

/// <summary>Uses the booster whose button was just pressed on one item.</summary>
/// <param name="choose">Picks the item among all that the booster could act on.</param>
public sealed class BoosterTargetStep(BoosterType type, Func<List<ItemController>, ItemController?> choose) : TutorialStepBase
{
    private ItemController? _occasion;

    private static BoosterActivePopup Panel => Board.GameplayScaledCanvasView!.BoosterActivePopup;

    private List<BoardPositionEntity> SavedTargets => BoosterButtonStep.Of(type).GetTargets(out _) ?? [];

    private List<ItemController> Targets =>
        [
            .. Board
                .Items.IntersectBy(SavedTargets.Select(saved => saved.Index), item => item.Entity.BoardIndex)
                .Where(item => !TakesItAway || !IsAwaited(item)),
        ];

    private bool TakesItAway => type is BoosterType.Axe or BoosterType.Wand;

    /// <summary>The item to use it on.</summary>
    public ItemController? Item => Targets.Find(target => target == _occasion) ?? choose(Targets);

    /// <summary>A comb or a lipstick, unless the board has enough of their halves already; else the finest item.</summary>
    public static ItemController? ChooseToSplit(List<ItemController> targets)
    {
        var free = targets.FindAll(item => !item.Entity.IsJelly);
        foreach (var setID in (int[])[ItemSetIDs.HairAndHats, ItemSetIDs.MakeUp])
            if (targets.Count(item => Is(item.Data, new(setID, 2))) <= 1 && free.Find(item => Is(item.Data, new(setID, 3))) is { } whole)
                return whole;
        return free.MaxBy(item => item.Entity.Level) ?? targets.FirstOrDefault();
    }

    public static ItemController? ChooseToCharge(List<ItemController> targets) =>
        targets.Where(item => item.Data is BoardItemDefaultSpawner).MinBy(item => (item.Entity.Level, item.Entity.SetID));

    public override void Take(object target) => _occasion = target as ItemController;

    public override bool IsOnStage() => PopupManager.Service.ActivePopups.TrueForAll(popup => popup is BoosterActivePopup);

    public override void StepStarted() => Panel.ToggleComponents(false);

    public override void Arrange()
    {
        if (Item is not { } item)
            return;
        var button = BoosterButtonStep.Of(type).Node;
        Tutorial.ArrangeClickableStatus(DraggableItem.InteractionStatus.CLICKABLE, item);
        Tutorial.MakeButtonsNonClickable(button);
        Tutorial.SetSortingLayersForward([item.GetPosition()], button);
        Guide.StartHandTapAnimation(item.Node);
        Guide.ActivateTutorialText(Config);
    }

    public override void StepFinished() => Panel.ToggleComponents(true);

    public override void OnGivenUp() => BoosterActivePopup.PutAway(isBoosterUsed: false);

    protected override bool HasTarget() => BoosterButtonStep.Of(type).IsActive && Item != null;
}
