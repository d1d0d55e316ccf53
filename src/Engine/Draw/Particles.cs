namespace Engine;

/// <summary>A minimum and a maximum, written "2 5" in view files. A single number sets both.</summary>
public readonly record struct FloatRange(float Min, float Max)
{
    public float PickRandom() => Rng.PickInRangeForVisualEffect(Min, Max);
}

/// <summary>
/// An emitter of sparks, puffs or confetti. Particles appear anywhere in the node's rectangle and are measured in its units. Play and Stop
/// also affect the emitters of all descendants.
/// </summary>
public sealed partial class Particles : Visual, IAnimated
{
    private const int MaxParticles = 300;

    private readonly List<Particle> _particles = [];
    private float _emitterAgeSeconds,
        _particlesToEmit,
        _secondsSinceLastUpdate;
    private double _playStartTime;
    private bool _isEmitting,
        _hasEmittedBurst;

    /// <summary>The sprites from which each particle gets one at random.</summary>
    public Sprite[] Sprites { get; set; } = [];
    public Color[] Colors { get; set; } = [Color.White];

    /// <summary>The number of particles that appear together at the start, and again in each loop.</summary>
    public int Burst { get; set; }

    /// <summary>The number of particles per second during <see cref="Duration"/>.</summary>
    public float Rate { get; set; }
    public float Duration { get; set; } = 0.5f;
    public float Delay { get; set; }
    public bool Loop { get; set; }
    public bool PlayOnEnable { get; set; } = true;
    public bool DestroyWhenDone { get; set; }

    /// <summary>True if existing particles stay behind when the node moves, like a trail.</summary>
    public bool WorldSpace { get; set; }
    public bool Additive { get; set; }

    public FloatRange Lifetime { get; set; } = new(0.5f, 0.5f);
    public FloatRange ParticleSize { get; set; } = new(40, 40);
    public FloatRange Speed { get; set; }

    /// <summary>In degrees, anticlockwise from the right.</summary>
    public FloatRange Direction { get; set; } = new(0, 360);

    public bool SpreadsEvenly { get; set; }

    /// <summary>The distance from the starting point, along the particle's direction, at which a particle appears.</summary>
    public FloatRange Radius { get; set; }
    public FloatRange Angle { get; set; }

    /// <summary>In degrees per second.</summary>
    public FloatRange Spin { get; set; }

    /// <summary>The downward acceleration, in units per second squared.</summary>
    public float Gravity { get; set; }

    /// <summary>How fast particles slow down; 5 feels like thick air.</summary>
    public float Drag { get; set; }
    public KeyframeCurve SizeOverLife { get; set; } = new((0, 1));
    public KeyframeCurve AlphaOverLife { get; set; } = new((0.6f, 1), (1, 0));

    public bool IsPlaying { get; private set; }
    public int ParticleCount => _particles.Count;

    /// <summary>Raised when no more particles will appear and the last one is gone.</summary>
    public event Action? Stopped;

    private List<Particles> OwnAndDescendantEmitters => Node.GetComponentsInChildren<Particles>();

    public void Play() => OwnAndDescendantEmitters.ForEach(each => each.StartEmitting());

    /// <summary>Existing particles remain until the end of their lifetime.</summary>
    public void Stop() => OwnAndDescendantEmitters.ForEach(each => each._isEmitting = false);

    protected override void OnEnable()
    {
        if (PlayOnEnable)
            StartEmitting();
    }

    protected override void OnDisable()
    {
        IsPlaying = false;
        _isEmitting = false;
        _particles.Clear();
    }

    void IAnimated.AdvanceAnimation()
    {
        if (!IsPlaying || (Loop && IsBehindScreenOverlay))
            return;
        _secondsSinceLastUpdate += Time.DeltaSeconds;
        if (Loop && CanSkipAnimationFrame(_playStartTime))
            return;
        var seconds = _secondsSinceLastUpdate;
        _secondsSinceLastUpdate = 0;
        MoveParticles(seconds);
        if (_isEmitting)
            EmitParticles(seconds);
        var isStillPlaying = _isEmitting || _particles.Count > 0 || IsAnyDescendantPlaying(Node);
        if (!isStillPlaying)
            EndPlaying();
    }

    private void EndPlaying()
    {
        IsPlaying = false;
        Stopped?.Invoke();
        if (DestroyWhenDone)
            Node.Destroy();
    }

    /// <summary>Moves all particles and removes those whose lifetime is over.</summary>
    private void MoveParticles(float seconds)
    {
        var keptCount = 0;
        for (var i = 0; i < _particles.Count; i++)
        {
            var particle = _particles[i];
            particle.AgeSeconds += seconds;
            particle.Velocity = (particle.Velocity - new Vector2(0, Gravity * seconds)) * MathF.Exp(-Drag * seconds);
            particle.Position += particle.Velocity * seconds;
            particle.RotationDegrees += particle.Spin * seconds;
            if (particle.AgeSeconds >= particle.Lifetime)
                continue;
            _particles[keptCount] = particle;
            keptCount++;
        }
        _particles.RemoveRange(keptCount, _particles.Count - keptCount);
    }

    private static bool IsAnyDescendantPlaying(Node node)
    {
        for (var i = 0; i < node.ChildCount; i++)
        {
            var child = node.Children[i];
            if (child.GetComponent<Particles>() is { IsPlaying: true, IsActiveAndEnabled: true })
                return true;
            if (IsAnyDescendantPlaying(child))
                return true;
        }
        return false;
    }

    private void StartEmitting()
    {
        IsPlaying = true;
        _isEmitting = true;
        _hasEmittedBurst = false;
        _emitterAgeSeconds = -Delay;
        _particlesToEmit = 0;
        _secondsSinceLastUpdate = 0;
        _playStartTime = Time.RealSeconds;
    }

    private void EmitParticles(float seconds)
    {
        _emitterAgeSeconds += seconds;
        var isStillDelayed = _emitterAgeSeconds < 0;
        if (isStillDelayed)
            return;
        if (!_hasEmittedBurst)
        {
            EmitBurst();
            _hasEmittedBurst = true;
        }
        EmitParticlesAtRate(seconds);

        var isDurationOver = _emitterAgeSeconds >= Duration;
        var emitsOnlyBurst = Rate <= 0;
        if (!Loop)
            _isEmitting = !emitsOnlyBurst && !isDurationOver;
        else if (isDurationOver)
            StartNextLoop();
    }

    private void EmitParticlesAtRate(float seconds)
    {
        var secondsWithLivingParticles = MathF.Min(seconds, Lifetime.Max);
        _particlesToEmit += Rate * secondsWithLivingParticles;
        while (_particlesToEmit >= 1)
        {
            AddParticle(Direction.PickRandom());
            _particlesToEmit--;
        }
    }

    private void StartNextLoop()
    {
        _emitterAgeSeconds = 0;
        _hasEmittedBurst = false;
    }

    private void EmitBurst()
    {
        for (var i = 0; i < Burst; i++)
        {
            var direction = SpreadsEvenly ? Maths.Lerp(Direction.Min, Direction.Max, (i + 0.5f) / Burst) : Direction.PickRandom();
            AddParticle(direction);
        }
    }

    private void AddParticle(float directionDegrees)
    {
        if (_particles.Count >= MaxParticles || Sprites.Length == 0)
            return;
        var direction = Maths.GetUnitVector(directionDegrees);
        _particles.Add(
            new Particle
            {
                Position =
                    Node.Rect.Min
                    + Node.Size * new Vector2(Rng.PickInRangeForVisualEffect(0, 1), Rng.PickInRangeForVisualEffect(0, 1))
                    + direction * Radius.PickRandom(),
                EmitterPosition = Node.WorldPosition,
                Velocity = direction * Speed.PickRandom(),
                Lifetime = Lifetime.PickRandom(),
                Size = ParticleSize.PickRandom(),
                RotationDegrees = Angle.PickRandom(),
                Spin = Spin.PickRandom(),
                SpriteIndex = PickIndex(Sprites.Length),
                Color = Colors[PickIndex(Colors.Length)],
            }
        );

        static int PickIndex(int count) => (int)Rng.PickInRangeForVisualEffect(0, count - 0.001f);
    }

    private struct Particle
    {
        public Vector2 Position,
            Velocity,
            EmitterPosition;
        public float AgeSeconds,
            Lifetime,
            Size,
            RotationDegrees,
            Spin;
        public int SpriteIndex;
        public Color Color;
    }
}
