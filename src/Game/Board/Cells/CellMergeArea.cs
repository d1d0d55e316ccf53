namespace RibbonRoom;

/// <summary>The area, a little larger than its cell, in which a dropped item finds the cell's item as a partner.</summary>
public class CellMergeArea : Component
{
    public CellControllerBase CellController { get; private set; } = null!;

    protected override void OnCreate() => CellController = Node.GetComponentInParents<CellControllerBase>()!;
}
