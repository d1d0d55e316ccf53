namespace Engine;

/// <summary>
/// Draws a node and its descendants on a separate layer, where clips of its ancestors have no effect. If no layer is set,
/// <see cref="Order"/> only moves the node in front of or behind other nodes that share the same nearest ancestor with a Sorting.
/// </summary>
public sealed class Sorting : Component
{
    /// <summary>The layer of the node, or null to stay on the layer of the ancestors.</summary>
    public SortingLayer? Layer { get; set; }

    public int Order { get; set; }

    /// <summary>Returns the layer and order on which a node is drawn.</summary>
    public static (SortingLayer Layer, int Order) GetLayerAndOrder(Node? node)
    {
        for (var current = node; current is not null; current = current.Parent)
            if (current.GetComponent<Sorting>() is { Enabled: true, Layer: { } layer } sorting)
                return (layer, sorting.Order);
        return (default, 0);
    }

    public void SetLayerAndOrder(SortingLayer? layer, int order)
    {
        Layer = layer;
        Order = order;
        Enabled = true;
    }
}
