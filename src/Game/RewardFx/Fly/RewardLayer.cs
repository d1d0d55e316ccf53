namespace RibbonRoom;

/// <summary>The sheet above both screens and all popups on which rewards fly.</summary>
public sealed class RewardLayer : Component
{
    private static RewardLayer? _current;

    public static Node? Area => _current.IsAlive() ? _current.Node : null;

    /// <summary>Runs the action while there is a screen for it.</summary>
    public static void Run(Action action)
    {
        if (Area != null)
            action();
    }

    protected override void OnCreate() => _current = this;
}
