namespace Engine;

/// <summary>
/// All existing tweens. The target of a tween is the node or component for which it was created. Tweens inside a sequence are controlled
/// only by the sequence.
/// </summary>
public static class ActiveTweens
{
    private static readonly List<Tween> AllTweens = [];

    public static int Count => AllTweens.Count(static tween => !tween.IsKilled && !tween.IsInSequence);

    public static void KillByTarget(object? target, bool complete = false) => FindByTarget(target).ForEach(tween => tween.Kill(complete));

    public static bool IsTargetAnimated(object? target)
    {
        foreach (var tween in AllTweens)
            if (tween.IsRunning && HasTarget(tween, target))
                return true;
        return false;
    }

    internal static void Add(Tween tween) => AllTweens.Add(tween);

    internal static void KillTweensOwnedBy(Node node) =>
        AllTweens.FindAll(tween => tween.Owner == node && !tween.IsInSequence).ForEach(static tween => tween.Kill());

    internal static void Update()
    {
        // Tweens that are created during this loop only show their start values in this frame.
        for (var i = 0; i < AllTweens.Count; i++)
            AllTweens[i].Update();
        AllTweens.RemoveAll(static tween => tween.IsKilled || tween.IsInSequence);
    }

    internal static void UpdateNewTweens()
    {
        for (var i = 0; i < AllTweens.Count; i++)
            if (AllTweens[i].WasCreatedThisFrame)
                AllTweens[i].Update();
    }

    internal static void Reset() => AllTweens.Clear();

    private static List<Tween> FindByTarget(object? target) => AllTweens.FindAll(tween => HasTarget(tween, target));

    private static bool HasTarget(Tween tween, object? target) => target is not null && !tween.IsInSequence && target.Equals(tween.Target);
}
