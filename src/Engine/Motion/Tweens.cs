namespace Engine;

/// <summary>All living tweens. The target of a tween is the node or widget it was started on; those inside a sequence answer to it alone.</summary>
public static class Tweens
{
    private static readonly List<Tween> Live = [];

    public static int Count => Live.Count(static tween => !tween.IsKilled && !tween.IsNested);

    public static void Kill(object? target, bool complete = false) => Of(target).ForEach(tween => tween.Kill(complete));

    public static bool IsRunning(object? target)
    {
        foreach (var tween in Live)
            if (tween.IsRunning && Is(tween, target))
                return true;
        return false;
    }

    internal static void Add(Tween tween) => Live.Add(tween);

    internal static void KillOwnedBy(Node node) =>
        Live.FindAll(tween => tween.Owner == node && !tween.IsNested).ForEach(static tween => tween.Kill());

    internal static void Update()
    {
        // Those that begin meanwhile only show their start.
        for (var i = 0; i < Live.Count; i++)
            Live[i].Update();
        Live.RemoveAll(static tween => tween.IsKilled || tween.IsNested);
    }

    /// <summary>Those that have begun since the update show their start in this frame, too.</summary>
    internal static void ShowNew()
    {
        for (var i = 0; i < Live.Count; i++)
            if (Live[i].IsNew)
                Live[i].Update();
    }

    internal static void Reset() => Live.Clear();

    private static List<Tween> Of(object? target) => Live.FindAll(tween => Is(tween, target));

    private static bool Is(Tween tween, object? target) => target is not null && !tween.IsNested && target.Equals(tween.Target);
}
