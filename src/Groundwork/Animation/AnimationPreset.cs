using Newtonsoft.Json.Linq;

namespace Groundwork;

/// <summary>
/// An animation from the game's content. It exists only once, so it cannot change. <see cref="CopyWithStep"/> returns a variant.
/// </summary>
public sealed record AnimationPreset
{
    private const float FadeSeconds = 0.12f;

    /// <summary>The number of repetitions, or -1 for an endless animation.</summary>
    public int RetryCount { get; init; } = 1;

    /// <summary>The pause before each repetition.</summary>
    public float Delay { get; init; }

    public bool IgnoreDelay { get; init; }

    /// <summary>The steps in their order.</summary>
    public IReadOnlyDictionary<string, AnimationStep> AnimationItems { get; init; } = new OrderedDictionary<string, AnimationStep>();

    /// <summary>Returns the animation with this name from <c>content/loops</c>.</summary>
    public static AnimationPreset GetByName(string name) => AnimationPresetLibrary.GetPresetByName(name);

    /// <param name="node">The node that moves.</param>
    /// <param name="fadeComponent">The component that fade steps change: a picture, a label, a group or a figure.</param>
    /// <param name="fallbackImage">The picture that fades instead if <paramref name="fadeComponent"/> cannot fade.</param>
    /// <param name="target">The destination of the steps that have one.</param>
    /// <param name="pointWhoseDistanceSetsDuration">The point whose distance determines the duration of dynamic steps.</param>
    public TweenSequence StartAnimation(
        Node node,
        Component? fadeComponent = null,
        Picture? fallbackImage = null,
        Vector2 target = default,
        Vector2 pointWhoseDistanceSetsDuration = default
    )
    {
        var sequence = Tween.CreateSequence(node).SetLoops(RetryCount);
        if (!IgnoreDelay)
            sequence.PrependInterval(Delay);
        var canComponentFade = fadeComponent is Visual or Group;
        var fadeTarget = canComponentFade ? fadeComponent : fallbackImage;
        foreach (var step in AnimationItems.Values)
        {
            var tween = step.StartStep(node, fadeTarget, target, pointWhoseDistanceSetsDuration);
            if (tween is null)
                continue;
            if (step.Join)
                sequence.AppendInParallel(tween);
            else
                sequence.Append(tween);
        }
        return sequence;
    }

    public TweenSequence StartAnimation(Node node, Vector2 target) =>
        StartAnimation(node, fadeComponent: null, fallbackImage: null, target);

    public T? FindStepByKey<T>(string key)
        where T : AnimationStep => (T?)AnimationItems.GetValueOrDefault(key);

    /// <summary>Returns a copy with another version of one step. If there is no such step, the copy has none either.</summary>
    /// <param name="changeStep">Gets the step and returns its new version.</param>
    public AnimationPreset CopyWithStep<T>(string key, Func<T, T> changeStep)
        where T : AnimationStep =>
        FindStepByKey<T>(key) is { } step
            ? this with
            {
                AnimationItems = new OrderedDictionary<string, AnimationStep>(AnimationItems) { [key] = changeStep(step) },
            }
            : this;

    /// <summary>
    /// Shakes a locked object from side to side. Does nothing while the node is animated, because a second shake would end at a tilted
    /// angle.
    /// </summary>
    public static void ShakeToShowNodeIsLocked(Node node)
    {
        if (!ActiveTweens.IsTargetAnimated(node))
            GetByName("Refuse").StartAnimation(node);
    }

    /// <summary>Shrinks the node, then deactivates it.</summary>
    public static void HideWithPop(Node node) => GetByName("PopOut").StartAnimation(node).OnComplete(() => node.SetActive(false));

    /// <summary>Fades the node out, then deactivates it.</summary>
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
}
