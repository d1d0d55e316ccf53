namespace RibbonRoom;

/// <summary>A drawing layer and an order within it. If the layer is null, the order applies among neighboring nodes.</summary>
public sealed record SortingLayerAndOrder(SortingLayer? Layer, int SortingOrder)
{
    /// <summary>A value for <see cref="SortingOrder"/> that keeps the node's current order.</summary>
    public const int KeepCurrentOrder = -1000;
}

/// <summary>Moves nodes between the drawing layers, and defines the orders that the board, tutorials and effects share.</summary>
public static class SortingLayerManager
{
    public const int MergeHintSortingOffsetOfFrontItem = 16;
    public const int MergeHintSortingOffsetOfRearItem = 8;
    public const int CellFrameSortingOrderAboveJelly = 7;
    public const int DefaultCellFrameSortingOrder = 0;
    public const int DefaultBoardItemSortingOrder = 1;
    public const int DefaultTutorialSortingOrder = 5;
    public const int TutorialBoardCellSortingOrder = 10;
    public const int TutorialBoardItemSortingOrder = 20;

    /// <summary>
    /// Returns the layer and order in which a node is drawn. If the node has none of its own, they come from one of its parents.
    /// </summary>
    public static SortingLayerAndOrder GetLayerAndOrder(Node node)
    {
        var (layer, order) = Sorting.GetLayerAndOrder(node);
        return new(layer, order);
    }

    public static void SetLayerAndOrder(Node? node, SortingLayerAndOrder layerAndOrder) =>
        SetLayerAndOrder(node, layerAndOrder.Layer, layerAndOrder.SortingOrder);

    public static void SetLayerAndOrder(Node? node, SortingLayer? layer, int order)
    {
        if (!node.IsAlive())
            return;
        var sorting = node.GetOrAddComponent<Sorting>();
        sorting.SetLayerAndOrder(layer, order == SortingLayerAndOrder.KeepCurrentOrder ? sorting.Order : order);
    }

    public static void SetSortingOrder(Node node, int order) => SetLayerAndOrder(node, Sorting.GetLayerAndOrder(node).Layer, order);
}
