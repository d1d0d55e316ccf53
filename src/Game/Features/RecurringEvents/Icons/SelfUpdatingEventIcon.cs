namespace RibbonRoom;

/// <summary>The icon of an event that shows its claimed rewards in its own popup. The icon updates itself when the step changes.</summary>
public abstract class SelfUpdatingEventIcon : RecurringEventTaskStripIcon
{
    private int _shownStepNumber;

    public override void UpdateEventIcon()
    {
        _shownStepNumber = Handler.Progress.CurrentStepNumber;
        base.UpdateEventIcon();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (_shownStepNumber != Handler.Progress.CurrentStepNumber)
            UpdateEventIcon();
    }
}
