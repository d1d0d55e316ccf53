namespace VevazAzovaz.RecurringEvents;

/// <summary>All that is said around the show: when it comes, each round's invitation, and the farewell.</summary>
public sealed class HatTrickPopup : RecurringEventPopup
{
    private HatTrickHandler Trick => (HatTrickHandler)Handler;

    private bool IsNextRound => State == EventState.StartTime && !Trick.IsFirstCycle();

    protected override string StateName => IsNextRound ? "start_cycle" : base.StateName;

    protected override void LockedPopup()
    {
        base.LockedPopup();
        Say(Handler.Text("key_lock_popup_info").Replace("[0]", $"{Handler.ModelData.MinimumLevel}"));
    }

    protected override void StartPopup()
    {
        DisableBackButton = true;
        base.StartPopup();
        if (!IsNextRound)
            return;
        TitleText?.Text = Handler.Text("key_start_sentence_loop");
        Say(Handler.Text("key_start_sentence_loop_info"));
    }

    protected override void FinishedPopup()
    {
        base.FinishedPopup();
        PlayButton.Node.SetActive(true);
        SetPlayButtonText("key_ok");
    }

    /// <summary>There is no track of steps.</summary>
    protected override void ShowSteps() { }

    /// <summary>The show must not be missed for a tap beside its invitation.</summary>
    protected override bool IsCloseOnFinishEventOnUpdateTick(FeatureEndType featureEndType) => State == EventState.StartTime;
}
