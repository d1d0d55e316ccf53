namespace Engine;

public abstract partial class Tween
{
    /// <param name="owner">The node that identifies the sequence. Destroying it also kills the sequence.</param>
    public static TweenSequence CreateSequence(Node? owner = null) => new(owner);

    /// <summary>Calls an action with the eased progress from 0 to 1.</summary>
    public static Tween AnimateProgress(float seconds, Action<float> setProgress, Node? owner = null) =>
        Create(owner, target: null, seconds, () => setProgress);

    public static Tween AnimateValue(float from, float to, float seconds, Action<float> set, Node? owner = null) =>
        AnimateProgress(seconds, t => set(Maths.LerpUnclamped(from, to, t)), owner);

    public static Tween AnimateValue(
        Func<float> get,
        Action<float> set,
        float to,
        float seconds,
        Node? owner = null,
        object? target = null
    ) => Create(owner, target, seconds, () =>
        {
            var from = get();
            return t => set(Maths.LerpUnclamped(from, to, t));
        });

    public static Tween AnimateValue(
        Func<Vector2> get,
        Action<Vector2> set,
        Vector2 to,
        float seconds,
        Node? owner = null,
        object? target = null
    ) => Create(owner, target, seconds, () =>
        {
            var from = get();
            return t => set(Vector2.Lerp(from, to, t));
        });

    public static Tween CallAfter(float seconds, Action callback, Node? owner = null) =>
        AnimateProgress(seconds, static _ => { }, owner).OnComplete(callback);

    /// <summary>
    /// Creates a tween for any kind of animation. <paramref name="createProgressSetter"/> is called when the tween starts. It reads the
    /// start values and returns an action that applies the progress, from 0 to 1.
    /// </summary>
    public static Tween Create(Node? owner, object? target, float seconds, Func<Action<float>> createProgressSetter) =>
        new SingleTween(owner, target, seconds, createProgressSetter);

    private sealed class SingleTween : Tween
    {
        private Func<Action<float>>? _createProgressSetter;
        private Action<float>? _setProgress;

        public SingleTween(Node? owner, object? target, float seconds, Func<Action<float>> begin)
            : base(owner, target)
        {
            Duration = MathF.Max(0, seconds);
            Ease = Ease.OutQuad;
            _createProgressSetter = begin;
        }

        private protected override void ReadStartValues() => _setProgress = IsOwnerDestroyed ? null : _createProgressSetter?.Invoke();

        private protected override void ApplyProgress(float progress)
        {
            if (!IsOwnerDestroyed)
                _setProgress?.Invoke(progress);
        }

        private protected override void ReleaseReferences()
        {
            base.ReleaseReferences();
            _createProgressSetter = null;
            _setProgress = null;
        }
    }
}
