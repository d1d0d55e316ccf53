namespace Groundwork;

/// <summary>
/// A long list in which only the visible rows have cells. The node also needs a scroll view, which determines the direction.
/// </summary>
public abstract partial class RecyclingList : Component
{
    public float Spacing;

    /// <summary>The space before the first and after the last row.</summary>
    public float Padding;

    private RecyclingListScroller? _scroller;

    /// <summary>This list object belongs to the caller, who can change it. Changes become visible at the next reload.</summary>
    private List<RecyclingListRowModel> _rows = [];
    private IRecyclingListOwner? _listOwner;

    public ScrollView ScrollView => field ??= Node.GetComponent<ScrollView>()!;

    public RecyclingListScroller Scroller => _scroller ??= new(this);

    public int RowCount => _rowStartOffsets.Count - 1;

    public Node content => ScrollView.Content;

    /// <summary>The axis of the list: 0 is horizontal, 1 is vertical.</summary>
    internal int ScrollAxisIndex => ScrollView.Vertical ? 1 : 0;

    /// <summary>The names of the views from which cells are created.</summary>
    protected abstract IReadOnlyList<string> TemplateNames { get; }

    public virtual void Initialize(List<RecyclingListRowModel>? rows, IRecyclingListOwner? listOwner = null)
    {
        (_rows, _listOwner) = (rows ?? [], listOwner);
        ReloadAndJumpToStart();
    }

    public RecyclingListRowModel? FindRow(int index) => _rows.ElementAtOrDefault(index);

    /// <summary>Updates all visible cells and keeps the scroll position.</summary>
    public void ReloadCells()
    {
        UpdateRowPositions();
        HideAllRows();
        ShowRowsInView();
    }

    public void ReloadAndJumpToStart()
    {
        ScrollView.Velocity = Vector2.Zero;
        ScrollOffset = 0;
        ReloadCells();
    }

    public bool IsRowVisible(int index) => _cellsByRow.ContainsKey(index);

    public int GetFirstVisibleRowIndex() => FindRowAtOffset(ScrollOffset);

    public int GetLastVisibleRowIndex() => FindRowAtOffset(ScrollOffset + ViewLength);

    public Node? FindRowCell(int index) => _cellsByRow.GetValueOrDefault(index)?.Node;

    public float GetNormalizedScrollPosition() => ScrollView.NormalizedPosition[ScrollAxisIndex];

    public void SetNormalizedScrollPosition(float position)
    {
        ScrollView.NormalizedPosition = ReplaceScrollAxisComponent(ScrollView.NormalizedPosition, position);
        ShowRowsInView();
    }

    internal Vector2 ReplaceScrollAxisComponent(Vector2 vector, float value) =>
        ScrollAxisIndex == 1 ? vector.WithY(value) : vector.WithX(value);
}

public sealed class SingleTemplateRecyclingList : RecyclingList
{
    public string RowTemplateName = "";

    protected override IReadOnlyList<string> TemplateNames => field ??= [RowTemplateName];
}

public sealed class MultiTemplateRecyclingList : RecyclingList
{
    public List<string> RowTemplateNames = [];

    protected override IReadOnlyList<string> TemplateNames => RowTemplateNames;
}
