namespace RibbonRoom;

/// <summary>The icon of an event that shows in a popup of its own what a claim has paid: it follows at once.</summary>
public abstract class SelfUpdatingEventIcon : RecurringEventIcon
{
    private int _shownStep;

    public override void UpdateUI()
    {
        _shownStep = Handler.Step;
        base.UpdateUI();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (_shownStep != Handler.Step)
            UpdateUI();
    }
}
