namespace RibbonRoom;

/// <summary>The popup of an event in which the player's points travel as it opens. When the turn is over it becomes the farewell.</summary>
public abstract class TravelPopup : RecurringEventStage
{
    public Button PlayButton = null!;
    public Label PlayText = null!;

    /// <summary>Before somebody sets out, and when she has arrived.</summary>
    public float PauseSeconds = 0.65f;

    protected override void OnDestroy()
    {
        // Whichever way the popup goes, the event must not wait for its show.
        Handler?.SetAnimationState(false);
        base.OnDestroy();
    }

    /// <summary>Shows the way and what it has paid. When time has run out meanwhile, the farewell follows.</summary>
    protected async Task Travel(Travel journey, RewardsShowOptions look)
    {
        Handler.SetAnimationState(true);
        // After the last way comes the farewell, and nothing more to play.
        if (Handler.EventState == EventState.Finished)
            PlayText.Text = Localizer.Text("key_ok");
        while (journey.IsMoving)
        {
            using (ScreenInput.Hold(this))
            {
                await Async.Delay(PauseSeconds, Life);
                await Move(journey);
                await Async.Delay(PauseSeconds, Life);
            }

            // The show needs taps.
            await Celebrate(journey.Prizes, look);
            journey = Handler.EventState == EventState.Finished ? MoveOnAtTheEnd() : Handler.Stay();
        }
        Handler.SetAnimationState(false);
        if (Handler.EventState == EventState.Finished)
            SayFarewell();
    }

    protected abstract Task Move(Travel journey);

    /// <summary>What the end of the turn adds to the way.</summary>
    protected virtual Travel MoveOnAtTheEnd() => Handler.Stay();

    /// <summary>With it the turn is over for good.</summary>
    protected void SayFarewell()
    {
        if (State != EventState.Finished)
        {
            SendDismissEvent();
            State = EventState.Finished;
            NameForm();
            SendShowEvent();
        }
        Countdown.Node.SetActive(false);
        InfoButton.Node.SetActive(false);
        PlayText.Text = Localizer.Text("key_ok");
        ShowFarewell(Handler.Text(Handler.IsAllRewardsClaimed() ? "key_finish_max_reached" : "key_finish_timeout"));
        Handler.SayFarewell();
    }

    protected abstract void ShowFarewell(string text);
}
