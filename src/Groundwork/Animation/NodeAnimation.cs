namespace Groundwork;

/// <summary>A loop together with what it plays on: its own node, unless another is named.</summary>
public sealed class NodeAnimation : Component
{
    public AnimationLoop AnimationLoop = null!;
    public Node? AnimationTransform;
    public Picture? AnimationImage;

    /// <summary>Plays for as long as the node is shown, without any code.</summary>
    public bool PlaysAutomatically = true;

    private Sequence? _runningSequence;
    private (Vector2 Position, Vector2 Scale, float Rotation) _initialTransform;

    private Node Target => AnimationTransform ?? Node;

    public Sequence Play() => Play(Target, target: default);

    public Sequence Play(Node animationTransform, Vector2 target) =>
        AnimationLoop.StartAnimation(
            animationTransform,
            AnimationImage ?? Target.GetComponent<Visual>() ?? (Component?)Target.GetComponent<Group>(),
            image: null,
            target
        );

    protected override void OnEnable()
    {
        if (!PlaysAutomatically)
            return;
        _initialTransform = (Target.AnchoredPosition, Target.Scale, Target.Rotation);
        _runningSequence = Play();
    }

    protected override void OnDisable()
    {
        if (_runningSequence is null)
            return;
        _runningSequence.Kill();
        (Target.AnchoredPosition, Target.Scale, Target.Rotation) = _initialTransform;
    }
}
