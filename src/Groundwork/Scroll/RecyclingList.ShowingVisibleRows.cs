/*
 * Matches a limited set of cells to the rows that the scroll position brings into view. Row starts
 * are summed up in advance, so a binary search finds the visible range without visiting each row.
 * LateUpdate repeats this check, which hides cells outside the range and fills the gaps from one
 * pool per template. A cell is either assigned to a row in _cellsByRow or waiting in a pool, and
 * the methods that take one must put it in either place.
 */
namespace Groundwork;

public abstract partial class RecyclingList
{
    private readonly Dictionary<int, RecyclingListCell> _cellsByRow = [];
    private readonly Dictionary<int, Stack<RecyclingListCell>> _cellPoolsByTemplate = [];
    /// <summary>
    /// Sizes are kept per template, not per row, so rows that share a template get the same space.
    /// </summary>
    private readonly Dictionary<int, Vector2> _cellSizesByTemplate = [];

    /// <summary>The start position of each row. The last entry is the position after the last row.</summary>
    private readonly List<float> _rowStartOffsets = [0];

    /// <summary>The distance from the start of the list to the start of the visible area.</summary>
    internal float ScrollOffset
    {
        get => ScrollView.ScrollOffset[ScrollAxisIndex];
        set => ScrollView.ScrollOffset = ReplaceScrollAxisComponent(vector: default, value);
    }

    internal float ViewLength => Node.Size[ScrollAxisIndex];

    public float MaxScrollOffset => ScrollView.MaxScrollOffset[ScrollAxisIndex];

    public void UpdateRowPositions()
    {
        _rowStartOffsets.Clear();
        // The first row starts after the padding. Each later start adds the previous row's size
        // and the spacing, so the last entry includes one spacing too many, which the content size
        // subtracts again.
        _rowStartOffsets.Add(Padding);
        for (int row = 0; row < _rows.Count; row++)
            _rowStartOffsets.Add(_rowStartOffsets[^1] + GetRowSize(row)[ScrollAxisIndex] + Spacing);
        float scrolled = ScrollOffset;
        content.Size = ReplaceScrollAxisComponent(Node.Size, _rowStartOffsets[^1] - Spacing + Padding);
        // Clamped after the resize, because MaxScrollOffset depends on the content's new length.
        ScrollOffset = Math.Clamp(scrolled, 0, MaxScrollOffset);
    }

    public Vector2 GetRowSize(int index) => FindRow(index) is { } model ? GetCellSize(GetRowTemplateIndex(model)) : default;

    /// <summary>
    /// Indices outside the list yield the first row's start or the position after the last row.
    /// </summary>
    internal float GetRowStartOffset(int index) => _rowStartOffsets[Math.Clamp(index, 0, RowCount)];

    internal void ShowRowsInView()
    {
        int first = GetFirstVisibleRowIndex(),
            last = Math.Min(GetLastVisibleRowIndex(), RowCount - 1);
        foreach (int row in _cellsByRow.Keys)
            if (row < first || row > last)
                HideRow(row);
        // Rows that already have a cell are skipped, so OnRowShown runs when a row comes into view
        // and not in each frame.
        for (int row = first; row <= last; row++)
            if (!_cellsByRow.ContainsKey(row) && FindRow(row) is { } model)
                ShowRow(row, model);
    }

    protected override void LateUpdate() => ShowRowsInView();

    /// <summary>
    /// A list with a single template ignores the index in the model.
    /// </summary>
    private int GetRowTemplateIndex(RecyclingListRowModel model) => TemplateNames.Count == 1 ? 0 : model.TemplateIndex;

    private int FindRowAtOffset(float offset)
    {
        int index = _rowStartOffsets.BinarySearch(offset);
        // If no row starts exactly at the position, BinarySearch returns the bitwise complement of the next row's index. The position is
        // then in the row before.
        int row = index >= 0 ? index : ~index - 1;
        // Positions in the padding belong to the nearest row. For an empty list the result is 0,
        // and the inner Max keeps Clamp from throwing.
        return Math.Clamp(row, 0, Math.Max(0, RowCount - 1));
    }

    private void ShowRow(int row, RecyclingListRowModel model)
    {
        var cell = TakeCellFromPool(GetRowTemplateIndex(model));
        _cellsByRow[row] = cell;
        PlaceNodeInRow(cell.Node, row);
        cell.Node.SetActive(true);
        cell.OnRowShown(row, model);
    }

    /// <summary>
    /// Anchors the node to the start of the list and then shifts it by its pivot. In a horizontal
    /// list, a row starting at 200 with a width of 80 and a pivot of 0.5 is placed at 240.
    /// </summary>
    private void PlaceNodeInRow(Node node, int row)
    {
        var isVertical = ScrollAxisIndex == 1;
        var startOfList = isVertical ? new Vector2(0.5f, 1) : new Vector2(0, 0.5f);
        node.AnchorMax = startOfList;
        node.AnchorMin = startOfList;
        var pivotFromTop = node.Size.Y * (1 - node.Pivot.Y);
        var pivotFromLeft = node.Size.X * node.Pivot.X;
        node.AnchoredPosition = isVertical ? new(0, -_rowStartOffsets[row] - pivotFromTop) : new(_rowStartOffsets[row] + pivotFromLeft, 0);
    }

    /// <summary>
    /// The row must have a cell, as the lookup result is used without a check.
    /// </summary>
    private void HideRow(int row)
    {
        _cellsByRow.Remove(row, out var cell);
        cell!.Node.SetActive(false);
        cell.OnRowHidden();
        GetCellPool(cell.TemplateIndex).Push(cell);
    }

    private void HideAllRows()
    {
        foreach (int row in _cellsByRow.Keys)
            HideRow(row);
    }

    /// <summary>
    /// Creates a cell just when the pool is empty. Initialize runs at creation, whereas a reused
    /// cell learns about its new row through OnRowShown.
    /// </summary>
    private RecyclingListCell TakeCellFromPool(int template)
    {
        if (GetCellPool(template).TryPop(out var cell))
            return cell;
        cell = ViewFactory.Create<RecyclingListCell>(TemplateNames[template], content);
        cell.TemplateIndex = template;
        cell.Initialize(this, _listOwner);
        return cell;
    }

    private Vector2 GetCellSize(int template)
    {
        if (_cellSizesByTemplate.TryGetValue(template, out var size))
            return size;
        var cell = TakeCellFromPool(template);
        // The cell served for measuring and has no row yet, so it must not be visible.
        cell.Node.SetActive(false);
        GetCellPool(template).Push(cell);
        size = cell.Node.Size;
        _cellSizesByTemplate[template] = size;
        return size;
    }

    private Stack<RecyclingListCell> GetCellPool(int template)
    {
        if (!_cellPoolsByTemplate.TryGetValue(template, out var pool))
        {
            pool = [];
            _cellPoolsByTemplate[template] = pool;
        }
        return pool;
    }
}
