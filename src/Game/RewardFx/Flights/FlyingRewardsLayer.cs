namespace RibbonRoom;

/// <summary>The layer in which rewards fly. It is drawn above the home screen, the board and all popups.</summary>
public sealed class FlyingRewardsLayer : Component
{
    private static FlyingRewardsLayer? _activeLayer;

    public static Node? LayerNode => _activeLayer.IsAlive() ? _activeLayer.Node : null;

    public static void RunIfLayerExists(Action action)
    {
        if (LayerNode != null)
            action();
    }

    protected override void OnCreate() => _activeLayer = this;
}
