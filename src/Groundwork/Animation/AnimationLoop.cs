namespace Groundwork;

/// <summary>Authored motion: named steps that become one sequence each time the loop is started.</summary>
public sealed class AnimationLoop
{
    private const float FadeSeconds = 0.12f;

    /// <summary>How many passes; -1 for ever.</summary>
    public int RetryCount = 1;

    /// <summary>A pause in front of every pass.</summary>
    public float Delay;

    public bool IgnoreDelay;
    public OrderedDictionary<string, AnimationItem> AnimationItems = [];

    // The sequence itself would keep the last node that moved in memory, and with it a whole scene that has gone.
    private float _lastDuration;

    /// <summary>The one loop of that name in <c>content/loops</c>.</summary>
    public static AnimationLoop Named(string name) => AnimationLoopLibrary.Get(name);

    /// <param name="transform">What moves.</param>
    /// <param name="spriteOrMaterial">What fade steps work on: a picture, a label, a group or a figure.</param>
    /// <param name="image">Faded when nothing else is.</param>
    /// <param name="target">Where the steps that have a target go.</param>
    /// <param name="dynamicTarget">The point whose distance stretches dynamic steps.</param>
    public Sequence StartAnimation(
        Node transform,
        Component? spriteOrMaterial = null,
        Picture? image = null,
        Vector2 target = default,
        Vector2 dynamicTarget = default
    )
    {
        var sequence = Tween.CreateSequence(transform).SetLoops(RetryCount);
        if (!IgnoreDelay)
            sequence.PrependInterval(Delay);
        var fadeTarget = spriteOrMaterial is Visual or Group ? spriteOrMaterial : image;
        foreach (var step in AnimationItems.Values)
        {
            var tween = step.Start(transform, fadeTarget, target, dynamicTarget);
            if (tween is null)
                continue;
            if (step.Join)
                sequence.Join(tween);
            else
                sequence.Append(tween);
        }
        _lastDuration = sequence.TotalDuration;
        return sequence;
    }

    public Sequence StartAnimation(Node transform, Vector2 target) =>
        StartAnimation(transform, spriteOrMaterial: null, image: null, target);

    public Sequence StartAnimationTowards(Node transformItem, Vector2 targetPosition) => StartAnimation(transformItem, targetPosition);

    public T? GetAnimationItem<T>(string key)
        where T : AnimationItem => (T?)AnimationItems.GetValueOrDefault(key);

    /// <summary>What is locked shakes its head. A shake within another would end where that one swung just then, and leave it crooked.</summary>
    public static void PlayLockedShake(Node node)
    {
        if (!Tweens.IsRunning(node))
            Named("Refuse").StartAnimation(node);
    }

    /// <summary>The node shrinks and is inactive then.</summary>
    public static void HideWithPop(Node node) => Named("PopOut").StartAnimation(node).OnComplete(() => node.SetActive(false));

    /// <summary>The node fades and is inactive then.</summary>
    public static void HideWithFade(Node node)
    {
        if (!node.Active)
            return;
        var group = node.GetOrAddComponent<Group>();
        group
            .Fade(0, FadeSeconds)
            .OnComplete(() =>
            {
                node.SetActive(false);
                group.Alpha = 1;
            });
    }

    /// <summary>Of the last start, all its passes included.</summary>
    public float GetDuration() => _lastDuration;
}
