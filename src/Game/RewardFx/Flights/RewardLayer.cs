namespace RibbonRoom;

/// <summary>The sheet above both screens and all popups on which rewards fly.</summary>
public sealed class RewardLayer : Component
{
    private static RewardLayer? _activeLayer;

    public static Node? LayerNode => _activeLayer.IsAlive() ? _activeLayer.Node : null;

    /// <summary>Runs the action while there is a screen for it.</summary>
    public static void RunIfLayerExists(Action action)
    {
        if (LayerNode != null)
            action();
    }

    protected override void OnCreate() => _activeLayer = this;
}
