/*
 * Starts a preset when the component is enabled; when disabled, it kills that sequence and puts
 * position, scale and rotation back. Only the sequence started by OnEnable is stored, so whoever
 * calls Play directly has to stop the returned one.
 */
namespace Groundwork;

/// <summary>Plays an animation on its own node or on another one.</summary>
public sealed class NodeAnimation : Component
{
    public AnimationPreset AnimationPreset = null!;
    public Node? AnimatedNode;
    public Picture? AnimationImage;

    /// <summary>True to play the animation automatically while the node is active.</summary>
    public bool PlaysAutomatically = true;

    private TweenSequence? _runningSequence;
    private (Vector2 Position, Vector2 Scale, float Rotation) _initialTransform;

    private Node Target => AnimatedNode ?? Node;

    public TweenSequence Play() => Play(Target, target: default);

    /// <summary>
    /// What fades is looked up on Target, even if another node is passed to move. AnimationImage
    /// comes first, then a Visual, then a Group.
    /// </summary>
    public TweenSequence Play(Node node, Vector2 target) =>
        AnimationPreset.StartAnimation(
            node,
            AnimationImage ?? Target.GetComponent<Visual>() ?? (Component?)Target.GetComponent<Group>(),
            fallbackImage: null,
            target
        );

    protected override void OnEnable()
    {
        if (!PlaysAutomatically)
            return;
        // Must be read before Play, so that it holds the state from before the animation.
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
