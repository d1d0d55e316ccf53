namespace RibbonRoom;

/// <summary>The area in which a dropped item can merge with the item on the cell.</summary>
public class CellMergeArea : Component
{
    public CellControllerBase Cell { get; private set; } = null!;

    protected override void OnCreate() => Cell = Node.GetComponentInParents<CellControllerBase>()!;
}
