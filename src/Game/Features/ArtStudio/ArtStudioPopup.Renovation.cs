/*
 * Plays the show that follows a claim. MainAnimationStart runs the stages strictly in turn,
 * holding input during the renovations and the track but not during the prizes. The handler
 * supplies the steps and prizes, and is told when the animation starts and ends.
 */
namespace RibbonRoom;

// What a claim has paid: each step is renovated in turn, the heroine cheers, the prizes follow, and the track moves on.
public sealed partial class ArtStudioPopup
{
    private const string Cheer = "TASK_OK";

    public float RenovationDelay = 0.65f;

    protected override void OnDestroy()
    {
        // Whichever way the popup goes, the event must not wait for its show.
        Handler?.SetAnimationState(false);
        base.OnDestroy();
    }

    private async Task MainAnimationStart()
    {
        // Taken before SetAllSeen, since the track still needs the old starting step afterwards.
        var (count, first) = (Handler.FinishableStepCount, Handler.LastStep);
        if (count < 1)
            return;
        Handler.SetAnimationState(true);
        var prizes = Handler.GetUnseenPrizes();
        using (ScreenInput.Hold(this))
        {
            await Async.Delay(RenovationDelay, Life);
            // The current step is not claimed yet and stays out: at step 5 with a count of 2,
            // steps 3 and 4 play. Steps beyond DrawnSteps are passed over.
            for (var step = Handler.Step - count; step < Handler.Step && step <= DrawnSteps; step++)
                await StartFigureAnimation(step);
            if (State != EventState.Finished)
                await StartHeroineAnimation();
        }

        // The show needs taps.
        await Celebrate(prizes, new() { Ribbon = HeaderAnimationType.Turquoise, Title = "key_art_studio_prizes" });
        Handler.SetAllSeen();
        // A finished event has no next step to move to, so the track stays still.
        if (State != EventState.Finished)
        {
            using (ScreenInput.Hold(this))
                await RewardFinishAnimation(first);
        }
        Handler.SetAnimationState(false);
    }

    private async Task StartFigureAnimation(int step)
    {
        if (step == 1)
            Effects.Play("StudioDust", Studio.Node.WorldPosition, Studio.Node);
        await Studio.PlayOnce(ClipOf(step));
    }

    private async Task StartHeroineAnimation()
    {
        Host!.Node.SetActive(true);
        SoundRaiser.Raise(SoundController.Sounds.BoardTaskDone);
        await Host.PlayOnce(Cheer);
        Host.Node.SetActive(false);
    }

    private async Task RewardFinishAnimation(int from)
    {
        // Track is checked again before each move, because the loop waits between moves.
        for (var step = from; step < Handler.Step && Track != null; step++)
            await Track.MoveOn(Handler, step, Life);
        ShowProgress(Handler.Step, 0);
        // Progress above the bar's maximum is cut to it: 130 of 100 shows as 100 of 100.
        CurrentStepProgressBar.SetText(Math.Min(Handler.Progress, CurrentStepProgressBar.Max), CurrentStepProgressBar.Max);
        await CurrentStepProgressBar.SetFillAmountAsync(Math.Min(Handler.Progress, CurrentStepProgressBar.Max), new());
    }
}
