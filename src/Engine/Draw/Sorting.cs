using System.Collections.Immutable;

namespace Engine;

/// <summary>
/// Draws a node and its descendants on a separate layer, where clips of its ancestors have no effect. If no layer is set,
/// <see cref="Order"/> only moves the node in front of or behind other nodes that share the same nearest ancestor with a Sorting.
/// </summary>
public sealed class Sorting : Component
{
    /// <summary>
    /// The layers from back to front. A node is on the first layer if neither the node nor an ancestor has a Sorting with a layer.
    /// </summary>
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
