namespace RibbonRoom;

/// <summary>The popups of the event other than the main popup.</summary>
public sealed class GalacticDreamPopup : RecurringEventPopup
{
    /// <summary>Players who know the tutorial see "continue" instead of "play".</summary>
    protected override void ShowStartContent()
    {
        base.ShowStartContent();
        if (!Handler.IsTutorialRunning)
            SetPlayButtonText("key_continue");
    }
}
