/*
 * Sets up emitters with known values, runs the engine for a fixed time, and checks the drawn area,
 * the particle count or screenshots. The tests of single settings go through AssertAreaOfParticle,
 * which starts from one square particle at rest and applies the setting under test last. Areas are
 * given as left, bottom, right and top around the middle of the screen, with "within" for a looser
 * bound. A further test takes the settable properties by reflection and uses RecordFlight to show
 * that changing one alters the picture.
 */
using System.Reflection;

namespace Tests.EngineTests;

public sealed class ParticleTests : EngineTestBase
{
    /// <summary>All public properties, so that new ones are tested automatically.</summary>
    public static TheoryData<string> PropertyNames =>
        [
            .. typeof(Particles)
                .GetProperties(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
                .Where(property => property.SetMethod is { IsPublic: true })
                .Select(property => property.Name),
        ];

    [Fact]
    public void AParticleWithoutSpeedStaysInPlace() => AssertAreaOfParticle("-20 -20 20 20", _ => { });

    /// <summary>
    /// After half a second at speed 100 the middle is at 50, and half the size of 40 on either side
    /// gives 30 to 70.
    /// </summary>
    [Fact]
    public void SpeedMovesAParticleToTheRight() =>
        AssertAreaOfParticle("30 -20 70 20", particles => particles.Speed = CreateFixedRange(100));

    /// <summary>
    /// Directions are in degrees: 0 points right, and 90 turns the same 50 units onto the vertical
    /// axis.
    /// </summary>
    [Fact]
    public void DirectionTurnsTheMovementOfAParticle() =>
        AssertAreaOfParticle("-20 30 20 70", particles =>
            (particles.Speed, particles.Direction) = (CreateFixedRange(100), CreateFixedRange(90))
        );

    /// <summary>
    /// With direction 0, the particle starts 60 to the right, which gives 60 - 20 = 40 to 60 + 20 =
    /// 80.
    /// </summary>
    [Fact]
    public void RadiusMovesTheStartOfAParticle() =>
        AssertAreaOfParticle("40 -20 80 20", particles => particles.Radius = CreateFixedRange(60));

    /// <summary>
    /// The fall is about 400 × 0.5² / 2 = 50, so the particle covers roughly -70 to -30. The wider
    /// bound leaves room for the error of moving in steps.
    /// </summary>
    [Fact]
    public void GravityMovesAParticleDown() => AssertAreaOfParticle("within -20 -90 20 -20", particles => particles.Gravity = 400);

    /// <summary>
    /// Without drag the right edge would reach 70. The bound of 40 allows the middle to move by 20
    /// at the most.
    /// </summary>
    [Fact]
    public void DragSlowsAParticleDown() =>
        AssertAreaOfParticle("within -20 -20 40 20", particles => (particles.Speed, particles.Drag) = (CreateFixedRange(100), 9));

    /// <summary>
    /// The lifetime of 0.4 seconds ends before the area is measured at 0.5 seconds.
    /// </summary>
    [Fact]
    public void AParticleDisappearsAfterItsLifetime() =>
        AssertAreaOfParticle("nothing", particles => particles.Lifetime = CreateFixedRange(0.4f));

    [Fact]
    public void AParticleAppearsOnlyAfterItsDelay() => AssertAreaOfParticle("nothing", particles => particles.Delay = 0.6f);

    [Fact]
    public void AParticleHasTheConfiguredSize() =>
        AssertAreaOfParticle("-40 -40 40 40", particles => particles.ParticleSize = CreateFixedRange(80));

    /// <summary>
    /// Half a second is half of the one-second life, where the curve gives 0.5. The size is then 40
    /// × 0.5 = 20, or 10 on either side.
    /// </summary>
    [Fact]
    public void AParticleCanChangeItsSizeDuringItsLife() =>
        AssertAreaOfParticle("-10 -10 10 10", particles => particles.SizeOverLife = Curve.Parse("0:1 0.5:0.5 1:0"));

    /// <summary>
    /// The curve reaches 0 at 0.4 of the life and stays there, so nothing is left to see at 0.5.
    /// </summary>
    [Fact]
    public void AParticleCanFadeDuringItsLife() =>
        AssertAreaOfParticle("nothing", particles => particles.AlphaOverLife = Curve.Parse("0:1 0.4:0 1:0"));

    [Fact]
    public void AParticleWithATransparentColorIsInvisible() =>
        AssertAreaOfParticle("nothing", particles => particles.Colors = [Color.White.WithAlpha(0)]);

    /// <summary>
    /// The area is tall and narrow, so the two particles fly at 90° and 270°, the middles of the
    /// two halves of the range. Each gets 50 + 20 = 70 away from the centre.
    /// </summary>
    [Fact]
    public void TwoParticlesThatSpreadEvenlyMoveInOppositeDirections() =>
        AssertAreaOfParticle("-20 -70 20 70", particles =>
            (particles.SpreadsEvenly, particles.Burst, particles.Direction, particles.Speed) = (true, 2, new(0, 360), CreateFixedRange(100))
        );

    [Fact]
    public void AParticleMovesWithItsEmitter() => AssertAreaOfParticle("80 -20 120 20", _ => { }, emitterMovement: 100);

    [Fact]
    public void AParticleInWorldSpaceDoesNotMoveWithItsEmitter() =>
        AssertAreaOfParticle("-20 -20 20 20", particles => particles.WorldSpace = true, emitterMovement: 100);

    /// <summary>
    /// Compares the area of a square particle after half a second, measured from the middle of the screen. Without other settings, the
    /// particle has a size of 40, lives for a second and does not move.
    /// </summary>
    private void AssertAreaOfParticle(string expectedArea, Action<Particles> configure, float emitterMovement = 0)
    {
        // The callback runs after the defaults are set, so a test names just the settings it needs
        // and overrides them.
        var particles = new Node("Particles", Probe.CreateScreen()).AddComponent<Particles>(component =>
        {
            (component.Sprites, component.Burst) = ([Sprite.Get("cell-light-square")], 1);
            (component.Lifetime, component.ParticleSize) = (CreateFixedRange(1), CreateFixedRange(40));
            (component.Speed, component.Direction, component.Radius) = (CreateFixedRange(0), CreateFixedRange(0), CreateFixedRange(0));
            (component.Gravity, component.Drag, component.Delay) = (0, 0, 0);
            (component.SizeOverLife, component.AlphaOverLife) = (Curve.Parse("1"), Curve.Parse("1"));
            component.Colors = [Color.White];
            configure(component);
        });
        // Two very short frames create the particle while the emitter is still in the middle.
        // Moving the emitter earlier would make particles in world space start at the new place,
        // and the two movement tests could not tell the cases apart. The 50 frames that follow
        // make up the half second.
        Engine.RunFrames(2, 0.001f);
        particles.Node.Position += new Vector2(emitterMovement, 0);
        Engine.RunFrames(50, 0.01f);
        var area = DrawnArea.Measure();
        Assert.True(DrawnArea.Matches(expectedArea, area), $"at {area}, not {expectedArea}");
    }

    /// <summary>
    /// Equal ends leave nothing to chance, so the expected areas can be exact.
    /// </summary>
    private static FloatRange CreateFixedRange(float value) => new(value, value);

    /// <summary>
    /// A rate of 20 gives about 19 particles in 0.95 seconds, which is why the first count may be
    /// up to 2 lower. After 2.95 seconds an emitter without a loop is empty, while the looping one
    /// shows the 5 particles of its third burst.
    /// </summary>
    [Theory]
    [InlineData(5, 0, false, 5, 0)]
    [InlineData(0, 20, false, 20, 0)]
    [InlineData(5, 0, true, 5, 5)]
    public void AnEmitterCreatesItsParticlesForOneSecondOrInALoop(
        int burst,
        float rate,
        bool loop,
        int countAfterOneSecond,
        int countAfterThreeSeconds
    )
    {
        var particles = new Node("Particles", Probe.CreateScreen()).AddComponent<Particles>(component =>
            (component.Sprites, component.Burst, component.Rate, component.Loop, component.Duration, component.Lifetime) = (
                [Sprite.Get("star")],
                burst,
                rate,
                loop,
                1,
                new(0.99f, 0.99f)
            )
        );
        // Measured shortly before the lifetime of 0.99 seconds is over, so no particle has
        // disappeared yet.
        Engine.RunFor(0.95f);
        Assert.InRange(particles.ParticleCount, countAfterOneSecond - 2, countAfterOneSecond);
        Engine.RunFor(2);
        Assert.Equal((countAfterThreeSeconds, loop), (particles.ParticleCount, particles.IsPlaying));

        particles.Stop();
        // Longer than the lifetime, so particles that were alive at the stop are gone by now.
        Engine.RunFor(1.1f);
        Assert.Equal((0, false), (particles.ParticleCount, particles.IsPlaying));
        // Starts from the beginning, even for an emitter that had already finished by itself.
        particles.Play();
        Engine.RunFor(0.95f);
        Assert.InRange(particles.ParticleCount, countAfterOneSecond - 2, countAfterOneSecond);
        // No frame runs before the check, so switching the node off has to remove the particles at
        // once.
        particles.Node.SetActive(false);
        Assert.Equal((0, false), (particles.ParticleCount, particles.IsPlaying));
    }

    [Fact]
    public void ParticlesThatHaveShrunkToNothingDoNotHideTheOthers()
    {
        new Node("Particles", Probe.CreateScreen()).AddComponent<Particles>(component =>
        {
            (component.Sprites, component.Burst, component.Rate, component.Lifetime) = (
                [Sprite.Get("cell-light-square")],
                0,
                10,
                new(2, 2)
            );
            (component.Speed, component.Radius, component.ParticleSize) = (new(0, 0), new(0, 0), new(40, 40));
            // In a life of 2 seconds, the size falls from full at 0.4 seconds to nothing at 0.5.
            // After 0.9 seconds the oldest particles have no size, while the newest still cover
            // the full 40.
            component.SizeOverLife = Curve.Parse("0:1 0.2:1 0.25:0 1:0");
        });
        Engine.RunFor(0.9f);
        Assert.True(DrawnArea.Matches("-20 -20 20 20", DrawnArea.Measure()), DrawnArea.Measure());
    }

    /// <summary>Without input from the player, particles are updated less often.</summary>
    [Fact]
    public void ALoopingEmitterKeepsItsRateWhenThePlayerIsIdle()
    {
        var particles = new Node("Particles", Probe.CreateScreen()).AddComponent<Particles>(component =>
            (component.Sprites, component.Burst, component.Loop, component.Duration, component.Lifetime) = (
                [Sprite.Get("star")],
                5,
                true,
                1,
                new(0.5f, 0.5f)
            )
        );
        // No input arrives in these 20 seconds, so the player counts as idle when the counting
        // begins.
        Engine.RunFor(20);
        var (bursts, before) = (0, 0);
        // A burst is counted when the number of particles rises from 0. This works because
        // particles live 0.5 seconds in a round of one second, which leaves an empty gap before
        // each burst. The previous count is updated after the body, and as it starts at 0,
        // particles already present in the first frame count as a burst too.
        for (var frame = 0; frame < 600; frame++, before = particles.ParticleCount)
        {
            Engine.RunFrames();
            if (before == 0 && particles.ParticleCount > 0)
                bursts++;
        }
        Assert.InRange(bursts, 8, 10);
    }

    [Fact]
    public void AnEmitterHasAtMost300Particles()
    {
        var particles = new Node("Particles", Probe.CreateScreen()).AddComponent<Particles>(component =>
            (component.Sprites, component.Burst) = ([Sprite.Get("star")], 1000)
        );
        Engine.RunFrames(2);
        Assert.Equal(300, particles.ParticleCount);
        Assert.NotEqual("nothing", DrawnArea.Measure());
    }

    [Fact]
    public void AnEmitterWithoutASpriteCreatesNoParticles()
    {
        var particles = new Node("Particles", Probe.CreateScreen()).AddComponent<Particles>(component =>
            (component.Sprites, component.Burst) = ([], 5)
        );
        Engine.RunFrames(2);
        Assert.Equal(0, particles.ParticleCount);
        Assert.Equal("nothing", DrawnArea.Measure());
    }

    [Theory]
    [MemberData(nameof(PropertyNames))]
    public void ChangingAPropertyIsVisible(string name)
    {
        var property = typeof(Particles).GetProperty(name)!;
        var usualLook = RecordFlight(_ => { });
        // Two unchanged flights have to match first. Otherwise a difference caused by chance would
        // pass for an effect of the property.
        Assert.Equal(usualLook, RecordFlight(_ => { }));
        Assert.NotEqual(
            usualLook,
            RecordFlight(particles => property.SetValue(particles, GetDifferentValue(property.GetValue(particles)!)))
        );
    }

    /// <summary>
    /// Returns hashes of three screenshots of an emitter that moves in front of a wall. The random numbers are the same each time.
    /// </summary>
    private List<string> RecordFlight(Action<Particles> change)
    {
        // Has to happen before the emitter draws its first random number, or two flights would
        // differ by themselves.
        Rng.SetSeed(1);
        var screen = Probe.CreateScreen();
        new Node("Wall", screen) { Size = Screen.Size }.AddComponent<Picture>(component =>
            (component.Solid, component.Color) = (true, Color.Parse("#705030"))
        );
        var particles = new Node("Particles", screen) { Size = new(200) }.AddComponent<Particles>(component =>
        {
            (component.Sprites, component.Colors) = ([Sprite.Get("cell-light-square")], [Color.Parse("#A0A0A0C0")]);
            (component.Burst, component.Rate, component.Speed, component.ParticleSize) = (4, 10, new(200, 300), new(100, 200));
            // Runs after the settings above, so the changed value is derived from these and is not
            // overwritten by them.
            change(component);
        });
        List<string> screenshots = [];
        // The times are waited one after another, so the pictures are taken after 0.1, 0.4 and 1.9
        // seconds. The emitter moves by 100 after each.
        foreach (float seconds in (float[])[0.1f, 0.3f, 1.5f])
        {
            Engine.RunFor(seconds);
            // A changed property may make the emitter's node disappear. That is recorded as
            // "gone", which differs from a hash and so counts as a visible change.
            screenshots.Add(
                particles.Node.IsDestroyed
                    ? "gone"
                    : Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(Renderer.TakeScreenshot(0.1f)))
            );
            if (!particles.Node.IsDestroyed)
                particles.Node.Position += new Vector2(100, 0);
        }
        // The next flight creates its own screen, and this one would otherwise still be in the
        // picture.
        screen.Destroy();
        return screenshots;
    }

    /// <summary>
    /// Zero needs its own case before the other floats, because half of it is still zero. A range
    /// of 200 to 300 becomes 130 to 180, but one of 60 to 60 would stay the same, as would an int
    /// of 9. A property of a type not named here gets an array of sprites, which cannot be assigned
    /// to it.
    /// </summary>
    private static object GetDifferentValue(object value) =>
        value switch
        {
            bool isOn => !isOn,
            int => 9,
            0f => 300f,
            float number => number / 2,
            FloatRange range => new FloatRange(range.Min / 2 + 30, range.Max / 2 + 30),
            Curve => Curve.Parse("0:0.5 1:0.2"),
            Color[] => new[] { Color.Parse("#3070F0") },
            _ => new[] { Sprite.Get("star") },
        };
}
