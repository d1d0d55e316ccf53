namespace Groundwork;

/// <summary>A long list of which only the rows in view exist. It lies beside a scroll view, whose axis it takes.</summary>
public abstract partial class BaseRecyclingController : Component
{
    public float Spacing;

    /// <summary>The room before the first row and after the last.</summary>
    public float Padding;

    private RecycleScrollerHandler? _scroller;

    /// <summary>The list stays its owner's: changes show at the next refresh.</summary>
    private List<BaseRecycleScrollModel> _rows = [];
    private IParentRecycleScrollModel? _parent;

    public ScrollView ScrollView => field ??= Node.GetComponent<ScrollView>()!;

    public RecycleScrollerHandler Scroller => _scroller ??= new(this);

    public int RowCount => _rowStarts.Count - 1;

    public Node content => ScrollView.Content;

    /// <summary>0 across, 1 up and down.</summary>
    internal int Axis => ScrollView.Vertical ? 1 : 0;

    /// <summary>The names of the cells' views, by the index that a model gives.</summary>
    protected abstract IReadOnlyList<string> TemplateNames { get; }

    public virtual void Initialize(List<BaseRecycleScrollModel>? contentData, IParentRecycleScrollModel? parentData = null)
    {
        (_rows, _parent) = (contentData ?? [], parentData);
        ReloadFromFirstRow();
    }

    public BaseRecycleScrollModel? FindRowModel(int index) => _rows.ElementAtOrDefault(index);

    /// <summary>Fills the cells in view anew, where the list stands.</summary>
    public void ReloadCells()
    {
        UpdateRowPositions();
        HideAllRows();
        ShowRowsInView();
    }

    /// <summary>Fills the list anew from its first row.</summary>
    public void ReloadFromFirstRow()
    {
        ScrollView.Velocity = Vector2.Zero;
        ScrollOffset = 0;
        ReloadCells();
    }

    public bool IsRowVisible(int index) => _cellsByRow.ContainsKey(index);

    public int GetFirstVisibleRow() => FindRowAt(ScrollOffset);

    public int GetLastVisibleRow() => FindRowAt(ScrollOffset + ViewLength);

    public Node? FindCell(int index) => _cellsByRow.GetValueOrDefault(index)?.Node;

    public float GetNormalizedPosition() => ScrollView.NormalizedPosition[Axis];

    public void SetNormalizedPosition(float position)
    {
        ScrollView.NormalizedPosition = WithAxisValue(ScrollView.NormalizedPosition, position);
        ShowRowsInView();
    }

    internal Vector2 WithAxisValue(Vector2 vector, float value) => Axis == 1 ? vector.WithY(value) : vector.WithX(value);
}

/// <summary>A recycling list whose rows all look alike.</summary>
public sealed class SingleRecyclingController : BaseRecyclingController
{
    public string PoolObject = "";

    protected override IReadOnlyList<string> TemplateNames => field ??= [PoolObject];
}

/// <summary>A recycling list whose models choose among several templates.</summary>
public sealed class MultiRecyclingController : BaseRecyclingController
{
    public List<string> Prefabs = [];

    protected override IReadOnlyList<string> TemplateNames => Prefabs;
}
