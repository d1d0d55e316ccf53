namespace RibbonRoom;

/// <summary>The icon of an event that shows its claimed rewards in its own popup. The icon updates itself when the step changes.</summary>
public abstract class SelfUpdatingEventIcon : RecurringEventIcon
{
    private int _shownStep;

    public override void UpdateUI()
    {
        _shownStep = Handler.Step;
        base.UpdateUI();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (_shownStep != Handler.Step)
            UpdateUI();
    }
}
