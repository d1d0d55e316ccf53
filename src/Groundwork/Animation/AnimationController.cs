namespace Groundwork;

/// <summary>Owns the running sequences of a view, so that they can be killed together and never outlive it.</summary>
public sealed class AnimationController : Component
{
    /// <summary>A loop could not be started.</summary>
    public record struct LoopStartFailed(Exception Exception) : IEvent;

    private readonly List<Sequence?> _sequences = [];

    /// <summary>A failed start is reported and gives nothing. A group is not faded through here.</summary>
    public Sequence? StartLoop(AnimationLoop? loop, Node transformItem, Vector2 target = default)
    {
        try
        {
            ArgumentNullException.ThrowIfNull(loop);
            var sequence = loop.StartAnimation(transformItem, target);
            AddSequence(sequence);
            return sequence;
        }
        catch (Exception error)
        {
            LogManager.LogWarning(
                "AnimationController Start Loop not successful. This is Safety Check to prevent crashes. Exception Stace: "
                    + error.StackTrace
            );
            EventBus<LoopStartFailed>.Raise(new(error));
            return null;
        }
    }

    public Sequence? StartLoopTowards(AnimationLoop? loop, Node transformItem, Vector2 targetPosition) =>
        StartLoop(loop, transformItem, target: targetPosition);

    /// <summary>An empty entry stops it where it stands.</summary>
    public void KillLoops()
    {
        foreach (var sequence in _sequences.ToArray())
        {
            if (sequence is null)
                return;
            sequence.Kill();
        }
        _sequences.Clear();
    }

    public void AddSequence(Sequence? sequence)
    {
        // Long-lived views start loops for hours; what has ended need not be kept.
        _sequences.RemoveAll(static old => old is { IsKilled: true });
        _sequences.Add(sequence);
    }

    public Sequence CreateSequence()
    {
        var sequence = Tween.CreateSequence(Node);
        AddSequence(sequence);
        return sequence;
    }

    protected override void OnDestroy() => KillLoops();
}
