/*
 * Checks particles by what they draw and by how many are alive. The first test turns a short text
 * into settings, lets one spark fly for about half its life and compares the box of its ink with
 * left, bottom, right and top measured from the middle. The second counts sparks over three
 * seconds, with and without a loop, and after Stop.
 */
namespace Tests.EngineTests;

public sealed class SparkTests : EngineTest
{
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
    [InlineData("moved", "80 -20 120 20")]
    [InlineData("moved trail", "-20 -20 20 20")]
    public void ASparkFliesAsItIsTold(string how, string ink)
    {
        var sparks = new Node("Sparks", Probe.NewScreen()).Add<Particles>(made =>
        {
            // Finds the part that starts with the name and a space, else takes the usual value.
            // "half size" does not start with "size ", so it keeps 40 and shrinks by its curve
            // alone.
            float Told(string what, float usual) =>
                how.Split(", ").FirstOrDefault(part => part.StartsWith(what + " ")) is { } part ? float.Parse(part.Split(' ')[1]) : usual;
            Between Both(float value) => new(value, value);
            (made.Sprites, made.Burst) = ([Sprite.Get("cell-light-square")], 1);
            (made.Lifetime, made.ParticleSize) = (Both(Told("life", 1)), Both(Told("size", 40)));
            (made.Speed, made.Direction, made.Radius) = (Both(Told("speed", 0)), Both(Told("direction", 0)), Both(Told("radius", 0)));
            (made.Gravity, made.Drag, made.Delay) = (Told("gravity", 0), Told("drag", 0), Told("delay", 0));
            made.SizeOverLife = Curve.Parse(how == "half size" ? "0:1 0.5:0.5 1:0" : "1");
            made.AlphaOverLife = Curve.Parse(how == "faded" ? "0:1 0.4:0 1:0" : "1");
            made.WorldSpace = how == "moved trail";
        });
        // The spark is born in these two tiny frames, before the node moves. In world space it
        // then stays behind, otherwise it goes along by 100.
        Bench.Frames(2, 0.001f);
        if (how.StartsWith("moved"))
            sparks.Node.Position = new(100, 0);
        // Half a second in all: speed 100 brings the middle to 50, so the square of 40 spans 30 to
        // 70.
        Bench.Frames(50, 0.01f);
        Assert.True(Ink.IsAbout(ink, Ink.Box()), $"{how}: at {Ink.Box()}, not {ink}");
    }

    [Theory]
    [InlineData(5, 0, false, 5, 0)]
    [InlineData(0, 20, false, 20, 0)]
    [InlineData(5, 0, true, 5, 5)]
    public void SparksComeAtTheirRateForTheirTimeOrForEver(int burst, float rate, bool loop, int afterOne, int afterThree)
    {
        var sparks = new Node("Sparks", Probe.NewScreen()).Add<Particles>(made =>
            (made.Sprites, made.Burst, made.Rate, made.Loop, made.Duration, made.Lifetime) = (
                [Sprite.Get("star")],
                burst,
                rate,
                loop,
                1,
                new(0.99f, 0.99f)
            )
        );
        // At 20 a second about 19 have come by now, hence the margin of 2.
        Bench.Step(0.95f);
        Assert.InRange(sparks.Count, afterOne - 2, afterOne);
        Bench.Step(2);
        // At 2.95 seconds a loop has burst at 0, 1 and 2. Each spark lives 0.99, so only the last
        // five remain.
        Assert.Equal((afterThree, loop), (sparks.Count, sparks.IsPlaying));
        sparks.Stop();
        // Longer than one life, so the sparks still flying at Stop have died out.
        Bench.Step(1.1f);
        Assert.Equal((0, false), (sparks.Count, sparks.IsPlaying));
    }
}
