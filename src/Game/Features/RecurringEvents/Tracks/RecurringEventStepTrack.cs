/*
 * Shows an event's steps as a row of reusable views and animates the move from one step to the
 * next. ShowSteps has to run first, because it creates the views that AnimateToNextStep then works
 * on. The track decides which step number counts as current, and each view derives its completed,
 * current or upcoming look from that number. Step numbers start at 1, while the lists of views and
 * steps start at 0.
 */
namespace RibbonRoom;

/// <summary>The steps of an event in a row. The current step is highlighted and scrolled into view.</summary>
public class RecurringEventStepTrack : Component
{
    private const float ScrollSpeed = 5;

    public string StepViewName = "RecurringEventTrackStepView";
    public Node StepsParent = null!;
    public ScrollView? StepsScrollView;

    /// <summary>
    /// The view at index i shows step i + 1. Views are kept between calls, and the list's length
    /// decides which step is the last.
    /// </summary>
    private readonly List<RecurringEventTrackStepView> _stepViews = [];

    public IReadOnlyList<RecurringEventTrackStepView> StepViews => _stepViews;

    public void ShowSteps(RecurringEventHandlerBase handler) => ShowSteps(handler, handler.Progress.CurrentStepNumber);

    /// <param name="currentStepNumber">
    /// The step to highlight. It differs from the event's step while the popup still animates the progress.
    /// </param>
    public void ShowSteps(RecurringEventHandlerBase handler, int currentStepNumber)
    {
        // Creates just the views that are still missing, so showing the same event again reuses
        // the row.
        while (_stepViews.Count < handler.Progress.Steps.Count)
            _stepViews.Add(ViewFactory.Create<RecurringEventTrackStepView>(StepViewName, StepsParent));
        foreach (var (i, step) in _stepViews.Index())
            step.ShowStep(handler, i + 1, currentStepNumber, isLastStep: i == _stepViews.Count - 1);
        // After the last step the current number lies past the row: with 5 steps and current step
        // 6, this scrolls to index 4, the last view. The scroll waits a frame, so ShowSteps
        // returns before it happens.
        ScrollToStep(Math.Min(currentStepNumber, _stepViews.Count) - 1).FireAndForget();
    }

    /// <summary>Shows a check mark on the current step and highlights the next one.</summary>
    public async Task AnimateToNextStep(RecurringEventHandlerBase handler, int currentStepNumber, CancellationToken cancellationToken)
    {
        var nextStep = currentStepNumber + 1;
        await PlayStepCompletedAnimation(handler, currentStepNumber, cancellationToken);
        // After the last step there is no next view: completing step 5 of 5 looks up index 5,
        // finds nothing and ends after the check mark.
        if (_stepViews.ElementAtOrDefault(nextStep - 1) is not { } nextStepView)
            return;
        nextStepView.ShowStep(handler, stepNumber: nextStep, currentStepNumber: nextStep, isLastStep: nextStep == _stepViews.Count);
        if (StepsScrollView != null)
            await StepsScrollView.ScrollToNode(nextStepView.Node, ScrollSpeed, isHorizontal: true, Ease.InOutSine);
    }

    private async Task PlayStepCompletedAnimation(
        RecurringEventHandlerBase handler,
        int completedStepNumber,
        CancellationToken cancellationToken
    )
    {
        var completedStepView = _stepViews[completedStepNumber - 1];
        await completedStepView.StepPanel.ScaleTo(0, 0.2f).SetEase(Ease.InBack).WaitForEnd(cancellationToken);
        // The panel is scaled to 0 at this point, so the change of look is hidden. Passing the
        // following number as current makes this step count as completed, which shows the check
        // mark and removes the rewards.
        completedStepView.ShowStep(
            handler,
            stepNumber: completedStepNumber,
            currentStepNumber: completedStepNumber + 1,
            isLastStep: completedStepNumber == _stepViews.Count
        );
        SoundEffects.Play(SoundController.Sounds.MetaTaskTick);
        await completedStepView.StepPanel.ScaleTo(1, 0.3f).SetEase(Ease.OutBack).WaitForEnd(cancellationToken);
    }

    private async Task ScrollToStep(int stepIndex)
    {
        // The layout sets the width of the row only at the end of the frame.
        await Async.WaitForNextFrame(DestroyToken);
        // An empty track gives index -1, for which ElementAtOrDefault returns null, so nothing
        // scrolls.
        if (_stepViews.ElementAtOrDefault(stepIndex) is { } step)
            StepsScrollView?.JumpToNode(step.Node, isHorizontal: true);
    }
}

public class RecurringEventTrackStepView : Component
{
    public Node StepPanel = null!;
    public Node CurrentStepFrame = null!;
    public Node CompletedStepFrame = null!;
    public Picture? StepImage;
    public Label StepNumberText = null!;
    public Layout RewardsLayout = null!;
    public Picture CheckMark = null!;

    public Node LineToNextStep = null!;
    public Node CompletedLineToNextStep = null!;

    /// <summary>
    /// Sets all parts of the view anew, since the same view is shown again as the event progresses.
    /// The step number must be between 1 and the number of steps.
    /// </summary>
    public void ShowStep(RecurringEventHandlerBase handler, int stepNumber, int currentStepNumber, bool isLastStep)
    {
        var isDone = stepNumber < currentStepNumber;
        var isCurrent = stepNumber == currentStepNumber;
        var step = handler.Progress.Steps[stepNumber - 1];
        StepNumberText.Text = $"{stepNumber}";
        CurrentStepFrame.SetActive(isCurrent);
        CompletedStepFrame.SetActive(isDone);
        CheckMark.Node.SetActive(isDone);
        CheckMark.Sprite = RecurringEventContentReader.SharedConfig.TickImage;
        LineToNextStep.SetActive(!isLastStep);
        CompletedLineToNextStep.SetActive(isDone);
        ShowStepImageInsteadOfNumber(handler as IEventWithStepSprites, step.Id);

        // The children are copied to a list first, because destroying them while walking the live
        // collection could disturb the loop. Without this cleanup, reused views would pile up
        // rewards.
        foreach (var picture in RewardsLayout.Node.Children.ToList())
            picture.Destroy();
        if (!isDone)
            step.GetValidRewards().CreateRewardViews(RewardsLayout.Node, opensTooltip: true);
    }

    /// <summary>
    /// The caller passes the step's Id here, not its position in the row. Events without step
    /// sprites arrive as null and keep the number, as do steps whose sprite is not found.
    /// </summary>
    private void ShowStepImageInsteadOfNumber(IEventWithStepSprites? handler, int stepNumber)
    {
        if (StepImage == null)
            return;
        StepImage.Sprite = handler?.FindStepSprite(stepNumber);
        StepImage.Node.SetActive(StepImage.Sprite != null);
        StepNumberText.Node.SetActive(StepImage.Sprite == null);
    }
}
