/*
 * Chooses the drawing order of an item from the state of the tutorial, and falls back to the
 * normal board order. SetPlacedInCell also locks or unlocks the item as it leaves or reaches its
 * cell.
 */
namespace RibbonRoom;

// Draws items above the dark background of tutorials.
public partial class ItemController
{
    public SortingLayerAndOrder GetSortingAboveTutorialOverlay() =>
        new(SortingLayer.Default, SortingLayerManager.TutorialBoardItemSortingOrder);

    public void MoveAboveTutorialOverlay() => SetSorting(GetSortingAboveTutorialOverlay());

    public override void SetPlacedInCell(bool isPlaced)
    {
        // While the item is away from its cell, SpawnLock makes UpdatePlayingTick return early, so
        // neither its bubble timer nor its spawners are updated.
        ItemRuntimeData.SpawnLock = !isPlaced;
        SetPointerEnabled(isPlaced);
        if (IsShownAboveTutorialOverlay())
        {
            MoveAboveTutorialOverlay();
            return;
        }
        if (Entity.IsBubbled && Board.Tutorial.IsBubbleTutorialDue)
            MoveAboveTutorialOverlay();
        else
            SetSortingOnBoard(ItemRuntimeData.DragLock);
    }

    public override void UpdateSorting(bool moveToFront)
    {
        // A highlighted item keeps a fixed order during the tutorial: 20 at rest and 23 when moved
        // to the front.
        if (TutorialController.Instance.Highlights.Contains(this))
            SetSorting(new SortingLayerAndOrder(SortingLayer.Default, moveToFront ? 23 : 20));
        else
            SetSortingOnBoard(moveToFront);
    }

    public override void UpdateCellFrameSorting()
    {
        if (!Board.Tutorial.IsBetweenFirstTwoTutorialSteps)
            base.UpdateCellFrameSorting();
    }

    private bool IsShownAboveTutorialOverlay() =>
        IsBoardSceneInTutorial() && !Board.IsEventBoard && Board.Tutorial.ActiveStep?.IsNewItemHighlighted(Entity) == true;
}
