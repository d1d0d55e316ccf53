/*
 * Teaches a booster in two consecutive steps: one points at the booster's button, the next at the
 * board item to use it on. The target is worked out only in the second step, which the first finds
 * through Id + 1, so the two must stay adjacent in the step list. An item passed to the first step
 * is forwarded to the second as a suggestion. The first step needs only a target to exist, while
 * the second also needs the booster to be choosing one, which keeps them in order.
 */
namespace RibbonRoom;

/// <summary>The player presses a booster's button. The step is only completed when the booster has been used.</summary>
public sealed class BoosterButtonTutorialStep(BoosterType type)
    : ButtonTutorialStep(() => FindBoosterButton(type).Node, TutorialHandOrArrow.ArrowFromAbove)
{
    /// <summary>
    /// Matches the enum's numeric value with the button's ID. Callers dereference the result at
    /// once, so the tray must hold a button for the type.
    /// </summary>
    public static BoosterButton FindBoosterButton(BoosterType type) =>
        BoardSceneController.Instance!.BoardScreenView.BoosterTray.BoosterButtons.Find(booster => booster.ID == (int)type)!;

    public override bool KeepsBubbles => type == BoosterType.Dart;

    public override bool WaitsForIdlePlayer => true;

    /// <summary>
    /// The cast requires the step at Id + 1 to be a BoosterTargetTutorialStep; a missing or
    /// different step throws here.
    /// </summary>
    private ItemController? BoosterTargetItem => ((BoosterTargetTutorialStep)Tutorial.Steps.Find(Id + 1)!).TargetItem;

    /// <summary>Passes the item that caused this tutorial to the next step, which suggests using the booster on it.</summary>
    public override void SetTargetButtonOrItem(object target) => Tutorial.Steps.Find(Id + 1)?.SetTargetButtonOrItem(target);

    public override void OnOpened()
    {
        var booster = FindBoosterButton(type);
        Board.LastSale.EndUndoPeriod();
        // Guarantees one use without taking any away: a count of 0 becomes 1, a count of 3 stays
        // 3.
        booster.BoosterEntity!.BoosterCount = Math.Max(1, booster.BoosterEntity.BoosterCount);
        booster.ShowBoosterAsFree();
    }

    protected override IEnumerable<BoardPosition> FindPositionsToHighlight() =>
        BoosterTargetItem is { } item ? [item.GetBoardPosition()] : [];

    protected override bool HasTargetOnScreen() => BoosterTargetItem != null;
}

/// <summary>The player uses the booster on one item.</summary>
public sealed class BoosterTargetTutorialStep(BoosterType type, Func<List<ItemController>, ItemController?> choose) : TutorialStepBase
{
    private ItemController? _suggestedTargetItem;

    public override bool KeepsBubbles => type == BoosterType.Dart;

    private static BoosterTargetPopup ActiveBoosterPopup => BoardSceneController.Instance!.BoardScreenView.BoosterTargetPopup;

    private List<BoardPositionEntity> PossibleTargetPositions =>
        BoosterButtonTutorialStep.FindBoosterButton(type).FindTargetPositions(out _) ?? [];

    /// <summary>
    /// Starts from the cells the booster itself accepts, where a null list counts as none. Boosters
    /// that remove the item skip what a task or machine needs, and the axe also skips what could
    /// still become a task item.
    /// </summary>
    private List<ItemController> PossibleTargetItems =>
        [
            .. Board
                .Items.IntersectBy(PossibleTargetPositions.Select(saved => saved.Index), item => item.Entity.BoardIndex)
                .Where(item => !DoesBoosterRemoveItem || !IsNeededByTaskOrMachine(item))
                .Where(item => type != BoosterType.Axe || !CanBecomeTaskItem(item)),
        ];

    private bool DoesBoosterRemoveItem => type is BoosterType.Axe or BoosterType.Wand;

    /// <summary>The item that the hand points at. The scissors only cut an item with a tick if there is no other.</summary>
    public ItemController? TargetItem
    {
        // Worked out anew at each read, so the target can change with the board. A suggested item
        // wins only while it is still in the filtered list. For the axe, a suggested item with a
        // tick is therefore passed over as soon as one without a tick is available.
        get
        {
            var items = PossibleTargetItems;
            var itemsWithoutTick = items.FindAll(item => !item.ItemRuntimeData.IsWanted);
            if (type == BoosterType.Axe && itemsWithoutTick.Count > 0)
                items = itemsWithoutTick;
            return items.Find(item => item == _suggestedTargetItem) ?? choose(items);
        }
    }

    /// <summary>
    /// Picks the item that the player should split: a comb or a lipstick, unless the board already has more than one of their halves.
    /// Otherwise picks the item with the highest level.
    /// </summary>
    public static ItemController? ChooseItemToSplit(List<ItemController> targets)
    {
        // Items in jelly are the last resort: they are returned only when no target lies outside
        // jelly.
        var targetsOutsideJelly = targets.FindAll(item => !item.Entity.IsJelly);
        return FindWholeItemUnlessEnoughHalves(ItemSetIDs.HairAndHats)
            ?? FindWholeItemUnlessEnoughHalves(ItemSetIDs.MakeUp)
            ?? targetsOutsideJelly.MaxBy(item => item.Entity.Level)
            ?? targets.FirstOrDefault();

        ItemController? FindWholeItemUnlessEnoughHalves(int setID)
        {
            var half = new ItemInfo(setID, 2);
            var whole = new ItemInfo(setID, 3);
            // Counts halves among the booster's targets, those in jelly included. One half still
            // lets a whole item of the set be chosen; two rule the set out and the search moves
            // on.
            var hasEnoughHalves = targets.Count(item => IsItemOfKind(item.Data, half)) > 1;
            return hasEnoughHalves ? null : targetsOutsideJelly.Find(item => IsItemOfKind(item.Data, whole));
        }
    }

    /// <summary>
    /// Tuples compare by level first and set ID second, so level 2 of set 50 comes before level 3
    /// of set 10. Without a tap spawner the result is null.
    /// </summary>
    public static ItemController? ChooseSpawnerToCharge(List<ItemController> targets) =>
        targets.Where(item => item.Data is TapSpawnerBoardItem).MinBy(item => (item.Entity.Level, item.Entity.SetID));

    public override void SetTargetButtonOrItem(object target) => _suggestedTargetItem = target as ItemController;

    /// <summary>
    /// The booster's own popup is open while a target is being chosen, so it must not block the
    /// step. Any other active popup does.
    /// </summary>
    public override bool CanBeShownNow() => PopupManager.PopupStack.ActivePopups.TrueForAll(popup => popup is BoosterTargetPopup);

    /// <summary>
    /// Hides the popup's panel and background but leaves the popup open; OnClosed must show them
    /// again.
    /// </summary>
    public override void OnOpened() => ActiveBoosterPopup.SetPanelAndBackgroundShown(false);

    public override void ShowInstructions()
    {
        if (TargetItem is not { } item)
            return;
        var button = BoosterButtonTutorialStep.FindBoosterButton(type).Node;
        InputRestrictions.AllowOnlyItems(AllowedItemInput.Select, item);
        InputRestrictions.DisableButtons(button);
        Highlights.Add([item.GetBoardPosition()], button);
        Overlay.ShowTapGesture(item.Node);
        Overlay.ShowText(Config);
    }

    public override void OnClosed() => ActiveBoosterPopup.SetPanelAndBackgroundShown(true);

    public override void OnCanceled() => BoosterTargetPopup.ClosePopup();

    /// <summary>
    /// Stays false until the booster is choosing a target, even if a suitable item is already on
    /// the board.
    /// </summary>
    protected override bool HasTargetOnScreen() => BoosterButtonTutorialStep.FindBoosterButton(type).IsChoosingTarget && TargetItem != null;
}
