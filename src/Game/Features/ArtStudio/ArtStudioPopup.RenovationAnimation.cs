/*
 * Replays claimed steps that the popup has not shown yet. ShowRenovationsAndRewards takes a
 * snapshot from the handler, plays the renovations and the cheer, shows the rewards, marks the
 * steps as shown and finally moves the track. The rewards were granted when the steps were
 * claimed, so this code only presents them.
 */
namespace RibbonRoom;

// Shows the renovation of each claimed step, the rewards, and the progress.
public sealed partial class ArtStudioPopup
{
    private const string CheerAnimationName = "TASK_OK";

    public float RenovationDelaySeconds = 0.65f;

    private async Task ShowRenovationsAndRewards()
    {
        var unshownStepCount = Handler.UnshownStepCount;
        if (unshownStepCount < 1)
            return;
        // Stays true through the whole sequence, including the wait for the player's taps, and is
        // cleared only after the last animation.
        IsEventAnimationPlaying = true;
        // Both values are read now, because MarkAllStepsShown changes them.
        var lastShownStep = Handler.LastShownStep;
        var unshownRewards = Handler.GetUnshownRewards();
        using (InputBlocker.Block(this))
            await PlayRenovationsAndCheer(unshownStepCount);

        // Input is not blocked here, because the player taps to continue.
        await ShowRewardsAndQueueTheirFlight(
            unshownRewards,
            new() { RibbonColor = RibbonColor.Turquoise, TitleKey = "key_art_studio_prizes" }
        );
        // Comes after the rewards on purpose: if the show breaks off earlier, this call is not
        // reached and the saved count still lists the steps as unshown.
        Handler.MarkAllStepsShown();
        if (ShownEventState != RecurringEventState.Finished)
        {
            using (InputBlocker.Block(this))
                await AnimateStepTrack(lastShownStep);
        }
        IsEventAnimationPlaying = false;
    }

    private async Task PlayRenovationsAndCheer(int unshownStepCount)
    {
        await Async.Delay(RenovationDelaySeconds, DestroyToken);
        var firstUnshownStep = Handler.Progress.CurrentStepNumber - unshownStepCount;
        // With current step 5 and 2 unshown steps, this plays 3 and 4; step 5 itself is still
        // unclaimed. RenovationStepCount ends the loop early if the event has more steps than
        // renovations.
        for (var step = firstUnshownStep; step < Handler.Progress.CurrentStepNumber && step <= RenovationStepCount; step++)
            await PlayRenovation(step);
        if (ShownEventState != RecurringEventState.Finished)
            await PlayHeroineCheer();
    }

    private async Task PlayRenovation(int step)
    {
        // Only the very first renovation raises dust, placed at the studio figure and attached to
        // it.
        if (step == 1)
            VisualEffects.Play("StudioDust", StudioFigure.Node.WorldPosition, StudioFigure.Node);
        await StudioFigure.PlayClipToEnd(GetStepAnimationName(step));
    }

    private async Task PlayHeroineCheer()
    {
        // The host is visible only for the length of the cheer, so it is switched on before the
        // clip and off once the clip has ended.
        HostFigure!.Node.SetActive(true);
        SoundEffects.Play(SoundController.Sounds.BoardTaskDone);
        await HostFigure.PlayClipToEnd(CheerAnimationName);
        HostFigure.Node.SetActive(false);
    }

    private async Task AnimateStepTrack(int firstStep)
    {
        // Makes one move for each claimed step, from 3 to 5 in two moves. The null check is
        // repeated because each move is awaited.
        for (var step = firstStep; step < Handler.Progress.CurrentStepNumber && StepTrack != null; step++)
            await StepTrack.AnimateToNextStep(Handler, step, DestroyToken);
        // Draws the current step with 0 points first, so that the bar then fills up to the real
        // value.
        ShowProgress(Handler.Progress.CurrentStepNumber, 0);
        // Points beyond the step's maximum are cut off: 130 points on a bar of 100 give 100, while
        // the handler keeps the full 130.
        var shownProgress = Math.Min(Handler.Progress.PointsInCurrentStep, CurrentStepProgressBar.MaxValue);
        CurrentStepProgressBar.UpdateProgressText(shownProgress, CurrentStepProgressBar.MaxValue);
        await CurrentStepProgressBar.AnimateToValueAndWait(shownProgress, new());
    }
}
