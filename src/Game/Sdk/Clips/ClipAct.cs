using System.Globalization;

namespace RibbonRoom;

/// <summary>What one actor of a clip does: curves over the clip's seconds, on top of its place in the view.</summary>
public sealed class ClipAct : Component
{
    public Curve? X,
        Y,
        Rotation,
        Scale,
        Alpha;

    /// <summary>The clips of a figure, such as "0:CALM 1.5:SHY". Each is repeated until the next.</summary>
    public List<string> Plays = [];

    /// <summary>Sound effects, such as "1.5:ItemSell".</summary>
    public List<string> Sounds = [];

    private readonly Queue<(float Time, Action Do)> _cues = [];
    private Vector2 _place,
        _scale;
    private float _turn,
        _age;

    protected override void OnCreate()
    {
        (_place, _scale, _turn) = (Node.AnchoredPosition, Node.Scale, Node.Rotation);
        var figure = Node.Get<Figure>();
        var cues = Plays
            .Select(cue => Cue(cue, name => figure!.Play(name, loop: true)))
            .Concat(Sounds.Select(cue => Cue(cue, name => SoundRaiser.Raise(Enum.Parse<SoundController.Sounds>(name)))));
        foreach (var cue in cues.OrderBy(cue => cue.Time))
            _cues.Enqueue(cue);
        Pose();
    }

    protected override void Update()
    {
        _age += Time.Delta;
        Pose();
    }

    private static (float Time, Action Do) Cue(string text, Action<string> act)
    {
        var parts = text.Split(':');
        return (float.Parse(parts[0], CultureInfo.InvariantCulture), () => act(parts[1]));
    }

    private void Pose()
    {
        while (_cues.TryPeek(out var cue) && cue.Time <= _age)
            _cues.Dequeue().Do();
        Node.AnchoredPosition = _place + new Vector2(X?.At(_age) ?? 0, Y?.At(_age) ?? 0);
        Node.Rotation = _turn + (Rotation?.At(_age) ?? 0);
        Node.Scale = _scale * (Scale?.At(_age) ?? 1);
        if (Alpha is { } alpha && Node.Get<Visual>() is { } visual)
            visual.Alpha = alpha.At(_age);
    }
}
