/*
 * Reports the share of a processor core that the game takes while it rests on the board, while one
 * item is dragged, and while it rests at home. MeasureStillness moves the game from state to state
 * and calls Pause to let each change settle. ReportShare measures a state in two passes of Share,
 * the second of which calls window.Forget before each frame.
 */
using System.Diagnostics;

namespace Workbench;

// What the game costs while nobody, or only one hand, moves.
internal sealed partial class Benchmark
{
    private const int MeasuredFrames = 240;

    private void MeasureStillness()
    {
        Pause(4);
        ReportShare("idle board");
        var item = Board.Items.First(item => item.Entity.IsMovable());
        var start = Camera.ToScreen(item.Node.WorldPosition);
        Pointer.Queue(PointerAction.Press, start);
        // The angle grows by 3 degrees a frame, so the item goes round once in 120 frames, at a
        // distance of 200 from where it was pressed. It stays pressed through both passes.
        ReportShare("a dragged item", frame => Pointer.Queue(PointerAction.Move, start + 200 * Maths.Direction(frame * 3)));
        Pointer.Queue(PointerAction.Release, start);

        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        Pause(5);
        ReportShare("idle home");
        SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        Pause(3);
    }

    private void Pause(float seconds)
    {
        for (var end = Time.RealNow + seconds; Time.RealNow < end || Pointer.Blocked; )
            Frame();
    }

    /// <summary>By processor time for each frame, so that a busy machine, which draws fewer, gives the same answer.</summary>
    private void ReportShare(string what, Action<int>? beforeFrame = null)
    {
        double Share(bool whole)
        {
            var (before, frames) = (TimeSpan.Zero, 0);
            for (var i = -60; i < MeasuredFrames; i++)
            {
                // The 60 frames before this one only warm up; their processor time is left out.
                if (i == 0)
                    before = Process.GetCurrentProcess().TotalProcessorTime;
                var start = Stopwatch.GetTimestamp();
                beforeFrame?.Invoke(i);
                if (whole)
                    window.Forget();
                Frame();
                frames++;
                var rest = TimeSpan.FromSeconds(1 / 60.0) - Stopwatch.GetElapsedTime(start);
                if (rest > TimeSpan.Zero)
                    Thread.Sleep(rest);
            }
            // 0.4 s for 240 frames gives 0.1, or 10 % of a core. Sleeping lengthens the pass but
            // adds hardly any processor time.
            return (Process.GetCurrentProcess().TotalProcessorTime - before).TotalSeconds / MeasuredFrames * 60;
        }
        Console.WriteLine($"{what}: {Share(whole: false):0 %} of a core; drawn whole in every frame {Share(whole: true):0 %}");
    }
}
