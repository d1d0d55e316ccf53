namespace VevazAzovaz.RecurringEvents;

/// <summary>The popup of an event in which the player's points travel as it opens. When the turn is over it becomes the farewell.</summary>
public abstract class TravelPopup : RecurringEventStage
{
    public Button PlayButton = null!;
    public Label PlayText = null!;

    protected override void OnDestroy()
    {
        // Whichever way the popup goes, the event must not wait for its show.
        Handler?.SetAnimationState(false);
        base.OnDestroy();
    }

    /// <summary>With it the turn is over for good.</summary>
    protected void SayFarewell()
    {
        if (State != EventState.Finished)
        {
            SendDismissEvent();
            State = EventState.Finished;
            ReportForm();
        }
        Countdown.Node.SetActive(false);
        InfoButton.Node.SetActive(false);
        PlayText.Text = Localizer.Text("key_ok");
        ShowFarewell(Handler.Text(Handler.IsAllRewardsClaimed() ? "key_finish_max_reached" : "key_finish_timeout"));
        Handler.SayFarewell();
    }

    protected abstract void ShowFarewell(string text);
}
