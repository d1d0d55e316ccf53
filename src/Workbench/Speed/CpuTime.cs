/*
 * Times game code by the processor time it uses, not by the clock, and adds the helpers with which
 * benchmarks script a game and show it in a window.
 */
namespace Workbench;

/// <summary>Measures the CPU time of a game whose clock the benchmark controls.</summary>
internal static class CpuTime
{
    public const int WarmUpSeconds = 12;
    private const int MeasuredFrameCount = 240;

    /// <summary>Returns the minimum of several measurements.</summary>
    public static double MeasureIdleMsPerFrame(HeadlessGame game)
    {
        game.RunFor(WarmUpSeconds);
        // The fastest of five runs of 240 frames is divided by 240, so 480 ms gives 2 ms per
        // frame.
        return Enumerable.Range(0, 5).Min(_ => MeasureMs(() => game.RunFrames(MeasuredFrameCount))) / MeasuredFrameCount;
    }

    public static double MeasureMs(Action play)
    {
        // This counts all threads of the process, so background jobs are included.
        var before = Environment.CpuUsage.TotalTime;
        play();
        return (Environment.CpuUsage.TotalTime - before).TotalMilliseconds;
    }

    public static void PlayScript(this HeadlessGame game, string script) => new GameScriptRunner(game, TextWriter.Null).RunCommands(script);

    public static void ShowInWindow(this HeadlessGame game, GameWindow window) =>
        game.FrameCompleted += () =>
        {
            window.PollEvents();
            window.DrawFrame();
        };
}
