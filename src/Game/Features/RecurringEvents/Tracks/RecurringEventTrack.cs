namespace RibbonRoom;

/// <summary>The steps of an event, side by side: claimed ones are ticked off, the current one stands out and is in view.</summary>
public class RecurringEventTrack : Component
{
    private const float FocusSpeed = 5;

    /// <summary>The view of one step.</summary>
    public string StepView = "RecurringEventTrackStep";
    public Node StepParent = null!;
    public ScrollView? ScrollRect;

    private readonly List<RecurringEventTrackStep> _steps = [];

    public IReadOnlyList<RecurringEventTrackStep> Steps => _steps;

    public void Show(RecurringEventHandlerBase handler) => Show(handler, handler.Step);

    /// <param name="handler">The event.</param>
    /// <param name="current">The step that stands out, for an event whose popup catches up with the record.</param>
    public void Show(RecurringEventHandlerBase handler, int current)
    {
        while (_steps.Count < handler.Rewards.Count)
            _steps.Add(Views.Create<RecurringEventTrackStep>(StepView, StepParent));
        foreach (var (i, step) in _steps.Index())
            step.Show(handler, i + 1, current, isLast: i == _steps.Count - 1);
        FocusOn(Math.Min(current, _steps.Count) - 1).Forget();
    }

    /// <summary>The current step is ticked off, and the next one takes its place.</summary>
    public async Task MoveOn(RecurringEventHandlerBase handler, int current, CancellationToken life)
    {
        var done = _steps[current - 1];
        await done.Plate.ScaleTo(0, 0.2f).With(Ease.InBack).Wait(life);
        done.Show(handler, current, current + 1, isLast: current == _steps.Count);
        SoundRaiser.Raise(SoundController.Sounds.MetaTaskTick);
        await done.Plate.ScaleTo(1, 0.3f).With(Ease.OutBack).Wait(life);
        if (_steps.ElementAtOrDefault(current) is not { } next)
            return;
        next.Show(handler, current + 1, current + 1, isLast: current + 1 == _steps.Count);
        if (ScrollRect != null)
            await ScrollRect.FocusOnItemAsync(next.Node, FocusSpeed, isHorizontal: true, Ease.InOutSine);
    }

    private async Task FocusOn(int index)
    {
        // The row knows its width only at the end of the frame.
        await Async.NextFrame(Life);
        if (_steps.ElementAtOrDefault(index) is { } step)
            ScrollRect?.FocusOnItem(step.Node, isHorizontal: true);
    }
}

/// <summary>One step of the track.</summary>
public class RecurringEventTrackStep : Component
{
    public Node Plate = null!;
    public Node CurrentFrame = null!;
    public Node DoneFrame = null!;
    public Picture? StepImage;
    public Label Number = null!;
    public Layout Rewards = null!;
    public Picture Tick = null!;

    /// <summary>The way to the next step.</summary>
    public Node Link = null!;
    public Node LinkDone = null!;

    public void Show(RecurringEventHandlerBase handler, int number, int current, bool isLast)
    {
        var (isDone, isCurrent) = (number < current, number == current);
        var reward = handler.Rewards[number - 1];
        Number.Text = $"{number}";
        CurrentFrame.SetActive(isCurrent);
        DoneFrame.SetActive(isDone);
        Tick.Node.SetActive(isDone);
        Tick.Sprite = RecurringEventContent.Shared.TickImage;
        Link.SetActive(!isLast);
        LinkDone.SetActive(isDone);
        if (StepImage != null)
        {
            StepImage.Sprite = (handler as IStepImagesForRewardsHandler)?.GetStepSpriteFromRewardID(reward.Id);
            StepImage.Node.SetActive(StepImage.Sprite != null);
            Number.Node.SetActive(StepImage.Sprite == null);
        }

        foreach (var picture in Rewards.Node.Children.ToList())
            picture.Destroy();
        if (!isDone)
            reward.Read().ShowIn(Rewards.Node, tellsMore: true);
    }
}
