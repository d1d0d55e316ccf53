namespace Groundwork;

/// <summary>A loop together with what it plays on: its own node, unless another is named.</summary>
public sealed class AnimationPair : Component
{
    public AnimationLoop AnimationLoop = null!;
    public Node? AnimationTransform;
    public Picture? AnimationImage;

    /// <summary>Plays for as long as the node is shown, without any code.</summary>
    public bool PlaysByItself = true;

    private Sequence? _playing;
    private (Vector2 Position, Vector2 Scale, float Rotation) _rest;

    private Node Target => AnimationTransform ?? Node;

    public Sequence Play() => Play(Target, target: default);

    public Sequence Play(Node animationTransform, Vector2 target) =>
        AnimationLoop.StartAnim(
            animationTransform,
            AnimationImage ?? Target.Get<Visual>() ?? (Component?)Target.Get<Group>(),
            image: null,
            target
        );

    protected override void OnEnable()
    {
        if (!PlaysByItself)
            return;
        _rest = (Target.AnchoredPosition, Target.Scale, Target.Rotation);
        _playing = Play();
    }

    protected override void OnDisable()
    {
        if (_playing is null)
            return;
        _playing.Kill();
        (Target.AnchoredPosition, Target.Scale, Target.Rotation) = _rest;
    }
}
