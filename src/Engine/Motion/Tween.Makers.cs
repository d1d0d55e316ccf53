namespace Engine;

public abstract partial class Tween
{
    /// <param name="owner">The sequence is killed with it, and known by it.</param>
    public static Sequence Sequence(Node? owner = null) => new(owner);

    /// <summary>Tells the eased progress, from 0 to 1.</summary>
    public static Tween Progress(float seconds, Action<float> show, Node? owner = null) => Of(owner, target: null, seconds, () => show);

    public static Tween Value(float from, float to, float seconds, Action<float> set, Node? owner = null) =>
        Progress(seconds, t => set(Maths.LerpUnclamped(from, to, t)), owner);

    public static Tween Value(Func<float> get, Action<float> set, float to, float seconds, Node? owner = null, object? target = null) =>
        Of(owner, target, seconds, () =>
        {
            var from = get();
            return t => set(Maths.LerpUnclamped(from, to, t));
        });

    public static Tween Value(
        Func<Vector2> get,
        Action<Vector2> set,
        Vector2 to,
        float seconds,
        Node? owner = null,
        object? target = null
    ) => Of(owner, target, seconds, () =>
        {
            var from = get();
            return t => set(Vector2.Lerp(from, to, t));
        });

    /// <summary>Calls once after a while, unless killed before.</summary>
    public static Tween After(float seconds, Action call, Node? owner = null) => Progress(seconds, static _ => { }, owner).OnComplete(call);

    /// <summary>The general form: <paramref name="begin"/> reads the start values when the tween begins, and answers how to show a progress.</summary>
    public static Tween Of(Node? owner, object? target, float seconds, Func<Action<float>> begin) =>
        new Single(owner, target, seconds, begin);

    private sealed class Single : Tween
    {
        private Func<Action<float>>? _begin;
        private Action<float>? _show;

        public Single(Node? owner, object? target, float seconds, Func<Action<float>> begin)
            : base(owner, target) => (Duration, Ease, _begin) = (MathF.Max(0, seconds), Ease.OutQuad, begin);

        private protected override void Begin() => _show = IsOrphan ? null : _begin?.Invoke();

        private protected override void Show(float progress)
        {
            if (!IsOrphan)
                _show?.Invoke(progress);
        }

        private protected override void LetGo()
        {
            base.LetGo();
            (_begin, _show) = (null, null);
        }
    }
}
