/*
 * Collects, for the nodes on the screen and their ancestors, the ranges that position, size,
 * rotation and opacity pass through. OnFrameCompleted feeds RecordMotion with the sorted nodes and
 * adds up the blocked time. WriteMotion later turns both into lines and resets them, so an entry
 * covers what happened since the previous one.
 */
namespace Tests.DiariesTests;

// Records which nodes move, grow, turn or fade between two entries, and how long the input is blocked.
internal sealed partial class SnapshotRecorder
{
    /// <summary>
    /// The size limit is also the unit in which RecordedMotion writes sizes.
    /// </summary>
    private const float MinRecordedRotationDegrees = 30,
        MinRecordedRelativeSizeChange = 0.25f;
    /// <summary>
    /// AreLinesSimilar recognizes motion by this start and tolerates larger differences there.
    /// </summary>
    private const string MotionLinePrefix = "  moves ";

    private readonly Dictionary<Node, RecordedMotion> _motionsByNode = [];
    private readonly HashSet<Node> _nodesRecordedInFrame = [];
    private double _inputBlockedSeconds;

    private void RecordMotion(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes)
    {
        // Walks up to the root, because a parent that draws nothing may be what moves. The walk
        // stops at a node already seen in this frame, as its ancestors were handled with it.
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
        // Counts in half seconds, so 1.5 seconds become "waits 3,0". The ending has the form of a
        // position, which PositionAtLineEndRegex can match.
        if (_inputBlockedSeconds >= 0.5)
            _snapshotText.WriteLine($"  waits {_inputBlockedSeconds * 2:0},0");
        _inputBlockedSeconds = 0;
    }

    private sealed class RecordedMotion
    {
        private Range _xRange = new(),
            _yRange = new(),
            _scaleRange = new(),
            _rotationRange = new(),
            _opacityRange = new();

        /// <summary>
        /// A position must change by more than 60 units along one axis, which is two grid steps.
        /// </summary>
        public bool HasMoved =>
            MathF.Max(_xRange.Length, _yRange.Length) > 2 * RoundingGridSize
            || _scaleRange.Length > MinRecordedRelativeSizeChange
            || HasRotated
            || HasFaded;

        private bool HasRotated => _rotationRange.Length > MinRecordedRotationDegrees;
        /// <summary>
        /// A node without any opacity keeps an empty range, whose length is negative, so it does
        /// not count as faded.
        /// </summary>
        private bool HasFaded => _opacityRange.Length > MinRecordedOpacity;

        public void AddFrame(Node node)
        {
            _xRange = _xRange.GetRangeIncluding(node.AnchoredPosition.X);
            _yRange = _yRange.GetRangeIncluding(node.AnchoredPosition.Y);
            // The sign is dropped, so a node mirrored from 1 to -1 keeps its size.
            _scaleRange = _scaleRange.GetRangeIncluding(MathF.Abs(node.Scale.Y));
            _rotationRange = _rotationRange.GetRangeIncluding(node.Rotation);
            foreach (var component in node.Components)
                if (component is Group group)
                    _opacityRange = _opacityRange.GetRangeIncluding(group.Alpha);
                else if (component is Visual visual)
                    _opacityRange = _opacityRange.GetRangeIncluding(visual.Alpha);
        }

        /// <summary>
        /// Merges the ranges instead of adding lengths: x from 0 to 100 and from 50 to 300 become 0
        /// to 300.
        /// </summary>
        public static RecordedMotion Combine(RecordedMotion first, RecordedMotion second) =>
            new()
            {
                _xRange = first._xRange.GetRangeIncluding(second._xRange),
                _yRange = first._yRange.GetRangeIncluding(second._yRange),
                _scaleRange = first._scaleRange.GetRangeIncluding(second._scaleRange),
                _rotationRange = first._rotationRange.GetRangeIncluding(second._rotationRange),
                _opacityRange = first._opacityRange.GetRangeIncluding(second._opacityRange),
            };

        /// <summary>
        /// A node that turns, moves 90 units to the right and grows from 0.5 to 1 gives " turns 3,0
        /// 2x4".
        /// </summary>
        public override string ToString() =>
            $"{(HasRotated ? " turns" : "")}{(HasFaded ? " fades" : "")} {ConvertToGridUnits(_xRange.Length)},{ConvertToGridUnits(_yRange.Length)}"
            + $" {_scaleRange.Min / MinRecordedRelativeSizeChange:0}x{_scaleRange.Max / MinRecordedRelativeSizeChange:0}";
    }

    private readonly record struct Range(float Min, float Max)
    {
        /// <summary>
        /// An empty range has its limits swapped, so the first included value becomes both minimum
        /// and maximum. A default value would wrongly include 0.
        /// </summary>
        public Range()
            : this(float.MaxValue, float.MinValue) { }

        public float Length => Max - Min;

        public Range GetRangeIncluding(float value) => GetRangeIncluding(new Range(value, value));

        public Range GetRangeIncluding(Range other) => new(MathF.Min(Min, other.Min), MathF.Max(Max, other.Max));
    }
}
