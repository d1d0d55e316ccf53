namespace RibbonRoom;

/// <summary>The layer above both screens and all popups, in which rewards fly.</summary>
public sealed class RewardLayer : Component
{
    private static RewardLayer? _activeLayer;

    public static Node? LayerNode => _activeLayer.IsAlive() ? _activeLayer.Node : null;

    public static void RunIfLayerExists(Action action)
    {
        if (LayerNode != null)
            action();
    }

    protected override void OnCreate() => _activeLayer = this;
}
