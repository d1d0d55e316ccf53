/*
 * Gives cells to the rows in view and reuses them as the list scrolls. UpdateRowPositions adds up
 * the row sizes into _rowStarts, and ShowRowsInView searches these positions for the rows at both
 * edges of the view. Cells of rows that have left the view go to their template's pool, from which
 * newly visible rows take theirs. Positions must be recalculated after rows are added or removed,
 * because the search goes by _rowStarts and not by _rows.
 */
namespace Groundwork;

public abstract partial class BaseRecyclingController
{
    private readonly Dictionary<int, BaseRecycleScrollItem> _cellsByRow = [];
    private readonly Dictionary<int, Stack<BaseRecycleScrollItem>> _poolsByTemplate = [];
    private readonly Dictionary<int, Vector2> _cellSizesByTemplate = [];

    /// <summary>The start position of each row, and finally the position at which another row would start.</summary>
    private readonly List<float> _rowStarts = [0];

    /// <summary>The distance from the start of the list to the start of the visible area.</summary>
    internal float ScrollOffset
    {
        get => ScrollView.Offset[ScrollAxisIndex];
        set => ScrollView.Offset = WithAxisValue(vector: default, value);
    }

    internal float ViewLength => Node.Size[ScrollAxisIndex];

    public float MaxScrollOffset => ScrollView.MaxOffset[ScrollAxisIndex];

    /// <summary>
    /// With Padding 10, Spacing 5 and two rows of 100, the starts are 10, 115 and 220, and the
    /// content is 220 - 5 + 10 = 225 long.
    /// </summary>
    public void UpdateRowPositions()
    {
        _rowStarts.Clear();
        _rowStarts.Add(Padding);
        for (int row = 0; row < _rows.Count; row++)
            _rowStarts.Add(_rowStarts[^1] + GetRowSize(row)[ScrollAxisIndex] + Spacing);
        // Read before the content is resized, so that the list stays where it was unless it has
        // become too short for that.
        float scrolled = ScrollOffset;
        content.Size = WithAxisValue(Node.Size, _rowStarts[^1] - Spacing + Padding);
        ScrollOffset = Math.Clamp(scrolled, 0, MaxScrollOffset);
    }

    public Vector2 GetRowSize(int index) => FindRowModel(index) is { } model ? GetCellSize(GetTemplateIndex(model)) : default;

    internal float GetRowStart(int index) => _rowStarts[Math.Clamp(index, 0, RowCount)];

    internal void ShowRowsInView()
    {
        int first = GetFirstVisibleRow(),
            last = Math.Min(GetLastVisibleRow(), RowCount - 1);
        // Hiding comes first so that the freed cells can serve the rows shown below. Dictionary
        // permits Remove during an enumeration.
        foreach (int row in _cellsByRow.Keys)
            if (row < first || row > last)
                HideRow(row);
        for (int row = first; row <= last; row++)
            if (!_cellsByRow.ContainsKey(row) && FindRowModel(row) is { } model)
                ShowRow(row, model);
    }

    protected override void LateUpdate() => ShowRowsInView();

    private int GetTemplateIndex(BaseRecycleScrollModel model) => TemplateNames.Count == 1 ? 0 : model.TemplateIndex;

    /// <summary>
    /// With starts 10, 115 and 220, a distance of 150 yields ~2 and thus row 1. A distance of 5
    /// yields -1, which is clamped to row 0.
    /// </summary>
    private int FindRowAt(float distance)
    {
        int index = _rowStarts.BinarySearch(distance);
        // If no row starts exactly at the given position, BinarySearch returns the complement of the next row's index.
        int row = index >= 0 ? index : ~index - 1;
        return Math.Clamp(row, 0, Math.Max(0, RowCount - 1));
    }

    private void ShowRow(int row, BaseRecycleScrollModel model)
    {
        var cell = TakeCell(GetTemplateIndex(model));
        _cellsByRow[row] = cell;
        var node = cell.Node;
        var isVertical = ScrollAxisIndex == 1;
        var startOfList = isVertical ? new Vector2(0.5f, 1) : new Vector2(0, 0.5f);
        node.AnchorMax = startOfList;
        node.AnchorMin = startOfList;
        var pivotFromTop = node.Size.Y * (1 - node.Pivot.Y);
        var pivotFromLeft = node.Size.X * node.Pivot.X;
        // A row starting at 115 with a height of 100 and a centered pivot is placed at -115 - 50 =
        // -165.
        node.AnchoredPosition = isVertical ? new(0, -_rowStarts[row] - pivotFromTop) : new(_rowStarts[row] + pivotFromLeft, 0);
        node.SetActive(true);
        cell.OnRowShown(row, model);
    }

    private void HideRow(int row)
    {
        _cellsByRow.Remove(row, out var cell);
        cell!.Node.SetActive(false);
        cell.OnRowHidden();
        // The pool is chosen by the cell's own template, since the row's model may have changed or
        // gone by now.
        GetPool(cell.TemplateIndex).Push(cell);
    }

    private void HideAllRows()
    {
        foreach (int row in _cellsByRow.Keys)
            HideRow(row);
    }

    private BaseRecycleScrollItem TakeCell(int template)
    {
        if (GetPool(template).TryPop(out var cell))
            return cell;
        cell = ViewFactory.Create<BaseRecycleScrollItem>(TemplateNames[template], content);
        cell.TemplateIndex = template;
        cell.Initialize(this, _parent);
        return cell;
    }

    /// <summary>
    /// Measures a template once, by creating a cell if the pool is empty. The cell then waits in
    /// the pool for the first row that needs it.
    /// </summary>
    private Vector2 GetCellSize(int template)
    {
        if (_cellSizesByTemplate.TryGetValue(template, out var size))
            return size;
        var cell = TakeCell(template);
        cell.Node.SetActive(false);
        GetPool(template).Push(cell);
        size = cell.Node.Size;
        _cellSizesByTemplate[template] = size;
        return size;
    }

    private Stack<BaseRecycleScrollItem> GetPool(int template)
    {
        if (!_poolsByTemplate.TryGetValue(template, out var pool))
        {
            pool = [];
            _poolsByTemplate[template] = pool;
        }
        return pool;
    }
}
