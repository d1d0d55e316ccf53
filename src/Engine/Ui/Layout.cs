namespace Engine;

public enum LayoutKind
{
    Row,
    Column,
    Grid,
}

/// <summary>Tells the <see cref="Layout"/> of the parent node how to place this node.</summary>
public sealed class LayoutItem : Component
{
    public bool IsIgnoredByLayout { get; set; }

    /// <summary>
    /// The weight with which this child gets a part of the free space in a row or column, in addition to its preferred size.
    /// </summary>
    public float Flex { get; set; }

    /// <summary>
    /// The width and height that the layout gives the child. If one of them is 0, the child keeps its own width or height.
    /// </summary>
    public Vector2 PreferredSize { get; set; }
}

/// <summary>
/// Arranges the active children of its node in a row, column or grid at the end of each frame. While it is disabled, the children can be
/// moved freely.
/// </summary>
public sealed class Layout : Component
{
    private static readonly List<Layout> Instances = [];

    private readonly List<Node> _childrenToPlace = [];

    public LayoutKind Kind { get; set; }
    public EdgeDistances Padding { get; set; }

    /// <summary>The space between the children. A row uses only the X value, a column only the Y value.</summary>
    public Vector2 Spacing { get; set; }
    public Align Align { get; set; } = Align.Center;
    public bool Reverse { get; set; }

    /// <summary>True if children get the full height of a row or the full width of a column.</summary>
    public bool FillAcross { get; set; }

    /// <summary>A label in a row that shrinks to the space that the other children leave. The label must have FitWidth set.</summary>
    public Label? ShrinkingLabel { get; set; }

    /// <summary>True if the node's width is set to the width of its content. FitHeight does the same for the height.</summary>
    public bool FitWidth { get; set; }
    public bool FitHeight { get; set; }

    /// <summary>The size of a cell in a grid. If <see cref="Columns"/> is 0, a row has as many columns as fit.</summary>
    public Vector2 Cell { get; set; } = new(100);
    public int Columns { get; set; }

    /// <summary>True if the cells of a grid shrink to fit into the node.</summary>
    public bool ShrinksToFit { get; set; }

    /// <summary>The size that the children needed in the last layout, including the padding.</summary>
    public Vector2 PreferredSize { get; private set; }

    /// <summary>Positions the children at once, even if the layout is disabled.</summary>
    public void PlaceChildren()
    {
        CollectAndResizeChildren();
        if (ShrinkingLabel is not null && !FitWidth)
            ShrinkLabel(ShrinkingLabel);
        if (Kind == LayoutKind.Grid)
            PlaceInGrid();
        else
            PlaceInRowOrColumn(Kind == LayoutKind.Row ? 0 : 1);
    }

    private void CollectAndResizeChildren()
    {
        _childrenToPlace.Clear();
        for (var i = 0; i < Node.ChildCount; i++)
        {
            var child = Node.Children[Reverse ? Node.ChildCount - 1 - i : i];
            var item = child.GetComponent<LayoutItem>();
            if (!child.Active || item is { IsIgnoredByLayout: true })
                continue;
            _childrenToPlace.Add(child);
            UpdateChildSize(child, item);
        }
    }

    protected override void OnCreate() => Instances.Add(this);

    internal static void PlaceChildrenOfAllLayouts()
    {
        Instances.RemoveAll(static layout => layout.IsDestroyed);
        foreach (var layout in Instances)
            if (layout.IsActiveAndEnabled)
                layout.PlaceChildren();
    }

    private static void UpdateChildSize(Node child, LayoutItem? item)
    {
        var innerLayout = child.GetComponent<Layout>();
        if (innerLayout is { Enabled: true } && (innerLayout.FitWidth || innerLayout.FitHeight))
            innerLayout.PlaceChildren();
        if (item is null)
            return;
        var size = item.PreferredSize;
        child.Size = new Vector2(size.X > 0 ? size.X : child.Size.X, size.Y > 0 ? size.Y : child.Size.Y);
    }

    private void ShrinkLabel(Label label)
    {
        var room = Node.Size.X - Padding.TotalWidthAndHeight.X;
        foreach (var item in _childrenToPlace)
            if (item != label.Node)
                room -= item.Size.X + Spacing.X;
        label.MaxWidth = MathF.Max(1, room);
        if (label.Text == "")
            _childrenToPlace.Remove(label.Node);
    }

    private void PlaceInRowOrColumn(int axis)
    {
        var across = 1 - axis;
        var (contentSize, totalFlex) = MeasureRowOrColumn(axis, across);
        var room = FitNodeAndGetInnerSize(contentSize);
        var spare = room[axis] - contentSize[axis];
        var cursor = Vector2.Zero;
        cursor[axis] = totalFlex > 0 ? 0 : spare * ShareOfFreeSpaceBeforeContent[axis];
        foreach (var item in _childrenToPlace)
        {
            var size = item.Size;
            if (GetFlex(item) > 0)
                size[axis] = GetPreferredLength(item, axis) + MathF.Max(0, spare) * GetFlex(item) / totalFlex;
            if (FillAcross)
                size[across] = room[across];
            cursor[across] = (room[across] - size[across]) * ShareOfFreeSpaceBeforeContent[across];
            PlaceChild(item, cursor, size);
            cursor[axis] += size[axis] + Spacing[axis];
        }
    }

    private (Vector2 ContentSize, float TotalFlex) MeasureRowOrColumn(int axis, int crossAxis)
    {
        var contentSize = Vector2.Zero;
        var totalFlex = 0f;
        foreach (var item in _childrenToPlace)
        {
            contentSize[axis] += GetPreferredLength(item, axis) + Spacing[axis];
            contentSize[crossAxis] = MathF.Max(contentSize[crossAxis], item.Size[crossAxis]);
            totalFlex += GetFlex(item);
        }
        var hasSpacingAfterLastChild = _childrenToPlace.Count > 0;
        if (hasSpacingAfterLastChild)
            contentSize[axis] -= Spacing[axis];
        return (contentSize, totalFlex);
    }

    private void PlaceInGrid()
    {
        var (scale, columns) = ShrinksToFit ? FindGridWithLargestCells() : (1, Columns);
        var cell = Cell * scale;
        var spacing = Spacing * scale;
        var step = cell + spacing;
        var usesAllFittingColumns = columns == 0;
        if (usesAllFittingColumns)
            columns = CountFittingColumns(step.X, spacing.X);
        var usedColumns = Math.Min(columns, _childrenToPlace.Count);
        var rows = (_childrenToPlace.Count + columns - 1) / columns;
        var contentSize = Vector2.Max(new Vector2(usedColumns, rows) * step - spacing, Vector2.Zero);
        var room = FitNodeAndGetInnerSize(contentSize);
        for (var i = 0; i < _childrenToPlace.Count; i++)
        {
            var row = i / columns;
            var column = i % columns;
            var childrenInRow = Math.Min(columns, _childrenToPlace.Count - row * columns);
            var rowSize = contentSize.WithX(childrenInRow * step.X - spacing.X);
            var rowStart = (room - rowSize) * ShareOfFreeSpaceBeforeContent;
            PlaceChild(_childrenToPlace[i], rowStart + new Vector2(column, row) * step, cell);
        }
    }

    private int CountFittingColumns(float columnStep, float spacing)
    {
        const float RoundingTolerance = 0.01f;
        var roomWithSpacingAfterLastColumn = Node.Size.X - Padding.TotalWidthAndHeight.X + spacing;
        return Math.Max(1, (int)((roomWithSpacingAfterLastColumn + RoundingTolerance) / columnStep));
    }

    /// <summary>
    /// Finds the number of columns with which the cells are largest. Each number of rows is tried, because eight children would otherwise
    /// be arranged as seven and one.
    /// </summary>
    private (float Scale, int Columns) FindGridWithLargestCells()
    {
        var room = Vector2.Max(Node.Size - Padding.TotalWidthAndHeight, Vector2.One);
        var best = (Scale: 0f, Columns: 1);
        for (var rows = 1; rows <= _childrenToPlace.Count && best.Scale < 1; rows++)
        {
            var columns = (_childrenToPlace.Count + rows - 1) / rows;
            var unscaledSize = new Vector2(columns, rows) * (Cell + Spacing) - Spacing;
            var fittingScales = room / unscaledSize;
            var scale = MathF.Min(1, MathF.Min(fittingScales.X, fittingScales.Y));
            if (scale > best.Scale)
                best = (scale, columns);
        }
        return best;
    }

    /// <summary>The share of the free space that lies to the left of the content (X) and above the content (Y).</summary>
    private Vector2 ShareOfFreeSpaceBeforeContent => new(Align.ToPivot().X, 1 - Align.ToPivot().Y);

    private static float GetFlex(Node child) => child.GetComponent<LayoutItem>()?.Flex ?? 0;

    private static float GetPreferredLength(Node child, int axis) =>
        child.GetComponent<LayoutItem>() is { Flex: > 0 } wishes ? wishes.PreferredSize[axis] : child.Size[axis];

    private Vector2 FitNodeAndGetInnerSize(Vector2 contentSize)
    {
        PreferredSize = contentSize + Padding.TotalWidthAndHeight;
        if (FitWidth || FitHeight)
            Node.Size = new Vector2(FitWidth ? PreferredSize.X : Node.Size.X, FitHeight ? PreferredSize.Y : Node.Size.Y);
        return Node.Size - Padding.TotalWidthAndHeight;
    }

    private void PlaceChild(Node child, Vector2 fromTopLeft, Vector2 size)
    {
        if (child.Size != size)
            child.Size = size;
        var lowerLeft = new Vector2(Node.Rect.Min.X + Padding.Left + fromTopLeft.X, Node.Rect.Max.Y - Padding.Top - fromTopLeft.Y - size.Y);
        child.Position = lowerLeft + size * child.Pivot;
    }
}
