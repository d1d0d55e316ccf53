namespace Tests.DiariesTests;

// Records which nodes move, grow, turn or fade between two entries, and how long the input is blocked.
internal sealed partial class SnapshotRecorder
{
    private const float MinRecordedRotationDegrees = 30,
        MinRecordedRelativeSizeChange = 0.25f;
    private const string MotionLinePrefix = "  moves ";

    private readonly Dictionary<Node, RecordedMotion> _motionsByNode = [];
    private readonly HashSet<Node> _nodesRecordedInFrame = [];
    private double _inputBlockedSeconds;

    private void RecordMotion(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes)
    {
        foreach (ref readonly var entry in sortedNodes)
            for (var node = entry.Node; node is not null && _nodesRecordedInFrame.Add(node); node = node.Parent)
            {
                if (!_motionsByNode.TryGetValue(node, out var track))
                    _motionsByNode[node] = track = new();
                track.AddFrame(node);
            }
        _nodesRecordedInFrame.Clear();
    }

    private void WriteMotion()
    {
        // Nodes with the same name, such as flying coins, count as one.
        WriteLines(
            "moves",
            _motionsByNode
                .Where(track => track.Value.HasMoved)
                .GroupBy(track => RemoveNumbers($"{track.Key.Parent?.Name}/{track.Key.Name}"), track => track.Value)
                .OrderBy(tracks => tracks.Key, StringComparer.Ordinal)
                .Select(tracks => tracks.Key + tracks.Aggregate(RecordedMotion.Combine))
        );
        _motionsByNode.Clear();
        if (_inputBlockedSeconds >= 0.5)
            _snapshotText.WriteLine($"  waits {_inputBlockedSeconds * 2:0},0");
        _inputBlockedSeconds = 0;
    }

    private sealed class RecordedMotion
    {
        private Range _x = new(),
            _y = new(),
            _size = new(),
            _rotation = new(),
            _opacity = new();

        public bool HasMoved =>
            MathF.Max(_x.Length, _y.Length) > 2 * PositionGridSize
            || _size.Length > MinRecordedRelativeSizeChange
            || HasRotated
            || HasFaded;

        private bool HasRotated => _rotation.Length > MinRecordedRotationDegrees;
        private bool HasFaded => _opacity.Length > MinRecordedOpacity;

        public void AddFrame(Node node)
        {
            _x = _x.Include(node.AnchoredPosition.X);
            _y = _y.Include(node.AnchoredPosition.Y);
            _size = _size.Include(MathF.Abs(node.Scale.Y));
            _rotation = _rotation.Include(node.Rotation);
            foreach (var component in node.Components)
                if (component is Group group)
                    _opacity = _opacity.Include(group.Alpha);
                else if (component is Visual visual)
                    _opacity = _opacity.Include(visual.Alpha);
        }

        public static RecordedMotion Combine(RecordedMotion first, RecordedMotion second) =>
            new()
            {
                _x = first._x.Include(second._x),
                _y = first._y.Include(second._y),
                _size = first._size.Include(second._size),
                _rotation = first._rotation.Include(second._rotation),
                _opacity = first._opacity.Include(second._opacity),
            };

        public override string ToString() =>
            $"{(HasRotated ? " turns" : "")}{(HasFaded ? " fades" : "")} {ConvertToGridUnits(_x.Length)},{ConvertToGridUnits(_y.Length)}"
            + $" {_size.Min / MinRecordedRelativeSizeChange:0}x{_size.Max / MinRecordedRelativeSizeChange:0}";
    }

    private readonly record struct Range(float Min, float Max)
    {
        public Range()
            : this(float.MaxValue, float.MinValue) { }

        public float Length => Max - Min;

        public Range Include(float value) => Include(new Range(value, value));

        public Range Include(Range other) => new(MathF.Min(Min, other.Min), MathF.Max(Max, other.Max));
    }
}
