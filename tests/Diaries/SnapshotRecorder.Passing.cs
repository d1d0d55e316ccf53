namespace Tests.DiariesTests;

// Records what appears and vanishes between two entries, such as flying rewards, particles and popups.
internal sealed partial class SnapshotRecorder
{
    private const double RecordingIntervalSeconds = 0.1;
    private const float MinRecordedOpacity = 0.5f;

    /// <summary>This effect appears at random times.</summary>
    private const string EffectNameOfReadySpawners = "SpawnerEnergyParticle";

    private readonly DrawOrder _drawOrder = new();
    private readonly HashSet<(Picture, Sprite, Node?)> _recordedVisuals = [];
    private readonly HashSet<string> _visibleEffectNames = [];

    /// <summary>
    /// The position of the first effect of each name, rounded more than usual, because effects on flying coins move with them.
    /// </summary>
    private readonly Dictionary<string, string> _effectPositionsByName = [];
    private HashSet<string> _previouslyVisibleEffectNames = [];
    private double _lastRecordingTime;

    /// <summary>Looks at the screen only ten times a second.</summary>
    private void OnFrameCompleted()
    {
        if (InputBlocker.IsAnyBlockActive)
            _inputBlockedSeconds += Time.RealDeltaSeconds;
        // A restart sets the game's clock to 0.
        if (Time.RealSeconds >= _lastRecordingTime && Time.RealSeconds < _lastRecordingTime + RecordingIntervalSeconds)
            return;
        _lastRecordingTime = Time.RealSeconds;
        FindUnsavedChanges();
        var entries = _drawOrder.CollectSortedNodes(Node.Root, forHitTest: false);
        RecordMotion(entries);
        foreach (ref readonly var entry in entries)
            if (entry.Alpha * entry.Visual!.Alpha > MinRecordedOpacity && DescribeTemporaryVisual(entry.Visual) is { } name)
                if (
                    _visibleEffectNames.Add(name)
                    && entry.Visual is Particles
                    && VisibleElement.GetScreenArea(entry.Node).Center is var place
                )
                    _effectPositionsByName[name] = $" {ConvertToGridUnits(place.X / 4)},{ConvertToGridUnits(place.Y / 4)}";
    }

    /// <summary>Returns null if the visual was recorded before or should not be recorded.</summary>
    private string? DescribeTemporaryVisual(Visual visual) =>
        visual switch
        {
            Picture { Sprite: { Name: not "" } sprite } picture
                when picture.Node.Name != EffectNameOfReadySpawners && _recordedVisuals.Add((picture, sprite, picture.Node.Parent)) =>
                $"{RemoveNumbers($"{picture.Node.Parent?.Name}/{picture.Node.Name}")} {SimplifySpriteName(sprite.Name)}",
            Label label when label.Node.GetComponentInParents<WarningText>() is not null => RemoveNumbers($"“{label.Text}”"),
            Particles { IsPlaying: true, Loop: false } burst
                when burst.Node.Parent?.GetComponentInParents<Particles>() is null && !GameReactionRecorder.IsRandomParticleBurst(burst) =>
                RemoveNumbers($"*{burst.Node.Name}"),
            Figure figure when _recordsFigureClips && figure.GetPlayback() is { IsLooping: false, HasReachedEnd: false } clip =>
                RemoveNumbers($"{figure.Data?.Name} {clip.ClipName}"),
            _ => null,
        };

    private void WriteTemporaryVisuals()
    {
        var before = _previouslyVisibleEffectNames;
        (_lastRecordingTime, _previouslyVisibleEffectNames) = (double.MaxValue, []);
        _recordedVisuals.Clear();
        var (passed, bursts) = (_visibleEffectNames.ToList(), new Dictionary<string, string>(_effectPositionsByName));
        _visibleEffectNames.Clear();
        _effectPositionsByName.Clear();
        OnFrameCompleted();
        _previouslyVisibleEffectNames = [.. _visibleEffectNames];
        foreach (var thing in passed.Except(before).Except(_previouslyVisibleEffectNames).Order(StringComparer.Ordinal))
            _snapshotText.WriteLine($"  passed {thing}{bursts.GetValueOrDefault(thing)}");
    }
}
