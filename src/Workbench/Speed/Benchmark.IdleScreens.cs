using System.Diagnostics;

namespace Workbench;

// What the game costs while nobody, or only one hand, moves.
internal sealed partial class Benchmark
{
    private const int MeasuredFrameCount = 240;

    private void MeasureIdleScreens()
    {
        RunFor(4);
        ReportCpuShare("idle board");
        var item = Board.Items.First(item => item.Entity.IsMovable());
        var start = Camera.WorldToScreen(item.Node.WorldPosition);
        Pointer.QueueAction(PointerAction.Press, start);
        ReportCpuShare("a dragged item", frame => Pointer.QueueAction(PointerAction.Move, start + 200 * Maths.GetDirection(frame * 3)));
        Pointer.QueueAction(PointerAction.Release, start);

        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        RunFor(5);
        ReportCpuShare("idle home");
        SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        RunFor(3);
    }

    private void RunFor(float seconds)
    {
        for (var end = Time.RealSeconds + seconds; Time.RealSeconds < end || Pointer.IsBlocked; )
            RunFrame();
    }

    /// <summary>By processor time for each frame, so that a busy machine, which draws fewer, gives the same answer.</summary>
    private void ReportCpuShare(string what, Action<int>? beforeFrame = null)
    {
        double Share(bool whole)
        {
            var (before, frames) = (TimeSpan.Zero, 0);
            for (var i = -60; i < MeasuredFrameCount; i++)
            {
                if (i == 0)
                    before = Process.GetCurrentProcess().TotalProcessorTime;
                var start = Stopwatch.GetTimestamp();
                beforeFrame?.Invoke(i);
                if (whole)
                    window.ForceFullRedraw();
                RunFrame();
                frames++;
                var rest = TimeSpan.FromSeconds(1 / 60.0) - Stopwatch.GetElapsedTime(start);
                if (rest > TimeSpan.Zero)
                    Thread.Sleep(rest);
            }
            return (Process.GetCurrentProcess().TotalProcessorTime - before).TotalSeconds / MeasuredFrameCount * 60;
        }
        Console.WriteLine($"{what}: {Share(whole: false):0 %} of a core; drawn whole in every frame {Share(whole: true):0 %}");
    }
}
