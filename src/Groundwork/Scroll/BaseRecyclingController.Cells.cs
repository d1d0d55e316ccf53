namespace Groundwork;

public abstract partial class BaseRecyclingController
{
    private readonly Dictionary<int, BaseRecycleScrollItem> _cells = [];
    private readonly Dictionary<int, Stack<BaseRecycleScrollItem>> _pools = [];
    private readonly Dictionary<int, Vector2> _elementSizes = [];

    /// <summary>Where each row begins, and last of all where one more would.</summary>
    private readonly List<float> _starts = [0];

    /// <summary>How far the view has moved from the list's beginning.</summary>
    internal float Scrolled
    {
        get => ScrollView.Offset[Axis];
        set => ScrollView.Offset = OnAxis(vector: default, value);
    }

    internal float ViewLength => Node.Size[Axis];

    public float ScrollRange => ScrollView.Range[Axis];

    public void RefreshTotalCount()
    {
        _starts.Clear();
        _starts.Add(Padding);
        for (int row = 0; row < _rows.Count; row++)
            _starts.Add(_starts[^1] + GetItemSize(row)[Axis] + Spacing);
        float scrolled = Scrolled;
        content.Size = OnAxis(Node.Size, _starts[^1] - Spacing + Padding);
        Scrolled = Math.Clamp(scrolled, 0, ScrollRange);
    }

    public Vector2 GetItemSize(int index) => GetContentModel(index) is { } model ? ElementSize(TemplateOf(model)) : default;

    internal float StartOf(int index) => _starts[Math.Clamp(index, 0, TotalCount)];

    internal void ShowRowsInView()
    {
        int first = GetFirstScrollIndex(),
            last = Math.Min(GetLastScrollIndex(), TotalCount - 1);
        foreach (int row in _cells.Keys)
            if (row < first || row > last)
                Return(row);
        for (int row = first; row <= last; row++)
            if (!_cells.ContainsKey(row) && GetContentModel(row) is { } model)
                Show(row, model);
    }

    protected override void LateUpdate() => ShowRowsInView();

    private int TemplateOf(BaseRecycleScrollModel model) => Templates.Count == 1 ? 0 : model.UIModelObjectIndex;

    private int RowAt(float distance)
    {
        int found = _starts.BinarySearch(distance);
        return Math.Clamp(found >= 0 ? found : ~found - 1, 0, Math.Max(0, TotalCount - 1));
    }

    private void Show(int row, BaseRecycleScrollModel model)
    {
        var cell = _cells[row] = TakeCell(TemplateOf(model));
        var node = cell.Node;
        node.AnchorMin = node.AnchorMax = Axis == 1 ? new(0.5f, 1) : new(0, 0.5f);
        node.AnchoredPosition =
            Axis == 1 ? new(0, -_starts[row] - node.Size.Y * (1 - node.Pivot.Y)) : new(_starts[row] + node.Size.X * node.Pivot.X, 0);
        node.SetActive(true);
        cell.OnScrollRecycle(row, model);
    }

    private void Return(int row)
    {
        _cells.Remove(row, out var cell);
        cell!.Node.SetActive(false);
        cell.OnScrollReturn();
        Pool(cell.UIModelObjectIndex).Push(cell);
    }

    private void ReturnAll()
    {
        foreach (int row in _cells.Keys)
            Return(row);
    }

    private BaseRecycleScrollItem TakeCell(int template)
    {
        if (Pool(template).TryPop(out var cell))
            return cell;
        cell = Views.Create<BaseRecycleScrollItem>(Templates[template], content);
        cell.UIModelObjectIndex = template;
        cell.Initialize(this, _parent);
        return cell;
    }

    private Vector2 ElementSize(int template)
    {
        if (_elementSizes.TryGetValue(template, out var size))
            return size;
        var cell = TakeCell(template);
        cell.Node.SetActive(false);
        Pool(template).Push(cell);
        return _elementSizes[template] = cell.Node.Size;
    }

    private Stack<BaseRecycleScrollItem> Pool(int template) => _pools.TryGetValue(template, out var pool) ? pool : _pools[template] = [];
}
