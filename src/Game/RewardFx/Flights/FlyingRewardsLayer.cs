namespace RibbonRoom;

/// <summary>The layer in which rewards fly. It is drawn above the home screen, the board and all popups.</summary>
public sealed class FlyingRewardsLayer : Component
{
    private static readonly PerGame<FlyingRewardsLayer?> ActiveLayer = new(static () => null);

    public static Node? LayerNode => ActiveLayer.Value is { IsDestroyed: false } layer ? layer.Node : null;

    public static void RunIfLayerExists(Action action)
    {
        if (LayerNode != null)
            action();
    }

    protected override void OnCreate() => ActiveLayer.Value = this;
}
