namespace Engine;

/// <summary>
/// Whether the window can be seen, on a desktop that tells no program that its window was put away. When asked for the right moment for
/// another picture, it answers only while the last one is in sight.
/// </summary>
/// <param name="ask">Has the next picture bring the question; the answer calls what it is given. False where nobody can be asked.</param>
internal sealed class Visibility(Func<Action, bool> ask)
{
    private const ulong PatienceMs = 2000,
        StillMs = 1000;

    private bool _isAsked;
    private ulong _sentAt,
        _shownAt;

    /// <summary>A scene in which nothing moves has to be shown again at times, or nothing would bring the question.</summary>
    public bool WantsPicture(ulong now) => _sentAt == 0 && now - _shownAt >= StillMs;

    public bool IsLost(ulong now) => _sentAt > 0 && now - _sentAt >= PatienceMs;

    /// <summary>After each picture.</summary>
    public void Follow(ulong now)
    {
        _shownAt = now;
        if (!_isAsked)
            _isAsked = ask(Regain);
        else if (_sentAt == 0)
            _sentAt = now;
    }

    /// <summary>There was an answer, or another sign that somebody sees it.</summary>
    public void Regain() => (_isAsked, _sentAt) = (false, 0);
}
