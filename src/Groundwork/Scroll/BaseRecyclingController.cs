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

    public ScrollView ScrollView => field ??= Node.Get<ScrollView>()!;

    public RecycleScrollerHandler Scroller => _scroller ??= new(this);

    public int TotalCount => _starts.Count - 1;

    public Node content => ScrollView.Content;

    /// <summary>0 across, 1 up and down.</summary>
    internal int Axis => ScrollView.Vertical ? 1 : 0;

    /// <summary>The names of the cells' views, by the index that a model gives.</summary>
    protected abstract IReadOnlyList<string> Templates { get; }

    public virtual void Initialize(List<BaseRecycleScrollModel>? contentData, IParentRecycleScrollModel? parentData = null)
    {
        (_rows, _parent) = (contentData ?? [], parentData);
        RefillCells();
    }

    public BaseRecycleScrollModel? GetContentModel(int index) => _rows.ElementAtOrDefault(index);

    /// <summary>Fills the cells in view anew, where the list stands.</summary>
    public void RefreshCells()
    {
        RefreshTotalCount();
        ReturnAll();
        ShowRowsInView();
    }

    /// <summary>Fills the list anew from its first row.</summary>
    public void RefillCells()
    {
        ScrollView.Velocity = Vector2.Zero;
        Scrolled = 0;
        RefreshCells();
    }

    public bool IsVisible(int index) => _cells.ContainsKey(index);

    public int GetFirstScrollIndex() => RowAt(Scrolled);

    public int GetLastScrollIndex() => RowAt(Scrolled + ViewLength);

    public Node? GetCell(int index) => _cells.GetValueOrDefault(index)?.Node;

    public float GetNormalizedPosition() => ScrollView.NormalizedPosition[Axis];

    public void SetNormalizedPosition(float position)
    {
        ScrollView.NormalizedPosition = OnAxis(ScrollView.NormalizedPosition, position);
        ShowRowsInView();
    }

    internal Vector2 OnAxis(Vector2 vector, float value) => Axis == 1 ? vector.WithY(value) : vector.WithX(value);
}

/// <summary>A recycling list whose rows all look alike.</summary>
public sealed class SingleRecyclingController : BaseRecyclingController
{
    public string PoolObject = "";

    protected override IReadOnlyList<string> Templates => field ??= [PoolObject];
}

/// <summary>A recycling list whose models choose among several templates.</summary>
public sealed class MultiRecyclingController : BaseRecyclingController
{
    public List<string> Prefabs = [];

    protected override IReadOnlyList<string> Templates => Prefabs;
}
