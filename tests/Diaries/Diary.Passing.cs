namespace Tests.DiariesTests;

// What comes and goes between two entries: flights, bursts, fills that glow, and what opens only to close again.
internal sealed partial class Diary
{
    private const double GlanceSeconds = 0.1;
    private const float Faint = 0.5f;

    /// <summary>Comes and goes on every bag that has something to give.</summary>
    private const string Glimmer = "SpawnerEnergyParticle";

    private readonly DrawOrder _order = new();
    private readonly HashSet<(Picture, Sprite, Node?)> _glanced = [];
    private readonly HashSet<string> _passing = [];

    /// <summary>Where the first burst of each name was, in quarters of what counts for pictures: coins that scatter take theirs along.</summary>
    private readonly Dictionary<string, string> _bursts = [];
    private HashSet<string> _still = [];
    private double _lastGlance;

    /// <summary>Looks after each frame, though not at each.</summary>
    private void Glance()
    {
        if (ScreenInput.IsAnyBlockActive)
            _heldSeconds += Time.RealDeltaSeconds;
        // A restart begins at 0.
        if (Time.RealSeconds >= _lastGlance && Time.RealSeconds < _lastGlance + GlanceSeconds)
            return;
        _lastGlance = Time.RealSeconds;
        AuditSaves();
        var entries = _order.CollectEntries(Node.Root, forPointer: false);
        WatchMotion(entries);
        foreach (ref readonly var entry in entries)
            if (entry.Alpha * entry.Visual!.Alpha > Faint && NameOf(entry.Visual) is { } name)
                if (_passing.Add(name) && entry.Visual is Particles && Seen.PlaceOf(entry.Node).Center is var place)
                    _bursts[name] = $" {ToCells(place.X / 4)},{ToCells(place.Y / 4)}";
    }

    /// <summary>Null for what is known already, and for what has no name.</summary>
    private string? NameOf(Visual visual) =>
        visual switch
        {
            Picture { Sprite: { Name: not "" } sprite } picture
                when picture.Node.Name != Glimmer && _glanced.Add((picture, sprite, picture.Node.Parent)) =>
                $"{Plain($"{picture.Node.Parent?.Name}/{picture.Node.Name}")} {PictureOf(sprite.Name)}",
            Label label when label.Node.GetComponentInParents<WarningText>() is not null => Plain($"“{label.Text}”"),
            Particles { IsPlaying: true, Loop: false } burst
                when burst.Node.Parent?.GetComponentInParents<Particles>() is null && !Echo.IsByChance(burst) => Plain(
                $"*{burst.Node.Name}"
            ),
            Figure figure when _hasClips && figure.GetPlayback() is { IsLooping: false, IsComplete: false } clip => Plain(
                $"{figure.Data?.Name} {clip.Name}"
            ),
            _ => null,
        };

    private void WritePassing()
    {
        var before = _still;
        (_lastGlance, _still) = (double.MaxValue, []);
        _glanced.Clear();
        var (passed, bursts) = (_passing.ToList(), new Dictionary<string, string>(_bursts));
        _passing.Clear();
        _bursts.Clear();
        Glance();
        _still = [.. _passing];
        foreach (var thing in passed.Except(before).Except(_still).Order(StringComparer.Ordinal))
            _text.WriteLine($"  passed {thing}{bursts.GetValueOrDefault(thing)}");
    }
}
