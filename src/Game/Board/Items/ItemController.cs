namespace RibbonRoom;

/// <summary>One item on the main board or an event's. It decides and animates; the board itself makes every change of the board.</summary>
public partial class ItemController : ItemControllerBase
{
    public Node SpawnerItemsParent = null!;

    private ItemRuntimeData _data = new();
    private BoardController _board = null!;

    public override ItemRuntimeData ItemRuntimeData => _data;
    public override ItemEntity Entity => _data.ItemEntity;
    public override BoardController Board => _board;

    public override float RestScale =>
        Entity is { IsJelly: false, IsBubbled: true } ? ItemControllerBubble.ItemBubbleFormScale : base.RestScale;

    /// <summary>The item's kind with an archived set mapped back to the set that defines it.</summary>
    private ItemInfo Kind => Entity.ToItemInfo().AsDefined();

    public BoardPosition GetPosition() => Board.GetPosition(Entity.BoardIndex)!;

    public override CellController GetCell() => GetPosition().Cell;

    public bool IsGoal(ItemEntity entity) =>
        Data is BoardItemProgressive
        && ItemRuntimeData.CurrentGoal is { } goal
        && goal.SetID == ItemChainManager.GetSetIDFromArchivedID(entity.SetID)
        && goal.Level == entity.Level;

    public bool IsSpawnerPart() => Data.IsSpawnerPart();

    public bool IsItemSpawnerOrCollectable() => IsSpawner() || Data is BoardItemCollectable;
}
