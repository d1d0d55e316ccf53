namespace RibbonRoom;

/// <summary>The icon of an event that shows its claimed rewards in its own popup. The icon updates itself when the step changes.</summary>
public abstract class SelfUpdatingEventIcon : RecurringEventTaskStripIcon
{
    private int _shownStep;

    public override void UpdateEventIcon()
    {
        _shownStep = Handler.CurrentStepNumber;
        base.UpdateEventIcon();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (_shownStep != Handler.CurrentStepNumber)
            UpdateEventIcon();
    }
}
