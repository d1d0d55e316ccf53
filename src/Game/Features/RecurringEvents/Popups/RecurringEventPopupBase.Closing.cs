namespace RibbonRoom;

// Where each form leads.
public abstract partial class RecurringEventPopupBase
{
    /// <summary>Prizes were shown and wait for the popup to close.</summary>
    private bool _hasWon;

    public void OnPlayButton()
    {
        using var show = ShowPrizes();
        switch (State)
        {
            case EventState.EligibleOnlyTeaser or EventState.Teaser or EventState.Finished:
                ClosePopupClick();
                break;
            case EventState.StartTime:
                StartClose(byPlay: true);
                break;
            case EventState.Active when IsRecurringEventAutoPopupWaiting():
                EndLessons();
                ClosePopupClick();
                break;
            default:
                DefaultOnPlayButton();
                break;
        }
        FlyPrizes();
    }

    public override void ClosePopupClick()
    {
        using var show = ShowPrizes();
        switch (State)
        {
            case EventState.StartTime:
                StartClose(byPlay: false);
                break;
            case EventState.Finished:
                Close();
                break;
            default:
                ActiveClose();
                break;
        }
        FlyPrizes();
    }

    /// <summary>Celebrates prizes over the open popup. They fly to their counters as it closes.</summary>
    protected Task Celebrate(GrantedRewards prizes, RewardsShowOptions look)
    {
        _hasWon |= prizes.Prizes.Count > 0;
        return prizes.ShowAndKeep(look, Life);
    }

    /// <summary>A step that can be claimed is paid where the player stands. Otherwise the way leads to the board, where the event is played.</summary>
    protected virtual void DefaultOnPlayButton()
    {
        EndLessons();
        var isAtHome = !CurrentGame.IsBoardShown;
        var claims = Handler.CanCurrentRewardClaimable();
        Close();
        if (claims && isAtHome)
            Handler.Claim();
        else if (claims)
            Handler.StripIcon?.ClaimOnceInView().Forget();
        else if (isAtHome)
            SceneController.Instance?.ScreenNavigator.OpenGameplayScreen();
        // On the screen to which this leads.
        Handler.Offer(SpecialOfferTriggerType.MainPopupClose);
    }

    /// <summary>The invitation leads into the event, or else to the lesson that shows the way.</summary>
    /// <param name="byPlay">What follows then counts in reports as opened by itself, and after the X as asked for.</param>
    private void StartClose(bool byPlay)
    {
        var leadsIn = Handler.IsTutorialCompleted;
        Close();
        if (leadsIn)
            Handler.ShowGenericPopup(byItself: byPlay);
    }

    protected virtual void ActiveClose()
    {
        Lessons.Leave(Handler);
        if (State == EventState.Active)
            Handler.Offer(SpecialOfferTriggerType.MainPopupClose);
        Close();
    }

    /// <summary>They have yet to take off when the popup has gone, and what comes by itself is not to open below them.</summary>
    private InputBlock? ShowPrizes() => _hasWon ? ScreenInput.Show() : null;

    private void FlyPrizes()
    {
        if (!_hasWon)
            return;
        _hasWon = false;
        RewardLayer.Run(() => GrantedRewards.FlyKept());
    }

    /// <summary>Whoever leaves has heard enough, however much was still to be said.</summary>
    private void EndLessons()
    {
        if (Handler.IsTutorialRunning)
            Handler.OnTutorialOpeningBoardScreen();
        Lessons.Leave(Handler);
    }
}
