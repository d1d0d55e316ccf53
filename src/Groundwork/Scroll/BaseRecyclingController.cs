namespace Groundwork;

/// <summary>
/// A long list in which only the visible rows have cells. The node also needs a scroll view, which determines the direction.
/// </summary>
public abstract partial class BaseRecyclingController : Component
{
    public float Spacing;

    /// <summary>The space before the first and after the last row.</summary>
    public float Padding;

    private RecycleScrollerHandler? _scroller;

    /// <summary>The list still belongs to the caller. Changes become visible at the next reload.</summary>
    private List<BaseRecycleScrollModel> _rows = [];
    private IParentRecycleScrollModel? _parent;

    public ScrollView ScrollView => field ??= Node.GetComponent<ScrollView>()!;

    public RecycleScrollerHandler Scroller => _scroller ??= new(this);

    public int RowCount => _rowStarts.Count - 1;

    public Node content => ScrollView.Content;

    /// <summary>The axis of the list: 0 is horizontal, 1 is vertical.</summary>
    internal int ScrollAxisIndex => ScrollView.Vertical ? 1 : 0;

    /// <summary>The names of the cells' views. A row's model contains the index.</summary>
    protected abstract IReadOnlyList<string> TemplateNames { get; }

    public virtual void Initialize(List<BaseRecycleScrollModel>? rows, IParentRecycleScrollModel? parentData = null)
    {
        (_rows, _parent) = (rows ?? [], parentData);
        ReloadFromFirstRow();
    }

    public BaseRecycleScrollModel? FindRowModel(int index) => _rows.ElementAtOrDefault(index);

    /// <summary>Updates all visible cells and keeps the scroll position.</summary>
    public void ReloadCells()
    {
        UpdateRowPositions();
        HideAllRows();
        ShowRowsInView();
    }

    /// <summary>Updates all cells and scrolls to the first row.</summary>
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

    public float GetNormalizedPosition() => ScrollView.NormalizedPosition[ScrollAxisIndex];

    public void SetNormalizedPosition(float position)
    {
        ScrollView.NormalizedPosition = WithAxisValue(ScrollView.NormalizedPosition, position);
        ShowRowsInView();
    }

    internal Vector2 WithAxisValue(Vector2 vector, float value) => ScrollAxisIndex == 1 ? vector.WithY(value) : vector.WithX(value);
}

/// <summary>A recycling list with one template for all rows.</summary>
public sealed class SingleRecyclingController : BaseRecyclingController
{
    public string RowPrefab = "";

    protected override IReadOnlyList<string> TemplateNames => field ??= [RowPrefab];
}

/// <summary>A recycling list with several templates, which the rows' models select.</summary>
public sealed class MultiRecyclingController : BaseRecyclingController
{
    public List<string> RowPrefabs = [];

    protected override IReadOnlyList<string> TemplateNames => RowPrefabs;
}
