namespace VevazAzovaz.RecurringEvents;

/// <summary>The steps of an event, side by side: claimed ones are ticked off, the current one stands out and is in view.</summary>
public class RecurringEventTrack : Component
{
    /// <summary>The view of one step.</summary>
    public string StepView = "RecurringEventTrackStep";
    public Node StepParent = null!;
    public ScrollView? ScrollRect;

    private readonly List<RecurringEventTrackStep> _steps = [];

    public IReadOnlyList<RecurringEventTrackStep> Steps => _steps;

    public void Show(RecurringEventHandlerBase handler)
    {
        while (_steps.Count < handler.Rewards.Count)
            _steps.Add(Views.Create<RecurringEventTrackStep>(StepView, StepParent));
        foreach (var (i, step) in _steps.Index())
            step.Show(handler, i + 1, isLast: i == _steps.Count - 1);
        FocusOn(Math.Min(handler.Step, _steps.Count) - 1).Forget();
    }

    private async Task FocusOn(int index)
    {
        // The row knows its width only at the end of the frame.
        await Async.NextFrame(Life);
        if (_steps.ElementAtOrDefault(index) is { } step)
            ScrollRect?.FocusOnItem(step.Node, true);
    }
}

/// <summary>One step of the track.</summary>
public class RecurringEventTrackStep : Component
{
    public Node CurrentFrame = null!;
    public Node DoneFrame = null!;
    public Picture? StepImage;
    public Label Number = null!;
    public Layout Rewards = null!;
    public Picture Tick = null!;

    /// <summary>The way to the next step.</summary>
    public Node Link = null!;
    public Node LinkDone = null!;

    /// <summary>The cell of a single reward, and that of one of several.</summary>
    public float SingleSize = 206,
        ManySize = 113;

    public void Show(RecurringEventHandlerBase handler, int number, bool isLast)
    {
        var (isDone, isCurrent) = (number < handler.Step, number == handler.Step);
        var reward = handler.Rewards[number - 1];
        Number.Text = $"{number}";
        CurrentFrame.SetActive(isCurrent);
        DoneFrame.SetActive(isDone);
        Tick.Node.SetActive(isDone);
        Tick.Sprite = handler.GetTickSprite();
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
        var infos = isDone ? [] : reward.GetRewardImageInfos();
        Rewards.Columns = Math.Min(infos.Length, 2);
        Rewards.Cell = new(infos.Length == 1 ? SingleSize : ManySize);
        foreach (var info in infos)
            Views.Create<BaseRewardImage>(nameof(BaseRewardImage), Rewards.Node).Init(info with { UseForceXAmount = true });
    }
}
