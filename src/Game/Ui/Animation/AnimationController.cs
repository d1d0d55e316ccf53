namespace VevazAzovaz.Ui;

/// <summary>Owns the running sequences of a view, so that they can be killed together and never outlive it.</summary>
public sealed class AnimationController : Component
{
    private readonly List<Sequence?> _sequences = [];

    /// <summary>A failed start is reported and gives nothing. A group is not faded through here.</summary>
    public Sequence? StartLoop(
        AnimationLoop? loop,
        Node transformItem,
        Component? optionalObject = null,
        Picture? image = null,
        Vector2 target = default,
        Vector2 dynamicTarget = default
    )
    {
        try
        {
            ArgumentNullException.ThrowIfNull(loop);
            var sequence = loop.StartAnim(
                transformItem,
                optionalObject is Picture or Label ? optionalObject : null,
                image,
                target,
                dynamicTarget
            );
            Add(sequence);
            return sequence;
        }
        catch (Exception error)
        {
            LogManager.LogWarning(
                "AnimationController Start Loop not successful. This is Safety Check to prevent crashes. Exception Stace: "
                    + error.StackTrace
            );
            EventBus<BoardEvent.AnimationLoopException>.Raise(new(error));
            return null;
        }
    }

    public Sequence? StartLoopTargetPosition(AnimationLoop? loop, Node transformItem, Vector2 targetPosition) =>
        StartLoop(loop, transformItem, target: targetPosition);

    /// <summary>Spares up to four sequences, of which it goes on owning the first. An empty entry stops it where it stands.</summary>
    public void KillActiveLoops(
        Sequence? exception1 = null,
        Sequence? exception2 = null,
        Sequence? exception3 = null,
        Sequence? exception4 = null
    )
    {
        foreach (var sequence in _sequences.ToArray())
        {
            if (sequence is null)
                return;
            if (sequence != exception1 && sequence != exception2 && sequence != exception3 && sequence != exception4)
                sequence.Kill();
        }
        _sequences.Clear();
        if (exception1 is not null)
            _sequences.Add(exception1);
    }

    public void Add(Sequence? sequence)
    {
        // Long-lived views start loops for hours; what has ended need not be kept.
        _sequences.RemoveAll(static old => old is { IsKilled: true });
        _sequences.Add(sequence);
    }

    public Sequence GetSequence()
    {
        var sequence = Tween.Sequence(Node);
        Add(sequence);
        return sequence;
    }

    protected override void OnDestroy() => KillActiveLoops();
}
