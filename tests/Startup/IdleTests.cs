/*
 * Checks a board on which nothing new happens: running it must normally allocate no memory, and
 * the same drag must give the same screenshot bytes.
 */
namespace Tests.StartupTests;

public sealed class IdleTests
{
    [Fact]
    public void A_resting_board_makes_no_garbage()
    {
        using var game = new HeadlessGame().Start();
        game.RunFor(20);

        // A hint or a blink may begin now and then; the ticks in between must be clean.
        var bytes = Enumerable
            .Range(0, 150)
            .Select(_ =>
            {
                var before = GC.GetAllocatedBytesForCurrentThread();
                game.RunFrames(2);
                return GC.GetAllocatedBytesForCurrentThread() - before;
            })
            .Order()
            .ToList();
        // The samples are sorted, so index 75 of 150 is the median: up to 74 steps may allocate
        // without failing the test.
        Assert.Equal(0, bytes[bytes.Count / 2]);
    }

    [Fact]
    public void The_same_play_gives_the_same_picture()
    {
        static byte[] Play()
        {
            using var game = new HeadlessGame().Start();
            game.Drag("1,5", "2,5");
            game.RunFor(0.3f);
            return Renderer.TakeScreenshot(0.3f);
        }
        // Whatever the first run loads or caches must not make the two compared pictures differ.
        Play();
        Assert.Equal(Play(), Play());
    }
}
