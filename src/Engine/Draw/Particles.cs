namespace Engine;

/// <summary>A least and a greatest value, written "2 5"; one number is both.</summary>
public readonly record struct FloatRange(float Min, float Max)
{
    public float Draw() => Rng.Cosmetic(Min, Max);
}

/// <summary>
/// Sparks, puffs and confetti, born anywhere in the node's rectangle and measured in its units.
/// Playing and stopping take in the particles below it, so an effect of several emitters is handled as one.
/// </summary>
public sealed partial class Particles : Visual, IAnimated
{
    private const int Most = 300;

    private readonly List<Particle> _live = [];
    private float _age,
        _owed,
        _unplayed;
    private double _playsSince;
    private bool _emitting,
        _burstDone;

    /// <summary>Each particle takes one of them.</summary>
    public Sprite[] Sprites { get; set; } = [];
    public Color[] Colors { get; set; } = [Color.White];

    /// <summary>How many come at once when it starts, and with each loop.</summary>
    public int Burst { get; set; }

    /// <summary>How many come each second, for <see cref="Duration"/>.</summary>
    public float Rate { get; set; }
    public float Duration { get; set; } = 0.5f;
    public float Delay { get; set; }
    public bool Loop { get; set; }
    public bool PlayOnEnable { get; set; } = true;
    public bool DestroyWhenDone { get; set; }

    /// <summary>Those already born stay behind when the node moves: a trail.</summary>
    public bool WorldSpace { get; set; }
    public bool Additive { get; set; }

    public FloatRange Lifetime { get; set; } = new(0.5f, 0.5f);
    public FloatRange ParticleSize { get; set; } = new(40, 40);
    public FloatRange Speed { get; set; }

    /// <summary>Degrees anticlockwise from the right.</summary>
    public FloatRange Direction { get; set; } = new(0, 360);

    /// <summary>A burst spreads evenly over the directions.</summary>
    public bool Even { get; set; }

    /// <summary>How far along its direction a particle is born.</summary>
    public FloatRange Radius { get; set; }
    public FloatRange Angle { get; set; }

    /// <summary>Degrees a second.</summary>
    public FloatRange Spin { get; set; }

    /// <summary>Downwards, in units a second each second.</summary>
    public float Gravity { get; set; }

    /// <summary>How fast speed is lost; 5 is thick air.</summary>
    public float Drag { get; set; }
    public Curve SizeOverLife { get; set; } = new((0, 1));
    public Curve AlphaOverLife { get; set; } = new((0.6f, 1), (1, 0));

    public bool IsPlaying { get; private set; }
    public int Count => _live.Count;

    /// <summary>When nothing comes any more and the last particle is gone.</summary>
    public event Action? Stopped;

    private List<Particles> Family => Node.GetAllInChildren<Particles>();

    public void Play() => Family.ForEach(each => each.Begin());

    /// <summary>What has been born lives on.</summary>
    public void Stop() => Family.ForEach(each => each._emitting = false);

    protected override void OnEnable()
    {
        if (PlayOnEnable)
            Begin();
    }

    protected override void OnDisable()
    {
        (IsPlaying, _emitting) = (false, false);
        _live.Clear();
    }

    void IAnimated.Animate()
    {
        if (!IsPlaying || (Loop && IsVeiled))
            return;
        _unplayed += Time.Delta;
        if (Loop && IsBetweenSteps(_playsSince))
            return;
        var seconds = _unplayed;
        _unplayed = 0;
        var kept = 0;
        for (var i = 0; i < _live.Count; i++)
        {
            var particle = _live[i];
            particle.Age += seconds;
            particle.Velocity = (particle.Velocity - new Vector2(0, Gravity * seconds)) * MathF.Exp(-Drag * seconds);
            particle.Position += particle.Velocity * seconds;
            particle.Angle += particle.Spin * seconds;
            if (particle.Age < particle.Lifetime)
                _live[kept++] = particle;
        }
        _live.RemoveRange(kept, _live.Count - kept);

        if (_emitting)
            Emit(seconds);
        if (_emitting || _live.Count > 0 || PlaysBelow(Node))
            return;
        IsPlaying = false;
        Stopped?.Invoke();
        if (DestroyWhenDone)
            Node.Destroy();
    }

    private static bool PlaysBelow(Node node)
    {
        for (var i = 0; i < node.ChildCount; i++)
            if (node.Children[i].Get<Particles>() is { IsPlaying: true, IsRunning: true } || PlaysBelow(node.Children[i]))
                return true;
        return false;
    }

    private void Begin()
    {
        (IsPlaying, _emitting, _burstDone, _age, _owed) = (true, true, false, -Delay, 0);
        (_unplayed, _playsSince) = (0, Time.RealNow);
    }

    private void Emit(float seconds)
    {
        _age += seconds;
        if (_age < 0)
            return;
        for (var i = 0; !_burstDone && i < Burst; i++)
            Bear(Even ? Maths.Lerp(Direction.Min, Direction.Max, (i + 0.5f) / Burst) : Direction.Draw());
        _burstDone = true;
        for (_owed += Rate * MathF.Min(seconds, Lifetime.Max); _owed >= 1; _owed--)
            Bear(Direction.Draw());

        if (!Loop)
            _emitting = Rate > 0 && _age < Duration;
        else if (_age >= Duration)
            (_age, _burstDone) = (0, false);
    }

    private void Bear(float degrees)
    {
        if (_live.Count >= Most || Sprites.Length == 0)
            return;
        var direction = Maths.Direction(degrees);
        _live.Add(
            new Particle
            {
                Position = Node.Rect.Min + Node.Size * new Vector2(Rng.Cosmetic(0, 1), Rng.Cosmetic(0, 1)) + direction * Radius.Draw(),
                Origin = Node.WorldPosition,
                Velocity = direction * Speed.Draw(),
                Lifetime = Lifetime.Draw(),
                Size = ParticleSize.Draw(),
                Angle = Angle.Draw(),
                Spin = Spin.Draw(),
                Sprite = (int)Rng.Cosmetic(0, Sprites.Length - 0.001f),
                Color = Colors[(int)Rng.Cosmetic(0, Colors.Length - 0.001f)],
            }
        );
    }

    private struct Particle
    {
        public Vector2 Position,
            Velocity,
            Origin;
        public float Age,
            Lifetime,
            Size,
            Angle,
            Spin;
        public int Sprite;
        public Color Color;
    }
}
