/*
 * Measures how much of a CPU core the game needs on the idle board, while an item is dragged in a
 * circle, and on the idle home screen. MeasureIdleScreens brings the running game into each state
 * in turn, and PrintCpuUsage measures that state twice, with normal drawing and with a forced full
 * redraw. The game must already show a board with a movable item, and the gameplay screen is
 * opened again at the end.
 */
using System.Diagnostics;

namespace Workbench;

// Measures the CPU load while nothing moves, and while an item is dragged.
internal sealed partial class Benchmark
{
    private const int MeasuredFrameCount = 240;

    private void MeasureIdleScreens()
    {
        RunFor(4);
        PrintCpuUsage("idle board");
        var item = Board.Items.First(item => item.Entity.IsMovable());
        var start = Camera.WorldToScreen(item.Node.WorldPosition);
        // The item stays pressed through both measurements of PrintCpuUsage and is released at the
        // point where it was picked up.
        Pointer.QueueAction(PointerAction.Press, start);
        PrintCpuUsage("a dragged item", frame => Pointer.QueueAction(PointerAction.Move, GetPositionOnCircle(frame)));
        Pointer.QueueAction(PointerAction.Release, start);

        BoardSceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        RunFor(5);
        PrintCpuUsage("idle home");
        BoardSceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        RunFor(3);

        Vector2 GetPositionOnCircle(int frame)
        {
            const float Radius = 200,
                DegreesPerFrame = 3;
            return start + Radius * Maths.GetUnitVector(frame * DegreesPerFrame);
        }
    }

    private void RunFor(float seconds)
    {
        var endTime = Time.RealSeconds + seconds;
        // The given time is a minimum: frames go on for as long as input is blocked.
        while (Time.RealSeconds < endTime || Pointer.IsBlocked)
            RunFrame();
    }

    private void PrintCpuUsage(string label, Action<int>? beforeFrame = null)
    {
        var share = MeasureCpuUsage(beforeFrame, redrawsEverything: false);
        var shareOfFullRedraw = MeasureCpuUsage(beforeFrame, redrawsEverything: true);
        Console.WriteLine($"{label}: {share:0 %} of a core; drawn whole in every frame {shareOfFullRedraw:0 %}");
    }

    /// <summary>
    /// Returns the share of a core that 60 frames per second would use. It is calculated from the CPU time per frame, because a busy
    /// computer may draw fewer frames.
    /// </summary>
    private double MeasureCpuUsage(Action<int>? beforeFrame, bool redrawsEverything)
    {
        const int WarmUpFrameCount = 60,
            FramesPerSecond = 60;
        var startCpuTime = TimeSpan.Zero;
        // Negative frames warm up. CPU time counts from frame 0, but beforeFrame already runs from
        // frame -60, so the dragged item is on its circle, from -180 degrees on, before the
        // measurement begins.
        for (var frame = -WarmUpFrameCount; frame < MeasuredFrameCount; frame++)
        {
            if (frame == 0)
                startCpuTime = Process.GetCurrentProcess().TotalProcessorTime;
            var frameStart = Stopwatch.GetTimestamp();
            beforeFrame?.Invoke(frame);
            if (redrawsEverything)
                window.ForceFullRedraw();
            RunFrame();
            // Sleeping fills a short frame up to 1/60 s, so that the game advances as at 60 frames
            // per second. A frame that took longer gets no sleep.
            var remainingTime = TimeSpan.FromSeconds(1.0 / FramesPerSecond) - Stopwatch.GetElapsedTime(frameStart);
            if (remainingTime > TimeSpan.Zero)
                Thread.Sleep(remainingTime);
        }
        var cpuSeconds = (Process.GetCurrentProcess().TotalProcessorTime - startCpuTime).TotalSeconds;
        // With 0.48 s of CPU time for 240 frames, a frame costs 0.002 s, and 60 of them use 0.12
        // of a core. The time of all threads counts, so the result can exceed 1.
        var cpuSecondsPerFrame = cpuSeconds / MeasuredFrameCount;
        return cpuSecondsPerFrame * FramesPerSecond;
    }
}
