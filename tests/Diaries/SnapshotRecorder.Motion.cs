namespace Tests.DiariesTests;

// Records what moves, grows, turns or fades between two entries, and how long the input is blocked meanwhile.
internal sealed partial class SnapshotRecorder
{
    private const float Turn = 30,
        QuarterSize = 0.25f;
    private const string Moves = "  moves ";

    private readonly Dictionary<Node, Track> _tracks = [];
    private readonly HashSet<Node> _watched = [];
    private double _blockedSeconds;

    private void WatchMotion(ReadOnlySpan<DrawOrder.Entry> entries)
    {
        foreach (ref readonly var entry in entries)
            for (var node = entry.Node; node is not null && _watched.Add(node); node = node.Parent)
            {
                if (!_tracks.TryGetValue(node, out var track))
                    _tracks[node] = track = new();
                track.AddFrame(node);
            }
        _watched.Clear();
    }

    private void WriteMotion()
    {
        // Nodes with the same name, such as flying coins, count as one.
        WriteEach(
            "moves",
            _tracks
                .Where(track => track.Value.HasMoved)
                .GroupBy(track => RemoveNumbers($"{track.Key.Parent?.Name}/{track.Key.Name}"), track => track.Value)
                .OrderBy(tracks => tracks.Key, StringComparer.Ordinal)
                .Select(tracks => tracks.Key + tracks.Aggregate(Track.Combine))
        );
        _tracks.Clear();
        if (_blockedSeconds >= 0.5)
            _text.WriteLine($"  waits {_blockedSeconds * 2:0},0");
        _blockedSeconds = 0;
    }

    /// <summary>The ranges of a node's position, size, rotation and opacity.</summary>
    private sealed class Track
    {
        private Range _x = new(),
            _y = new(),
            _size = new(),
            _turn = new(),
            _shade = new();

        public bool HasMoved => MathF.Max(_x.Length, _y.Length) > 2 * Cell || _size.Length > QuarterSize || Turns || Fades;

        private bool Turns => _turn.Length > Turn;
        private bool Fades => _shade.Length > HalfOpacity;

        public void AddFrame(Node node)
        {
            _x = _x.With(node.AnchoredPosition.X);
            _y = _y.With(node.AnchoredPosition.Y);
            _size = _size.With(MathF.Abs(node.Scale.Y));
            _turn = _turn.With(node.Rotation);
            foreach (var component in node.Components)
                if (component is Group group)
                    _shade = _shade.With(group.Alpha);
                else if (component is Visual visual)
                    _shade = _shade.With(visual.Alpha);
        }

        public static Track Combine(Track one, Track other) =>
            new()
            {
                _x = one._x.With(other._x),
                _y = one._y.With(other._y),
                _size = one._size.With(other._size),
                _turn = one._turn.With(other._turn),
                _shade = one._shade.With(other._shade),
            };

        public override string ToString() =>
            $"{(Turns ? " turns" : "")}{(Fades ? " fades" : "")} {ToCells(_x.Length)},{ToCells(_y.Length)}"
            + $" {_size.Min / QuarterSize:0}x{_size.Max / QuarterSize:0}";
    }

    private readonly record struct Range(float Min, float Max)
    {
        public Range()
            : this(float.MaxValue, float.MinValue) { }

        public float Length => Max - Min;

        public Range With(float value) => With(new Range(value, value));

        public Range With(Range other) => new(MathF.Min(Min, other.Min), MathF.Max(Max, other.Max));
    }
}
