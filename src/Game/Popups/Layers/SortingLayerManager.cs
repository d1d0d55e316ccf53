namespace RibbonRoom;

/// <summary>The drawing layers by name. Their order on screen is <see cref="Sorting.Layers"/>.</summary>
public enum SortingLayer
{
    Canvas,
    Booster,
    Board,
    BoardCell,
    BoardItemAction,
    BoardInfo,
    BoardItem,
    BoardCloud,
    Meta,
    Popup,
    TopLayer,
    Default,
}

/// <summary>A drawing layer and an order within it. Without a layer it is an order among neighbours.</summary>
public sealed record SortingData(string? Layer, int Order)
{
    /// <summary>The order that leaves a target's own as it is.</summary>
    public const int KeepOrder = -1000;
}

/// <summary>Moves nodes between the drawing layers, and knows the orders that board, tutorial and effects share.</summary>
public static class SortingLayerManager
{
    public const string Default = "Default",
        Canvas = "Canvas",
        Booster = "Booster",
        Board = "Board",
        BoardCell = "BoardCell",
        BoardItemAction = "BoardItemAction",
        BoardInfo = "BoardInfo",
        BoardItem = "BoardItem",
        BoardCloud = "BoardCloud",
        Meta = "Meta",
        Popup = "Popup",
        TopLayer = "TopLayer";

    public const int ItemMergeHintFrontExtraSortingOrder = 16;
    public const int ItemMergeHintBackExtraSortingOrder = 8;
    public const int CellSelectCursorJellySortingOrder = 7;
    public const int CellSelectCursorDefaultSortingOrder = 0;
    public const int DefaultBoardItemSortingOrder = 1;
    public const int TutorialDefaultSortingOrder = 5;
    public const int TutorialBoardCellSortingOrder = 10;
    public const int TutorialBoardItemSortingOrder = 20;

    public static string GetSortingLayerString(SortingLayer layer) => Enum.GetName(layer) ?? Default;

    /// <summary>Where the node is drawn now, by its own sorting or one above it.</summary>
    public static SortingData GetSortingData(Node node)
    {
        var (layer, order) = Sorting.Of(node);
        return new(layer, order);
    }

    public static void SetObjectSortingData(Node? node, SortingData data) => SetObjectSortingData(node, data.Layer, data.Order);

    public static void SetObjectSortingData(Node? node, SortingLayer layer, int order) =>
        SetObjectSortingData(node, GetSortingLayerString(layer), order);

    public static void SetObjectSortingData(Node? node, string? layer, int order)
    {
        if (!node.IsAlive())
            return;
        var sorting = node.GetOrAdd<Sorting>();
        sorting.Set(layer, order == SortingData.KeepOrder ? sorting.Order : order);
    }

    public static void SetObjectSortingOrder(Node node, int order) => SetObjectSortingData(node, Sorting.Of(node).Layer, order);
}
