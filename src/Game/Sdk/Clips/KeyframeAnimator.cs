using System.Globalization;

namespace RibbonRoom;

/// <summary>
/// Animates one figure or object of an ad clip. The curves are relative to its pose in the view, over the clip's time in seconds.
/// </summary>
public sealed class KeyframeAnimator : Component
{
    public KeyframeCurve? X,
        Y,
        Rotation,
        Scale,
        Alpha;

    /// <summary>
    /// The start times and names of a figure's animations, such as "0:CALM 1.5:SHY". Each animation repeats until the next one starts.
    /// </summary>
    public List<string> FigureAnimationsWithStartTimes = [];

    /// <summary>The start times and names of sound effects, such as "1.5:ItemSell".</summary>
    public List<string> SoundsWithStartTimes = [];

    private readonly Queue<(float Time, Action Do)> _pendingCues = [];
    private Vector2 _startPosition,
        _startScale;
    private float _startRotation,
        _elapsedSeconds;

    protected override void OnCreate()
    {
        (_startPosition, _startScale, _startRotation) = (Node.AnchoredPosition, Node.Scale, Node.Rotation);
        var figure = Node.GetComponent<Figure>();
        var cues = FigureAnimationsWithStartTimes
            .Select(cue => ParseCue(cue, name => figure!.PlayClip(name, loop: true)))
            .Concat(SoundsWithStartTimes.Select(cue => ParseCue(cue, name => SoundEffects.Play(Enum.Parse<SoundController.Sounds>(name)))));
        foreach (var cue in cues.OrderBy(cue => cue.Time))
            _pendingCues.Enqueue(cue);
        UpdatePose();
    }

    protected override void Update()
    {
        _elapsedSeconds += Time.DeltaSeconds;
        UpdatePose();
    }

    private static (float Time, Action Do) ParseCue(string cueText, Action<string> runCue)
    {
        var parts = cueText.Split(':');
        return (float.Parse(parts[0], CultureInfo.InvariantCulture), () => runCue(parts[1]));
    }

    private void UpdatePose()
    {
        while (_pendingCues.TryPeek(out var cue) && cue.Time <= _elapsedSeconds)
            _pendingCues.Dequeue().Do();
        Node.AnchoredPosition = _startPosition + new Vector2(X?.Evaluate(_elapsedSeconds) ?? 0, Y?.Evaluate(_elapsedSeconds) ?? 0);
        Node.Rotation = _startRotation + (Rotation?.Evaluate(_elapsedSeconds) ?? 0);
        Node.Scale = _startScale * (Scale?.Evaluate(_elapsedSeconds) ?? 1);
        if (Alpha is { } alpha && Node.GetComponent<Visual>() is { } visual)
            visual.Alpha = alpha.Evaluate(_elapsedSeconds);
    }
}
