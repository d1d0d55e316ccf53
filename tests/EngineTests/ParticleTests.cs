/*
 * Tests the particle emitter in three ways. Most tests of a single property measure the area that
 * one particle covers after half a second and compare it with a computed square. The tests of
 * bursts, rates and loops count particles at chosen times. The last group goes through the
 * settable properties by reflection and checks that a change alters the screenshots and also
 * reaches a window that redraws only what has changed. Ranges whose minimum equals their maximum,
 * or a fixed random seed, make the results repeatable where exact values matter.
 */
using System.Reflection;

namespace Tests.EngineTests;

public sealed class ParticleTests : EngineTestBase
{
    // An emitter creates particles in bursts or at a fixed rate.
    private const int BurstOfFiveParticles = 5,
        NoBurst = 0,
        TwentyParticlesPerSecond = 20,
        NoParticlesPerSecond = 0;

    /// <summary>
    /// The measurement at 0.5 seconds is in the middle of the default lifetime of one second.
    /// AlmostOneSecond is just below the lifetime of 0.99 in CreateOneSecondEmitter, so the first
    /// particles still exist then.
    /// </summary>
    private const float ParticleSize = 40,
        SecondsUntilDrawnAreaIsMeasured = 0.5f,
        AlmostOneSecond = 0.95f;

    /// <summary>
    /// Must be the text that DrawnAreaMeasurement returns for an empty screen, because some tests
    /// compare the two directly.
    /// </summary>
    private const string NoDrawnArea = "nothing";

    /// <summary>All public properties, so that new ones are tested automatically.</summary>
    public static TheoryData<string> EmitterPropertyNames =>
        [
            .. typeof(Particles)
                .GetProperties(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
                .Where(property => property.SetMethod is { IsPublic: true })
                .Select(property => property.Name),
        ];

    [Fact]
    public void AParticleWithoutSpeedStaysInPlace() => AssertDrawnAreaAfterHalfASecond(DescribeSquareArea(x: 0, y: 0), configure: _ => { });

    /// <summary>
    /// 100 per second for half a second moves the center to 50, so the expected area is "30 -20 70
    /// 20".
    /// </summary>
    [Fact]
    public void SpeedMovesAParticleToTheRight() =>
        AssertDrawnAreaAfterHalfASecond(DescribeSquareArea(x: 100 * SecondsUntilDrawnAreaIsMeasured), particles =>
            particles.Speed = CreateFixedRange(100)
        );

    /// <summary>
    /// A direction of 90 degrees points upwards, so the same distance of 50 now appears in y.
    /// </summary>
    [Fact]
    public void DirectionTurnsTheMovementOfAParticle() =>
        AssertDrawnAreaAfterHalfASecond(DescribeSquareArea(y: 100 * SecondsUntilDrawnAreaIsMeasured), particles =>
            (particles.Speed, particles.Direction) = (CreateFixedRange(100), CreateFixedRange(90))
        );

    /// <summary>
    /// With the direction 0, the particle starts 60 to the right of the emitter instead of in its
    /// center.
    /// </summary>
    [Fact]
    public void RadiusMovesTheStartOfAParticle() =>
        AssertDrawnAreaAfterHalfASecond(DescribeSquareArea(x: 60), particles => particles.Radius = CreateFixedRange(60));

    [Fact]
    public void GravityMovesAParticleDown()
    {
        // The distance is g * t * t / 2 = 400 * 0.25 / 2 = 50. The area reaches from -90 to -20,
        // so a particle of size 40 passes if its center has fallen by 40 to 70. The tolerance
        // allows for a movement that is computed in frames.
        const float Gravity = 400,
            FallDistance = Gravity * SecondsUntilDrawnAreaIsMeasured * SecondsUntilDrawnAreaIsMeasured / 2,
            Tolerance = 20;
        var areaBelowStart = DescribeArea(
            left: -ParticleSize / 2,
            bottom: -FallDistance - ParticleSize / 2 - Tolerance,
            right: ParticleSize / 2,
            top: -ParticleSize / 2
        );
        AssertDrawnAreaAfterHalfASecond($"within {areaBelowStart}", particles => particles.Gravity = Gravity);
    }

    [Fact]
    public void DragSlowsAParticleDown()
    {
        // Without drag, the particle would move by 50.
        const float MaxDistance = 20;
        // The right edge may be at most at 40, so the center has moved by no more than 20. The
        // left edge at -20 rules out a movement to the left.
        var areaNearStart = DescribeArea(
            left: -ParticleSize / 2,
            bottom: -ParticleSize / 2,
            right: MaxDistance + ParticleSize / 2,
            top: ParticleSize / 2
        );
        AssertDrawnAreaAfterHalfASecond($"within {areaNearStart}", particles =>
            (particles.Speed, particles.Drag) = (CreateFixedRange(100), 9)
        );
    }

    /// <summary>
    /// The particle ends at 0.4 seconds, shortly before the measurement.
    /// </summary>
    [Fact]
    public void AParticleDisappearsAfterItsLifetime() =>
        AssertDrawnAreaAfterHalfASecond(NoDrawnArea, particles =>
            particles.Lifetime = CreateFixedRange(SecondsUntilDrawnAreaIsMeasured - 0.1f)
        );

    /// <summary>
    /// The particle would start at 0.6 seconds, shortly after the measurement.
    /// </summary>
    [Fact]
    public void AParticleAppearsOnlyAfterItsDelay() =>
        AssertDrawnAreaAfterHalfASecond(NoDrawnArea, particles => particles.Delay = SecondsUntilDrawnAreaIsMeasured + 0.1f);

    [Fact]
    public void AParticleHasTheConfiguredSize() =>
        AssertDrawnAreaAfterHalfASecond(DescribeSquareArea(size: 80), particles => particles.ParticleSize = CreateFixedRange(80));

    /// <summary>
    /// The time of the curve is a fraction of the lifetime. Half a second of one second is at the
    /// key 0.5, so the size is 40 * 0.5 = 20.
    /// </summary>
    [Fact]
    public void AParticleCanChangeItsSizeDuringItsLife() =>
        AssertDrawnAreaAfterHalfASecond(DescribeSquareArea(size: ParticleSize * 0.5f), particles =>
            particles.SizeOverLife = KeyframeCurve.Parse("0:1 0.5:0.5 1:0")
        );

    /// <summary>
    /// The alpha is 0 from 40% of the lifetime onwards, so nothing may be drawn at 50%.
    /// </summary>
    [Fact]
    public void AParticleCanFadeDuringItsLife() =>
        AssertDrawnAreaAfterHalfASecond(NoDrawnArea, particles => particles.AlphaOverLife = KeyframeCurve.Parse("0:1 0.4:0 1:0"));

    [Fact]
    public void AParticleWithATransparentColorIsInvisible() =>
        AssertDrawnAreaAfterHalfASecond(NoDrawnArea, particles => particles.Colors = [Color.White.WithAlpha(0)]);

    [Fact]
    public void TwoParticlesThatSpreadEvenlyMoveInOppositeDirections()
    {
        // One particle must be 50 above the emitter and the other 50 below it, which gives the
        // area "-20 -70 20 70". Random directions from the same range would hardly ever cover
        // exactly this area.
        const float Distance = 100 * SecondsUntilDrawnAreaIsMeasured;
        var areaOfBoth = DescribeArea(-ParticleSize / 2, -Distance - ParticleSize / 2, ParticleSize / 2, Distance + ParticleSize / 2);
        AssertDrawnAreaAfterHalfASecond(areaOfBoth, particles =>
            (particles.SpreadsEvenly, particles.Burst, particles.Direction, particles.Speed) = (true, 2, new(0, 360), CreateFixedRange(100))
        );
    }

    /// <summary>
    /// The emitter moves after the particle was created. This is the counterpart of the next test,
    /// in which the particle stays behind.
    /// </summary>
    [Fact]
    public void AParticleMovesWithItsEmitter() =>
        AssertDrawnAreaAfterHalfASecond(DescribeSquareArea(x: 100), configure: _ => { }, emitterMovement: 100);

    [Fact]
    public void AParticleInWorldSpaceDoesNotMoveWithItsEmitter() =>
        AssertDrawnAreaAfterHalfASecond(DescribeSquareArea(x: 0), particles => particles.WorldSpace = true, emitterMovement: 100);

    /// <summary>
    /// Creates a square particle and compares its drawn area after half a second. By default, the particle lives for a second and does not
    /// move.
    /// </summary>
    /// <param name="expectedArea">
    /// The expected area: "nothing", or the result of <see cref="DescribeSquareArea"/>, optionally after the word "within".
    /// </param>
    private void AssertDrawnAreaAfterHalfASecond(string expectedArea, Action<Particles> configure, float emitterMovement = 0)
    {
        // Sets a known value for the properties that affect the area, so that the tests do not
        // depend on the defaults of the component. The configuration of the test runs last and can
        // replace each of them.
        var particles = new Node("Particles", ComponentCallRecorder.CreateScreenRoot()).AddComponent<Particles>(component =>
        {
            (component.Sprites, component.Burst) = ([Sprite.Get("cell-light-square")], 1);
            (component.Lifetime, component.ParticleSize) = (CreateFixedRange(1), CreateFixedRange(ParticleSize));
            (component.Speed, component.Direction, component.Radius) = (CreateFixedRange(0), CreateFixedRange(0), CreateFixedRange(0));
            (component.Gravity, component.Drag, component.Delay) = (0, 0, 0);
            (component.SizeOverLife, component.AlphaOverLife) = (KeyframeCurve.Parse("1"), KeyframeCurve.Parse("1"));
            component.Colors = [Color.White];
            configure(component);
        });
        // Two very short frames create the particle before the emitter moves. Otherwise, a
        // particle in world space would start at the new position and the test could not tell the
        // difference.
        Engine.RunFrames(2, 0.001f);
        particles.Node.Position += new Vector2(emitterMovement, 0);
        // 50 frames of 0.01 seconds are the half second after which the area is measured.
        Engine.RunFrames((int)(SecondsUntilDrawnAreaIsMeasured * 100), 0.01f);
        var area = DrawnAreaMeasurement.DescribeDrawnArea();
        Assert.True(DrawnAreaMeasurement.IsAreaAsExpected(expectedArea, area), $"at {area}, not {expectedArea}");
    }

    /// <summary>Returns the edges of a square as <see cref="DrawnAreaMeasurement"/> describes them.</summary>
    /// <param name="x">The center of the square, measured from the middle of the screen to the right.</param>
    /// <param name="y">The center of the square, measured upwards from the middle of the screen.</param>
    private static string DescribeSquareArea(float x = 0, float y = 0, float size = ParticleSize) =>
        DescribeArea(x - size / 2, y - size / 2, x + size / 2, y + size / 2);

    /// <summary>
    /// The order of the four numbers has to match the description of the measured area. For
    /// example, a square of size 40 at the center (50, 0) is "30 -20 70 20".
    /// </summary>
    private static string DescribeArea(float left, float bottom, float right, float top) => $"{left} {bottom} {right} {top}";

    /// <summary>
    /// Equal limits leave nothing to chance, so the result can be computed exactly.
    /// </summary>
    private static FloatRange CreateFixedRange(float value) => new(value, value);

    /// <param name="burst">The number of particles that appear at once.</param>
    /// <param name="rate">The number of particles that appear during a second.</param>
    [Theory]
    [InlineData(BurstOfFiveParticles, NoParticlesPerSecond)]
    [InlineData(NoBurst, TwentyParticlesPerSecond)]
    public void AnEmitterWithoutALoopCreatesItsParticlesOnlyOnce(int burst, float rate)
    {
        var particles = CreateOneSecondEmitter(burst, rate, loop: false);
        Engine.RunFor(AlmostOneSecond);
        AssertEmitterHasParticlesOfOneSecond(particles);
        // Now 2.95 seconds have passed. The emitter stops after one second and its last particles
        // end 0.99 seconds later, so nothing may be left.
        Engine.RunFor(2);
        AssertEmitterIsEmptyAndStopped(particles);
    }

    [Fact]
    public void ALoopingEmitterCreatesItsParticlesInEachSecond()
    {
        var particles = CreateOneSecondEmitter(BurstOfFiveParticles, NoParticlesPerSecond, loop: true);
        Engine.RunFor(AlmostOneSecond);
        AssertEmitterHasParticlesOfOneSecond(particles);
        Engine.RunFor(2);
        // At 2.95 seconds, only the burst of the third second may exist. The previous particles
        // lived for 0.99 seconds, so a count of 10 would mean that they were kept too long.
        Assert.Equal(BurstOfFiveParticles, particles.ParticleCount);
        Assert.True(particles.IsPlaying);
    }

    [Theory]
    [InlineData(BurstOfFiveParticles, NoParticlesPerSecond, false)]
    [InlineData(NoBurst, TwentyParticlesPerSecond, false)]
    [InlineData(BurstOfFiveParticles, NoParticlesPerSecond, true)]
    public void AStoppedEmitterCreatesParticlesOnlyAfterItIsPlayedAgain(int burst, float rate, bool loop)
    {
        var particles = CreateOneSecondEmitter(burst, rate, loop);
        // A looping emitter is in its third second now.
        Engine.RunFor(2 + AlmostOneSecond);
        // Stopping ends the creation of particles, but those that exist may live on. That is why
        // the test waits for 1.1 seconds, which is longer than their lifetime, before it expects
        // an empty emitter.
        particles.Stop();
        const float SecondsUntilAllParticlesHaveEnded = 1.1f;
        Engine.RunFor(SecondsUntilAllParticlesHaveEnded);
        AssertEmitterIsEmptyAndStopped(particles);
        // An emitter without a loop had already finished by itself before it was stopped. Playing
        // has to start it from the beginning in this case too.
        particles.Play();
        Engine.RunFor(AlmostOneSecond);
        AssertEmitterHasParticlesOfOneSecond(particles);
    }

    [Theory]
    [InlineData(BurstOfFiveParticles, NoParticlesPerSecond, false)]
    [InlineData(NoBurst, TwentyParticlesPerSecond, false)]
    [InlineData(BurstOfFiveParticles, NoParticlesPerSecond, true)]
    public void AnEmitterWhoseNodeIsDeactivatedLosesItsParticlesAtOnce(int burst, float rate, bool loop)
    {
        var particles = CreateOneSecondEmitter(burst, rate, loop);
        Engine.RunFor(AlmostOneSecond);
        AssertEmitterHasParticlesOfOneSecond(particles);
        // No frame runs between this line and the check, so the particles must be removed by the
        // deactivation itself and not by the next update.
        particles.Node.SetActive(false);
        AssertEmitterIsEmptyAndStopped(particles);
    }

    /// <summary>
    /// The lifetime is slightly shorter than the duration, so the particles of one round are gone
    /// before those of the next appear, but are still present after 0.95 seconds.
    /// </summary>
    private static Particles CreateOneSecondEmitter(int burst, float rate, bool loop) =>
        new Node("Particles", ComponentCallRecorder.CreateScreenRoot()).AddComponent<Particles>(component =>
        {
            component.Sprites = [Sprite.Get("star")];
            (component.Burst, component.Rate, component.Loop) = (burst, rate, loop);
            (component.Duration, component.Lifetime) = (1, CreateFixedRange(0.99f));
        });

    /// <summary>The last two particles may still be missing.</summary>
    private static void AssertEmitterHasParticlesOfOneSecond(Particles particles)
    {
        // The tests use either a burst or a rate, and the other is zero. Since the duration is one
        // second, the rate equals the number of particles: 5 + 0 allows 3 to 5, and 0 + 20 allows
        // 18 to 20.
        var count = particles.Burst + (int)particles.Rate;
        Assert.InRange(particles.ParticleCount, count - 2, count);
    }

    private static void AssertEmitterIsEmptyAndStopped(Particles particles)
    {
        Assert.Equal(0, particles.ParticleCount);
        Assert.False(particles.IsPlaying);
    }

    [Fact]
    public void ParticlesThatHaveShrunkToNothingDoNotHideTheOthers()
    {
        new Node("Particles", ComponentCallRecorder.CreateScreenRoot()).AddComponent<Particles>(component =>
        {
            const int TenPerSecond = 10;
            component.Sprites = [Sprite.Get("cell-light-square")];
            (component.Burst, component.Rate) = (NoBurst, TenPerSecond);
            (component.Speed, component.Radius) = (CreateFixedRange(0), CreateFixedRange(0));
            component.ParticleSize = CreateFixedRange(ParticleSize);
            // The particle has shrunk to nothing after a quarter of its life.
            component.Lifetime = CreateFixedRange(2);
            // With a lifetime of 2 seconds, a particle keeps its full size for 0.4 seconds and has
            // the size zero from 0.5 seconds on. After 0.9 seconds, the older particles are
            // therefore empty while the newer ones must still cover the full square.
            component.SizeOverLife = KeyframeCurve.Parse("0:1 0.2:1 0.25:0 1:0");
        });
        // Only the newest particles are still visible.
        Engine.RunFor(0.9f);
        // The measured area is also the message of a failure.
        Assert.True(
            DrawnAreaMeasurement.IsAreaAsExpected(DescribeSquareArea(x: 0, y: 0), DrawnAreaMeasurement.DescribeDrawnArea()),
            DrawnAreaMeasurement.DescribeDrawnArea()
        );
    }

    /// <summary>Particles are updated less often while the player is idle.</summary>
    [Fact]
    public void ALoopingEmitterKeepsItsRateWhenThePlayerIsIdle()
    {
        var particles = new Node("Particles", ComponentCallRecorder.CreateScreenRoot()).AddComponent<Particles>(component =>
        {
            component.Sprites = [Sprite.Get("star")];
            // The particles of a burst disappear before the next one.
            (component.Burst, component.Loop, component.Duration) = (BurstOfFiveParticles, true, 1);
            component.Lifetime = CreateFixedRange(0.5f);
        });
        const int SecondsUntilPlayerIsIdle = 20;
        // Nothing simulates any input during this time, so the player counts as idle when the
        // counting starts.
        Engine.RunFor(SecondsUntilPlayerIsIdle);
        const int FramesOfTenSeconds = 600;
        var (bursts, before) = (0, 0);
        // The number of particles is stored after each frame, so a burst is counted when the
        // number rises from zero. This works only because the emitter is empty between two bursts.
        // Particles that already exist in the first frame count as a burst, since the stored
        // number starts at zero.
        for (var frame = 0; frame < FramesOfTenSeconds; frame++, before = particles.ParticleCount)
        {
            Engine.RunFrames();
            if (before == 0 && particles.ParticleCount > 0)
                bursts++;
        }
        // With only ten updates per second, the tenth burst may come too late to be counted.
        Assert.InRange(bursts, 9, 10);
    }

    [Fact]
    public void AnEmitterHasAtMost300Particles()
    {
        const int MoreParticlesThanPossible = 1000;
        var particles = new Node("Particles", ComponentCallRecorder.CreateScreenRoot()).AddComponent<Particles>(component =>
            (component.Sprites, component.Burst) = ([Sprite.Get("star")], MoreParticlesThanPossible)
        );
        Engine.RunFrames(2);
        // The burst is cut to the limit instead of being rejected, and the particles are really
        // drawn, as the next line checks.
        Assert.Equal(300, particles.ParticleCount);
        Assert.NotEqual(NoDrawnArea, DrawnAreaMeasurement.DescribeDrawnArea());
    }

    [Fact]
    public void AnEmitterWithoutASpriteCreatesNoParticles()
    {
        var particles = new Node("Particles", ComponentCallRecorder.CreateScreenRoot()).AddComponent<Particles>(component =>
            (component.Sprites, component.Burst) = ([], 5)
        );
        Engine.RunFrames(2);
        // An empty list of sprites must neither cause an error nor create invisible particles that
        // would be counted.
        Assert.Equal(0, particles.ParticleCount);
        Assert.Equal(NoDrawnArea, DrawnAreaMeasurement.DescribeDrawnArea());
    }

    [Theory]
    [MemberData(nameof(EmitterPropertyNames))]
    public void ChangingAnyPropertyOfAnEmitterChangesHowItLooks(string name)
    {
        var property = typeof(Particles).GetProperty(name)!;
        var usualLook = RecordScreenshotHashes(_ => { });
        // Two recordings without a change must be equal. Only then does a difference in the next
        // check come from the changed property and not from chance.
        Assert.Equal(usualLook, RecordScreenshotHashes(_ => { }));
        Assert.NotEqual(
            usualLook,
            RecordScreenshotHashes(particles => property.SetValue(particles, GetOtherValueOfSameType(property.GetValue(particles)!)))
        );
    }

    /// <summary>A window draws a particle that rests only again if the emitter reports the change.</summary>
    [Theory]
    [MemberData(nameof(EmitterPropertyNames))]
    public void ChangingAnyPropertyOfAnEmitterIsVisibleInAWindow(string name)
    {
        var property = typeof(Particles).GetProperty(name)!;
        var particles = CreateRestingParticle();
        // Fails if the picture of the window is out of date.
        using var comparison = new RenderingComparison(Engine);
        // The window first has to show the old look, and a first comparison takes place. A change
        // before the first drawing would be visible even if the emitter did not report it.
        Engine.RunFrames(RenderingComparison.FramesBetweenComparisons);
        property.SetValue(particles, GetOtherValueOfSameType(property.GetValue(particles)!));
        Engine.RunFrames(RenderingComparison.FramesBetweenComparisons);
        // One comparison before and one after the change. Without this check, the test could pass
        // although the new look was never compared.
        Assert.Equal(2, comparison.ComparisonCount);
    }

    [Fact]
    public void AParticleWhoseSpriteWasRemovedFromTheEmitterIsInvisible()
    {
        var particles = CreateRestingParticle();
        using var comparison = new RenderingComparison(Engine);
        Engine.RunFrames(RenderingComparison.FramesBetweenComparisons);
        // The particle exists already and would live for 100 seconds, so it must disappear because
        // its sprite is gone and not because of its age. The comparison also fails if the window
        // keeps showing it.
        particles.Sprites = [];
        Engine.RunFrames(RenderingComparison.FramesBetweenComparisons);
        Assert.Equal(NoDrawnArea, DrawnAreaMeasurement.DescribeDrawnArea());
    }

    /// <summary>
    /// The long lifetime and the constant curves keep the size and alpha of the particle from
    /// changing by themselves, which would cause a new drawing and hide a missing report. The
    /// particle is large and partly transparent, so that changes are easy to see.
    /// </summary>
    private static Particles CreateRestingParticle() =>
        new Node("Particles", ComponentCallRecorder.CreateScreenRoot()).AddComponent<Particles>(component =>
        {
            (component.Sprites, component.Burst) = ([Sprite.Get("cell-light-square")], 1);
            (component.Lifetime, component.ParticleSize) = (CreateFixedRange(100), CreateFixedRange(400));
            (component.SizeOverLife, component.AlphaOverLife) = (KeyframeCurve.Parse("1"), KeyframeCurve.Parse("1"));
            component.Colors = [Color.Parse("#A0A0A0C0")];
        });

    private List<string> RecordScreenshotHashes(Action<Particles> changeEmitter)
    {
        // Starting from the same seed in each recording makes the random speeds and sizes repeat,
        // so recordings can be compared.
        Rng.SetSeed(1);
        var screen = ComponentCallRecorder.CreateScreenRoot();
        // Fills the screen behind the particles with a color, with which the partly transparent
        // particles mix.
        new Node("Wall", screen) { Size = Screen.Size }.AddComponent<Picture>(component =>
            (component.Solid, component.Color) = (true, Color.Parse("#705030"))
        );
        var particles = new Node("Particles", screen) { Size = new(200) }.AddComponent<Particles>(component =>
        {
            (component.Sprites, component.Colors) = ([Sprite.Get("cell-light-square")], [Color.Parse("#A0A0A0C0")]);
            (component.Burst, component.Rate, component.Speed, component.ParticleSize) = (4, 10, new(200, 300), new(100, 200));
            // Runs after the usual values are set, so the change is based on them and is not
            // overwritten.
            changeEmitter(component);
        });
        List<string> screenshots = [];
        // The times add up: the screenshots are taken after 0.1, 0.4 and 1.9 seconds, which covers
        // the start, the movement and a late state in which duration, loop and lifetime can make a
        // difference.
        foreach (float seconds in (float[])[0.1f, 0.3f, 1.5f])
        {
            Engine.RunFor(seconds);
            // Hashes are enough to compare pictures and keep failure messages short. A node that
            // has been destroyed is recorded as "gone", so this also counts as a different look.
            screenshots.Add(
                particles.Node.IsDestroyed
                    ? "gone"
                    : Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(Renderer.TakeScreenshot(0.1f)))
            );
            // Moving the emitter between two screenshots makes a difference between particles that
            // follow it and those that stay in the world.
            if (!particles.Node.IsDestroyed)
                particles.Node.Position += new Vector2(100, 0);
        }
        // A test records several times with the same engine, so the wall and the particles must
        // not remain in the next recording.
        screen.Destroy();
        return screenshots;
    }

    /// <summary>
    /// The case for 0f must come before the one for other floats, because half of zero would be no
    /// change. A range is halved and moved by 30, so 200 to 300 becomes 130 to 180 and zero becomes
    /// 30; only 60 maps to itself. Values of other types are replaced by an array of sprites, so a
    /// property of a new type needs its own case, or setting it by reflection throws an exception.
    /// </summary>
    private static object GetOtherValueOfSameType(object value) =>
        value switch
        {
            bool isOn => !isOn,
            int => 9,
            0f => 300f,
            float number => number / 2,
            FloatRange range => new FloatRange(range.Min / 2 + 30, range.Max / 2 + 30),
            KeyframeCurve => KeyframeCurve.Parse("0:0.5 1:0.2"),
            Color[] => new[] { Color.Parse("#3070F0") },
            _ => new[] { Sprite.Get("star") },
        };
}
