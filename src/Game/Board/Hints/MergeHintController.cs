namespace RibbonRoom;

/// <summary>Shows merge hints on the main board and on event boards. Items that a task requires are left out.</summary>
public partial class MergeHintController : MergeHintControllerBase
{
    private BoardController? _board;

    protected override bool IsBoardInitialized => _board != null;

    protected override IEnumerable<ItemControllerBase> HintCandidates => GetItemsNotNeededByTasks(_board!.Grid.Positions);

    public void Initialize(BoardController board) => _board = board;

    public void DetachBoard()
    {
        _board = null;
        DeactivateHints();
    }

    public List<MergeHint> FindMergeHintsOnBoard(List<BoardPosition> positions) => FindHints(GetItemsNotNeededByTasks(positions));

    /// <summary>
    /// Returns true if a hint may show these two items, because they can be merged or one can charge the other. A charge item is not
    /// suggested for a machine if its set has several levels, because the player should merge such items first.
    /// </summary>
    protected override bool ShouldShowMergeHint(ItemControllerBase dragged, ItemControllerBase target)
    {
        if (!dragged.Drag.CanMergeIntoOrCharge(target))
            return false;
        var isChargeForMachine = dragged.Data is MachineChargeBoardItem && MergeRules.GetSetIdOfChargeItems(target.Data) != 0;
        return !isChargeForMachine || ((BoardController)dragged.Board).Session.DoesItemSetHaveOnlyOneItem(dragged.Data.ToItemInfo());
    }

    protected override bool CanAnimateHintForItem(ItemControllerBase item) =>
        base.CanAnimateHintForItem(item) && item.ItemRuntimeData is ItemRuntimeData { IsWanted: false };

    private IEnumerable<ItemController> GetItemsNotNeededByTasks(List<BoardPosition> positions)
    {
        var tasks = CurrentGame.TaskStrip?.CustomerTaskController;
        return positions
            .Select(position => position.Item)
            .OfType<ItemController>()
            .Where(item => tasks?.IsItemNeededForTask(item.Entity) != true);
    }
}
