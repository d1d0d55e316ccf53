namespace Tests.StartupTests;

/// <summary>Tests memory use and pixels while nothing new happens.</summary>
public sealed class IdleBoardTests
{
    [Fact]
    public void AnIdleBoardAllocatesNoMemory()
    {
        using var game = new HeadlessGame().Start();
        game.RunFor(20);

        // A hint or a blink may allocate memory now and then.
        var bytesByStep = Enumerable
            .Range(0, 150)
            .Select(_ =>
            {
                var before = GC.GetAllocatedBytesForCurrentThread();
                game.RunFrames(2);
                return GC.GetAllocatedBytesForCurrentThread() - before;
            })
            .Order()
            .ToList();
        Assert.Equal(0, bytesByStep[bytesByStep.Count / 2]);
    }

    [Fact]
    public void TheSameMoveRendersTheSamePixels()
    {
        static byte[] Play()
        {
            using var game = new HeadlessGame().Start();
            game.Drag("1,5", "2,5");
            game.RunFor(0.3f);
            return Renderer.TakeScreenshot(0.3f);
        }
        // The first game fills caches, so its picture may differ.
        Play();
        Assert.Equal(Play(), Play());
    }
}
