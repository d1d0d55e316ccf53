namespace RibbonRoom;

/// <summary>The hints of the main board and of an event's. They leave out what a task asks for.</summary>
public partial class MergeHintController : MergeHintControllerBase
{
    private BoardController? _board;

    protected override bool IsReady => _board != null;

    protected override IEnumerable<ItemControllerBase> Candidates => Unwanted(_board!.Positions);

    public void Initialize(BoardController board) => _board = board;

    public void DeInitialize()
    {
        _board = null;
        Forget();
    }

    public List<MergeHint> GetMergeHints(List<BoardPosition> positions) => FindHints(Unwanted(positions));

    /// <summary>Charges that could still be merged into better ones are not hinted onto their machine.</summary>
    protected override bool IsWorthHinting(ItemControllerBase dragged, ItemControllerBase target) =>
        MergeRules.Judge(dragged, target) is MergeOutcome.Merge or MergeOutcome.Charge
        && (
            dragged.Data is not BoardItemCharge
            || MergeRules.ChargeSetOf(target.Data) == 0
            || ((BoardController)dragged.Board).IsSingleItemOnSet(dragged.Data.ToItemInfo())
        );

    protected override bool IsItemValid(ItemControllerBase item) =>
        base.IsItemValid(item) && item.ItemRuntimeData is ItemRuntimeData { IsTick: false };

    private IEnumerable<ItemController> Unwanted(List<BoardPosition> positions)
    {
        var tasks = _board?.GetBoardTaskController();
        return positions.Select(position => position.Item).OfType<ItemController>().Where(item => tasks?.IsItemInTask(item.Entity) != true);
    }

    private void Restart(bool allowed = true)
    {
        Stop();
        if (allowed && CurrentGame.IsBoardShown)
            StartIdleWait();
    }
}
