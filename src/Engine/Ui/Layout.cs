namespace Engine;

public enum LayoutKind
{
    Row,
    Column,
    Grid,
}

/// <summary>A child's wishes towards the layout above it.</summary>
public sealed class LayoutItem : Component
{
    public bool Ignored { get; set; }

    /// <summary>Its share of the room that is left along a row or column, on top of its preferred size.</summary>
    public float Flex { get; set; }

    /// <summary>Where above 0, the size that the layout gives it.</summary>
    public Vector2 Preferred { get; set; }
}

/// <summary>Places the active children at the end of each frame. Disabled, it is frozen and they can be moved freely.</summary>
public sealed class Layout : Component
{
    private static readonly List<Layout> All = [];

    private readonly List<Node> _items = [];

    public LayoutKind Kind { get; set; }
    public Edges Padding { get; set; }

    /// <summary>Across and down; a row uses the first, a column the second.</summary>
    public Vector2 Spacing { get; set; }
    public Align Align { get; set; } = Align.Center;
    public bool Reverse { get; set; }

    /// <summary>Children take the whole height of a row or width of a column.</summary>
    public bool FillAcross { get; set; }

    /// <summary>In a row: a label that fits its own width shrinks to what the other children leave.</summary>
    public Label? Yielding { get; set; }

    /// <summary>The node takes the size of its content.</summary>
    public bool FitWidth { get; set; }
    public bool FitHeight { get; set; }

    /// <summary>Of a grid. Without <see cref="Columns"/> as many as fit stand in a row.</summary>
    public Vector2 Cell { get; set; } = new(100);
    public int Columns { get; set; }

    /// <summary>A grid of things that have no room stands in as many lines as leave them largest. They are never larger than its cell.</summary>
    public bool Shrinks { get; set; }

    /// <summary>What the children need, with the padding, as last laid out.</summary>
    public Vector2 PreferredSize { get; private set; }

    /// <summary>At once, also while frozen.</summary>
    public void Apply()
    {
        _items.Clear();
        for (var i = 0; i < Node.ChildCount; i++)
        {
            var child = Node.Children[Reverse ? Node.ChildCount - 1 - i : i];
            var wishes = child.Get<LayoutItem>();
            if (!child.Active || wishes is { Ignored: true })
                continue;
            _items.Add(child);
            if (child.Get<Layout>() is { Enabled: true } inner && (inner.FitWidth || inner.FitHeight))
                inner.Apply();
            if (wishes?.Preferred is { } size)
                child.Size = new Vector2(size.X > 0 ? size.X : child.Size.X, size.Y > 0 ? size.Y : child.Size.Y);
        }
        if (Yielding is not null && !FitWidth)
            Yield(Yielding);
        if (Kind == LayoutKind.Grid)
            PlaceGrid();
        else
            PlaceLine(Kind == LayoutKind.Row ? 0 : 1);
    }

    protected override void OnCreate() => All.Add(this);

    internal static void ApplyAll()
    {
        All.RemoveAll(static layout => layout.IsDestroyed);
        foreach (var layout in All)
            if (layout.IsRunning)
                layout.Apply();
    }

    private void Yield(Label label)
    {
        var room = Node.Size.X - Padding.Sum.X;
        foreach (var item in _items)
            if (item != label.Node)
                room -= item.Size.X + Spacing.X;
        label.MaxWidth = MathF.Max(1, room);
        if (label.Text == "")
            _items.Remove(label.Node);
    }

    private void PlaceLine(int along)
    {
        var across = 1 - along;
        var (needed, flex) = (Vector2.Zero, 0f);
        foreach (var item in _items)
        {
            needed[along] += OwnLength(item, along) + Spacing[along];
            needed[across] = MathF.Max(needed[across], item.Size[across]);
            flex += Flex(item);
        }
        if (_items.Count > 0)
            needed[along] -= Spacing[along];

        var room = TakeRoom(needed);
        var spare = room[along] - needed[along];
        var cursor = Vector2.Zero;
        cursor[along] = flex > 0 ? 0 : spare * Lead[along];
        foreach (var item in _items)
        {
            var size = item.Size;
            if (Flex(item) > 0)
                size[along] = OwnLength(item, along) + MathF.Max(0, spare) * Flex(item) / flex;
            if (FillAcross)
                size[across] = room[across];
            cursor[across] = (room[across] - size[across]) * Lead[across];
            Put(item, cursor, size);
            cursor[along] += size[along] + Spacing[along];
        }
    }

    private void PlaceGrid()
    {
        var (share, columns) = Shrinks ? Shrink() : (1, Columns);
        var (cell, spacing) = (Cell * share, Spacing * share);
        var step = cell + spacing;
        if (columns == 0)
            columns = Math.Max(1, (int)((Node.Size.X - Padding.Sum.X + spacing.X + 0.01f) / step.X));
        var needed = Vector2.Max(
            new Vector2(Math.Min(columns, _items.Count), (_items.Count + columns - 1) / columns) * step - spacing,
            Vector2.Zero
        );
        var room = TakeRoom(needed);
        for (var i = 0; i < _items.Count; i++)
        {
            var width = Math.Min(columns, _items.Count - i / columns * columns) * step.X - spacing.X;
            Put(_items[i], (room - needed.WithX(width)) * Lead + new Vector2(i % columns, i / columns) * step, cell);
        }
    }

    /// <summary>By lines and not by columns, or eight would stand as seven and one.</summary>
    private (float Share, int Columns) Shrink()
    {
        var room = Vector2.Max(Node.Size - Padding.Sum, Vector2.One);
        var best = (Share: 0f, Columns: 1);
        for (var lines = 1; lines <= _items.Count && best.Share < 1; lines++)
        {
            var columns = (_items.Count + lines - 1) / lines;
            var fit = room / (new Vector2(columns, lines) * (Cell + Spacing) - Spacing);
            var share = MathF.Min(1, MathF.Min(fit.X, fit.Y));
            if (share > best.Share)
                best = (share, columns);
        }
        return best;
    }

    /// <summary>The share of spare room that lies left of and above the content.</summary>
    private Vector2 Lead => new(Align.ToShares().X, 1 - Align.ToShares().Y);

    private static float Flex(Node item) => item.Get<LayoutItem>()?.Flex ?? 0;

    private static float OwnLength(Node item, int along) =>
        item.Get<LayoutItem>() is { Flex: > 0 } wishes ? wishes.Preferred[along] : item.Size[along];

    private Vector2 TakeRoom(Vector2 needed)
    {
        PreferredSize = needed + Padding.Sum;
        if (FitWidth || FitHeight)
            Node.Size = new Vector2(FitWidth ? PreferredSize.X : Node.Size.X, FitHeight ? PreferredSize.Y : Node.Size.Y);
        return Node.Size - Padding.Sum;
    }

    private void Put(Node item, Vector2 fromTopLeft, Vector2 size)
    {
        if (item.Size != size)
            item.Size = size;
        var lowerLeft = new Vector2(Node.Rect.Min.X + Padding.Left + fromTopLeft.X, Node.Rect.Max.Y - Padding.Top - fromTopLeft.Y - size.Y);
        item.Position = lowerLeft + size * item.Pivot;
    }
}
