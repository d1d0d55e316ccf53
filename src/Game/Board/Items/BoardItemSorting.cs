/*
 * Overrides the normal drawing order while a tutorial runs. Items highlighted by the tutorial get
 * fixed orders on the default layer, a highlighted new item is raised when it is placed, and in
 * other cases the base class decides.
 */
namespace RibbonRoom;

/// <summary>Draws the items that a tutorial step is about above its dark background.</summary>
public sealed class BoardItemSorting(ItemController item) : ItemSorting(item)
{
    public override void ResetForPlacement()
    {
        if (IsHighlightedAsNewItem())
            MoveAboveTutorialOverlay();
        else
            base.ResetForPlacement();
    }

    public override void Update(bool moveToFront)
    {
        // Order 23 puts the item moved to the front above other highlighted items, which have
        // order 20.
        if (item.Board.Tutorial.IsHighlighted(item))
            Set(new SortingLayerAndOrder(SortingLayer.Default, moveToFront ? 23 : 20));
        else
            base.Update(moveToFront);
    }

    public override void UpdateCellFrame()
    {
        if (!item.Board.Tutorial.IsBetweenFirstTwoTutorialSteps)
            base.UpdateCellFrame();
    }

    /// <summary>
    /// Without an active step the comparison with true fails, so the item is sorted normally.
    /// </summary>
    private bool IsHighlightedAsNewItem() =>
        item.Board.Tutorial.IsGamePaused
        && !item.Board.IsEventBoard
        && item.Board.Tutorial.ActiveStep?.IsNewItemHighlighted(item.Entity) == true;
}
