namespace RibbonRoom;

/// <summary>All that is said around the dream.</summary>
public sealed class GalacticDreamPopup : RecurringEventPopup
{
    /// <summary>Who knows the dream just sleeps on.</summary>
    protected override void ShowStartContent()
    {
        base.ShowStartContent();
        if (!Handler.IsTutorialRunning)
            SetPlayButtonText("key_continue");
    }
}
