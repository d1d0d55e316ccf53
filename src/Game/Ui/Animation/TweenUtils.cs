namespace VevazAzovaz.Ui;

/// <summary>The game's timer for short waits.</summary>
public static class TweenUtils
{
    /// <summary>Counts real time, so it also fires while the game is stopped.</summary>
    public static Tween DOAction(Action action, float duration, Node? owner = null) => Tween.After(duration, action, owner).RealTime();
}
