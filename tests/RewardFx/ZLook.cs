/*
 * Plays a short scene and writes film strips, a still and render times to files for a person to
 * look at, since nothing is asserted.
 */
namespace Tests.RewardFxTests;
public sealed class ZLook : RewardGame
{
    void Roll(string f, int n, float dt, Rect? crop = null) { var film = new Film(f, n, dt, crop); Game.AfterFrame = film.OnFrame; Game.StepUntil(() => film.IsDone, 60); }
    /// <summary>
    /// The smallest of 30 measurements is kept, so that a pause in single frames does not distort
    /// the cost.
    /// </summary>
    string Cost() { var best = 1e9; for (int i = 0; i < 30; i++) { Game.Frames(); var w = System.Diagnostics.Stopwatch.StartNew(); Renderer.Capture(0.4f).Dispose(); best = Math.Min(best, w.Elapsed.TotalMilliseconds); } return $"{best:0.0} "; }
    [Fact] public void Look()
    {
        Game.Step(1); var s = Cost();
        Game.Drag("2,4", "2,3"); var crop = new Rect(180, 1100, 760, 560);
        // The crop limits the film to the area around the moves.
        Roll("/tmp/fx-a.png", 8, 0.07f, crop); Game.Step(1);
        Game.Tap("3,3"); Game.Step(0.4f); Game.Tap("3,3"); Roll("/tmp/fx-b.png", 8, 0.09f, crop); Game.AfterFrame = null;
        User.ChangeXP(10, true, false, "x"); EventBus<TaskEvent.LastXPArrived>.Raise(new(true)); WaitForShow(); s += Cost();
        Bench.Shot("/tmp/fx-c.png", 0.4f);
        File.WriteAllText("/tmp/fx-cost", s);
    }
}
