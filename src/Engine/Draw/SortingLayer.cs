namespace Engine;

/// <summary>
/// The drawing layers from back to front. A node is on the first layer if neither the node nor an ancestor has a <see cref="Sorting"/> with a
/// layer.
/// </summary>
public enum SortingLayer
{
    Canvas,

    /// <summary>The home screen.</summary>
    Meta,
    Board,
    BoardCell,
    BoardItem,
    BoardItemAction,
    BoardInfo,
    Booster,
    BoardCloud,
    Popup,

    /// <summary>Tutorials and tooltips.</summary>
    Default,
    TopLayer,
}
