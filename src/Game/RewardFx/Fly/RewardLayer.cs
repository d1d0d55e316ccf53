namespace VevazAzovaz.RewardFx;

/// <summary>The sheet above both screens and all popups on which rewards fly.</summary>
public sealed class RewardLayer : Component
{
    private static RewardLayer? _current;

    public static Node? Area => _current.IsAlive() ? _current.Node : null;

    protected override void OnCreate() => _current = this;
}
