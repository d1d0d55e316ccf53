namespace RibbonRoom;

/// <summary>A bar that shows the player's experience.</summary>
public interface IXPProgressHandler
{
    /// <summary>Whether it takes updates now.</summary>
    bool IsActive { get; }

    ProgressBarFill? GetXpProgressBarFill();

    void OnXpInitialize(int totalXp, int currentXp);

    void OnXpUpdated(int newXp, ProgressBarFill.Options options);

    void OnLevelUp(ProgressBarFill.Options options);
}

/// <summary>The experience bars that are alive, so that whoever changes the XP can move them all without knowing them.</summary>
public static class XpProgressRegistry
{
    private static readonly List<IXPProgressHandler> Handlers = [];

    public static void Register(IXPProgressHandler handler)
    {
        if (!Handlers.Contains(handler))
            Handlers.Add(handler);
    }

    public static void Unregister(IXPProgressHandler handler) => Handlers.Remove(handler);

    /// <summary>May be walked while bars come and go: it reaches those it began with that are still there.</summary>
    public static IEnumerable<IXPProgressHandler> GetActiveHandlers() =>
        Handlers.ToArray().Where(handler => Handlers.Contains(handler) && handler.IsActive);

    public static void ForEachActive(Action<IXPProgressHandler> action)
    {
        foreach (var handler in GetActiveHandlers())
            action(handler);
    }
}
