using System.Reflection;

namespace Tests.EngineTests;

public sealed class SparkTests : EngineTest
{
    /// <summary>A new property joins by itself.</summary>
    public static TheoryData<string> Properties =>
        [
            .. typeof(Particles)
                .GetProperties(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
                .Where(property => property.SetMethod is { IsPublic: true })
                .Select(property => property.Name),
        ];

    /// <summary>One square of 40 that lives for a second, half a second after its birth; from the middle of the screen.</summary>
    [Theory]
    [InlineData("", "-20 -20 20 20")]
    [InlineData("speed 100", "30 -20 70 20")]
    [InlineData("speed 100, direction 90", "-20 30 20 70")]
    [InlineData("radius 60", "40 -20 80 20")]
    [InlineData("gravity 400", "within -20 -90 20 -20")]
    [InlineData("speed 100, drag 9", "within -20 -20 40 20")]
    [InlineData("life 0.4", "nothing")]
    [InlineData("delay 0.6", "nothing")]
    [InlineData("size 80", "-40 -40 40 40")]
    [InlineData("half size", "-10 -10 10 10")]
    [InlineData("faded", "nothing")]
    [InlineData("clear", "nothing")]
    [InlineData("even, speed 100", "-20 -70 20 70")]
    [InlineData("moved", "80 -20 120 20")]
    [InlineData("moved trail", "-20 -20 20 20")]
    public void ASparkFliesAsItIsTold(string how, string ink)
    {
        var sparks = new Node("Sparks", Probe.NewScreen()).AddComponent<Particles>(made =>
        {
            float Told(string what, float usual) =>
                how.Split(", ").FirstOrDefault(part => part.StartsWith(what + " ")) is { } part ? float.Parse(part.Split(' ')[1]) : usual;
            FloatRange Both(float value) => new(value, value);
            (made.Sprites, made.Burst) = ([Sprite.Get("cell-light-square")], 1);
            (made.Lifetime, made.ParticleSize) = (Both(Told("life", 1)), Both(Told("size", 40)));
            (made.Speed, made.Direction, made.Radius) = (Both(Told("speed", 0)), Both(Told("direction", 0)), Both(Told("radius", 0)));
            (made.Gravity, made.Drag, made.Delay) = (Told("gravity", 0), Told("drag", 0), Told("delay", 0));
            made.SizeOverLife = Curve.Parse(how == "half size" ? "0:1 0.5:0.5 1:0" : "1");
            made.AlphaOverLife = Curve.Parse(how == "faded" ? "0:1 0.4:0 1:0" : "1");
            made.Colors = [Color.White.WithAlpha(how == "clear" ? 0 : 1)];
            made.WorldSpace = how == "moved trail";
            if (how.StartsWith("even"))
                (made.SpreadsEvenly, made.Burst, made.Direction) = (true, 2, new(0, 360));
        });
        Bench.RunFrames(2, 0.001f);
        if (how.StartsWith("moved"))
            sparks.Node.Position = new(100, 0);
        Bench.RunFrames(50, 0.01f);
        Assert.True(Ink.IsAbout(ink, Ink.Box()), $"{how}: at {Ink.Box()}, not {ink}");
    }

    [Theory]
    [InlineData(5, 0, false, 5, 0)]
    [InlineData(0, 20, false, 20, 0)]
    [InlineData(5, 0, true, 5, 5)]
    public void SparksComeAtTheirRateForTheirTimeOrForEver(int burst, float rate, bool loop, int afterOne, int afterThree)
    {
        var sparks = new Node("Sparks", Probe.NewScreen()).AddComponent<Particles>(made =>
            (made.Sprites, made.Burst, made.Rate, made.Loop, made.Duration, made.Lifetime) = (
                [Sprite.Get("star")],
                burst,
                rate,
                loop,
                1,
                new(0.99f, 0.99f)
            )
        );
        Bench.RunFor(0.95f);
        Assert.InRange(sparks.Count, afterOne - 2, afterOne);
        Bench.RunFor(2);
        Assert.Equal((afterThree, loop), (sparks.Count, sparks.IsPlaying));
        sparks.Stop();
        Bench.RunFor(1.1f);
        Assert.Equal((0, false), (sparks.Count, sparks.IsPlaying));
        sparks.Play();
        Bench.RunFor(0.95f);
        Assert.InRange(sparks.Count, afterOne - 2, afterOne);
        sparks.Node.SetActive(false);
        Assert.Equal((0, false), (sparks.Count, sparks.IsPlaying));
    }

    [Fact]
    public void ThoseThatHaveShrunkToNothingLeaveTheOthersInSight()
    {
        new Node("Sparks", Probe.NewScreen()).AddComponent<Particles>(made =>
        {
            (made.Sprites, made.Burst, made.Rate, made.Lifetime) = ([Sprite.Get("cell-light-square")], 0, 10, new(2, 2));
            (made.Speed, made.Radius, made.ParticleSize) = (new(0, 0), new(0, 0), new(40, 40));
            made.SizeOverLife = Curve.Parse("0:1 0.2:1 0.25:0 1:0");
        });
        Bench.RunFor(0.9f);
        Assert.True(Ink.IsAbout("-20 -20 20 20", Ink.Box()), Ink.Box());
    }

    /// <summary>While nobody touches anything they move in larger steps.</summary>
    [Fact]
    public void AFountainKeepsItsPaceHoweverLongItPlays()
    {
        var sparks = new Node("Sparks", Probe.NewScreen()).AddComponent<Particles>(made =>
            (made.Sprites, made.Burst, made.Loop, made.Duration, made.Lifetime) = ([Sprite.Get("star")], 5, true, 1, new(0.5f, 0.5f))
        );
        Bench.RunFor(20);
        var (bursts, before) = (0, 0);
        for (var frame = 0; frame < 600; frame++, before = sparks.Count)
        {
            Bench.RunFrames();
            if (before == 0 && sparks.Count > 0)
                bursts++;
        }
        Assert.InRange(bursts, 8, 10);
    }

    [Theory]
    [InlineData(0, 5, 0)]
    [InlineData(1, 1000, 300)]
    public void HoweverManyAreWantedTheyCanBeDrawn(int pictures, int wanted, int come)
    {
        var sparks = new Node("Sparks", Probe.NewScreen()).AddComponent<Particles>(made =>
            (made.Sprites, made.Burst) = ([.. Enumerable.Repeat(Sprite.Get("star"), pictures)], wanted)
        );
        Bench.RunFrames(2);
        Assert.Equal(come, sparks.Count);
        Assert.Equal(come > 0, Ink.Box() != "nothing");
    }

    [Theory]
    [MemberData(nameof(Properties))]
    public void EachPropertyChangesHowTheyLook(string name)
    {
        var property = typeof(Particles).GetProperty(name)!;
        var usual = Fly(_ => { });
        Assert.Equal(usual, Fly(_ => { }));
        Assert.NotEqual(usual, Fly(sparks => property.SetValue(sparks, Another(property.GetValue(sparks)!))));
    }

    /// <summary>Before a wall, from a node that moves on; by the same chance each time.</summary>
    private List<string> Fly(Action<Particles> change)
    {
        Rng.SetSeed(1);
        var screen = Probe.NewScreen();
        new Node("Wall", screen) { Size = Screen.Size }.AddComponent<Picture>(made =>
            (made.Solid, made.Color) = (true, Color.Parse("#705030"))
        );
        var sparks = new Node("Sparks", screen) { Size = new(200) }.AddComponent<Particles>(made =>
        {
            (made.Sprites, made.Colors) = ([Sprite.Get("cell-light-square")], [Color.Parse("#A0A0A0C0")]);
            (made.Burst, made.Rate, made.Speed, made.ParticleSize) = (4, 10, new(200, 300), new(100, 200));
            change(made);
        });
        List<string> seen = [];
        foreach (float seconds in (float[])[0.1f, 0.3f, 1.5f])
        {
            Bench.RunFor(seconds);
            seen.Add(
                sparks.Node.IsDestroyed
                    ? "gone"
                    : Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(Renderer.TakeScreenshot(0.1f)))
            );
            if (!sparks.Node.IsDestroyed)
                sparks.Node.Position += new Vector2(100, 0);
        }
        screen.Destroy();
        return seen;
    }

    private static object Another(object value) =>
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
