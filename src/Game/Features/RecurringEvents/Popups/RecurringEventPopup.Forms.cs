/*
 * Builds what the popup shows for each state of an event. ShowForm resets the shared parts, then
 * State leads to one method per form, and these combine the helpers for text, prize, steps and
 * button label. Subclasses replace single keys, texts or steps through the virtual members.
 * FinishedPopup also depends on ShowSteps having run, because the layout follows from whether the
 * steps are visible.
 */
namespace RibbonRoom;

// What each form of the popup shows.
public partial class RecurringEventPopup
{
    private void LockedPopup()
    {
        // The level is put in here, after the virtual call, so an override only has to return a
        // text with "[0]" in it.
        Say(GetLockedText().Replace("[0]", $"{Handler.Config.MinimumLevel}"));
        ShowPrize();
        SetTeaserText();
        SetPlayButtonText("key_great");
    }

    private void TeaserPopup()
    {
        Say(Handler.Text("key_comingsoon"));
        ShowPrize();
        SetTeaserText();
        SetPlayButtonText("key_great");
    }

    protected virtual void StartPopup()
    {
        Say(Handler.Text("key_start_sentence"));
        ShowPrize();
        SetPlayButtonText("key_play");
    }

    protected virtual void MainPopup()
    {
        ShowSteps();
        // With another event popup waiting, the button merely confirms. Otherwise it invites to
        // play.
        SetPlayButtonText(IsRecurringEventAutoPopupWaiting() ? "key_ok" : "key_play");
        // A claimable reward replaces the label just set, but not while another popup waits; the
        // label then stays at key_ok.
        if (Handler.CanCurrentRewardClaimable() && !IsRecurringEventAutoPopupWaiting())
            PlayText.Text = Handler.Text("key_reward_get");
    }

    protected virtual void FinishedPopup()
    {
        var hasWon = Handler.IsAllRewardsClaimed();
        // Runs before the check of MainParent.Active below, since this call is what switches the
        // parent on.
        ShowSteps();
        CurrentStepProgressBar.Node.SetActive(false);
        SetPlayButtonText("key_ok");
        // Subtracting a positive FarewellDrop moves the text down, away from the steps above it.
        InformationText.Node.Position -= new Vector2(0, FarewellDrop);
        // Extra height is added only if the steps are shown. With an empty ShowSteps override,
        // MainParent stays off as ShowForm left it, and the size is kept.
        if (MainParent.Active)
            Node.Size += new Vector2(0, FarewellRoom);
        var (heading, won, over) = FarewellKeys;
        Say(Handler.Text(hasWon ? won : over), Handler.Text(heading));
        // ShowForm has already started the countdown for every state, so it has to be hidden again
        // here.
        foreach (var part in (Node[])[Countdown.Node, InfoButton.Node])
            part.SetActive(false);
    }

    /// <summary>The track of steps, and how far the current one has come.</summary>
    protected virtual void ShowSteps()
    {
        MainParent.SetActive(true);
        Track?.Show(Handler);
        // Becomes 0 if everything is claimed or there is no current reward. Capping the progress
        // by it gives 50 of 50 for a progress of 70 with 50 needed, and 0 of 0 at the end.
        var needed = Handler.IsAllRewardsClaimed() ? 0 : Handler.CurrentRewardData?.NeededPoint ?? 0;
        CurrentStepProgressBar.Initialize(needed, Math.Min(needed, Handler.Progress));
        CurrentStepProgressBar.SetText(Math.Min(needed, Handler.Progress), needed);
    }

    protected virtual string PrizeTitle => "key_event_prize";

    /// <summary>What it is all for.</summary>
    protected void ShowPrize()
    {
        // Without a place for the prize in the prefab, or without a top prize, nothing is switched
        // on and the form goes without it.
        if (PrizeParent == null || PrizeRewards == null || Handler.TopPrize is not { } prize)
            return;
        PrizeParent.SetActive(true);
        PrizeText?.Text = Localizer.Text(PrizeTitle);
        prize.Read().ShowIn(PrizeRewards.Node);
    }

    /// <summary>What it takes to join in. [0] stands for the level.</summary>
    protected virtual string GetLockedText() => Localizer.Text("key_event_reach");

    /// <summary>The farewell's heading, and what it says to those who have won everything and to all others.</summary>
    protected virtual (string Heading, string Won, string Over) FarewellKeys =>
        ("key_event_ended", "key_finish_max_reached", "key_finish_timeout");

    /// <summary>
    /// Sets both labels each time, so a call without a heading empties the one shown before.
    /// </summary>
    protected void Say(string text, string heading = "")
    {
        (InformationText.Text, HeadingText.Text) = (text, heading);
        InformationText.Node.SetActive(true);
    }

    /// <summary>
    /// Picks the wording by whether the start has passed, because the same countdown runs to the
    /// start or to the end. It also turns the plate on, which ShowForm has turned off.
    /// </summary>
    protected void SetTeaserText()
    {
        TeaserText.Text = Localizer.Text(Handler.IsStartTimePassed() ? "key_event_teaser_finishes" : "key_event_teaser_starts");
        ShowTeaserPlate(true);
    }

    protected void SetPlayButtonText(string key) => PlayText.Text = Localizer.Text(key);

    /// <summary>A plate for both takes the place of the clock's own.</summary>
    private void ShowTeaserPlate(bool isShown)
    {
        TeaserPlate.SetActive(isShown);
        // Alpha 0 hides the clock's own picture while keeping its node active, so the countdown on
        // it remains.
        Countdown.Node.Get<Picture>()!.Alpha = isShown ? 0 : 1;
        // The height is absolute, so showing the plate twice does not raise the clock twice. A
        // countdown without a clock animator is skipped.
        if (Countdown.ClockAnimator?.Node is { } clock)
            clock.AnchoredPosition = clock.AnchoredPosition.WithY(isShown ? TeaserClockRise : 0);
    }

    protected override void ShowForm()
    {
        ShowLook();
        // The reset comes before the switch, because forms mainly turn parts on. Moving it below
        // would hide what the form has just shown.
        MainParent.SetActive(false);
        InformationText.Node.SetActive(false);
        ShowTeaserPlate(false);
        InfoButton.Node.SetActive(State == EventState.Active);
        Countdown.Show(RemainingTime);
        switch (State)
        {
            case EventState.EligibleOnlyTeaser:
                LockedPopup();
                break;
            case EventState.Teaser:
                TeaserPopup();
                break;
            case EventState.StartTime:
                StartPopup();
                break;
            case EventState.Finished:
                FinishedPopup();
                break;
            // The active event lands here, as does any state not named above.
            default:
                MainPopup();
                break;
        }
    }
}
