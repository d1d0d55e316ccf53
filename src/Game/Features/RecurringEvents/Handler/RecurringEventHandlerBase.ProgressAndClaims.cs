namespace RibbonRoom;

// Adds points, and claims the steps that have enough of them.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>True if a tap on the home screen icon claims the step instead of opening the popup.</summary>
    public virtual bool CanClaimFromHomeIcon => false;

    /// <summary>Returns the number on the home screen icon, such as how many steps the player can claim.</summary>
    public virtual int GetCountOnHomeIcon() => Progress.ClaimableStepCount;

    public virtual void AddEventPoints(int points)
    {
        Progress.AddPoints(points);
        SavePlayerData();
    }

    /// <summary>
    /// Claims the steps with enough points, after a tap of the player. By default, the event's popup grants the rewards, and the last step
    /// is claimed on the home screen.
    /// </summary>
    public virtual void ClaimRewards()
    {
        if (Progress.AreAllRemainingStepsClaimable)
            FinishEventAndGrantLastRewardAtHome();
        else
            OpenEventPopup(isAutomatic: true);
    }

    /// <summary>Ends the event. The end of the event grants the remaining rewards on the home screen, together with the end popup.</summary>
    protected void FinishEventAndGrantLastRewardAtHome()
    {
        FinishEvent(EventEndReason.MaxReached);
        if (CurrentGame.IsBoardShown)
            BoardSceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        else
            GetFeatureManager().EndEvent(this);
    }
}
