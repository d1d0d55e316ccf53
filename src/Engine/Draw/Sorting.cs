using System.Collections.Immutable;

namespace Engine;

/// <summary>
/// Draws a node and its descendants on a separate layer, where clips of its ancestors have no effect. Without a layer, <see cref="Order"/>
/// sorts the node only among nodes with the same nearest Sorting ancestor.
/// </summary>
public sealed class Sorting : Component
{
    /// <summary>The layers from back to front. Nodes without a layer are on the first one.</summary>
    public static readonly ImmutableArray<string> Layers =
    [
        "Canvas",
        "Meta",
        "Board",
        "BoardCell",
        "BoardItem",
        "BoardItemAction",
        "BoardInfo",
        "Booster",
        "BoardCloud",
        "Popup",
        "Default",
        "TopLayer",
    ];

    public string? Layer
    {
        get => LayerIndex < 0 ? null : Layers[LayerIndex];
        set
        {
            var index = value is null ? -1 : Layers.IndexOf(value);
            if (value is not null && index < 0)
                throw new ArgumentException($"There is no layer '{value}'");
            LayerIndex = index;
        }
    }

    public int Order { get; set; }

    internal int LayerIndex { get; private set; } = -1;

    /// <summary>Returns the layer and order on which a node is drawn.</summary>
    public static (string Layer, int Order) GetLayerAndOrder(Node? node)
    {
        for (var current = node; current is not null; current = current.Parent)
            if (current.GetComponent<Sorting>() is { Enabled: true, Layer: { } layer } sorting)
                return (layer, sorting.Order);
        return (Layers[0], 0);
    }

    public void SetLayerAndOrder(string? layer, int order)
    {
        Layer = layer;
        Order = order;
        Enabled = true;
    }
}
