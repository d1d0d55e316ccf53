namespace Engine;

/// <summary>
/// A value of a static class that belongs to one game. When the game ends, a new value replaces it, so that the next game in the same
/// process begins without the state of the previous one.
/// </summary>
public sealed class PerGame<T> : PerGame
{
    private readonly Func<T> _createValue;

    public PerGame(Func<T> createValue)
    {
        _createValue = createValue;
        Value = createValue();
    }

    public T Value { get; set; }

    private protected override void ReplaceValue() => Value = _createValue();
}

/// <summary>The list of all <see cref="PerGame{T}"/> values.</summary>
public abstract class PerGame
{
    private static readonly List<PerGame> All = [];

    private protected PerGame()
    {
        // The runtime may initialize a static class on any thread.
        lock (All)
            All.Add(this);
    }

    internal static void ReplaceAllValues()
    {
        List<PerGame> all;
        lock (All)
            all = [.. All];
        all.ForEach(static each => each.ReplaceValue());
    }

    private protected abstract void ReplaceValue();
}
