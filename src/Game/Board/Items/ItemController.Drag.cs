namespace VevazAzovaz.Board;

// What else a dragged item can meet on the main board: the bag, the sell button, and lessons that allow only some drops.
public partial class ItemController
{
    protected override bool CanBeLaidDown => !Board.IsStepActive(89, 92, 95, 100, 103, 104, 115);

    protected override bool CanChangePlacesWith(ItemControllerBase candidate) =>
        !Board.IsStepActive(7, 11) || !((ItemController)candidate).Entity.IsInTutorialState();

    protected override void ArrangeDragFeedback()
    {
        var merges = ItemParticleController.ArrangePreDezovParticles();
        if (!merges)
            ItemParticleController.ArrangeInventoryParticles(Movable.GetNearestCollidingComponent<Button>());
        Board.ShowDropTarget(merges ? null : FindTargetCell());
    }

    protected override bool TryDrop()
    {
        if (Board.IsStepActive(87, 88, 90, 91, 93, 94, 96, 97, 98, 99, 101))
            return false;
        if (Movable.GetNearestCollidingComponent<Button>() is { } button && TagManager.IsInventoryButton(button.Node))
            return !IsTutorialState() && TryFlyToInventory(button);
        return base.TryDrop();
    }

    private void Revert() => Board.Revert(this, false);
}
