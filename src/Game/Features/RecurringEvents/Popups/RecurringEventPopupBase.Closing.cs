namespace VevazAzovaz.RecurringEvents;

// Where each form leads.
public abstract partial class RecurringEventPopupBase
{
    public void OnPlayButton()
    {
        switch (State)
        {
            case EventState.EligibleOnlyTeaser or EventState.Teaser or EventState.Finished:
                ClosePopupClick();
                break;
            case EventState.StartTime:
                StartClose(isUserClick: true);
                break;
            case EventState.Active when IsRecurringEventAutoPopupWaiting():
                EndLessons();
                ClosePopupClick();
                break;
            default:
                DefaultOnPlayButton();
                break;
        }
    }

    public override void ClosePopupClick()
    {
        switch (State)
        {
            case EventState.StartTime:
                StartClose(isUserClick: false);
                break;
            case EventState.Finished:
                FinishClose();
                break;
            default:
                ActiveClose();
                break;
        }
    }

    /// <summary>Back to the board, where the event is played.</summary>
    protected virtual void DefaultOnPlayButton()
    {
        EndLessons();
        Handler.Offer(SpecialOfferTriggerType.MainPopupClose);
        var isAtHome = !PopupManager.IsGameplayActive;
        PopupManager.DismissPopup(this, new() { PreventAutoPopup = isAtHome });
        if (isAtHome)
            EventBus<CanvasEvent.OpenGameplayScreen>.Raise(new());
    }

    /// <summary>The invitation leads into the event, or else to the lesson that shows the way.</summary>
    protected virtual void StartClose(bool isUserClick)
    {
        if (Handler.IsTutorialCompleted)
        {
            Handler.EnqueueTriggerGenericPopup(false, isUserClick);
            PopupManager.DismissPopup(this);
            return;
        }
        PopupManager.DismissPopupPreventAutoPopup(this);
    }

    protected virtual void ActiveClose()
    {
        if (State == EventState.Active)
            Handler.Offer(SpecialOfferTriggerType.MainPopupClose);
        PopupManager.DismissPopup(this);
    }

    protected virtual void FinishClose()
    {
        if (_isNewCycle)
            Handler.InitializeForNewCycle();
        PopupManager.DismissPopup(this);
    }

    private void EndLessons()
    {
        if (Handler.IsTutorialRunning)
            Handler.OnTutorialOpeningBoardScreen();
    }
}
