namespace Groundwork;

/// <summary>The running animations of a view. They are stopped when the view is destroyed.</summary>
public sealed class RunningAnimations : Component
{
    private readonly List<TweenSequence?> _runningSequences = [];

    /// <summary>Starts an animation. If that fails, the error is reported and null is returned. Fade steps have no effect.</summary>
    public TweenSequence? StartAnimation(AnimationPreset? preset, Node node, Vector2 target = default)
    {
        try
        {
            ArgumentNullException.ThrowIfNull(preset);
            var sequence = preset.StartAnimation(node, target);
            AddSequence(sequence);
            return sequence;
        }
        catch (Exception error)
        {
            LogManager.LogWarning(
                "AnimationController Start Loop not successful. This is Safety Check to prevent crashes. Exception Stace: "
                    + error.StackTrace
            );
            return null;
        }
    }

    public TweenSequence? StartAnimationTowards(AnimationPreset? preset, Node node, Vector2 targetPosition) =>
        StartAnimation(preset, node, target: targetPosition);

    /// <summary>Stops the animations in the order of the list. If the list contains null, the animations after it continue.</summary>
    public void StopAllAnimations()
    {
        foreach (var sequence in _runningSequences.ToArray())
        {
            if (sequence is null)
                return;
            sequence.Kill();
        }
        _runningSequences.Clear();
    }

    public void AddSequence(TweenSequence? sequence)
    {
        // Ended animations are removed, because views that exist for hours start many of them.
        _runningSequences.RemoveAll(static old => old is { IsKilled: true });
        _runningSequences.Add(sequence);
    }

    public TweenSequence CreateSequence()
    {
        var sequence = Tween.CreateSequence(Node);
        AddSequence(sequence);
        return sequence;
    }

    protected override void OnDestroy() => StopAllAnimations();
}
